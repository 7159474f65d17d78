// The tasks of the writing help against the service: what may leave this machine, and that the draft holds
// the user's text or the suggestion, and never neither.
#include <QtTest>

#include "cloud/synced_devices.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/writing_help/services/cloud_ai_service.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

// Drives the local task store, the service that talks to the cloud, and a simulated server through
// the life of a writing request. A task is prepared from a stored draft, submitted, refreshed
// until its suggestion is there, and then adopted, restored or cancelled. Writer supplies one
// phone with a draft and short cuts to these stages, and the tests look at the phase of the task,
// the texts still kept for it, the stored draft and the requests the server has counted. Most
// failures are made by losing, altering or refusing the next matching request.
static constexpr CloudAIStore::Consent both{true, true};
static const auto wanted = [] { return true; };

// The order of the members matters: drafts, tasks and help are built from the phone of the base,
// and draft comes last because its initialiser already uses drafts and baby.
struct Writer : SyncedDevices {
  CloudDraftStore drafts{*phone.store};
  CloudAIStore tasks{*phone.store};
  const QString baby = phone.babies().babies().at(0).baby.id;
  const std::unique_ptr<CloudAIService> help = std::make_unique<CloudAIService>(phone.store, phone.cloud);
  CloudDraft draft = begin("Today she laughed.");

  CloudDraft begin(const QString& body) { return write(drafts.openDraft(baby), body); }
  // The draft passed in carries the version the store compares with. Whoever goes on writing must
  // keep the returned draft, because a second use of the old one ends in local_version_conflict.
  CloudDraft write(const CloudDraft& draft, const QString& body) {
    return drafts.saveDraft(draft, draft.journal.edit({{"body", body}}, CloudJournal::Source::Draft));
  }
  // Read from the store and not from the member, so that a test sees what was really saved. The
  // draft must still exist.
  QString stored() { return drafts.draft(draft.journal.id)->journal.body; }

  const CloudAIModel& model() const { return service.state.writingModels.at(0); }
  // Keeps a task on the phone and sends nothing yet. The style comes back in the simulated
  // suggestion, as "gentle: " before the text.
  QString prepare(const CloudDraft& of) { return tasks.prepareAI(of, model(), "gentle", both).id; }
  // Leaves the task "queued". It works on the member draft, so a test with a second draft has to
  // call prepare itself.
  QString begun() {
    const QString id = prepare(draft);
    resultOf(help->submit(id, wanted));
    return id;
  }
  // Asks again until the suggestion has arrived. There is no limit to the loop: a task that ends
  // in another phase would keep it going.
  QString succeeded() {
    const QString id = begun();
    while (phase(id) != "succeeded") resultOf(help->refresh(id));
    return id;
  }
  QString phase(const QString& id) { return tasks.aiTask(id).phase; }
  // Which texts the phone still holds, in this order: the body to send, the original and the
  // suggestion. A request under way without an answer gives {true, true, false}, an accepted one
  // {false, true, false}, a cancelled one three times false.
  auto texts(const QString& id) {
    const auto task = tasks.aiTask(id);
    return std::array{task.requestBody.has_value(), task.original.has_value(), task.candidate.has_value()};
  }
  // Counts by the start of "METHOD path", with lost requests included. "POST /v1/ai/" covers
  // submissions as well as cancellations, so a count of 0 rules out both.
  qint64 sent(const QByteArray& start) const {
    return std::ranges::count_if(service.requests, [&](const auto& request) {
      return (request.method + ' ' + request.path.toUtf8()).startsWith(start);
    });
  }
};

class CloudAITest : public QObject {
  Q_OBJECT

 private slots:
  // Each row changes one thing in a reply that is otherwise good. Where a limit matters, the last
  // accepted value stands next to the first refused one.
  void onlyWhatWasAgreedIsRead_data() {
    QTest::addColumn<QString>("reply");
    QTest::addColumn<QString>("changes");  // merged into it
    QTest::addColumn<bool>("accepted");
    const auto add = [](const char* reply, const QString& changes, bool accepted) {
      // The name is cut at 60 characters, or a row with 18,000 of them would fill the log.
      QTest::addRow("%s %s", reply, qPrintable(changes.left(60))) << reply << changes << accepted;
    };
    const auto text = [](const char* key, int length) {
      return QString(R"({"%1": "%2"})").arg(key, QString(length, 'x'));
    };
    // A service without a model to offer is still a valid answer.
    add("models", R"({"models": []})", true);
    // One byte above the 12,000 that 4000 Chinese characters take up at three bytes each in UTF-8.
    add("models", R"({"input_max_bytes": 12001})", false);
    // One second short of a day, which is 24 · 3600 = 86,400.
    add("models", R"({"candidate_retention_seconds": 86399})", false);
    add("models", R"({"requires_per_task_consent": false})", false);
    add("model", text("model", 100), true);
    add("model", text("model", 101), false);
    add("model", text("privacy_notice", 2000), true);
    add("model", text("privacy_notice", 2001), false);
    add("model", R"({"privacy_notice": " "})", false);
    add("model", R"({"provider": "other"})", false);
    add("model", R"({"id": "Qwen"})", false);
    add("model", QString(R"({"consent_version": "%1"})").arg(QString(64, 'A')), false);
    // A key nobody expects is refused, in a model as in a job, and not passed over.
    add("model", R"({"more": 1})", false);
    add("job", R"({"more": 1})", false);
    add("job", R"({"ai_content": false})", false);
    add("job", R"({"state": "lost"})", false);
    add("job", R"({"state": "failed"})", false);  // with a suggestion
    // The latest end that is accepted for this job; one second more, in the next row, is refused.
    add("job", R"({"expires_at": "2025-03-02T00:30:01.000Z"})", true);
    add("job", R"({"expires_at": "2025-03-02T00:30:02.000Z"})", false);
    add("job", R"({"created_at": "2025-03-01T08:30:01.000"})", false);
    // The other fields stay as they were, so the text no longer agrees with the rest of the job.
    add("job", R"({"original_body": "another"})", false);
    add("job", R"({"candidate": {"body": " ", "title": ""}})", false);
    // The new candidate replaces the whole old one, so the title is missing here.
    add("job", R"({"candidate": {"body": "a"}})", false);
    add("job", QString(R"({"candidate": {"body": "%1", "title": ""}})").arg(QString(18'000, 'x')), true);
    add("job", QString(R"({"candidate": {"body": "%1", "title": ""}})").arg(QString(18'001, 'x')), false);
    add("job", QString(R"({"candidate": {"body": "a", "title": "%1"}})").arg(QString(61, 'x')), false);
  }
  // Takes a real reply of the simulated service, changes it and reads it again. The task has to
  // succeed first, because only then does the job carry a suggestion that the rows can alter.
  void onlyWhatWasAgreedIsRead() {
    QFETCH(const QString, reply);
    QFETCH(const QString, changes);
    QFETCH(const bool, accepted);
    Writer all;
    const QString id = all.succeeded();
    Json map = reply == "job"      ? resultOf(all.phone.cloud->get("/v1/ai/writing/tasks/" + id))
               : reply == "models" ? resultOf(all.phone.cloud->get("/v1/ai/writing/models"))
                                   : all.model().toMap();
    // Holds the map by reference, so the same call reads it before and after the change.
    const auto read = [&] {
      if (reply == "job") CloudAIJob::fromMap(map);
      if (reply == "models") cloudAIModels(map);
      if (reply == "model") CloudAIModel::fromMap(map);
    };
    // The unchanged reply must pass first, or a refusal further down could have another cause than
    // the change.
    QCOMPARE(codeOf(read), "");
    map.update(parseJson(changes));
    QCOMPARE(codeOf(read), accepted ? "" : "invalid_response");
  }

  // Goes through the reasons for which prepareAI refuses a draft. That nothing was kept shows at
  // the end: an unfinished task would block the next one, and yet the last good draft is accepted.
  void whatMayNotBeAskedIsNotKept() {
    Writer all;
    // Gives the code of the refusal, or an empty string if the task was accepted, which then stays
    // in the store.
    const auto refusal = [&](const CloudDraft& draft, CloudAIStore::Consent consent = both,
                             const char* style = "natural") {
      return codeOf([&] { all.tasks.prepareAI(draft, all.model(), style, consent); });
    };
    QCOMPARE(refusal(all.draft, {true, false}), "ai_consent_required");
    QCOMPARE(refusal(all.draft, {false, true}), "ai_consent_required");
    QCOMPARE(refusal(all.draft, both, "funny"), "ai_invalid_input");
    QCOMPARE(refusal(all.begin(" ")), "ai_invalid_input");
    // 4000 · 3 + 1 = 12,001 bytes. Without the "x" the same text is accepted below, so the limit
    // counts bytes and not characters.
    QCOMPARE(refusal(all.begin(QString(4000, u'字') + "x")), "ai_invalid_input");
    // The version is still the right one and only the text differs, so comparing versions alone
    // would not notice it.
    CloudDraft changed = all.draft;
    changed.journal.body = "not what is stored";
    QCOMPARE(refusal(changed), "local_version_conflict");
    // This baby has been created on the phone but not yet synced.
    const auto created = all.phone.babies().createBaby({.name = "Lou", .gender = "girl"});
    QCOMPARE(refusal(all.write(all.drafts.openDraft(created.baby.id), "a")), "baby_setup_pending");
    // The draft is opened while its entry still exists, and the entry is deleted afterwards.
    const QString entry = all.phone.write("published").desired.id;
    const auto edited = all.drafts.openDraft({}, {.entryId = entry});
    all.phone.store->setDeleted(entry, true, 1);
    QCOMPARE(refusal(edited), "read_only");
    QCOMPARE(all.sent("POST /v1/ai/"), 0);

    QCOMPARE(refusal(all.begin(QString(4000, u'字'))), "");
    // A different draft makes no difference: the task accepted just before is unfinished, and a
    // second one has to wait.
    QCOMPARE(refusal(all.draft), "ai_task_active");
  }

  // Consent belongs to the terms shown when the task was prepared, and it does not outlive the
  // page or the day. A refused submission leaves the task "pending", except after 24 hours, when
  // it turns to "cancelling".
  void onlyWhatTheUserHasAgreedToIsSent() {
    Writer all;
    const QString id = all.prepare(all.draft);
    QCOMPARE(codeOf(all.help->submit(id, [] { return false; })), "session_changed");  // the page has gone
    // Changed after the task was prepared, so the notice the user agreed to is no longer the one
    // in force.
    all.service.state.writingModels[0].privacyNotice = "It is kept for ever.";
    QCOMPARE(codeOf(all.help->submit(id, wanted)), "ai_consent_changed");
    QCOMPARE(all.sent("POST /v1/ai/"), 0);
    QCOMPARE(all.phase(id), "pending");

    all.clock.pass(24h);
    QCOMPARE(codeOf(all.help->submit(id, wanted)), "ai_cancelled");
    QCOMPARE(all.phase(id), "cancelling");
    // Still 0: the expired text was not sent, and neither was a cancellation.
    QCOMPARE(all.sent("POST /v1/ai/"), 0);
  }

  // The phone cannot tell a lost request from a lost reply, so it sends the same task again under
  // the same id, and the service must not make two of it.
  void aRequestIsDoneOnceWhateverIsLost() {
    Writer all;
    const QString id = all.prepare(all.draft);
    all.service.next("POST /v1/ai/").loseRequest();
    QCOMPARE(codeOf(all.help->submit(id, wanted)), "network_unavailable");
    QCOMPARE(codeOf(all.help->refresh(id)), "");  // it has not arrived
    QCOMPARE(all.phase(id), "pending");
    // This time the service has the task and only the phone does not know it.
    all.service.next("POST /v1/ai/").loseReply();
    QCOMPARE(codeOf(all.help->submit(id, wanted)), "network_unavailable");
    // The body is kept as long as the outcome is open, or the request could not be repeated.
    QCOMPARE(all.texts(id), (std::array{true, true, false}));
    QCOMPARE(codeOf(all.help->submit(id, wanted)), "");
    QCOMPARE(all.phase(id), "queued");
    // Once the service has confirmed the task, the body goes and the original stays for a later
    // restoration.
    QCOMPARE(all.texts(id), (std::array{false, true, false}));
    QCOMPARE(codeOf(all.help->submit(id, wanted)), "");  // nothing to do any more
    // One lost request, one lost reply and one that went through; the fourth submit sent nothing.
    QCOMPARE(all.sent("POST /v1/ai/"), 3);
    QCOMPARE(all.service.state.writings.size(), 1u);
  }

  void aSuggestionGoesIntoTheDraftAndOutAgain() {
    Writer all;
    const QString own = all.draft.journal.body, id = all.succeeded();
    QCOMPARE(all.stored(), own);
    // The last argument is asked before anything is written. The adoption below works with the
    // same draft version, so this refusal changed nothing.
    QCOMPARE(codeOf([&] { all.tasks.adoptAI(id, all.draft, [] { return false; }); }), "session_changed");
    const CloudDraft adopted = all.tasks.adoptAI(id, all.draft, wanted);
    QCOMPARE(adopted.draftVersion, all.draft.draftVersion + 1);
    QCOMPARE(adopted, *all.drafts.draft(all.draft.journal.id));
    QCOMPARE(adopted.journal.body, "gentle: " + own);
    // The label depends on the text it is given: the adopted suggestion counts as adopted, any
    // other text, such as the original below, as changed or restored.
    QCOMPARE(adopted.journal.aiWriting->label(adopted.journal.body), "AI 辅助 · 已采用建议稿");
    QCOMPARE(codeOf(all.help->cancel(id)), "");  // too late, and no word of it to the service
    QCOMPARE(all.phase(id), "adopted");
    // The one request is the submission.
    QCOMPARE(all.sent("POST /v1/ai/"), 1);

    const CloudDraft restored = all.tasks.restoreAIOriginal(id, adopted, wanted);
    QCOMPARE(restored.journal.body, own);
    QCOMPARE(restored.journal.aiWriting->label(own), "曾使用 AI 辅助 · 文字已修改或恢复");
    // The draft holds the original again, so there is no adopted suggestion left to take back.
    QCOMPARE(codeOf([&] { all.tasks.restoreAIOriginal(id, restored, wanted); }), "ai_source_changed");
    // The helpers drafts and tasks were built on the store the Writer began with, so the text is
    // read through phone.store from here on.
    all.phone.kill();
    QCOMPARE(all.phone.store->drafts().at(0)->journal.body, own);
  }

  // Each event happens between the arrival of the suggestion and its adoption.
  void whatTheUserHasWrittenSinceStays_data() {
    QTest::addColumn<std::function<void(Writer&, const QString&)>>("event");
    QTest::addColumn<QString>("code");
    const auto add = [](const char* name, const char* code,
                        std::function<void(Writer&, const QString&)> event) {
      QTest::newRow(name) << event << code;
    };
    // The result of the write is dropped, so all.draft keeps the old version, as a second window
    // would.
    add("edited in another window", "local_version_conflict",
        [](Writer& all, const QString&) { all.write(all.draft, "mine"); });
    // Here all.draft moves on with the edit. The version fits, but the text is no longer the one
    // the suggestion was made from.
    add("edited here", "ai_source_changed",
        [](Writer& all, const QString&) { all.draft = all.write(all.draft, "mine"); });
    add("given up", "ai_source_changed", [](Writer& all, const QString& id) { all.tasks.cancelAI(id); });
    add("expired", "ai_source_changed", [](Writer& all, const QString&) { all.clock.pass(24h); });
  }
  void whatTheUserHasWrittenSinceStays() {
    QFETCH(std::function<void(Writer&, const QString&)>, event);
    QFETCH(const QString, code);
    Writer all;
    const QString id = all.succeeded();
    event(all, id);
    // Taken after the event, so that the comparison covers the user's own edit too.
    const auto before = *all.drafts.draft(all.draft.journal.id);
    QCOMPARE(codeOf([&] { all.tasks.adoptAI(id, all.draft, wanted); }), code);
    QCOMPARE(*all.drafts.draft(all.draft.journal.id), before);
  }

  void lateOrWrongNewsChangeNothing() {
    Writer all;
    const QString id = all.begun();
    // Kept for later, to arrive when the task has long moved on.
    const auto first = resultOf(aiJob(*all.phone.cloud, id));  // "queued"
    // The new values have a proper form but belong to another request, so they must be compared
    // with the task itself. The change applies to one reply and is set up anew in each round.
    for (const char* key : {"input_hash", "source_id", "model"}) {
      all.service.next("GET /v1/ai/writing/tasks/").change([&](Json& reply) {
        if (reply[key].is_object())
          reply[key]["privacy_notice"] = "another";
        else
          reply[key] = key == QString("source_id") ? newCloudID() : QString(64, 'b');
      });
      QCOMPARE(codeOf(all.help->refresh(id)), "invalid_response");
      QCOMPARE(all.phase(id), "queued");
    }
    while (all.phase(id) != "succeeded") resultOf(all.help->refresh(id));
    // An older state must not take a finished task back to "queued".
    all.tasks.acceptAI(id, first);
    QCOMPARE(all.phase(id), "succeeded");
    // Fetched before the cancellation and delivered after it. The suggestion in it must not bring
    // back the texts that cancelAI has removed.
    const auto last = resultOf(aiJob(*all.phone.cloud, id));
    all.tasks.cancelAI(id);
    all.tasks.acceptAI(id, last);
    QCOMPARE(all.phase(id), "cancelling");
    QCOMPARE(all.texts(id), (std::array{false, false, false}));
  }

  // A cancellation without an answer, an expired task, one whose draft was published, one whose entry was
  // erased: none of them has a page any more.
  void nothingThatWasGivenUpIsInTheWayForEver() {
    Writer all;
    const QString lost = all.begun();
    // The cancellation never reaches the service. On the phone the task stays "cancelling" and
    // goes on blocking others until endCancelled has got an answer.
    all.service.next("POST /v1/ai/writing/tasks/").loseRequest();
    QCOMPARE(codeOf(all.help->cancel(lost)), "network_unavailable");
    const auto other = all.begin("another");
    QCOMPARE(codeOf([&] { all.prepare(other); }), "ai_task_active");
    QCOMPARE(codeOf(all.help->endCancelled()), "");
    QCOMPARE(all.phase(lost), "cancelled");
    QVERIFY(all.service.state.writings.at(lost).body.isEmpty());

    // Never submitted, so this one exists on the phone alone.
    const QString expired = all.prepare(other);
    all.clock.pass(24h);
    QCOMPARE(codeOf(all.help->endCancelled()), "");
    QCOMPARE(all.phase(expired), "cancelled");

    const QString published = all.begun();
    QCOMPARE(codeOf(all.help->endCancelled()), "");
    QCOMPARE(all.phase(published), "queued");  // the user is still waiting for it
    // Takes away the draft as publishing does, without going through a publication. The task has
    // lost what it was for, and the next endCancelled ends it.
    all.phone.store->database().run("DELETE FROM cloud_draft WHERE id = ?", all.draft.journal.id);
    QCOMPARE(codeOf(all.help->endCancelled()), "");
    QCOMPARE(all.phase(published), "cancelled");

    const QString erased = all.prepare(other);
    // The erasure has to be committed before endCancelled looks for tasks without a draft.
    Transaction transaction(all.phone.store->database());
    CloudErasureStore(*all.phone.store).purge(other.journal.id);
    transaction.commit();
    QCOMPARE(codeOf(all.help->endCancelled()), "");
    QCOMPARE(all.phase(erased), "cancelled");
    // No task is left that would answer this with ai_task_active.
    QCOMPARE(codeOf([&] { all.prepare(all.begin("at last")); }), "");
  }

  // Two tasks wait for their cancellation at once, and an error with the first must neither hide
  // itself nor stop the second.
  void oneThatCannotBeEndedKeepsNoOtherFromIt() {
    Writer all;
    const QString first = all.begun();
    all.service.next("POST /v1/ai/writing/tasks/").loseRequest();
    QCOMPARE(codeOf(all.help->cancel(first)), "network_unavailable");
    // The store allows one unfinished task at a time, so the first is set aside by hand to make
    // room for the second, and both are put back to "cancelling" afterwards.
    all.phone.store->database().run("UPDATE cloud_ai_task SET phase = 'cancelled'");
    all.service.state.writings.clear();
    const QString second = all.begun();
    all.tasks.cancelAI(second);
    all.phone.store->database().run("UPDATE cloud_ai_task SET phase = 'cancelling'");
    // Meets the first cancellation alone. The error is reported in the end, but the second task is
    // ended all the same.
    all.service.next("POST /v1/ai/writing/tasks/").refuse(409, "server_error");
    QCOMPARE(codeOf(all.help->endCancelled()), "server_error");
    QCOMPARE(all.phase(first), "cancelling");
    QCOMPARE(all.phase(second), "cancelled");

    // The same again with an answer that does arrive but names a state that cannot be read.
    all.phone.store->database().run("UPDATE cloud_ai_task SET phase = 'cancelling'");
    all.service.next("POST /v1/ai/writing/tasks/").change([](Json& reply) { reply["state"] = "gone"; });
    QCOMPARE(codeOf(all.help->endCancelled()), "invalid_response");
    QCOMPARE(all.phase(first), "cancelling");
    QCOMPARE(all.phase(second), "cancelled");
  }
};

QTEST_MAIN(CloudAITest)
#include "cloud_ai_test.moc"
