/*
 * Tests the sync that runs by itself, from a record on the device to the state of a simulated
 * service. Each test makes a CloudService and then a Program on it, queues mishaps with next(),
 * records something and lets settle() or nextPass() move things on by a test clock. The mishaps
 * have to be queued before the pass that is to meet them. What counts afterwards is the phase, the
 * number of requests and what the service holds.
 */
#include <sqlite3.h>

#include <QtTest>

#include "cloud/cloud_program.h"
#include "core/db/database_file.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_mode/providers/cloud_mode_provider.h"
#include "features/cloud_mode/providers/local_journal_provider.h"
#include "features/cloud_mode/screens/local_journal_screen_state.h"
#include "features/cloud_mode/widgets/cloud_sync_summary.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "support/job_result.h"
#include "support/test_journal.h"

using namespace std::chrono_literals;
using Phase = CloudAutoSyncPhase;

// The service comes from the test, which declares it first; so it outlives the program and can be
// looked into and changed at any time.
struct Program : CloudProgram {
  explicit Program(CloudService& service) : CloudProgram(service) {}

  // The method must be equal, but the path only has to begin like this: "/v1/care-records" also
  // counts what lies beneath it.
  qsizetype requests(const QByteArray& method, const QString& path) const {
    return std::ranges::count_if(
        service.requests, [&](const auto& one) { return one.method == method && one.path.startsWith(path); });
  }
  // A pass is recognised by its request for the account. Checking the account sends the same one,
  // so this is no measure where verify() is called.
  qsizetype passes() const { return requests("GET", "/v1/me"); }
  // Needs a workspace: the provider has none while the account is being checked, and then this
  // must not be called.
  CloudSyncStore& store() const { return *read(cloudWorkspaceProvider); }
  // Sorted, because the records are kept by their random ids. Doubles are not removed, so a note
  // that was sent twice as two records would be noticed.
  QStringList notesInCloud() const {
    QStringList notes;
    for (const auto& [id, record] : service.state.careRecords)
      if (record.kind == "feeding" && !record.deletedAt) notes += record.payload["note"].get<QString>();
    notes.sort();
    return notes;
  }
  // Puts an entry straight into the cloud workspace, with a new id each time. What storeEntry()
  // writes is in the local journal and has to be copied first.
  void write(const QString& body) const {
    Transaction transaction(store().database());
    store().save({.id = newCloudID(),
                  .authorId = store().scope.accountId,
                  .babyId = babyId,
                  .kind = "baby",
                  .body = body,
                  .eventDate = "2025-02-28",
                  .timezoneName = "UTC"},
                 0);
    transaction.commit();
  }
};

// What all databases opened while it lives do, in steps of SQLite: they are the same on any machine.
struct DatabaseWork {
  // SQLite calls the extension for connections opened from now on, so this object must be made
  // before the Program whose work is to be counted.
  DatabaseWork() { sqlite3_auto_extension(extension); }
  ~DatabaseWork() { sqlite3_cancel_auto_extension(extension); }

  // Each thread has its own number, and a test reads that of its own thread.
  static inline thread_local qint64 steps = 0;  // not those that are done beside

 private:
  // The comma counts first and then gives 0. Any other result would make SQLite break off the
  // statement that is running.
  static int count(void*) { return ++steps, 0; }
  // Called by SQLite with each new connection. The 1 asks for a call after every single step of
  // its virtual machine; a result other than SQLITE_OK would make the opening fail.
  static int follow(sqlite3* database, const char**, const void*) {
    sqlite3_progress_handler(database, 1, count, nullptr);
    return SQLITE_OK;
  }
  // SQLite takes the function as one without parameters but calls it with three, hence the cast.
  // The same pointer is needed to take it back.
  static inline void (*const extension)() = reinterpret_cast<void (*)()>(follow);
};

class CloudAutoSyncTest : public QObject {
  Q_OBJECT

 private slots:
  // QtTest runs this after each test, failed ones too. The foreground state is shared by the
  // process and would reach the next test.
  void cleanup() { AppLifecycle::instance().setForeground(true); }

  void whatIsRecordedIsInTheCloudWithinSeconds() {
    CloudService service;
    Program program(service);
    QCOMPARE(program.settle().phase, Phase::synced);
    const Instant before = Instant::now();
    program.feed("a");
    // A record does not start a pass at once. The short wait lets what follows within it go along.
    QCOMPARE(read(cloudAutoSyncProvider).phase, Phase::waiting);
    program.clock.pass(500ms);
    program.feed("b");
    program.write("c");
    Preferences::instance().save("baby_name", "小满");
    const auto passes = program.passes();
    QCOMPARE(program.settle().phase, Phase::synced);
    QCOMPARE(program.notesInCloud(), (QStringList{"a", "b"}));
    QCOMPARE(service.state.entries.size(), 1);
    QCOMPARE(service.state.babies.at(program.babyId).name, "小满");
    QVERIFY(Instant::now() - before < 10s);
    // Four changes, two of them half a second after the first or later still, must share at most
    // three passes.
    QVERIFY(program.passes() - passes <= 3);
    QCOMPARE(service.complaints(), QStringList());
  }

  // The preferences were lost, and another window has begun anew: this one no longer speaks for the family.
  void aWindowFromBeforeTakesNothingFromTheFamily() {
    CloudService service;
    Program program(service);
    // This name reaches the family's settings with the first settle().
    Preferences::instance().save("baby_name", "小满");
    program.settle();
    AppLifecycle::instance().setForeground(false);
    QFile file(Preferences::path());
    // The new file has another key but no baby_name. It is flushed because the file object stays
    // open while reload() reads from the path.
    QVERIFY(file.open(QFile::WriteOnly) && file.write(R"({"tandri_home_destination":1})") && file.flush());
    AppLifecycle::instance().setForeground(true);
    Preferences::instance().reload();
    program.settle();
    program.nextPass();
    const auto isShared = [](const auto& one) { return one.second.kind == "care_preferences"; };
    const auto shared = std::ranges::find_if(service.state.careRecords, isShared);
    // A name that is missing here must not be taken for one that was removed, so the service still
    // has it.
    QVERIFY(shared->second.payload["baby_name"] == "小满");
  }

  void aPassThatChangesNothingWritesNothingButItsLeases() {
    CloudService service;
    Program program(service);
    program.feed("a");
    // The sleep recorded here lasts from three hours ago to one hour ago. The one in the cloud
    // begins five minutes later and ends an hour before it, so it lies wholly inside.
    const Instant asleep = Instant::now() - 3h;
    program.database().insert("baby_sleep_record", {{"start_time", asleep}, {"end_time", asleep + 2h}});
    const QString id = newCloudID();
    service.state.careRecords[id] = {.id = id,
                                     .accountId = program.store().scope.accountId,
                                     .babyId = program.babyId,
                                     .kind = "sleep",
                                     .recordTime = (asleep + 5min).toUtc(),
                                     .payload = {{"end_time", (asleep + 1h).toUtc().toString()}},
                                     .version = 1};
    program.settle();
    QCOMPARE(read(cloudReviewsProvider), 1);  // the two overlap
    // Gathers the tables that change during the next three passes. It is connected only after
    // settle(), so the first exchange is not in it.
    ChangedRows written;
    connect(&program.database(), &SqliteDatabase::changed, this, [&](const ChangedRows& rows) {
      for (const auto& table : rows.keys()) written[table] += rows[table];
    });
    const auto passes = program.passes();
    for (int i = 0; i < 3; ++i) program.nextPass();
    QCOMPARE(program.passes() - passes, 3);
    const QSet<QByteArray> leases{"cloud_sync_scope", "cloud_care_state"};
    // Both sets must be equal: another table would mean needless writing, and a missing one that a
    // lease was not taken.
    QCOMPARE(QSet(written.keyBegin(), written.keyEnd()), leases);

    program.database().run("DELETE FROM baby_sleep_record");  // what was in the way
    holderOf(cloudAutoSyncProvider).run();
    program.settle();
    // The local sleep was deleted, so the one row that is there now came from the cloud, and with
    // it the review is settled.
    QCOMPARE(program.database().read<int>("SELECT count(*) FROM baby_sleep_record"), 1);
    QCOMPARE(read(cloudReviewsProvider), 0);
  }

  void aServiceThatFindsNoEndIsLeftAloneForAWhile() {
    CloudService service;
    Program program(service);
    program.settle();
    // Each look at the status finds a new generation, so a pass that starts over for it would
    // never be done. 500 is far more than the test should use up.
    for (int i = 0; i < 500; ++i)
      service.next("GET /v1/sync/status").during([&] { ++service.state.restoreGeneration; });
    program.nextPass();
    const auto passes = program.passes();
    QCOMPARE(program.nextPass().phase, Phase::waiting);
    // One turn may bring a few attempts, but not a chain of them without a pause.
    QVERIFY(program.passes() - passes < 10);
  }

  void aJournalThatCannotBeCopiedMakesNoHaste() {
    CloudService service;
    Program program(service);
    program.settle();
    // The account cannot be read while the baby is missing from the local tables, so the new entry
    // has nowhere to be copied to.
    for (int i = 0; i < 500; ++i) service.next("GET /v1/me").loseRequest();
    program.database().run("DELETE FROM cloud_baby");
    storeEntry(newEntry(QDate(2025, 2, 20)));
    program.settle();
    const auto passes = program.passes();
    for (int i = 0; i < 3; ++i) program.nextPass();
    // Three turns, three passes: the entry that is still waiting must not call for extra ones.
    QCOMPARE(program.passes() - passes, 3);
  }

  void aServiceThatWantsPeaceGetsIt() {
    CloudService service;
    Program program(service);
    program.settle();
    program.feed("a");
    for (int i = 0; i < 3; ++i) service.next("GET /v1/me").refuse(429, "rate_limited");
    QCOMPARE(program.settle().phase, Phase::waiting);
    QCOMPARE(program.notesInCloud(), QStringList());
    const auto passes = program.passes();
    for (int i = 0; i < 8; ++i) program.nextPass();
    // nextPass() gives time for a pass but does not force one. After the refusals eight turns
    // bring only two, so the pauses have grown.
    QCOMPARE(program.passes(), passes + 2);
    for (int i = 0; i < 8; ++i) program.nextPass();
    // The pauses have an end: within eight more turns the note arrives without anyone asking.
    QCOMPARE(program.notesInCloud(), QStringList{"a"});
  }

  void aServiceThatWantsItSlowerGetsAllTheSame() {
    CloudService service;
    Program program(service);
    program.settle();
    for (int i = 0; i < 30; ++i) program.feed(QString::number(i));
    // Here the sending of records is refused, not the pass as a whole. Twelve refusals, six of
    // them from a proxy and not from the service, must be overcome within a single settle().
    for (int i = 0; i < 6; ++i) service.next("PUT /v1/care-records").refuse(429, "rate_limited");
    for (int i = 0; i < 6; ++i) service.next("PUT /v1/care-records").answer(ServiceReply::ofProxy(503));
    program.settle();
    QCOMPARE(program.notesInCloud().size(), 30);
  }

  void whoGetsSomethingThroughTriesAgainSoon() {
    CloudService service;
    Program program(service);
    program.settle();
    for (int i = 0; i < 160; ++i) program.write(QString::number(i));
    for (int i = 0; i < 3; ++i) {
      // Without an instruction next() lets the request through as usual; it is there to take its
      // place in the queue, so that the refusal meets the one after it.
      service.next("GET /v1/me");  // and fifty entries
      service.next("GET /v1/me").refuse(429, "rate_limited");
    }
    program.settle();
    // 160 entries at fifty a pass need four passes that get through, with three refusals between
    // them. Seven turns are enough only if each success makes the pauses short again.
    for (int i = 0; i < 7; ++i) program.nextPass();
    QCOMPARE(service.state.entries.size(), 160u);
  }

  void aLongUploadThatGetsOnIsNoTrouble() {
    CloudService service;
    Program program(service);
    program.settle();
    for (int i = 0; i < 16; ++i) {  // one entry in each pass
      program.write(QString::number(i));
      // The first request is let through and the next four are refused, which ends the pass with
      // one entry more than before.
      service.next("PUT /v1/journal/");
      for (int tries = 0; tries < 4; ++tries) service.next("PUT /v1/journal/").refuse(429, "rate_limited");
    }
    const Instant begun = Instant::now();
    while (service.state.entries.size() < 16) QVERIFY(program.nextPass().phase != Phase::attention);
    // Makes sure that the upload really took long. In all that time no phase was attention, as
    // each pass had brought something.
    QVERIFY(Instant::now() - begun > 12min);
  }

  void aPassThatChangesNothingCostsTheSameHoweverMuchThereIs() {
    // Declared before the Program, so that its databases are opened with the counter in place.
    const DatabaseWork work;
    CloudService service;
    Program program(service);
    // Six passes let everything come to rest, and only the seventh is measured.
    const auto ofAPass = [&] {
      for (int i = 0; i < 6; ++i) program.nextPass();
      DatabaseWork::steps = 0;
      program.nextPass();
      return DatabaseWork::steps;
    };
    const qint64 before = ofAPass();
    for (int i = 0; i < 200; ++i) program.feed("a");
    for (int i = 0; i < 60; ++i) {  // photos that wait for ever
      auto entry = newEntry(QDate(2025, 2, 20));
      entry.media += storePhoto(i, {8, 8});
      entry.media += storePhoto(i, {8, 8});
      storeEntry(entry);
    }
    program.settle();
    const auto uploads = read(cloudUploadStoreProvider);
    // Sixty entries with two photos each make 120 uploads that a pass could be tempted to go
    // through.
    QCOMPARE(uploads->tasks().size(), 120);
    const qint64 after = ofAPass();
    // A fifth more is allowed: if it was 10000 steps before, it must stay under 12000, though
    // there are now 200 records and 120 uploads.
    QVERIFY2(after < before * 6 / 5, qPrintable(QString("%1, was %2").arg(after).arg(before)));
  }

  void nobodyIsThere() {
    CloudService service;
    Program program(service);
    program.settle();
    auto& lifecycle = AppLifecycle::instance();
    program.feed("just before");
    // The first attempt is lost, so the note is still unsent when the program goes to the
    // background.
    service.next("GET /v1/me").loseRequest();
    lifecycle.setForeground(false);
    program.settle();
    QCOMPARE(program.notesInCloud(), QStringList());
    // While something is unsent, the background goes on trying.
    program.nextPass();
    QCOMPARE(program.notesInCloud(), QStringList{"just before"});
    const auto passes = program.passes();
    // With nothing left to send, a whole hour in the background brings no pass, and the return
    // brings exactly one.
    program.clock.pass(1h);
    program.settle();
    QCOMPARE(program.passes(), passes);
    lifecycle.setForeground(true);
    program.settle();
    QCOMPARE(program.passes(), passes + 1);
  }

  // Of what fails, the others know nothing.
  void noStepHoldsUpTheOthers_data() {
    QTest::addColumn<QByteArray>("request");
    // The service compares the beginning of a request. With the slash only paths beneath the
    // records are meant, without it the list as well.
    for (const char* request : {"GET /v1/babies", "GET /v1/care-records/", "GET /v1/care-records"})
      QTest::newRow(request) << QByteArray(request);
  }
  void noStepHoldsUpTheOthers() {
    QFETCH(QByteArray, request);
    CloudService service;
    Program program(service);
    program.settle();
    // A 400 is an answer that waiting does not change, so the phase becomes attention. The note is
    // sent by a PUT, which none of the rows touches, and must arrive all the same.
    for (int i = 0; i < 100; ++i) service.next(request).refuse(400, "invalid_request");
    program.feed("a");
    QCOMPARE(program.settle().phase, Phase::attention);
    QCOMPARE(program.notesInCloud(), QStringList{"a"});
  }

  void theLocalJournalIsCopiedOnceThatCanBeDone() {
    CloudService service;
    Program program(service);
    program.settle();
    // A plain file stands where the folder for the backups belongs, so that folder cannot be made
    // and the copying fails.
    QFile inTheWay(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation) +
                   "/cloud_import_backups");
    QVERIFY(QDir().mkpath(QFileInfo(inTheWay).path()) && inTheWay.open(QFile::WriteOnly));
    for (int i = 0; i < 30; ++i) {
      auto entry = newEntry(QDate(2025, 2, 20));
      entry.body = QString::number(i);
      storeEntry(entry);
    }
    QCOMPARE(program.settle().phase, Phase::attention);
    QVERIFY(inTheWay.remove());
    // The obstacle is gone, but a failure of this kind is not tried again by itself. Only run()
    // does that.
    QCOMPARE(program.nextPass().phase, Phase::attention);
    holderOf(cloudAutoSyncProvider).run();  // the user asks
    QCOMPARE(program.settle().phase, Phase::synced);
    QCOMPARE(service.state.entries.size(), 30);
  }

  void whatPassesByItselfIsTriedAgainByItself() {
    CloudService service;
    Program program(service);
    program.settle();
    storeEntry(newEntry(QDate(2025, 2, 20)).edit({.body = "a"}));
    // A second connection to the same file. As long as its transaction is open, the program cannot
    // write what it has to copy.
    SqliteDatabase other(DatabaseFile::path());
    {
      const Transaction lock(other);
      // A lock goes away by itself, so the phase is waiting and not attention, and the next pass
      // needs no help from the user.
      QCOMPARE(program.settle().phase, Phase::waiting);
    }
    QCOMPARE(program.nextPass().phase, Phase::synced);
    QCOMPARE(service.state.entries.size(), 1);
  }

  void aDatabaseThatWasReplacedIsLookedAtAnew() {
    CloudService service;
    Program program(service);
    storeEntry(newEntry(QDate(2025, 2, 20)).edit({.body = "a"}));
    program.settle();
    program.nextPass();  // nothing is under way
    // The program lets go of its database before the other connection changes the file behind its
    // back.
    AppDatabase::close();
    // The entry goes into a temporary table, gets a new id there and is added again. All rows of
    // that table would get the same id, so this needs a journal with just one entry.
    SqliteDatabase(DatabaseFile::path())
        .execute("CREATE TEMP TABLE other AS SELECT * FROM journal_entry; UPDATE other SET id = '" +
                 newCloudID().toStdString() + "'; INSERT INTO journal_entry SELECT * FROM other");
    DatabaseFile::instance().reopen();
    program.nextPass();
    // What was known about the old database, namely that nothing was left to copy, must not hide
    // the second entry.
    QCOMPARE(service.state.entries.size(), 2);
  }

  // Until the user asks for it himself, among the copies.
  void aDiscardedCopyDoesNotComeBack() {
    CloudService service;
    Program program(service);
    auto entry = newEntry(QDate(2025, 2, 20));
    // With a photo that is still to be uploaded the copy stays a draft, and so there is something
    // to discard.
    entry.media += storePhoto(1, {8, 8});
    storeEntry(entry);
    program.settle();
    QCOMPARE(program.store().drafts().size(), 1);
    program.database().run(
        "UPDATE cloud_media_task SET phase = 'cancelled'");  // first the user removes the photo
    CloudDraftStore(program.store()).discardDraft(*program.store().drafts().at(0));
    // A further entry makes the sync look through the local journal again, which is when the
    // discarded copy could return.
    storeEntry(newEntry(QDate(2025, 2, 21)).edit({.body = "another"}));
    program.settle();
    // Even a sync that the user starts does not bring it back.
    holderOf(cloudAutoSyncProvider).run();
    program.settle();
    // Only the entry without a photo has been published.
    QCOMPARE(service.state.entries.size(), 1);
    QCOMPARE(program.store().drafts().size(), 0);

    const auto imports = read(cloudImportServiceProvider);
    // Copying by choice still offers the discarded entry: one is copied, and it is a draft again.
    QCOMPARE(resultOf(imports->copy(imports->preview(program.babyId).copyable(), [] { return true; })), 1);
    QCOMPARE(program.store().drafts().size(), 1);
  }

  void aBadConnectionIsToldOnlyWhenItLasts() {
    CloudService service;
    Program program(service);
    program.settle();
    // One turn in which the request for the account gets lost.
    const auto offline = [&] {
      service.next("GET /v1/me").loseRequest();
      return program.nextPass();
    };
    CloudSyncSummary strip;
    const Instant begun = Instant::now();
    // Twenty-five failures in quick succession: their number alone must not raise the alarm, since
    // each new record brings another attempt.
    for (int i = 0; i < 25; ++i) {  // however much is recorded
      program.feed("a");
      service.next("GET /v1/me").loseRequest();
      QCOMPARE(program.settle().phase, Phase::waiting);
    }
    // Up to nine minutes the strip stays silent.
    while (Instant::now() - begun < 9min) {
      QCOMPARE(offline().phase, Phase::waiting);
      QCOMPARE(strip.task(), CloudSyncSummary::Nothing);
    }
    // These turns lead beyond the time that is waited through in silence, and the last of them has
    // the message.
    offline();
    offline();
    QCOMPARE(offline().message(), "本机已保存 · 暂时无法连接，请检查网络后重试。");
    QCOMPARE(strip.task(), CloudSyncSummary::Review);
    // One pass that succeeds is enough to take both the message and the task away.
    QCOMPARE(program.nextPass().phase, Phase::synced);
    QCOMPARE(strip.task(), CloudSyncSummary::Nothing);
  }

  void aServiceThatTakesNothingIsToldHoweverMuchIsRecorded() {
    CloudService service;
    Program program(service);
    program.settle();
    // The account can still be read, so the passes do begin; only the records are turned away.
    for (int i = 0; i < 500; ++i) service.next("PUT /v1/care-records").refuse(500, "server_error");
    // A new record in every round must not start the patience afresh. After twelve rounds of two
    // turns each the user has to be told.
    for (int i = 0; i < 12; ++i) {
      program.feed("a");
      program.nextPass();
      program.nextPass();
    }
    QCOMPARE(read(cloudAutoSyncProvider).phase, Phase::attention);
  }

  void whoAsksForASyncHearsThatItFailed() {
    CloudService service;
    Program program(service);
    program.settle();
    CloudSyncScreenState page(program.store().scope.scope);
    CloudSyncSummary strip;
    service.next("GET /v1/me").loseRequest();
    // Who has asked is told of the very first failure, while the strip, which speaks to everybody,
    // still says nothing.
    page.sync();
    program.settle();
    QCOMPARE(page.property("message"), "本机已保存 · 暂时无法连接，请检查网络后重试。");
    QCOMPARE(strip.task(), CloudSyncSummary::Nothing);
    service.next("GET /v1/me").loseRequest();  // nobody asked for this one, but it is still so
    program.nextPass();
    QCOMPARE(page.property("message"), "本机已保存 · 暂时无法连接，请检查网络后重试。");
    // The message goes with the first pass that succeeds, even if nobody asked for it.
    program.nextPass();
    QCOMPARE(page.property("message"), "");
  }

  void whoAsksDuringAPassSeesThatItIsDone() {
    CloudService service;
    Program program(service);
    program.settle();
    CloudSyncScreenState page(program.store().scope.scope);
    // Holds the pass in the middle, so that the page can be looked at while the phase is syncing.
    service.next("GET /v1/babies").delay(15s);
    program.clock.pass(30s);
    QTRY_COMPARE(read(cloudAutoSyncProvider).phase, Phase::syncing);
    // The page shows only a sync that was asked for on it. The pass that is running began by
    // itself.
    QVERIFY(!page.syncing());
    page.sync();
    QVERIFY(page.syncing());
    program.settle();
    // The request fell into a pass that had already begun, and its end must still be noticed by
    // the page.
    QVERIFY(!page.syncing());
  }

  void theStripSaysWhatToDoAndIsSilentElse() {
    CloudService service;
    Program program(service);
    CloudSyncSummary strip;
    QSignalSpy changes(&strip, &ViewState::changed);
    program.settle();
    QCOMPARE(strip.task(), CloudSyncSummary::Nothing);
    // The first argument switches the sync: with false it is paused, and the strip offers to
    // resume it.
    program.store().configure(false, true);
    QCOMPARE(program.settle().phase, Phase::paused);
    QCOMPARE(strip.task(), CloudSyncSummary::Resume);
    program.store().configure(true, true);
    QCOMPARE(program.settle().phase, Phase::synced);
    QCOMPARE(strip.task(), CloudSyncSummary::Nothing);

    holderOf(cloudAccountProvider).logout();
    QCOMPARE(program.settle().phase, Phase::signedOut);
    // Signing out is another matter than pausing: the strip asks for the account, and the cloud
    // mode is locked.
    QCOMPARE(strip.task(), CloudSyncSummary::SignIn);
    QVERIFY(read(cloudModeLockedProvider));
  }

  // But for what he has deleted in the cloud. One entry that is damaged there hides no other.
  void whoHasSignedOutReadsWhatWasWrittenHere() {
    CloudService service;
    Program program(service);
    for (const char* body : {"a", "b"}) storeEntry(newEntry(QDate(2025, 2, 20)).edit({.body = body}));
    program.settle();
    // As long as the account is there, both entries are read from the cloud, so the local list is
    // empty and the page says where they are.
    QCOMPARE(read(localJournalProvider).size(), 0);
    QVERIFY(!LocalJournalScreenState().property("elsewhere").toString().isEmpty());
    const auto entry = program.store().entries().first();
    // The revision that was just read goes along with the deletion.
    program.store().setDeleted(entry->desired.id, true, entry->localRevision);
    // A single brace is no valid JSON, so the entry that was not deleted can no longer be read
    // from its cloud copy.
    program.database().run("UPDATE cloud_journal SET desired = '{' WHERE id <> ?", entry->desired.id);
    holderOf(cloudAccountProvider).logout();
    program.settle();
    // Of the two only the deleted one is left out. The damaged one is still shown from the local
    // journal, and the export below must agree.
    QCOMPARE(read(localJournalProvider).size(), 1);
    QVERIFY(LocalJournalScreenState().property("elsewhere").toString().isEmpty());
    auto exported = read(journalRepositoryProvider)->entries().entries;
    leaveOutDeleted(exported);
    QCOMPARE(exported.size(), 1);
  }

  void anExportHasThePhotosThatTheCloudHasNot() {
    CloudService service;
    Program program(service);
    auto entry = newEntry(QDate(2025, 2, 20));
    entry.media += storePhoto(1, {8, 8});
    storeEntry(entry);
    program.settle();
    // The photo has not been uploaded, so the copy is only a draft, and the export still has to
    // take the entry from here.
    QCOMPARE(program.store().drafts().size(), 1);
    auto exported = read(journalRepositoryProvider)->entries().entries;
    leaveOutDeleted(exported);
    QCOMPARE(exported.size(), 1);
  }

  void theAccountMayBeChecked() {
    CloudService service;
    Program program(service);
    program.settle();
    // The answer is held for ten seconds, and for that long the program knows neither that the
    // account is good nor that it is not.
    service.next("GET /v1/me").delay(10s);
    holderOf(cloudAccountProvider).verify();
    // There is no workspace, yet the mode is not locked either: the state between being signed in
    // and signed out.
    QVERIFY(!read(cloudWorkspaceProvider) && !read(cloudModeLockedProvider));
    CloudSyncScreenState::open();
    const auto* page = qobject_cast<CloudSyncScreenState*>(program.app.navigator.routes().back()->screen());
    // Recorded without a workspace and then left for the background; the note must still be sent
    // once the account is confirmed.
    program.feed("a");
    AppLifecycle::instance().setForeground(false);
    program.settle();
    program.clock.pass(10s);
    program.settle();
    QCOMPARE(program.notesInCloud(), QStringList{"a"});
    // The page was opened while there was no workspace and has to find the new one by itself.
    QVERIFY(!page->property("locked").toBool() && page->property("enabled").toBool());
  }

  // On a new machine little is sent until they are there; but a conflict waits for the user, perhaps for
  // days.
  void settingsThatWaitForTheUserSlowNothingDown() {
    CloudService service;
    Program program(service);
    Preferences::instance().save("baby_name", "小满");
    program.settle();
    // Changed directly in the service with a higher version, as if another machine had done it, so
    // the program does not know of it yet.
    for (auto& [id, record] : service.state.careRecords)
      if (record.kind == "care_preferences") {
        record.payload["baby_name"] = "豆豆";
        ++record.version;
      }
    // Puts the program back into the state in which the settings of the family have not been read.
    familySettingsReadProvider.set(false);
    Preferences::instance().save("baby_name", "满满");
    QCOMPARE(program.settle().phase, Phase::attention);
    // Both sides have changed the name, so a review waits for the user. The settings nevertheless
    // count as read, or everything else would be held back until he decides.
    QCOMPARE(read(cloudReviewsProvider), 1);
    QVERIFY(read(familySettingsReadProvider));
  }

  void theCareRecordsAreNotReadAllTheTimeWhenThatTakesLong() {
    CloudService service;
    Program program(service);
    program.settle();
    // Here the path must be equal, so requests beneath it are not counted, unlike in
    // Program::requests().
    const auto readings = [&] {
      return std::ranges::count(service.requests, QString("/v1/care-records"), &ServiceRequest::path);
    };
    // The settings are asked for first under the same path. This takes their place in the queue,
    // so that the delays below meet the reading of the records.
    service.next("GET /v1/care-records").delay(0s);  // the settings
    program.clock.pass(29s);
    const auto before = readings();
    // Three answers of 15 seconds each can make the reading last up to 45 seconds.
    for (int i = 0; i < 3; ++i) service.next("GET /v1/care-records").delay(15s);
    program.nextPass();
    const auto slow = readings();
    QVERIFY(slow > before);
    program.nextPass();
    program.nextPass();
    // After such a slow reading two whole passes go by without another one.
    QCOMPARE(readings(), slow);
    // The pause holds only for what happens by itself; who asks gets a reading at once.
    holderOf(cloudAutoSyncProvider).run();  // the user asks
    program.settle();
    QVERIFY(readings() > slow);
  }

  void manyCareRecordsAreReadLessOften() {
    CloudService service;
    Program program(service);
    program.feed("a");
    program.settle();
    auto& records = service.state.careRecords;
    // The record is copied, not referred to, so the loop can give it a new id each time and add it
    // until there are 5000.
    auto record = std::ranges::find(records, "feeding", [](auto& one) { return one.second.kind; })->second;
    while (records.size() < 5000) {
      record.id = newCloudID();
      records[record.id] = record;
    }
    program.nextPass();
    const auto before = program.requests("GET", "/v1/care-records");
    program.nextPass();
    // After the long reading the next pass asks at most once under this path, and that is for the
    // settings.
    const auto settings = program.requests("GET", "/v1/care-records") - before;
    QVERIFY(settings <= 1);
    program.nextPass();
    // Takes off the settings of both passes and wants more than four requests beyond them. With
    // one for the settings each time, that is more than 6 in all: the many records are read again
    // after one pass of rest.
    QVERIFY(program.requests("GET", "/v1/care-records") - before > 2 * settings + 4);
  }

  void whatWasReadInVainIsReadAgainSoon_data() {
    QTest::addColumn<std::function<void(NextRequest&, TestClock&)>>("mishap");
    using Mishap = std::function<void(NextRequest&, TestClock&)>;
    // The clock jumps ahead while the reading is under way, so it seems to have taken hours.
    QTest::newRow("the machine slept") << Mishap(
        [](auto& reading, auto& clock) { reading.during([&clock] { clock.jumpTo("2025-03-01T20:00"); }); });
    QTest::newRow("the line was gone") << Mishap([](auto& reading, auto&) { reading.delay(40s); });
  }
  void whatWasReadInVainIsReadAgainSoon() {
    QFETCH(const std::function<void(NextRequest&, TestClock&)>, mishap);
    CloudService service;
    Program program(service);
    program.settle();
    // Takes the place of the settings in the queue, so that the mishap meets the reading of the
    // records themselves.
    service.next("GET /v1/care-records").delay(0s);  // the settings
    mishap(service.next("GET /v1/care-records"), program.clock);
    program.nextPass();
    // Marks the end of the list, so that only requests of the following pass are looked at.
    const auto before = service.requests.size();
    program.nextPass();
    const auto isReading = [](const auto& request) { return request.path == "/v1/care-records"; };
    // A reading that took long is normally followed by a rest. One that was broken off has brought
    // nothing, so the very next pass must read again.
    QVERIFY(std::any_of(service.requests.begin() + ptrdiff_t(before), service.requests.end(), isReading));
  }
};

QTEST_MAIN(CloudAutoSyncTest)
#include "cloud_auto_sync_test.moc"
