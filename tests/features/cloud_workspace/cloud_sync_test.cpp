/*
 * Checks cloud sync case by case, each with a simulated service that can be told to refuse, delay
 * or lose the next request of a kind. The first tests drive single passes on a phone and a laptop
 * and look at their stores, the service's state and the requests it got. The later ones start the
 * program's own providers in a TestApp, to see how a run copes with the program ending, a
 * sign-out, changed settings and failures. There the test clock decides when a delayed answer
 * comes, so what is checked before it moves happens without that answer.
 */
#include <QtTest>

#include "cloud/synced_devices.h"
#include "cloud/test_account.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"
#include "support/job_result.h"
#include "support/test_app.h"

using namespace std::chrono_literals;

// Matches the start of "METHOD path", so "PUT" counts all writes and "GET /v1/me" would also count
// a longer path that begins like this. The list grows until a test clears it, which is why several
// tests do so right before the step they count.
static qsizetype requests(const CloudService& service, const QByteArray& start) {
  return std::ranges::count_if(service.requests, [&](const auto& request) {
    return (request.method + ' ' + request.path.toUtf8()).startsWith(start);
  });
}

class CloudSyncTest : public QObject {
  Q_OBJECT

 private slots:
  void whatOneWritesTheOtherReads() {
    SyncedDevices all;
    const QString id = all.phone.write("first").desired.id;
    all.sync(all.phone);
    all.sync(all.laptop);
    QCOMPARE(all.laptop.get(id)->desired.body, "first");
    all.laptop.write("second", id);
    all.sync(all.laptop);
    all.sync(all.phone);
    QCOMPARE(all.phone.get(id)->desired, all.laptop.get(id)->desired);
    // Both machines trash the entry before either has synced. The laptop then meets a deletion it
    // has made itself, and must not report it as a conflict.
    for (const auto* device : {&all.phone, &all.laptop})  // both: there is nothing to choose between
      device->store->setDeleted(id, true, device->get(id)->localRevision);
    all.sync(all.phone);
    all.sync(all.laptop);
    QCOMPARE(all.laptop.get(id)->desired, all.phone.get(id)->desired);
    QVERIFY(all.laptop.get(id)->desired.deletedAt && !all.laptop.get(id)->conflict);
  }

  void aPassEndsAtItsLimits() {
    SyncedDevices all;
    for (int i = 0; i < 60; ++i) all.phone.write(QString::number(i));
    // One pass sends 50 of the 60 entries and reports "more" to ask for another; the second sends
    // the remaining 10 and ends with an empty outcome.
    QCOMPARE(all.pass(all.phone), "more");
    QCOMPARE(all.service.state.entries.size(), 50u);
    QCOMPARE(all.pass(all.phone), "");
    QCOMPARE(all.service.state.entries.size(), 60u);

    all.service.requests.clear();
    // Two passes on the same machine at the same time: the second joins the first, so the account
    // is asked for once and not twice.
    const SyncPass first(all.phone), joining(all.phone);
    while (!first.outcome || !joining.outcome) all.turn();
    QCOMPARE(requests(all.service, "GET /v1/me"), 1);
    QCOMPARE(requests(all.service, "PUT"), 0);
  }

  void aRefusedEntryIsKept_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QByteArray>("code");
    QTest::addColumn<QString>("outcome");
    QTest::addColumn<QString>("blocked");
    // The outcome is what the pass reports; blocked is the reason kept on the entry. An empty
    // outcome with a reason means that one refused entry does not fail the whole pass.
    const auto add = [](int status, const char* code, const char* outcome, const char* blocked = "") {
      QTest::addRow("%d %s", status, code) << status << QByteArray(code) << outcome << blocked;
    };
    add(400, "invalid_record", "", "invalid_record");
    add(403, "forbidden", "", "access_revoked");
    add(403, "server_error", "", "server_error");     // without a reason: not from the service
    add(404, "record_erased", "", "access_revoked");  // no erasure: that would be 410
    add(409, "write_cancelled", "");                  // sent anew
    add(409, "something_else", "", "something_else");
    add(413, "record_too_large", "", "record_too_large");
    add(429, "rate_limited", "");  // sent again after a moment
    // This ends the pass but does not block the entry, so the sync that follows delivers it.
    add(500, "server_error", "server_error");
  }
  void aRefusedEntryIsKept() {
    QFETCH(int, status);
    QFETCH(QByteArray, code);
    QFETCH(QString, outcome);
    QFETCH(QString, blocked);
    SyncedDevices all;
    const QString id = all.phone.write("kept").desired.id;
    all.service.next("PUT /v1/journal").refuse(status, code);
    QCOMPARE(all.pass(all.phone), outcome);
    QCOMPARE(all.phone.get(id)->blocked.value_or(""), blocked);
    QCOMPARE(all.phone.get(id)->desired.body, "kept");
    QCOMPARE(all.phone.store->status().lastError.value_or(""), outcome);
    // The refusal was for one request, so a second attempt would succeed. An entry that is still
    // absent from the service was therefore held back by its block, not refused again.
    all.sync(all.phone);
    QCOMPARE(all.service.state.entries.contains(id), blocked.isEmpty());
  }

  void aRefusedBabyCanBeCorrected() {
    SyncedDevices all;
    const auto baby = all.phone.babies().createBaby({.name = "Lanlan", .gender = "girl"}).baby;
    // This entry belongs with the baby that the service does not have yet. It has to wait on the
    // phone until the baby is accepted, hence the 0 entries below.
    all.phone.write("waits");
    for (int i = 0; i < 2; ++i) {
      // One refusal is set up per round. Were the baby sent again by the second pass, it would be
      // accepted and the outcome would no longer be pending.
      all.service.next("POST /v1/babies").refuse(400, "invalid_baby");
      QCOMPARE(all.pass(all.phone), "baby_setup_pending");
      QCOMPARE(all.pass(all.phone), "baby_setup_pending");  // it is not sent again by itself
      QCOMPARE(all.service.state.entries.size(), 0u);
      // Asking for a retry is what makes the second round send the baby again. After that round
      // the correction below takes its place, and the edit alone is enough to have it sent.
      if (i == 0) all.phone.babies().retryBaby(baby.id);
    }
    all.phone.babies().editBaby(baby, {.name = "Lan", .gender = "girl"});
    all.sync(all.phone);
    QCOMPARE(all.service.state.babies.at(baby.id).name, "Lan");
    QCOMPARE(all.service.state.entries.size(), 1u);
  }

  void aBabyThatTwoHaveEdited_data() {
    QTest::addColumn<bool>("keepLocal");
    QTest::newRow("local") << true;
    QTest::newRow("cloud") << false;
  }
  void aBabyThatTwoHaveEdited() {
    QFETCH(bool, keepLocal);
    SyncedDevices all;
    const auto shown = all.phone.babies().babies().at(0).baby;
    // Both edits start from the same version of the baby. The phone syncs first and wins the
    // version, so the laptop's edit is the one that ends in a conflict.
    all.phone.babies().editBaby(shown, {.name = "phone", .gender = "girl", .birthDate = "2025-02-01"});
    all.laptop.babies().editBaby(shown, {.name = "laptop", .gender = "girl"});
    // Gives the code of the failure, or an empty string if the edit was taken.
    const auto codeOfEdit = [&](const CloudBaby& seen, const CloudBabyInput& input) -> QString {
      try {
        all.laptop.babies().editBaby(seen, input);
        return "";
      } catch (const CloudFailure& failure) {
        return failure.code;
      }
    };
    const auto current = [&] { return all.laptop.babies().babies().at(0); };
    QCOMPARE(codeOfEdit(current().baby, {.name = "again", .gender = "girl"}), "baby_edit_pending");
    all.sync(all.phone);
    all.sync(all.laptop);
    QCOMPARE(current().error, "version_conflict");
    // A conflict does not free the way for a new edit: the one that is pending has to be resolved
    // first.
    QCOMPARE(codeOfEdit(current().baby, {.name = "again", .gender = "girl"}), "baby_edit_pending");

    // The choice is made against the service's current baby. Keeping the local side still takes a
    // sync to bring "laptop" there, while the other side gives up that name for "phone".
    all.laptop.babies().resolveBabyEdit(current(), all.service.state.babies.at(shown.id), keepLocal);
    all.sync(all.laptop);
    QCOMPARE(current().baby, all.service.state.babies.at(shown.id));
    QCOMPARE(current().baby.name, keepLocal ? "laptop" : "phone");
    // shown is the version from before both edits, so an edit based on it is refused even though
    // nothing is pending now.
    QCOMPARE(codeOfEdit(shown, {.name = "late", .gender = "girl"}), "local_version_conflict");
    QCOMPARE(codeOfEdit(current().baby, {.name = " ", .gender = "girl"}), "invalid_baby");
    QCOMPARE(codeOfEdit(current().baby, {.name = "a", .gender = "girl", .birthDate = "2025-03-03"}),
             "future_birth_date");
  }

  void whatWasErasedIsNeverSent() {
    SyncedDevices all;
    const QString id = all.phone.write("first").desired.id;
    all.sync(all.phone);
    // This text is still unsent when the entry is erased from the other machine. Sending it would
    // bring back what was erased.
    all.phone.write("second", id);
    const auto& laptop = all.laptop;
    auto preview = resultOf(journalErasurePreview(*laptop.cloud, id));
    QCOMPARE(resultOf(eraseJournal(*laptop.cloud, preview)).entryId, id);
    // A preview is a confirmation with a time limit: one that expires at this very moment is
    // refused.
    preview.expiresAt = Instant::now();
    QCOMPARE(codeOf(eraseJournal(*laptop.cloud, preview)), "invalid_erasure_confirmation");
    // The first text was sent with a PUT of its own, which must not be counted below.
    all.service.requests.clear();
    all.sync(all.phone);
    // The phone drops the entry together with its unsent change.
    QVERIFY(!all.phone.get(id));
    QCOMPARE(requests(all.service, "PUT"), 0);
  }

  // A write of the mother's diary that may have arrived is asked about once she has withdrawn her consent.
  void withoutConsentNothingIsSentAgain_data() {
    QTest::addColumn<bool>("arrived");
    QTest::newRow("arrived") << true;
    QTest::newRow("lost") << false;
  }
  void withoutConsentNothingIsSentAgain() {
    QFETCH(bool, arrived);
    SyncedDevices all;
    auto entry = all.phone.write("hers").desired;
    entry.kind = "mother";
    // The 1 is the local revision that the first write left. Saving over it moves the entry on to
    // the next, which is why a further change, as in the test of what was taken back, passes 2.
    all.phone.store->save(entry, 1);
    auto& next = all.service.next("PUT /v1/journal");
    // To the phone both look the same, "network_unavailable". The difference is at the service,
    // which has the entry if the reply was lost and does not if the request was.
    arrived ? next.loseReply() : next.loseRequest();
    QCOMPARE(all.pass(all.phone), "network_unavailable");
    all.phone.store->configure(true, false);
    all.service.requests.clear();
    all.sync(all.phone);
    QCOMPARE(requests(all.service, "PUT"), 0);
    // If the write had arrived, the phone finds that out by reading and the entry is clean. If
    // not, it stays dirty, since sending it would need the consent.
    QCOMPARE(all.phone.get(entry.id)->dirty, !arrived);
    QCOMPARE(all.service.state.entries.size(), arrived ? 1u : 0u);
  }

  void whatWasTakenBackMeanwhileIsNotShown_data() {
    QTest::addColumn<bool>("trashed");
    QTest::addColumn<bool>("tooFast");
    QTest::newRow("in the trash") << true << false;
    QTest::newRow("no longer shared") << false << false;
    QTest::newRow("no longer shared, before it is sent again") << false << true;
  }
  void whatWasTakenBackMeanwhileIsNotShown() {
    QFETCH(bool, trashed);
    QFETCH(bool, tooFast);
    SyncedDevices all;
    auto entry = all.phone.write("a slip").desired;
    entry.familyId = newCloudID();
    all.service.state.families[*entry.familyId] = {entry.babyId, {entry.authorId, newCloudID()}};
    all.phone.store->save(entry, 1);
    // The callback runs while the PUT is under way, after the pass has taken the shared text and
    // before it learns how the request ended. The next attempt must go by the entry as it is then,
    // not by the request that failed.
    auto& next = all.service.next("PUT /v1/journal").during([&] {
      entry.familyId.reset();
      trashed ? all.phone.store->setDeleted(entry.id, true, 2) : all.phone.store->save(entry, 2);
    });
    tooFast ? next.refuse(429, "rate_limited") : next.loseRequest();
    // In the refusal test a 429 is followed by another attempt in the same pass. Here the entry
    // has changed meanwhile, and the pass ends as "sync_paused" instead.
    QCOMPARE(all.pass(all.phone), tooFast ? "sync_paused" : "network_unavailable");
    all.sync(all.phone);
    const auto& entries = all.service.state.entries;
    // An entry that went to the trash before it ever arrived is not sent at all. One that is no
    // longer shared is sent, but no version of it may name the family.
    QCOMPARE(entries.size(), trashed ? 0u : 1u);
    for (const auto& [id, stored] : entries)
      for (const auto& version : stored.versions) QVERIFY(!version.familyId);
  }

  // Of the same local journal. To choose would take it from the family, whichever is taken.
  void aCopyYieldsToThatOfAnotherMachine() {
    SyncedDevices all;
    const auto copy = all.phone.write("看鸭子").desired;
    auto shared = copy;
    shared.familyId = newCloudID();
    all.service.state.families[*shared.familyId] = {copy.babyId, {copy.authorId, newCloudID()}};
    all.phone.store->save(shared, 1);
    all.sync(all.phone);
    // Puts an entry with the same id straight into the laptop's store, dirty and without a remote
    // version. Its text equals the phone's; what differs is the family, and the service's side is
    // taken for that.
    all.laptop.store->persist({.desired = copy, .localRevision = 1, .dirty = true}, "imported");
    all.sync(all.laptop);
    const auto seen = all.laptop.get(copy.id);
    QVERIFY(!seen->conflict && !seen->dirty);
    QCOMPARE(seen->desired.familyId, shared.familyId);
  }

  void aCopyThatWasThrownAwayDoesNotComeBackByItself() {
    SyncedDevices all;
    const auto copy = all.phone.write("看鸭子").desired;
    all.laptop.store->persist({.desired = copy, .localRevision = 1, .dirty = true}, "imported");
    all.laptop.store->setDeleted(copy.id, true, 1);
    // The phone syncs first, so the laptop finds a live entry where its own copy is in the trash.
    // Unlike the copy in the test before, this one differs by a decision, so it stays in the trash
    // and becomes a conflict.
    for (SyncedDevice* device : {&all.phone, &all.laptop}) all.sync(*device);
    const auto thrownAway = all.laptop.get(copy.id);
    QVERIFY(thrownAway->desired.deletedAt && thrownAway->conflict);
  }

  void aProgramThatEndsMeanwhileLeavesNoLease() {
    TestClock clock("2025-03-01T08:30");
    // Declared outside the inner block so that both programs use the same folder: a lease left by
    // the first would be found by the second.
    const QTemporaryDir home;
    CloudService service;
    {
      const TestApp app(home.path());
      goOnline(service);
      signIn(service);
      read(cloudWorkspaceProvider)->configure(true, true);
      service.next("GET /v1/babies").delay(10s);
      holderOf(cloudSyncProvider).run();
      // Waits until the run hangs on the delayed answer. The block then ends, and the first
      // program goes with its run unfinished.
      QTRY_COMPARE(requests(service, "GET /v1/babies"), 1);
    }
    const TestApp app(home.path());
    goOnline(service);
    signIn(service);
    // Tried before the clock moves on, so a lease that was left behind could not have run out by
    // itself.
    QVERIFY(read(cloudWorkspaceProvider)->acquire());
    clock.pass(10s);  // the answer comes, and nobody is there any more
    QTest::qWait(1);
  }

  void changedSettingsDoNotEndARun() {
    TestClock clock("2025-03-01T08:30");
    CloudService service;
    const TestApp app;
    goOnline(service);
    signIn(service);
    read(cloudWorkspaceProvider)->configure(true, false);
    service.writeEntry("mei@example.com", "a");
    service.next("GET /v1/babies").delay(5s);
    holderOf(cloudSyncProvider).run();
    QTRY_COMPARE(requests(service, "GET /v1/babies"), 1);
    // The account is checked and the settings are changed while the run waits for its answer. It
    // has to finish without a message all the same, and with the entry fetched.
    holderOf(cloudAccountProvider).verify();
    QTRY_VERIFY(!read(cloudAccountProvider).value->busy);
    read(cloudWorkspaceProvider)->configure(true, true);
    clock.pass(5s);
    QTRY_VERIFY(!read(cloudSyncProvider).busy);
    QVERIFY(!read(cloudSyncProvider).message);
    QCOMPARE(read(cloudWorkspaceProvider)->entries().size(), 1);
  }

  void signingOutEndsARunAtOnce() {
    // Comes first and so is destroyed last: warnings from all the objects below are caught.
    const Warnings warnings;
    TestClock clock("2025-03-01T08:30");
    CloudService service;
    const TestApp app;
    goOnline(service);
    signIn(service);
    read(cloudWorkspaceProvider)->configure(true, false);
    service.writeEntry("mei@example.com", "a");
    service.next("GET /v1/babies").delay(20s);
    auto& sync = holderOf(cloudSyncProvider);
    sync.run();
    QTRY_COMPARE(requests(service, "GET /v1/babies"), 1);
    holderOf(cloudAccountProvider).logout();
    // The clock has not moved, so the run ends because of the sign-out and not because its answer
    // came.
    QTRY_VERIFY(!sync.value().busy);

    signIn(service);
    resultOf(sync.run());
    QVERIFY(!sync.value().message);
    QCOMPARE(read(cloudWorkspaceProvider)->entries().size(), 1);
    // Now the answer to the run that was ended comes in, after a newer run has finished. It must
    // pass without a warning.
    clock.pass(20s);
    QTest::qWait(1);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void theProgramGoesOnUntilNothingIsLeft() {
    CloudService service;
    const TestApp app;
    goOnline(service);
    signIn(service);
    for (int i = 0; i < 1100; ++i) service.writeEntry("mei@example.com", QString::number(i));
    auto& sync = holderOf(cloudSyncProvider);
    // Without configure() a run ends before it asks for any changes.
    resultOf(sync.run());  // it is switched off
    QCOMPARE(requests(service, "GET /v1/sync"), 0);

    read(cloudWorkspaceProvider)->configure(true, false);
    // While a run is under way a second call does not start another: its job is done at once, and
    // the first goes on until all 1100 entries are there.
    const auto running = sync.run(), second = sync.run();
    QVERIFY(sync.value().busy && !running.done() && second.done());
    QTRY_VERIFY(!sync.value().busy);
    QVERIFY(!sync.value().message);
    QCOMPARE(read(cloudWorkspaceProvider)->entries().size(), 1100);

    service.next("GET /v1/sync").refuse(503, "server_error");
    resultOf(sync.run());
    QCOMPARE(sync.value().message(), CloudFailure("server_error").message());
  }

  void whatFollowsARunIsAllDone() {
    CloudService service;
    const TestApp app;
    goOnline(service);
    signIn(service);
    read(cloudWorkspaceProvider)->configure(true, false);
    auto& sync = holderOf(cloudSyncProvider);
    int done = 0;
    // Both follow-ups fail. The count shows that the first failure does not keep the second from
    // being called, and the message has to contain that of the first.
    for (const char* code : {"not_found", "server_error"})
      sync.addFollowUp([&, code](auto) -> Job<> {
        const CloudFailure failure(code);
        ++done;
        // Adds to the follow-ups while they are being worked through, and adds an empty one. The
        // run has to cope with both.
        sync.addFollowUp({});  // of a page that opens meanwhile
        throw failure;
      });
    resultOf(sync.run());
    QCOMPARE(done, 2);
    QVERIFY(sync.value().message().contains(CloudFailure("not_found").message()));
  }
};

QTEST_MAIN(CloudSyncTest)
#include "cloud_sync_test.moc"
