/*
 * Drives CloudSyncStore against a real database file, with the test in the part of both the user
 * and the service. An entry is saved, next turns it into a request, and the answer comes back as
 * an acknowledgement, a refusal or a conflict; pages of changes may be applied only when no answer
 * is outstanding. What concerns the service needs the lease that acquire hands out. Device holds
 * the database, the lease and the write sent last, and the tests compare the codes of failures and
 * the state that is left.
 */
#include "features/cloud_workspace/services/cloud_sync_store.h"

#include <QtTest>
#include <thread>

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// Told apart by their digit and not bound to one role: relative also serves as the id of a second
// entry, as a medium and as another baby.
static const QString account = "11111111-1111-4111-8111-111111111111",
                     relative = "22222222-2222-4222-8222-222222222222",
                     baby = "33333333-3333-4333-8333-333333333333",
                     family = "44444444-4444-4444-8444-444444444444",
                     entryId = "55555555-5555-4555-8555-555555555555";

static CloudScope scopeOf(const QString& accountId) {
  const auto endpoint = CloudEndpoint::validate("https://cloud.test", "tandri-staging");
  return {endpoint, {.accountId = accountId, .dataRegion = endpoint.region, .origin = endpoint.origin()}};
}

// An entry as the user writes it, not yet numbered by the service; tests that play the service set
// the version themselves. The date lies one day before the clock that several tests start with, so
// it is not in the future.
static CloudJournal entry(const QString& body, const QString& id = entryId, const QString& author = account) {
  return {.id = id,
          .authorId = author,
          .babyId = baby,
          .kind = "baby",
          .body = body,
          .eventDate = "2025-02-28",
          .timezoneName = "Asia/Shanghai",
          .timezoneOffsetMinutes = 480};
}

// A machine of the account, and what the service does with what it sends.
struct Device : QObject {
  // The order of these members matters. The lease is taken through the store, the store reads
  // through the database, and the database lies in the folder. They are built from top to bottom
  // and destroyed the other way round, so the file is closed before its folder goes.
  QTemporaryDir folder;
  std::unique_ptr<SqliteDatabase> database = AppDatabase::open(folder.filePath("device.db"));
  CloudSyncStore store{[this]() -> SqliteDatabase& { return *database; }, scopeOf(account)};
  CloudSyncLease lease = begin(true);
  std::optional<CloudPendingWrite> sent;

  // Also used while a lease is held, where acquire alone would fail with "busy"; configure has to
  // end the old lease first. Passing true keeps syncing enabled, without which acquire returns
  // nothing to dereference.
  CloudSyncLease begin(bool motherConsent) {
    store.configure(true, motherConsent);
    return *store.acquire();
  }

  // Reading the revision and saving belong to one transaction, so no other writer can come between
  // them. Revision 0 stands for an entry that is not there yet. If save throws, commit is never
  // reached and the entry stays as it was.
  CloudReplica save(const CloudJournal& entry) {
    Transaction transaction(store.database());
    const auto current = store.replica(entry.id);
    const auto saved = store.save(entry, current ? current->localRevision : 0);
    transaction.commit();
    return saved;
  }
  CloudReplica at(const QString& id = entryId) { return store.get(id).value(); }
  // Returns a reference to sent, which the following call overwrites. A test that compares two
  // writes has to copy the first.
  const std::optional<CloudPendingWrite>& next() { return sent = store.next(lease); }

  CloudJournal done() {  // as the service answers it
    // Only saving sends what is in the entry.
    CloudJournal returned = sent->operation == "save" ? sent->snapshot : at().remote.value();
    // The service counts one up from the version that the request started from: 0 becomes 1 for a
    // new entry. The store refuses an answer with any other number.
    returned.version = parseJson(sent->request.body).at("base_version").get<qint64>() + 1;
    returned.createdAt = returned.updatedAt = Instant::now().toUtc();
    // Trashing and restoring start from the service's own copy above, which does not know of the
    // change yet, so the mark comes from the write.
    returned.deletedAt = sent->snapshot.deletedAt;
    return returned;
  }
  void acknowledge() { store.acknowledge(lease, *sent, done()); }

  // Moves the cursor on by one for each change: two changes after sequence 4 end at 6, and an
  // empty page leaves it where it is. The old cursor goes along, since the store takes a page only
  // if it starts where the last one ended.
  void pull(std::vector<CloudChange> changes) {
    const auto cursor = store.status().cursor;
    const qint64 last = CloudSyncPage::sequence(cursor, account) + qint64(changes.size());
    store.applyPage(lease, {std::move(changes), account + ':' + QString::number(last), false}, cursor);
  }
  void receive(const CloudJournal& entry) { pull({{.entryId = entry.id, .entry = entry}}); }
  // The entry as another machine has changed it.
  CloudJournal elsewhere(const QString& body) {
    // Starts from what the service is known to have, or from the local text if nothing has come
    // back yet. An entry never acknowledged thus comes as version 1. It is never in the trash
    // unless the test puts it there.
    CloudJournal newer = at().remote.value_or(at().desired);
    newer.body = body;
    newer.deletedAt.reset();
    ++newer.version;
    return newer;
  }

  // The order decides which word wins when several apply. A question hides all else, and a queued
  // write hides newer edits: after "save next save" the entry is dirty too, yet reads "queued".
  QString state() {
    const auto found = store.get(entryId);
    if (!found) return "gone";
    if (found->conflict) return *found->conflict;
    if (found->blocked) return *found->blocked;
    if (store.isPending(entryId)) return "queued";
    if (found->dirty) return "waiting";
    return found->remote ? "synced" : "local only";
  }
  int count(const char* rows) { return database->read<int>(std::string("SELECT count(*) FROM ") + rows); }
};

class CloudSyncStoreTest : public QObject {
  Q_OBJECT

 private slots:
  void severalProgramsPrepareTheSameFile() {
    for (int round = 0; round < 5; ++round) {
      const QTemporaryDir folder;
      const QString path = folder.filePath("device.db");
      AppDatabase::open(path);
      std::atomic<int> ready = 0, failed = 0;
      std::vector<std::jthread> programs;
      for (int i = 0; i < 6; ++i)
        programs.emplace_back([&] {
          const auto database = AppDatabase::open(path);
          CloudSyncStore store([&]() -> SqliteDatabase& { return *database; }, scopeOf(account));
          // Each thread waits here until all six have their store, so that the calls of
          // database(), which prepare the tables, fall together. The file itself was made before.
          for (++ready; ready < 6;) std::this_thread::yield();
          try {
            store.database();
          } catch (const DatabaseError&) {
            ++failed;
          }
        });
      // Destroying the threads joins them, so failed is final when it is read.
      programs.clear();
      QCOMPARE(failed, 0);
    }
  }

  void anEntryGoesThroughItsStates_data() {
    QTest::addColumn<QString>("after");
    // Each row is a script of steps, and the last state is compared. In "save next save done" the
    // answer settles only the first text, so the second is still "waiting". In "save next clash
    // mine next done" the service's version 1 becomes the base and the answer is version 2. A text
    // and its trashing go out as two writes, hence two times "next done". What the service never
    // had is trashed without a request and stays "local only".
    const std::pair<const char*, const char*> cases[] = {
        {"save", "waiting"},
        {"save next", "queued"},
        {"save next next", "queued"},  // the same again
        {"save next done", "synced"},
        {"save next save done", "waiting"},
        {"save next save done next done", "synced"},
        {"save next cancelled", "waiting"},
        {"save next refused", "invalid_request"},
        {"save next refused next", "invalid_request"},
        {"save next refused save", "waiting"},
        {"save next save refused", "waiting"},
        {"save next refused trash", "local only"},
        {"save next done save next refused trash next", "queued"},
        {"save next revoked save", "access_revoked"},
        {"save next clash", "version_conflict"},
        {"save next clash save next", "version_conflict"},
        {"save next clash mine", "waiting"},
        {"save next clash mine next done", "synced"},
        {"save next clash theirs", "synced"},
        {"save trash", "local only"},
        {"save trash next", "local only"},
        {"save next trash", "queued"},
        {"save next trash done next done", "synced"},
        {"save next done trash restore next", "synced"},  // nothing has changed
        {"save next done trash next done restore next done", "synced"},
        {"save next done save trash next done next done", "synced"},
        {"save next done save trash next refused next done next", "deleted_content_conflict"},
        {"save next done save next refused save trash next done next done", "synced"},
        {"save next done pulled", "synced"},
        {"save next done save pulled", "version_conflict"},
        {"save next done removed", "access_revoked"},
        {"save next done removed pulled", "synced"},
        {"save next clash removed", "access_revoked"},
        {"save next clash removed pulled", "version_conflict"},
        {"save next done purged", "gone"},
        {"save next done purged pulled", "gone"},
        {"save next erased", "gone"},
    };
    for (const auto& [steps, after] : cases) QTest::newRow(steps) << after;
  }
  void anEntryGoesThroughItsStates() {
    TestClock clock("2025-03-01T08:30");
    Device device;
    // std::tie makes these references, so sent follows each call of next, and the lambdas below
    // see the current write.
    const auto [store, lease, sent] = std::tie(device.store, device.lease, device.sent);
    int edits = 0;
    CloudJournal other;
    const auto resolve = [&](CloudConflictChoice choice) {
      const auto shown = device.at();
      store.resolve(entryId, {.choice = choice, .remoteVersion = shown.remote->version}, shown.localRevision);
    };
    const std::map<QString, std::function<void()>> steps = {
        {"save", [&] { device.save(entry(QString::number(++edits))); }},
        {"trash", [&] { store.setDeleted(entryId, true, device.at().localRevision); }},
        {"restore", [&] { store.setDeleted(entryId, false, device.at().localRevision); }},
        {"next", [&] { device.next(); }},
        {"done", [&] { device.acknowledge(); }},
        {"cancelled", [&] { store.acknowledgeCancellation(lease, *sent); }},
        {"refused", [&] { store.rejectWrite(lease, *sent, "invalid_request"); }},
        {"revoked", [&] { store.rejectWrite(lease, *sent, "access_revoked"); }},
        {"clash", [&] { store.rejectConflict(lease, *sent, device.elsewhere("x"), "version_conflict"); }},
        {"mine", [&] { resolve(CloudConflictChoice::local); }},
        {"theirs", [&] { resolve(CloudConflictChoice::remote); }},
        {"pulled", [&] { device.receive(other = store.get(entryId) ? device.elsewhere("x") : other); }},
        {"removed", [&] { device.pull({{.entryId = entryId}}); }},
        {"purged",
         [&] {
           // Kept before the purge, since at() throws once the entry is gone. A following "pulled"
           // then delivers this old copy, which must not bring the entry back.
           other = device.at().desired;
           device.pull({{.entryId = entryId, .purge = true}});
         }},
        {"erased", [&] { CloudErasureStore(store).acknowledgeErasure(lease, *sent); }},
    };
    for (const auto& step : QString(QTest::currentDataTag()).split(' ')) {
      // Gives each step its own time. The longest script has twelve steps and so stays far below
      // the 90 seconds of the lease, which nothing renews here.
      clock.pass(1s);
      steps.at(step)();
      const auto stored = store.get(entryId);
      const int kept = device.count("cloud_journal_revision");
      // Holds after each step, not only at the end: every local revision has one row in the
      // history, and nothing remains of it when the entry is gone.
      QCOMPARE(kept, stored ? int(stored->localRevision) : 0);
    }
    QFETCH(QString, after);
    QCOMPARE(device.state(), after);
  }

  // As long as the outcome of a write is unknown, next repeats the same request, key included,
  // although the user has typed "b" meanwhile. An answer with version 2 to a write that started
  // from 0 is refused and leaves it queued. Only after the right answer does "b" go out, from
  // version 1 and under a new key.
  void aWriteStaysAsItIsWhileTheUserGoesOnWriting() {
    Device device;
    device.save(entry("a"));
    const auto first = *device.next();
    QCOMPARE(first.request.method + ' ' + first.request.path, "PUT /v1/journal/" + entryId);
    device.save(entry("b"));
    QCOMPARE(device.next()->request, first.request);

    auto returned = device.done();
    returned.version = 2;
    QCOMPARE(codeOf([&] { device.store.acknowledge(device.lease, first, returned); }), "invalid_response");
    QCOMPARE(device.state(), "queued");
    device.acknowledge();
    QCOMPARE(codeOf([&] { device.acknowledge(); }), "sync_paused");  // nothing is acknowledged twice

    const auto second = *device.next();
    QCOMPARE(second.snapshot.body, "b");
    QCOMPARE(parseJson(second.request.body).at("base_version").get<int>(), 1);
    QVERIFY(second.request.key != first.request.key);
  }

  void aLostLeaseWritesNothing() {
    TestClock clock("2025-03-01T08:30");
    Device device;
    auto& store = device.store;
    QCOMPARE(codeOf([&] { store.acquire(); }), "busy");
    // The renewal after 60 seconds starts the 90 anew. After 89 more the lease still holds, and
    // one second later another program may take it.
    clock.pass(60s);
    store.renew(device.lease);
    clock.pass(89s);
    QCOMPARE(codeOf([&] { store.acquire(); }), "busy");
    device.save(entry("a"));
    device.next();
    clock.pass(1s);
    const auto other = *store.acquire();
    const auto lost = device.lease;
    const std::function<void()> operations[] = {
        [&] { store.renew(lost); },
        [&] { store.next(lost); },
        [&] { store.nextSettlement(lost); },
        [&] { device.acknowledge(); },
        [&] { store.acknowledgeCancellation(lost, *device.sent); },
        [&] { store.rejectWrite(lost, *device.sent, "invalid_request"); },
        [&] { CloudErasureStore(store).applyErasure(lost, entryId); },
        [&] { device.pull({}); },
    };
    for (const auto& operation : operations) QCOMPARE(codeOf(operation), "sync_paused");
    QCOMPARE(device.state(), "queued");

    // A late release by the loser must neither end the new lease nor leave its error behind. The
    // release by the present holder does both.
    store.release(lost, true, "timeout");
    QCOMPARE(store.status().lastError, std::nullopt);
    store.renew(other);
    store.release(other, false, "timeout");
    QCOMPARE(store.status().lastError, "timeout");
    QVERIFY(store.acquire());

    // The lease just taken runs until 08:34 on the first of March, a month ahead of the corrected
    // clock. It must not block the store for that long.
    clock.jumpTo("2025-02-01T08:30");  // the clock had been wrong
    QVERIFY(store.acquire());
    store.configure(false, true);
    QVERIFY(!store.acquire());
  }

  void aPassThatIsDroppedReturnsItsLease() {
    Device device;
    {
      const CloudLeaseGuard guard(device.store, device.lease);
    }
    const auto next = device.store.acquire();
    QVERIFY(next);
    {
      // Guards a lease that was already returned. Its end must not release the one that next
      // holds, or the renewal below would fail with "sync_paused".
      const CloudLeaseGuard late(device.store, device.lease);
    }
    device.store.renew(*next);
  }

  void anEditNeedsWhatTheUserSaw_data() {
    QTest::addColumn<std::function<void(Device&)>>("edit");
    // The code expected is also the name of the row, and the test reads it from there, so no two
    // rows can share a code.
    const auto edit = [](const char* code, std::function<void(Device&)> work) {
      QTest::newRow(code) << std::move(work);
    };
    // Changes an entry that says "b". If anything of a refused edit were stored, the check for "a"
    // at the end would show it.
    const auto saving = [](auto change) {
      return [change](Device& device) {
        CloudJournal changed = entry("b");
        change(changed);
        device.save(changed);
      };
    };
    edit("local_version_conflict", [](Device& device) { device.store.setDeleted(entryId, true, 7); });
    edit("state_unchanged", [](Device& device) { device.store.setDeleted(entryId, false, 1); });
    edit("future_event_date", saving([](CloudJournal& entry) { entry.eventDate = "2025-03-02"; }));
    edit("baby_cannot_change", saving([](CloudJournal& entry) { entry.babyId = relative; }));
    edit("invalid_request", saving([](CloudJournal& entry) { entry.authorId = relative; }));
    edit("invalid_response", saving([](CloudJournal& entry) { entry.body.clear(); }));
    edit("read_only", [](Device& device) {
      auto shared = entry("theirs", relative, relative);
      shared.familyId = family;
      shared.version = 1;
      device.receive(shared);
      device.store.setDeleted(relative, true, 1);
    });
    edit("record_in_trash", [](Device& device) {
      device.store.setDeleted(entryId, true, 1);
      device.save(entry("b"));
    });
  }
  void anEditNeedsWhatTheUserSaw() {
    TestClock clock("2025-03-01T08:30");
    Device device;
    device.save(entry("a"));
    QFETCH(std::function<void(Device&)>, edit);
    QCOMPARE(codeOf([&] { edit(device); }), QTest::currentDataTag());
    QCOMPARE(device.at().desired.body, "a");
  }

  // Saving makes local revision 1 and the conflict revision 2, which the answers name; the
  // service's copy is version 1. An answer for version 2 was never shown and is refused. Keeping
  // the local text would take the entry out of the trash, so that needs its own confirmation, the
  // last field of Resolution. A merged text goes only with local and may not be blank.
  void aConflictIsResolvedForTheVersionThatWasShown() {
    Device device;
    device.save(entry("a"));
    device.next();
    auto trashed = device.elsewhere("x");
    trashed.deletedAt = Instant::now().toUtc();
    device.store.rejectConflict(device.lease, *device.sent, trashed, "record_in_trash");
    const auto resolve = [&](CloudSyncStore::Resolution resolution) {
      return codeOf([&] { device.store.resolve(entryId, resolution, 2); });
    };
    constexpr auto local = CloudConflictChoice::local, remote = CloudConflictChoice::remote;
    QCOMPARE(resolve({.choice = local, .remoteVersion = 2}), "local_version_conflict");
    QCOMPARE(resolve({.choice = local, .remoteVersion = 1}), "restore_confirmation_required");
    QCOMPARE(resolve({.choice = remote, .remoteVersion = 1, .mergedBody = "a x"}), "invalid_request");
    QCOMPARE(resolve({local, 1, " ", true}), "invalid_request");
    QCOMPARE(resolve({local, 1, "a x", true}), "");
    QCOMPARE(device.at().desired.body, "a x");
    QCOMPARE(device.next()->operation, "restore");
  }

  void aMergedTextKeepsWhatOnlyTheCloudHas() {
    Device device;
    device.save(entry("a"));
    device.next();
    auto other = device.elsewhere("x");
    other.milestone = "first laugh";
    other.mediaIds = {relative};
    device.store.rejectConflict(device.lease, *device.sent, other, "version_conflict");
    device.store.resolve(entryId, {CloudConflictChoice::local, 1, "a x"}, 2);
    const auto merged = device.at().desired;
    QCOMPARE(merged.body, "a x");
    QCOMPARE(merged.milestone, other.milestone);
    QCOMPARE(merged.mediaIds, other.mediaIds);

    // What was removed here does not come back by it.
    device.next();
    device.acknowledge();
    // Saves the entry without the milestone and the medium that the merge had brought, which
    // removes them here. The service still has both unchanged, so the removal wins. The date is
    // the other way round: unchanged here, changed there, so the service's wins. Each field is
    // judged against the version both sides last had in common.
    device.save(entry("a"));
    device.next();
    other = device.elsewhere("y");
    other.eventDate = "2025-02-27";
    device.store.rejectConflict(device.lease, *device.sent, other, "version_conflict");
    device.save(entry("a b"));
    const auto now = device.at();
    device.store.resolve(entryId, {CloudConflictChoice::local, now.remote->version, "a b y"},
                         now.localRevision);
    QVERIFY(device.at().desired.milestone.isEmpty() && device.at().desired.mediaIds.isEmpty());
    QCOMPARE(device.at().desired.eventDate, other.eventDate);
  }

  // Each row: with whom the entry is shared here, in the cloud, and after the choice.
  void aChoiceOfTextsSharesWithNobodyNew_data() {
    QTest::addColumn<QString>("here");
    QTest::addColumn<QString>("cloud");
    QTest::addColumn<QString>("after");
    const std::array<const char*, 3> rows[] = {
        {"nobody", "all", "nobody"}, {"all", "nobody", "nobody"}, {"all", "all", "all"}, {"a", "all", "a"},
        {"all", "a b", "a b"},       {"a b", "b c", "b"},         {"a", "b", "nobody"},
    };
    for (const auto& [here, cloud, after] : rows)
      QTest::addRow("%s, %s", here, cloud) << here << cloud << after;
  }
  void aChoiceOfTextsSharesWithNobodyNew() {
    QFETCH(QString, here);
    QFETCH(QString, cloud);
    // A family without a list of readers means that all of it may read. The ids are made from baby
    // by putting the letter in place of each 3. So when "a" meets "b" and nobody is left, the
    // family itself has to go: an empty list beside it would share the entry with all.
    const auto sharedWith = [](CloudJournal entry, const QString& readers) {
      entry.familyId = readers == "nobody" ? std::nullopt : std::optional(family);
      entry.readerIds.clear();
      if (readers != "nobody" && readers != "all")
        for (const QString& name : readers.split(' ')) entry.readerIds += QString(baby).replace('3', name);
      return entry;
    };
    // The result is the same for both answers, since the user chooses between texts and not
    // between readers: only those stay who could read on both sides.
    for (const auto choice : {CloudConflictChoice::local, CloudConflictChoice::remote}) {
      Device device;
      device.save(sharedWith(entry("a"), here));
      device.next();
      device.store.rejectConflict(device.lease, *device.sent, sharedWith(device.elsewhere("x"), cloud),
                                  "version_conflict");
      device.store.resolve(entryId, {.choice = choice, .remoteVersion = 1}, 2);
      const auto kept = device.at().desired;
      QFETCH(QString, after);
      const auto wanted = sharedWith(entry("a"), after);
      QCOMPARE(kept.familyId, wanted.familyId);
      QCOMPARE(kept.readerIds, wanted.readerIds);
    }
  }

  // A page could already contain a write whose answer is still out, so it has to wait for that
  // answer. Another body under a version that is already known is a false answer, and the cursor
  // then stays where it was, so the page can be asked for again. An older version is skipped
  // without an error.
  void aPageComesWhenEveryOutcomeIsKnown() {
    Device device;
    device.save(entry("a"));
    device.next();
    QCOMPARE(codeOf([&] { device.pull({}); }), "pending_receipt");
    device.acknowledge();
    device.pull({});
    const auto cursor = device.store.status().cursor;
    QCOMPARE(codeOf([&] { device.store.applyPage(device.lease, {{}, account + ":9", false}, {}); }),
             "local_version_conflict");

    auto other = device.at().desired;
    other.body = "not what we sent";
    QCOMPARE(codeOf([&] { device.receive(other); }), "invalid_response");
    QCOMPARE(device.store.status().cursor, cursor);
    other.version = 0;
    device.receive(other);  // an old one
    QCOMPARE(device.at().desired.body, "a");

    auto shared = entry("theirs", relative, relative);
    shared.familyId = family;
    shared.version = 3;
    device.receive(shared);
    QCOMPARE(device.store.entries().size(), 2);
    // A change without an entry takes it out of reach. One written by somebody else goes with its
    // whole history, whereas one's own would stay as "access_revoked".
    device.pull({{.entryId = relative}});
    QCOMPARE(device.store.entries().size(), 1);
    QCOMPARE(device.count("cloud_journal_revision WHERE id = '22222222-2222-4222-8222-222222222222'"), 0);
  }

  void theMothersDiaryNeedsItsOwnConsent() {
    Device device;
    auto diary = entry("mine");
    diary.kind = "mother";
    device.save(diary);
    const auto sent = *device.next();
    // Nothing to settle while consent lasts, as next itself repeats the write. When consent is
    // withdrawn, next passes over the diary, and nextSettlement hands out the very same request,
    // because its outcome still has to be learned. After the cancellation the diary waits here
    // until consent is given again.
    QVERIFY(!device.store.nextSettlement(device.lease));
    device.lease = device.begin(false);
    device.save(entry("baby's", relative));
    QCOMPARE(device.next()->entryId, relative);
    device.acknowledge();
    QVERIFY(!device.next());
    const auto asked = device.store.nextSettlement(device.lease);
    QCOMPARE(asked->request, sent.request);
    device.store.acknowledgeCancellation(device.lease, *asked);
    QVERIFY(!device.next() && !device.store.nextSettlement(device.lease));
    QCOMPARE(device.state(), "waiting");
    device.lease = device.begin(true);
    QCOMPARE(device.next()->entryId, entryId);
  }

  void nothingIsLeftOfAnErasedEntryAndNothingBringsItBack() {
    TestClock clock("2025-03-01T08:30");
    Device device;
    device.save(entry("a"));
    device.next();
    auto& database = *device.database;
    const QString scope = device.store.scope.scope;
    // Takes the columns by value, so adding the scope leaves draft as it is, and the same row can
    // be tried again after the erasure.
    const auto add = [&](const char* table, ColumnMap columns) {
      columns.set("scope", scope);
      database.insert(table, columns);
    };
    const ColumnMap draft{
        {"id", entryId}, {"snapshot", "a"}, {"base_revision", 1}, {"draft_version", 1}, {"updated_at", ""}};
    add("cloud_draft", draft);
    add("cloud_recovery_item", {{"id", entryId}, {"snapshot", "a"}});
    for (const char* phase : {"running", "cancelled"})
      add("cloud_ai_task", {{"id", phase},
                            {"entry_id", entryId},
                            {"baby_id", baby},
                            {"source_version", 1},
                            {"draft_version", 1},
                            {"input_hash", ""},
                            {"model", ""},
                            {"request_key", phase},
                            {"request_hash", ""},
                            {"original", "a"},
                            {"phase", phase},
                            {"created_at", ""},
                            {"expires_at", ""}});
    // The first is still under way, and the second is finished but has a file left on this
    // machine, so both need clearing. The third is finished with nothing retained and the fourth
    // is cancelled, so these two stay untouched.
    const std::tuple<const char*, const char*, int> uploads[] = {
        {"1", "uploading", 0}, {"2", "finished", 1}, {"3", "finished", 0}, {"4", "cancelled", 0}};
    for (const auto& [id, phase, retained] : uploads)
      add("cloud_media_task", {{"installation", ""},
                               {"id", id},
                               {"baby_id", baby},
                               {"entry_id", entryId},
                               {"kind", ""},
                               {"mime_type", ""},
                               {"preparation", ""},
                               {"create_key", ""},
                               {"complete_key", ""},
                               {"process_key", ""},
                               {"cancel_key", ""},
                               {"phase", phase},
                               {"local_retained", retained},
                               {"created_at", ""}});

    CloudErasureStore erasures(device.store);
    erasures.applyErasure(device.lease, entryId);
    clock.pass(1s);
    // Erasing again must change nothing. The generations below stand at 1 and not at 2, and
    // observed_at keeps the time of the first call: 08:30 in a zone eight hours ahead is 00:30 in
    // UTC.
    erasures.applyErasure(device.lease, entryId);
    for (const char* table : {"cloud_journal", "cloud_journal_revision", "cloud_journal_write", "cloud_draft",
                              "cloud_recovery_item WHERE snapshot IS NOT NULL",
                              "cloud_ai_task WHERE phase <> 'cancelled' AND original IS NOT NULL"})
      QCOMPARE(device.count(table), 0);
    QCOMPARE(database.read<QString>("SELECT group_concat(id || phase || generation) FROM cloud_media_task"),
             "1erasing1,2erasing1,3finished0,4cancelled0");
    QCOMPARE(database.read<QString>("SELECT observed_at FROM cloud_journal_erasure"),
             "2025-03-01T00:30:00.000Z");
    QCOMPARE(database.read<QString>("SELECT group_concat(id) FROM cloud_ai_task WHERE phase = 'cancelling'"),
             "running");

    QCOMPARE(codeOf([&] { device.save(entry("again")); }), "record_erased");
    // The same row went in before the erasure. Now the database itself refuses it, so even code
    // that writes past the store cannot bring a draft back.
    QVERIFY_THROWS_EXCEPTION(DatabaseError, add("cloud_draft", draft));
    // The erasure is noted even without an entry to delete, so that a copy arriving later finds
    // it.
    device.pull({{.entryId = relative, .purge = true}});  // one that was never here
    QVERIFY(erasures.isErased(relative));
  }

  void anEntryThatCannotBeReadStopsNoOther() {
    Device device;
    device.save(entry("broken"));
    device.save(entry("sound", relative));
    // Breaks the stored JSON of one entry. The list and next pass over it and go on with the sound
    // one.
    device.database->run("UPDATE cloud_journal SET desired = '{' WHERE id = ?", entryId);
    QCOMPARE(device.store.entries().size(), 1);
    QCOMPARE(device.next()->entryId, relative);
    device.acknowledge();
    QVERIFY(!device.next());
    auto incoming = entry("from the service");
    incoming.version = 1;
    device.receive(incoming);  // nothing that was not sent gives way
    QCOMPARE(device.store.entries().size(), 1);
    // While the entry was dirty, the service's version could not replace it, unreadable or not,
    // because something unsent would be lost. Once it counts as sent, the incoming text fills the
    // gap.
    device.database->run("UPDATE cloud_journal SET dirty = 0");
    device.receive(incoming);
    QCOMPARE(device.at().desired.body, "from the service");

    device.save(entry("edited"));
    const auto lost = device.next()->request.key;
    // A queued write whose stored copy is spoilt cannot be repeated to the letter. It is built
    // again from the entry, and as another request it needs another key.
    device.database->run("UPDATE cloud_journal_write SET snapshot = ''");
    QVERIFY(device.next()->request.key != lost);  // sent anew
  }

  // All three stores work on one database. The two of the same account see the same entries and
  // settings, and the generation noted by one is read by the other, so it lies in the database and
  // not in the object. The store of the other account sees nothing of this.
  void eachAccountHasItsOwnWorkspace() {
    Device device;
    device.save(entry("a"));
    const auto open = [&]() -> SqliteDatabase& { return *device.database; };
    CloudSyncStore same(open, scopeOf(account)), other(open, scopeOf(relative));
    QCOMPARE(same.entries().size(), 1);
    QVERIFY(same.status().enabled);
    QVERIFY(other.entries().isEmpty() && !other.status().enabled);

    same.observeRestoreGeneration(3);
    QCOMPARE(device.store.restoreGeneration(), 3);
    QCOMPARE(other.restoreGeneration(), std::nullopt);
    QCOMPARE(codeOf([&] { other.observeRestoreGeneration(0); }), "invalid_response");
    QCOMPARE(codeOf([] { scopeOf("A"); }), "identity_mismatch");
  }
};

QTEST_MAIN(CloudSyncStoreTest)
#include "cloud_sync_store_test.moc"
