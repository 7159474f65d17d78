/*
 * Tests the export service without a window: a real store and client on one side, a test service
 * that can lose, refuse or alter replies on the other. Creating an export keeps a task in the
 * store first, and sending, refreshing or cancelling then moves that task on by what the service
 * answers. The tests break this path at different points and look at the error code, at the stored
 * tasks and at what the service holds. An empty code stands for success throughout. The clock
 * moves only when a test moves it, which makes limits exact to the millisecond.
 */
#include <QtTest>

#include "cloud/routes.h"
#include "cloud/test_device.h"
#include "features/cloud_exports/services/cloud_export_service.h"
#include "support/job_result.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

static constexpr auto email = "mei@example.com";

// A machine of somebody with entries in the cloud.
struct Exporter {
  Exporter() {
    service.writeEntry(email, "first");
    service.writeEntry(email, "second");
  }
  // Runs after each test that uses the fixture, so whatever the service complained of fails that
  // test even if its own checks passed.
  ~Exporter() { QCOMPARE(service.complaints(), QStringList()); }

  QString baby() const { return service.state.babies.begin()->first; }
  // Both days belong to the range, so the same date twice means one day. The default is the day of
  // the clock, on which the entries are written.
  CloudExportScope selection(const char* from = "2025-03-01", const char* to = "2025-03-01") const {
    return {.babyId = baby(), .fromDate = from, .toDate = to};
  }
  std::vector<CloudExportTask> tasks() const { return exports->tasks().exportTasks(); }
  QString create(const CloudExportScope& what) { return codeOf(exports->create(what)); }
  QString cancel(const CloudExportTask& task) { return codeOf(exports->cancel(task.id)); }
  // Compares the start of method and path, so "POST /v1/exports/" leaves out the creating request,
  // which has no slash at the end, and an empty start counts all requests.
  QString asked(const QByteArray& start) const {
    const auto count = std::ranges::count_if(service.requests, [&](const auto& request) {
      return (request.method + ' ' + request.path.toUtf8()).startsWith(start);
    });
    return QString::number(count);
  }

  // The members are built in this order and each needs those before it: the clock runs before
  // anything takes the time, and the store needs the device and the session. A change of order
  // would use members not yet built.
  TestClock clock{"2025-03-01T08:30"};
  CloudService service;
  TestDevice device{service};
  const CloudSession session = service.signIn(email);
  const std::shared_ptr<CloudSyncStore> store = std::make_shared<CloudSyncStore>(
      device.opener(), CloudScope(CloudEndpoint::validate(session.origin, session.dataRegion), session));
  const std::unique_ptr<CloudExportService> exports =
      std::make_unique<CloudExportService>(store, device.signIn(session));
};

class CloudExportTest : public QObject {
  Q_OBJECT

 private slots:
  // Each row names a reply, the fields that replace its own, and whether it may still be read. The
  // fields are chosen at a limit and just beyond it, or are wrong in type or form.
  void onlyWhatWasAgreedIsRead_data() {
    QTest::addColumn<QString>("reply");
    QTest::addColumn<QString>("changes");  // merged into it
    QTest::addColumn<bool>("accepted");
    const auto add = [](const char* reply, const char* changes, bool accepted) {
      QTest::addRow("%s %s", reply, changes) << reply << changes << accepted;
    };
    // The highest counts that fit together: 50000 missing attachments are ten for each of 5000
    // entries. The row with one entry and 11 missing breaks that same ratio.
    add("job", R"({"entry_count": 5000, "missing_count": 50000, "volume_count": 10})", true);
    add("job", R"({"entry_count": 5001})", false);
    add("job", R"({"entry_count": 1, "missing_count": 11})", false);
    // Equal to 1 in value, but written as a fraction, and a count must be an integer.
    add("job", R"({"entry_count": 1.0})", false);
    add("job", R"({"volume_count": 11})", false);
    add("job", R"({"bytes": 536870912})", true);
    add("job", R"({"bytes": 0})", false);
    add("job", R"({"checksum": ""})", false);
    // No bytes and no checksum are right while the export still waits; the rows above refuse them
    // once it is ready.
    add("job", R"({"state": "queued", "bytes": 0, "checksum": ""})", true);
    add("job", R"({"state": "lost"})", false);
    add("job", R"({"failure_code": "Disk full"})", false);
    add("job", R"({"failure_code": null})", false);
    add("job", R"({"more": 1})", false);
    add("job", R"({"include_media": 1})", false);
    add("job", R"({"from_date": "2025-02-30"})", false);
    // This day exists, but it lies after the last day of the selection, 1 March.
    add("job", R"({"from_date": "2025-03-02"})", false);
    add("job", R"({"expires_at": "2025-03-01T00:30:00.000Z"})", false);
    // Without a zone the moment is not certain, so it is refused although the form is otherwise
    // the same.
    add("job", R"({"updated_at": "2025-03-01T08:30:00.000"})", false);
    add("options", R"({"max_entries": 499})", false);
    add("options", R"({"author_scope": "family"})", false);
    add("options", R"({"retention_hours": 73})", false);
    add("options", R"({"download_chunk_bytes": 1048576})", false);
    add("options", R"({"configured": false})", false);
    add("page", R"({"next_cursor": null})", true);
    // The page holds one export only, and a cursor to a further page does not go with that.
    add("page", R"({"next_cursor": "00000000-0000-4000-8000-000000000001"})", false);
    add("page", R"({"more": 1})", false);
    add("volumes", R"({"volumes": []})", false);
    add("volumes", R"({"more": 1})", false);
    // The clock stands at 00:30 UTC, and a grant may last up to three minutes from there. One
    // second more is refused, and so is one that ends right now.
    add("access", R"({"expires_at": "2025-03-01T00:33:00.000Z"})", true);
    add("access", R"({"expires_at": "2025-03-01T00:33:01.000Z"})", false);
    add("access", R"({"expires_at": "2025-03-01T00:30:00.000Z"})", false);
    add("access", R"({"access_token": "short"})", false);
  }
  void onlyWhatWasAgreedIsRead() {
    QFETCH(const QString, reply);
    QFETCH(const QString, changes);
    QFETCH(const bool, accepted);
    Exporter all;
    QCOMPARE(all.create(all.selection()), "");
    // Volumes and access can be had only of a finished export, so it is refreshed until it is
    // ready.
    const QString id = all.tasks().at(0).id;
    while (!resultOf(all.exports->refresh(id)).ready()) continue;
    CloudSignIn& cloud = *all.exports->cloud;
    const QString path = "/v1/exports/" + id;
    const auto job = CloudExportJob::fromMap(resultOf(cloud.get(path)));
    Json map = reply == "job"       ? job.values
               : reply == "options" ? resultOf(cloud.get("/v1/exports/options"))
               : reply == "page"    ? resultOf(cloud.get("/v1/exports"))
               : reply == "volumes" ? resultOf(cloud.get(path + "/volumes"))
                                    : resultOf(cloud.ask(path + "/volumes/1/access", Json::object()));
    // Takes the reply by reference, so the same call reads it before and after the change. The
    // objects it makes are dropped; only the error code counts.
    const auto read = [&] {
      if (reply == "job") CloudExportJob::fromMap(map);
      if (reply == "options") CloudExportOptions::fromMap(map);
      if (reply == "page") CloudExportPage::fromMap(map);
      if (reply == "volumes") CloudExportVolumes::fromMap(map, job);
      if (reply == "access") CloudExportAccess::fromMap(map, job);
    };
    // The untouched reply must be accepted first, so that a refusal below can come only from the
    // changes.
    QCOMPARE(codeOf(read), "");
    map.update(parseJson(changes));
    QCOMPARE(codeOf(read), accepted ? "" : "invalid_response");
  }

  // Another one must not be taken for it: the user is told to look again, and stays signed in.
  void aGrantIsForTheExportThatWasAskedFor() {
    Exporter all;
    all.create(all.selection());
    const QString id = all.tasks().at(0).id;
    while (!resultOf(all.exports->refresh(id)).ready()) continue;
    const auto job = resultOf(all.exports->refresh(id));
    // Each value differs from the real one but has a valid form: 64 letters for a checksum, 7 for
    // a count. The refusal therefore comes from comparing with the export that was asked for.
    for (const char* key : {"checksum", "missing_count", "entry_count"}) {
      all.service.next("POST /v1/exports/").change([&](Json& reply) {
        reply["job"][key] = reply["job"][key].is_string() ? Json(QString(64, 'a')) : Json(7);
      });
      QCOMPARE(codeOf(exportAccess(*all.exports->cloud, job, 1, {})), "export_not_ready");
    }
    QCOMPARE(codeOf(exportAccess(*all.exports->cloud, job, 1, {})), "");
    // The export has one volume, so a second is refused.
    QCOMPARE(codeOf(exportAccess(*all.exports->cloud, job, 2, {})), "invalid_request");

    // The clock here is ahead of the service's, by up to a second less than it seems.
    Json grant = resultOf(all.exports->cloud->ask("/v1/exports/" + id + "/volumes/1/access", Json::object()));
    // The grant lasts 180 seconds, then the clock jumps ten minutes, so without a correction it
    // ran out seven minutes ago.
    grant["expires_at"] = asText(Instant::now() + 180s);
    all.clock.pass(10min);
    QCOMPARE(codeOf([&] { CloudExportAccess::fromMap(grant, job); }), "invalid_response");
    auto late = job;
    // Taking off ten minutes and 999 ms puts now 0.999 seconds before the grant was made, so it
    // seems to last 180.999 seconds. That is over the three minutes, but by less than a second,
    // and must pass.
    late.ahead = 10min + 999ms;
    QCOMPARE(codeOf([&] { CloudExportAccess::fromMap(grant, late); }), "");
  }

  void oneIsCreatedWhateverIsLost_data() {
    QTest::addColumn<std::function<void(NextRequest&)>>("mishap");
    QTest::newRow("the request") << std::function([](NextRequest& next) { next.loseRequest(); });
    QTest::newRow("the reply") << std::function([](NextRequest& next) { next.loseReply(); });
    QTest::newRow("the service") << std::function(
        [](NextRequest& next) { next.refuse(503, "server_error"); });
  }
  // Whichever part is lost, the user cannot know whether the export exists. The task stays
  // unconfirmed and blocks a new one until submit() has sent it again.
  void oneIsCreatedWhateverIsLost() {
    QFETCH(std::function<void(NextRequest&)>, mishap);
    Exporter all;
    mishap(all.service.next("POST /v1/exports"));
    QVERIFY(!all.create(all.selection()).isEmpty());
    QVERIFY(all.tasks().at(0).unconfirmed());
    QCOMPARE(all.create(all.selection()), "export_action_pending");

    QCOMPARE(codeOf(all.exports->submit(all.tasks().at(0).id)), "");
    // If only the reply was lost, the service had the export already. Sending the kept request
    // again must lead to that one and not make a second.
    QCOMPARE(all.service.state.exports.size(), 1u);
    QCOMPARE(all.tasks().size(), 1u);
    QCOMPARE(all.tasks().at(0).job->state, "queued");
    QCOMPARE(all.create(all.selection()), "");
  }

  void aRefusedOneIsNotInTheWayOfTheNext() {
    Exporter all;
    QCOMPARE(all.create(all.selection("2020-01-01", "2020-01-02")), "export_empty");
    // The refusal ends the task by itself; if it stayed open, the next create() would be answered
    // with export_action_pending.
    QVERIFY(all.tasks().at(0).cancelled);
    all.service.state.exportVolumeEntries = 1;
    // Makes 11 entries with the two of the fixture. At one to a volume they need 11 volumes, over
    // the limit of ten; at two they need six.
    for (int i = 0; i < 9; ++i) all.service.writeEntry(email, "more");
    QCOMPARE(all.create(all.selection()), "export_too_many_entries");
    all.service.state.exportVolumeEntries = 2;
    QCOMPARE(all.create(all.selection()), "");

    // Without a line for that the user can still end it.
    all.service.next("POST /v1/exports/").loseRequest();
    QCOMPARE(all.create(all.selection("2020-01-01", "2020-01-02")), "export_empty");
    QCOMPARE(all.create(all.selection()), "export_action_pending");
    for (const auto& task : all.tasks())
      if (task.cancelRequested) QCOMPARE(all.cancel(task), "");
    QCOMPARE(all.create(all.selection()), "");
  }

  void oneThatIsCancelledNeverComes() {
    Exporter all;
    all.service.next("POST /v1/exports").loseRequest();
    all.create(all.selection());
    const auto task = all.tasks().at(0);
    all.service.next("POST /v1/exports/").loseReply();
    // The service may have carried this out, but without a reply the task must show that it is
    // waiting for confirmation.
    QCOMPARE(all.cancel(task), "network_unavailable");
    QCOMPARE(all.tasks().at(0).label(), "取消待确认");
    QCOMPARE(all.cancel(task), "");
    QVERIFY(all.tasks().at(0).cancelled);
    const QString asked = all.asked("");
    // Already confirmed as cancelled, so it succeeds again without a request; the count before and
    // after is the same.
    QCOMPARE(all.cancel(task), "");
    QCOMPARE(all.asked(""), asked);
    // Sends the original request after all, as if it had been held up on the way. The service
    // remembers the cancelling and makes no export of it.
    QCOMPARE(codeOf(all.exports->cloud->write(*task.request)), "write_cancelled");  // it was only late
    QVERIFY(all.service.state.exports.empty());
  }

  void oneOfAnotherMachineIsFollowedAndCancelled() {
    Exporter all;
    // A second device of the same account with a store of its own, so it can learn of the export
    // only from the service.
    TestDevice other{all.service};
    const auto session = all.service.signIn(email);
    const auto there = std::make_shared<CloudSyncStore>(other.opener(), all.store->scope);
    CloudExportService service(there, other.signIn(session));
    all.create(all.selection());
    resultOf(service.page({}));
    const auto task = service.tasks().exportTasks().at(0);
    // A task without a request was not created on this machine; it has only the state that the
    // service told.
    QVERIFY(!task.request && task.job->packing());

    all.service.next("POST /v1/exports/").loseReply();
    QCOMPARE(codeOf(service.cancel(task.id)), "network_unavailable");
    QCOMPARE(codeOf(service.cancel(task.id)), "");
    QVERIFY(service.tasks().exportTask(task.id).cancelled);
    QCOMPARE(all.service.state.exports[task.id].state, "cancelled");
  }

  // The service forgets old exports, and after a restore those since its backup.
  void whatTheServiceNoLongerKnowsIsOver() {
    Exporter all;
    all.create(all.selection());
    const QString own = all.tasks().at(0).id;
    const ServiceExport elsewhere = all.service.state.exports.at(own);
    // These two reach the store through page() and so have no request, unlike the one created
    // here. The loop below treats the two kinds differently.
    for (int i = 0; i < 2; ++i) all.service.state.exports[newCloudID()] = elsewhere;
    resultOf(all.exports->page({}));
    all.service.state.exports.clear();
    for (const auto& task : all.tasks()) {
      // Refreshing the own one turns the missing answer into "expired", and cancelling one from
      // elsewhere succeeds, as there is nothing left to cancel. Both must end the task, or it
      // would be followed for ever.
      if (task.request)
        QCOMPARE(resultOf(all.exports->refresh(task.id)).state, "expired");
      else
        QCOMPARE(all.cancel(task), "");
      QVERIFY(all.exports->tasks().exportTask(task.id).ended());
    }
    QCOMPARE(all.create(all.selection()), "");
  }

  void nothingOldReplacesWhatIsKnown() {
    Exporter all;
    all.create(all.selection());
    const auto first = *all.tasks().at(0).job;
    // Offers the store the same export with another state and time, and returns the state it holds
    // afterwards, which need not be the one offered.
    const auto heard = [&](const char* state, std::chrono::seconds later) {
      Json values = first.values;
      values.update({{"state", state}, {"updated_at", asText(first.updatedAt + later)}});
      return all.exports->tasks().acceptExport(CloudExportJob::fromMap(values)).job->state;
    };
    QCOMPARE(heard("processing", 5s), "processing");
    // Four seconds is older than the five already stored, so the state stays as it was.
    QCOMPARE(heard("queued", 4s), "processing");
    // At the same time an ended state replaces one under way. After that even a later "processing"
    // does not bring it back, though "expired" may still follow "failed".
    QCOMPARE(heard("failed", 5s), "failed");
    QCOMPARE(heard("processing", 6s), "failed");
    QCOMPARE(heard("expired", 6s), "expired");

    Json other = first.values;
    // The selection of an export is fixed. The same id with another last day is therefore not an
    // update but a wrong reply.
    other["to_date"] = "2025-03-02";
    QCOMPARE(codeOf([&] { all.exports->tasks().acceptExport(CloudExportJob::fromMap(other)); }),
             "invalid_response");
  }

  void aDamagedRowHidesNoOther() {
    Exporter all;
    all.create(all.selection());
    // Without a second between them the two would have the same time, and which is the newest
    // would not be certain.
    all.clock.pass(1s);
    all.create(all.selection());
    const QString newest = all.tasks().at(0).id;
    // The body no longer fits the task, so this row cannot be read. It must be left out without
    // taking the good one with it.
    all.store->database().run("UPDATE cloud_export_task SET request_body = '{}' WHERE id = ?", newest);
    QCOMPARE(all.tasks().size(), 1u);
    // The page from the service brings the task back from its reply, in its old place at the
    // front.
    resultOf(all.exports->page({}));  // the service still knows it
    QCOMPARE(all.tasks().size(), 2u);
    QCOMPARE(all.tasks().at(0).id, newest);
  }
};

// The test class lives in this source file, so its moc output is included here, after the
// definition.
QTEST_MAIN(CloudExportTest)
#include "cloud_export_test.moc"
