/*
 * Sends requests through the app's CloudApi to a CloudService and compares the answers and
 * refusals. Tests that need a service build a Setting, which signs an account in, gives it a baby
 * and offers helpers that make the requests. The helpers return a refusal as a text such as "404
 * not_found", so it is compared just like an answer. When a Setting goes, it also compares the
 * complaints that the service has gathered, so a test that provokes some must name them before it
 * ends.
 */
#include <QtTest>

#include "cloud/test_device.h"
#include "features/account/providers/cloud_providers.h"
#include "features/care_sync/services/cloud_care_api.h"
#include "features/cloud_workspace/models/cloud_erasure.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// The rules of the test service that no feature is tried against directly: what it refuses, and in which
// order.
class TestServiceTest : public QObject {
  Q_OBJECT

  struct Setting {
    // Members are built from the top down: the clock is set before the app and the service start,
    // and the session needs the service.
    TestClock clock{"2025-03-01T08:30"};
    TestApp app;
    CloudService service;
    CloudSession session = service.signIn("a@b.example");
    std::shared_ptr<CloudApi> api;
    const QString baby = newCloudID();

    Setting() {
      goOnline(service);
      api = read(cloudApiProvider);
      // The baby is put straight into the state, without a request, and belongs to the account
      // whose session the helpers use.
      service.state.babies[baby] = {
          .id = baby, .ownerId = session.accountId, .name = "Mimi", .gender = "girl", .version = 1};
    }
    // With the list left empty, a test fails when the service has complained of anything, even if
    // its own comparisons passed.
    ~Setting() { QCOMPARE(service.complaints(), complaints); }
    QStringList complaints;

    // What the service answers, or the status and code of its refusal.
    Json ask(CloudCall call) const {
      // The helper's own session replaces whatever the call brought, so a request for another
      // account has to go to api directly.
      call.session = session;
      try {
        return resultOf(api->request(call));
      } catch (const CloudFailure& failure) {
        // A failure without a status is written as 0: a lost reply becomes "0
        // network_unavailable".
        return QString("%1 %2").arg(failure.status.value_or(0)).arg(failure.code);
      }
    }
    Json get(const QString& path, const CloudQuery& query = {}) const {
      return ask({.method = "GET", .path = path, .query = query});
    }
    // The key comes from the write, so sending the same CloudWrite twice is one request repeated,
    // while a second save() with the same values is a new one.
    Json send(const CloudWrite& write) const {
      return ask({.method = write.method, .path = write.path, .body = write.body.toUtf8(), .key = write.key});
    }
    // The version is the one the writer believes to be current; 0 stands for an entry that does
    // not exist yet.
    CloudWrite save(const QString& id, qint64 version, const QString& body = "a day") const {
      CloudJournal entry{.id = id,
                         .authorId = session.accountId,
                         .babyId = baby,
                         .kind = "baby",
                         .body = body,
                         .eventDate = "2025-03-01",
                         .timezoneName = "UTC"};
      Json content = entry.content();
      content["base_version"] = version;
      return CloudWrite::make("PUT", "/v1/journal/" + id, content);
    }
    CloudWrite move(const QString& id, const QString& operation, qint64 version) const {
      return CloudWrite::make("POST", "/v1/journal/" + id + '/' + operation, {{"base_version", version}});
    }
    // Asks what became of an earlier write, which is named by its key and digest. The settle
    // request itself carries no key.
    Json settle(const QString& id, const CloudWrite& write, const QString& operation = "save") const {
      return ask(
          {.method = "POST",
           .path = "/v1/journal/" + id + "/settle",
           .body = writeJson({{"key", write.key}, {"request_hash", write.digest()}, {"operation", operation}})
                       .toUtf8()});
    }
    CloudSyncPage changes(const std::optional<QString>& cursor = {}) const {
      const Json reply = get("/v1/sync", cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery());
      return CloudSyncPage::fromMap(reply, session.accountId, cursor);
    }
  };

 private slots:
  // Several of these requests break two rules at once, and the code in the answer shows which rule
  // is looked at first.
  void anEntryIsRefusedForTheFirstReasonThatHolds() {
    const Setting all;
    const QString id = newCloudID();
    // Version 1 of an unknown id is a missing entry, not a conflict.
    QCOMPARE(all.send(all.save(id, 1)), Json("404 not_found"));
    const CloudWrite first = all.save(id, 0);
    QCOMPARE(all.send(first)["version"], Json(1));
    QCOMPARE(all.send(first)["version"], Json(1));  // the same request: nothing more is done
    QCOMPARE(all.send(all.save(id, 0)), Json("409 version_conflict"));
    // The entry is at version 1 and not in the trash, so both the state and the version 7 are
    // wrong; the state wins. Moving it to the trash would change the state, so there the version
    // decides.
    QCOMPARE(all.send(all.move(id, "restore", 7)), Json("409 state_unchanged"));
    QCOMPARE(all.send(all.move(id, "trash", 7)), Json("409 version_conflict"));
    QCOMPARE(all.send(all.move(id, "trash", 1))["version"], Json(2));
    // The entry is now at version 2, so 7 is wrong as well, but the trash is named first.
    QCOMPARE(all.send(all.save(id, 7)), Json("409 record_in_trash"));
    // The refused save left the version at 2, and an entry in the trash can still be read.
    QCOMPARE(all.get("/v1/journal/" + id)["version"], Json(2));
    QCOMPARE(all.send(all.move(id, "restore", 2))["version"], Json(3));

    // The preview hands out the version and the token that the confirmation must send back. Asking
    // for it starts nothing, as the 404 for the erasure shows.
    const auto preview = CloudErasurePreview::fromMap(all.get("/v1/journal/" + id + "/erasure-preview"), id);
    QCOMPARE(all.get("/v1/journal/" + id + "/erasure"), Json("404 not_found"));
    const Json confirmation = {{"base_version", preview.baseVersion},
                               {"confirmation_token", preview.confirmationToken},
                               {"confirm", true}};
    all.send(CloudWrite::make("POST", "/v1/journal/" + id + "/erase", confirmation));
    // Once erased, the entry answers 410 whatever the version, and even for settling a write that
    // was done.
    QCOMPARE(all.send(all.save(id, 7)), Json("410 record_erased"));
    QCOMPARE(all.settle(id, first), Json("410 record_erased"));
    // The entry stays in the list of changes as a purge, which tells other devices to drop their
    // copy.
    QVERIFY(all.changes().changes.at(0).purge);
  }

  void aWriteIsSettledAsItWasDoneOrNeverDone() {
    Setting all;
    const QString id = newCloudID();
    // The versions 0, 1 and 2 follow each other: the first write is answered, the second is done
    // but its reply is lost, and the third is not sent before it is settled.
    const CloudWrite first = all.save(id, 0, "first"), second = all.save(id, 1, "second"),
                     lost = all.save(id, 2, "lost");
    all.send(first);
    all.service.next("PUT").loseReply();
    QCOMPARE(all.send(second), Json("0 network_unavailable"));
    // Settling gives the entry as that write left it, "first", although the second write has
    // replaced it since.
    QCOMPARE(all.settle(id, first)["entry"]["body"], Json("first"));
    QCOMPARE(all.settle(id, second)["entry"]["body"], Json("second"));
    // Settling a write that never arrived cancels it. Should it arrive late it is refused,
    // although its base version 2 would fit.
    QCOMPARE(all.settle(id, lost)["state"], Json("cancelled"));
    QCOMPARE(all.send(lost), Json("409 write_cancelled"));
    QCOMPARE(all.settle(id, lost)["entry"], Json());
  }

  void eachEntryAppearsOnceAtItsLatestChange() {
    Setting all;
    for (int i = 0; i < 150; i++) all.service.writeEntry("a@b.example", QString::number(i));
    const auto first = all.changes();
    QVERIFY(first.hasMore);
    // This entry was already delivered on the first page, so it has to come once more.
    all.service.changeEntry(first.changes[0].entryId, {{"body", "anew"}});
    const auto rest = all.changes(first.cursor);
    // The first page took 100 of the 150 entries. The other 50 and the changed one, which moves
    // behind them, make 51.
    QCOMPARE(rest.changes.size(), 51u);
    QCOMPARE(rest.changes.back().entry->body, "anew");
    QVERIFY(all.changes(rest.cursor).changes.empty());
  }

  void aRestoredServiceStartsANewHistory() {
    Setting all;
    const QString id = all.service.writeEntry("a@b.example", "kept").id;
    // This is a copy of the state with one entry. The cursor and the snapshot below are made after
    // it, so the restored service must refuse both.
    const ServiceState backup = all.service.state;
    all.service.writeEntry("a@b.example", "lost");
    const QString cursor = all.changes().cursor, snapshot = newCloudID();
    const auto start = CloudWrite::make("POST", "/v1/sync/snapshots", {{"snapshot_id", snapshot}});
    QCOMPARE(all.send(start)["total"], Json(2));
    QCOMPARE(all.get("/v1/sync/snapshots/" + snapshot, {{"after", "0"}})["changes"].size(), 2u);
    all.service.restore(backup);
    QCOMPARE(all.get("/v1/sync/status")["restore_generation"], Json(2));
    QCOMPARE(all.get("/v1/sync", {{"cursor", cursor}}), Json("409 cursor_reset_required"));
    QCOMPARE(all.get("/v1/sync/snapshots/" + snapshot, {{"after", "0"}}), Json("410 snapshot_expired"));
    const auto left = all.changes();
    QCOMPARE(left.changes.size(), 1u);
    QCOMPARE(left.changes[0].entryId, id);
    // The sequence does not go back with the data, so a new position cannot be mistaken for one
    // handed out before the restore.
    QVERIFY(CloudSyncPage::sequence(left.cursor, all.session.accountId) >
            CloudSyncPage::sequence(cursor, all.session.accountId));
  }

  void aFamilyReadsWhatIsSharedWithIt() {
    Setting all;
    const CloudSession other = all.service.signIn("c@d.example");
    const QString family = newCloudID(), id = all.service.writeEntry("a@b.example", "ours").id;
    all.service.state.families[family] = {all.baby, {all.session.accountId, other.accountId}};
    const auto read = [&] {
      // all.ask() would put in the first account's session, so this goes to the api with the other
      // one.
      const auto answer = resultOf(all.api->request({.method = "GET", .path = "/v1/sync", .session = other}));
      return CloudSyncPage::fromMap(answer, other.accountId, {}).changes;
    };
    // Being in the family is not enough: the entry itself must name it.
    QVERIFY(read().empty());
    all.service.changeEntry(id, {{"family_id", family}});
    QCOMPARE(read().at(0).entry->body, "ours");
    all.service.changeEntry(id, {{"family_id", nullptr}});
    // An entry that is no longer shared comes as a change without content. It is not a purge,
    // since its author still has it.
    QVERIFY(!read().at(0).entry && !read().at(0).purge);
  }

  void careRecordsKeepTheirLastContentWhenDeleted() {
    Setting all;
    const QString id = newCloudID();
    // A deletion is sent with another time, and below with an empty payload, so the answer shows
    // whether the stored content or the sent one was kept.
    const auto save = [&](const Json& payload, qint64 version, bool deleted = false) {
      return all.send(
          CloudWrite::make("PUT", "/v1/care-records/" + id,
                           {{"baby_id", all.baby},
                            {"kind", "feeding"},
                            {"record_time", deleted ? "2025-03-02T00:00:00Z" : "2025-03-01T00:00:00Z"},
                            {"payload", payload},
                            {"base_version", version},
                            {"deleted", deleted}}));
    };
    const Json milk = {{"type", "formula"}, {"amount_ml", 90}};
    QCOMPARE(save({{"type", "tea"}}, 0), Json("400 invalid_care_payload"));
    QCOMPARE(save(milk, 0)["version"], Json(1));
    // Each call makes a write with a key of its own, so this is a second creation and not a repeat
    // of the first.
    QCOMPARE(save(milk, 0), Json("409 version_conflict"));
    const Json deleted = save(Json::object(), 1, true);
    QCOMPARE(deleted["payload"], milk);
    QCOMPARE(deleted["record_time"], Json("2025-03-01T00:00:00.000Z"));
    // Version 2 is the current one, but a deleted record cannot be brought back by saving it.
    QCOMPARE(save(milk, 2), Json("409 care_record_deleted"));
    // The deleted record stays in the list, so a device that reads the list learns of the
    // deletion.
    QCOMPARE(all.get("/v1/care-records")["records"], Json::array({deleted}));
    // Even when the service no longer holds the record, it answers 410 for the id and not 404.
    all.service.forget(id);
    QCOMPARE(all.get("/v1/care-records/" + id), Json("410 care_record_deleted"));
  }

  void theListOfCareRecordsComesInPages() {
    Setting all;
    // The character takes three bytes in UTF-8, so each note is 1500 bytes, and a page of some 830
    // records holds more than a megabyte.
    const Json note = {{"type", "formula"}, {"note", QString(500, QChar(0x5976))}};
    for (int i = 0; i < 2500; i++) {
      const QString id = newCloudID();
      // Records are put straight into the state, which saves 2500 requests.
      all.service.state.careRecords[id] = {.id = id,
                                           .accountId = all.session.accountId,
                                           .babyId = all.baby,
                                           .kind = "feeding",
                                           .payload = note,
                                           .version = 1};
    }
    // The set counts an id once, so 2500 means that no record was skipped between two pages.
    std::set<QString> seen;
    std::optional<QString> cursor;
    int pages = 0;
    CloudSignIn cloud(all.api, all.session, [] { return true; });
    do {
      const auto page = resultOf(careRecords(cloud, cursor));
      for (const auto& record : page.records) seen.insert(record->id);
      cursor = page.nextCursor;
      pages++;
    } while (cursor);
    QCOMPARE(seen.size(), 2500u);
    QCOMPARE(pages, 3);
  }

  void aFaultyProgramIsComplainedOf() {
    Setting all;
    const QString id = newCloudID(), path = "/v1/journal/" + id;
    const CloudWrite write = all.save(id, 0);
    // A write without a key is refused before anything is stored, so the same write with its key
    // can still create the entry below.
    QCOMPARE(all.ask({.method = "PUT", .path = path, .body = write.body.toUtf8()}),
             Json("400 invalid_request"));
    all.send(write);
    CloudWrite other = all.save(id, 1);
    // Another body under a key that was already used is refused, and the entry stays at version 1.
    other.key = write.key;
    QCOMPARE(all.send(other), Json("409 idempotency_key_reused"));

    const auto again = all.api->write(all.session, write);  // that is what a write's key is for
    // Both writes are started before either is waited for, so the service sees the second during
    // the first.
    const auto atOnce = all.api->write(all.session, all.save(id, 1));
    QTRY_VERIFY(again.done() && atOnce.done());

    // Without sessions each request gets a 401. The loop repeats one until the fourth complaint,
    // which is about going on after the refusal.
    all.service.state.sessions.clear();
    while (all.service.complaints().size() < 4) QCOMPARE(all.get("/v1/me"), Json("401 session_expired"));
    // These stand in the order in which they were provoked, ready for the destructor of Setting.
    all.complaints = {"PUT " + path + " without a key", "PUT " + path + " under the key of another request",
                      "PUT " + path + " during another write of the same record",
                      "GET /v1/me after its session was refused"};
  }

  void aKilledDeviceGoesOnFromItsDisk() {
    Setting all;
    TestDevice device(all.service);
    // This opener belongs to the process that is killed. It can still be used afterwards, but what
    // it then writes must not reach the disk of the restarted device.
    const auto before = device.opener();
    before().run("INSERT INTO cloud_sync_scope VALUES ('kept', '', '', '', 0, 0, 0, '', '', 0, '', '')");
    device.kill();
    before().run("INSERT INTO cloud_sync_scope VALUES ('late', '', '', '', 0, 0, 0, '', '', 0, '', '')");
    const auto count = "SELECT count(*) FROM cloud_sync_scope";
    QCOMPARE(before().read<int>(count), 2);
    // A new opener finds 'kept' and not 'late', while the old one above sees both.
    QCOMPARE(device.opener()().read<int>(count), 1);
  }
};

QTEST_MAIN(TestServiceTest)
#include "test_service_test.moc"
