/*
 * Runs the import service against a real database and real files, without a window. A Machine
 * joins the local journal, the cloud stores and the service over one home folder, and building
 * another on that folder acts as a restart. Entries pass from a preview, which gives a reason for
 * each one that stays, through a backup on disk into cloud entries or, with photos, into drafts
 * whose media go to the uploads. The tests then damage, remove or interrupt something between
 * those steps, and check that nothing is lost or copied twice.
 */
#include <sys/stat.h>

#include <QDirIterator>
#include <QThreadPool>
#include <QtTest>

#include "cloud/test_device.h"
#include "features/cloud_import/services/cloud_import_service.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "features/journal/providers/journal_provider.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_journal.h"

static const QString account = "11111111-1111-4111-8111-111111111111";

// Region and origin are taken from the validated endpoint, so that both halves of the scope agree.
static CloudScope scopeOf(const QString& accountId) {
  const auto endpoint = CloudEndpoint::validate("https://cloud.test", "tandri-staging");
  return {endpoint, {.accountId = accountId, .dataRegion = endpoint.region, .origin = endpoint.origin()}};
}

// A machine with a journal of its own, whose owner is signed in.
struct Machine {
  // A new home gets consent and a baby, while a reopened one goes on with the baby it has. Without
  // that, a restart would preview for a different baby and find its earlier copies refused.
  explicit Machine(const QString& home, const QString& documents = {})
      : app(home),
        store(std::make_shared<CloudSyncStore>(&AppDatabase::instance, scopeOf(account))),
        uploads(std::make_shared<CloudUploadStore>(store, account, home)),
        service(store, read(journalMediaStoreProvider), documents.isEmpty() ? home + "/Documents" : documents,
                [this] { return std::make_shared<CloudUploadPreparation>(uploads); }),
        imports(*store) {
    const auto babies = CloudBabyStore(*store).babies();
    // The first flag is the consent without which copying ends in consent_required; the second
    // also lets the mother's entries go.
    if (babies.empty()) store->configure(true, false);
    baby = babies.empty() ? newBaby() : babies.front().baby.id;
  }

  QString newBaby() const {
    return CloudBabyStore(*store).createBaby({.name = "豆豆", .gender = "girl"}).baby.id;
  }
  // Takes the next number for each photo, also across machines, so that the pictures of different
  // entries are not made from the same number.
  JournalEntry write(const QString& body, int photos = 0) const {
    auto entry = newEntry(QDate(2025, 2, 20));
    entry.body = body;
    for (int i = 0; i < photos; ++i) entry.media += storePhoto(look++, {8, 8});
    storeEntry(entry);
    return entry;
  }
  // An empty string means that the entry can be copied, which is why an entry missing from the
  // preview needs an answer of its own.
  QString reasonOf(const JournalEntry& entry) {
    for (const auto& candidate : service.preview(baby).candidates)
      if (candidate->id == entry.id) return candidate->reason.value_or("");
    return "not there";
  }
  // Makes a fresh preview each time and narrows it to what can be copied, since a plan that holds
  // anything else is refused as a whole. The callback stands for a user who never stops it.
  int copyAll() {
    return resultOf(service.copy(service.preview(baby).copyable(), [] { return true; }));
  }
  // The text is pasted behind FROM, so a caller can pass a join as well as a table.
  static int count(const char* rows) {
    return AppDatabase::instance().read<int>(std::string("SELECT count(*) FROM ") + rows);
  }
  // Raises the version alone and leaves the words as they were; the import goes by the version and
  // treats the entry as changed.
  static void touch(const JournalEntry& entry) {
    AppDatabase::instance().run("UPDATE journal_entry SET version = version + 1 WHERE id = ?", entry.id);
  }

  // Members are built in this order, so the app is there before the stores that use its database
  // and goes only after them.
  TestApp app;
  const std::shared_ptr<CloudSyncStore> store;
  const std::shared_ptr<CloudUploadStore> uploads;
  CloudImportService service;
  CloudImportStore imports;
  QString baby;
  inline static int look = 0;
};

// Uses lstat so that a symbolic link is described itself and not its target. For a path that does
// not exist, the zeroed struct comes back.
static struct stat stateOf(const QString& path) {
  struct stat state{};
  lstat(QFile::encodeName(path), &state);
  return state;
}

class CloudImportTest : public QObject {
  Q_OBJECT

  TestClock clock{"2025-03-01T08:30"};
  QTemporaryDir home;

 private slots:
  // Qt Test calls this before each test function, so none sees the files or the database of the
  // one before.
  void init() { home = QTemporaryDir(); }

  void whatStaysAndWhy() {
    Machine here(home.path());
    auto& database = AppDatabase::instance();
    const auto text = here.write("看鸭子"), photos = here.write("", 2), empty = here.write(" \n");
    auto mother = newEntry(QDate(2025, 2, 21));
    mother.kind = JournalKind::mother;
    mother.milestone = "自己的一天";
    storeEntry(mother);
    QCOMPARE(here.reasonOf(text), "");
    QCOMPARE(here.reasonOf(photos), "");
    QCOMPARE(here.reasonOf(empty), "empty");
    QCOMPARE(here.reasonOf(mother), "mother");
    // The same entry that was held back a moment ago becomes copyable through the consent alone.
    here.store->configure(true, true);
    QCOMPARE(here.reasonOf(mother), "");

    // Removes the row and leaves the file. That is told apart from a lost or altered file, which
    // gives media_damaged.
    database.run("DELETE FROM journal_media WHERE id = ?", photos.media[1].id);
    QCOMPARE(here.reasonOf(photos), "media_missing");

    // The text and the mother's entry go; the blank one and the one with a missing photo stay.
    QCOMPARE(here.copyAll(), 2);
    QCOMPARE(here.reasonOf(text), "copied");
    Machine::touch(text);
    QCOMPARE(here.reasonOf(text), "changed");
    // A copy belongs to the baby it was made for. The entry has also been touched by now, but the
    // other baby is the reason that is reported.
    here.baby = here.newBaby();
    QCOMPARE(here.reasonOf(text), "different_baby");
    QCOMPARE(codeOf([&] { here.service.preview(newCloudID()); }), "read_only");
  }

  void theBackupIsADiaryForItsOwnerAlone() {
    Machine here(home.path());
    const auto text = here.write("看鸭子"), photos = here.write("在公园", 2);
    QCOMPARE(here.copyAll(), 2);

    const auto backup = here.imports.importBackups().at(0);
    QCOMPARE(backup.entryCount, 2);
    // Backups are kept apart by scope. Beside each JSON file stands a folder with the same id,
    // which holds one folder for each entry with photos, and in it the files numbered from 0.
    const QString folder = home.path() + "/Documents/cloud_import_backups/" + here.store->scope.scope;
    QCOMPARE(backup.path, folder + '/' + backup.id + ".json");
    for (int i = 0; i < 2; ++i) {
      const QString kept = QString("%1/%2/%3/%4.media").arg(folder, backup.id, photos.id).arg(i);
      const auto file = stateOf(kept),
                 original = stateOf(read(journalMediaStoreProvider)->fileFor(photos.media[i]));
      // Equal inodes mean that the backup is a hard link to the journal's own file.
      QCOMPARE(file.st_ino, original.st_ino);  // it takes no room
      // The mask drops the bits for the file type, so only the permissions are compared: the owner
      // may read and write, others nothing.
      QCOMPARE(file.st_mode & 0777, 0600U);
    }
    QCOMPARE(stateOf(backup.path).st_mode & 0777, 0600U);
    for (const QString& path : {folder, folder + '/' + backup.id, folder + '/' + backup.id + '/' + photos.id})
      QCOMPARE(stateOf(path).st_mode & 0777, 0700U);

    const Json document = parseJson(resultOf(here.service.document(backup)));
    QStringList keys;
    for (const auto& member : document.items()) keys += QString::fromStdString(member.key());
    // The joined string also fixes the order of the members, not just their names.
    QCOMPARE(keys.join(' '),
             "format version media_files batch_id origin region account_id baby_id created_at entries");
    QCOMPARE(document["media_files"].size(), 1U);
    QCOMPARE(document["entries"].size(), 2U);
    for (const Json& entry : document["entries"]) {
      // Finds the original by its id, so the order of entries in the backup does not matter.
      const auto& original = entry["id"].get<QString>() == text.id ? text : photos;
      QCOMPARE(entry["media_count"].get<int>(), int(original.media.size()));
      // An entry read back from the backup must give the very snapshot it was made from.
      QCOMPARE(JournalEntry::fromSnapshot(writeJson(entry)).snapshotText(), original.snapshotText());
    }

    QFile file(backup.path);
    // One blank at the end leaves the JSON readable, yet the document must be refused: a backup
    // has to be unchanged, not merely possible to parse.
    QVERIFY(file.open(QFile::Append) && file.write(" ") == 1);
    file.close();
    QCOMPARE(codeOf(here.service.document(backup)), "backup_failed");
  }

  // Text alone becomes an entry that waits for the next sync, while an entry with photos becomes a
  // draft to be published later.
  void whatBecomesOfThem() {
    Machine here(home.path());
    const auto text = here.write("看鸭子"), photos = here.write("在公园", 2);
    here.copyAll();
    const auto entries = here.store->entries();
    QCOMPARE(entries.size(), 1);
    const auto& copy = *entries.at(0);
    QVERIFY(copy.dirty && copy.localRevision == 1 && !copy.remote);
    QCOMPARE(copy.desired.body, "看鸭子");
    QCOMPARE(copy.desired.eventDate, "2025-02-20");
    QCOMPARE(copy.desired.babyId, here.baby);
    QVERIFY(copy.desired.id != text.id);

    const auto drafts = here.store->drafts();
    QCOMPARE(drafts.size(), 1);
    QCOMPARE(drafts.at(0)->journal.body, "在公园");
    QCOMPARE(drafts.at(0)->draftVersion, 1);
    // The join includes the draft version, so this counts a publication only if it was ordered for
    // the draft as it stands now.
    QCOMPARE(Machine::count("cloud_auto_publish JOIN cloud_draft USING (scope, id, draft_version)"), 1);
    QCOMPARE(Machine::count("cloud_import_media JOIN cloud_draft d ON d.id = target_id"), 2);
  }

  // Another computer has this folder too, or it comes from a backup: nothing here tells of the first copy.
  void aCopiedFolderMakesNoSecondCopy() {
    Machine here(home.path());
    here.write("看鸭子");
    QCOMPARE(here.copyAll(), 1);
    const auto id = AppDatabase::instance().read<QString>("SELECT id FROM cloud_journal");
    // Forgets what was imported but leaves the copies. The next run counts the entry as done
    // again, yet adds no second revision.
    AppDatabase::instance().execute("DELETE FROM cloud_import");
    QCOMPARE(here.copyAll(), 1);
    QCOMPARE(Machine::count("cloud_journal_revision"), 1);

    // What was erased in the cloud must not return through the import either, so the run counts 1
    // and still leaves no entry.
    CloudErasureStore(*here.store).purge(id);
    AppDatabase::instance().execute("DELETE FROM cloud_import");
    QCOMPARE(here.copyAll(), 1);
    QCOMPARE(Machine::count("cloud_journal"), 0);
  }

  // Nobody can mend them from here, and all others must still be able to go.
  void damagedPhotosHoldUpNoOther() {
    Machine here(home.path());
    here.write("看鸭子");
    const auto missing = here.write("少了一张", 2), damaged = here.write("坏了一张", 1),
               sound = here.write("好的", 1);
    const auto files = read(journalMediaStoreProvider);
    QVERIFY(QFile::rename(files->fileFor(missing.media[1]), home.filePath("elsewhere")));
    QFile photo(files->fileFor(damaged.media[0]));
    // ReadWrite does not truncate, so only the first byte changes and the size stays the same. The
    // damage can be seen in the content alone.
    QVERIFY(photo.open(QFile::ReadWrite) && photo.write("?") == 1);
    photo.close();

    // The text and the entry with the sound photo are copied; the two others are passed over and
    // do not fail the run.
    QCOMPARE(here.copyAll(), 2);
    QCOMPARE(here.reasonOf(missing), "media_damaged");
    QCOMPARE(here.reasonOf(damaged), "media_damaged");
    QCOMPARE(here.reasonOf(sound), "waiting");

    QVERIFY(QFile::rename(home.filePath("elsewhere"), files->fileFor(missing.media[1])));
    // Lets entries that were marked as damaged be tried again. Only the one whose file is back can
    // go; the other is found damaged once more and is not copyable afterwards.
    here.service.lookAgain();
    QCOMPARE(here.copyAll(), 1);
    QCOMPARE(here.reasonOf(missing), "waiting");
    QCOMPARE(here.service.preview(here.baby).copyable().candidates.size(), 0);
    // QDir counts the dot and dot-dot entries too, hence 2. Each of the two backups adds a JSON
    // file and a folder, hence 4, and nothing half finished may lie beside them.
    QCOMPARE(QDir(QFileInfo(here.imports.importBackups().at(0).path).path()).count(), 2U + 4);  // two copies
  }

  void whatIsNoLongerWantedIsNotCopied() {
    Machine here(home.path());
    const auto entry = here.write("看鸭子");
    const auto other = here.write("也在公园");
    const auto plan = here.service.preview(here.baby);
    const auto copy = [&](const CloudImportPlan& what, bool wanted = true) {
      return here.service.copy(what, [wanted] { return wanted; });
    };
    // The callback is asked before anything is written, so a run that is unwanted from the start
    // leaves no batch behind.
    QCOMPARE(codeOf(copy(plan, false)), "sync_paused");
    QCOMPARE(codeOf(copy(plan.select({}))), "invalid_request");
    // The plan still holds the old version of this entry, so the run copies the other one and
    // returns 1.
    Machine::touch(other);
    QCOMPARE(resultOf(copy(plan)), 1);
    QCOMPARE(resultOf(copy(plan)), 0);  // from a list that is out of date
    // This preview still lists the entry that was copied, and a plan is accepted only if all its
    // entries were copyable when it was made.
    QCOMPARE(codeOf(copy(here.service.preview(here.baby))), "invalid_request");
    QCOMPARE(here.reasonOf(other), "");

    // Made while the consent still held, so this shows that copying asks for it again and does not
    // rely on the preview.
    const auto before = here.service.preview(here.baby).copyable();
    here.store->configure(false, false);
    QCOMPARE(codeOf(copy(before)), "consent_required");
    QCOMPARE(codeOf(copy(here.service.preview(here.baby).copyable())), "consent_required");
    QCOMPARE(Machine::count("cloud_import"), 1);
    // Of all the runs above only one copied something, and only that one may leave a batch.
    QCOMPARE(Machine::count("cloud_import_batch"), 1);
  }

  // The backup must fail when its folder is a symbolic link, as the entries would otherwise be
  // written to wherever it leads. Nothing may be marked as imported then.
  void aLinkAmongTheFoldersIsNotFollowed() {
    Machine here(home.path());
    here.write("看鸭子");
    QVERIFY(QDir(home.path()).mkpath("Documents") && QDir(home.path()).mkpath("elsewhere"));
    QVERIFY(QFile::link(home.filePath("elsewhere"), home.path() + "/Documents/cloud_import_backups"));
    QCOMPARE(codeOf([&] { here.copyAll(); }), "backup_failed");
    QVERIFY(QDir(home.filePath("elsewhere")).isEmpty());
    QCOMPARE(Machine::count("cloud_import"), 0);
  }

  // What was cut off has filled that disk already.
  void anotherDiskIsFilledOnlyOnce() {
    // The test needs a second file system, because hard links cannot cross from one to another. If
    // the home is in memory already, the current directory serves as the other disk.
    const bool inMemory = stateOf("/dev/shm").st_dev == stateOf(home.path()).st_dev;  // as ./test has it
    const QTemporaryDir other((inMemory ? QDir::currentPath() : "/dev/shm") + "/tandri-XXXXXX");
    if (!other.isValid() || stateOf(other.path()).st_dev == stateOf(home.path()).st_dev)
      QSKIP("there is only one disk");
    Machine here(home.path(), other.path());
    const auto entry = here.write("在公园", 1);
    const auto kept = [&] {
      QList<ino_t> files;
      for (QDirIterator all(other.path(), {"*.media"}, QDir::Files, QDirIterator::Subdirectories);
           all.hasNext();)
        files += stateOf(all.next()).st_ino;
      return files;
    };
    here.copyAll();
    QCOMPARE(kept().size(), 1);
    AppDatabase::instance().execute("DELETE FROM cloud_import");  // as if the power had gone before
    here.copyAll();
    // There are two names now, one for each backup, but both lead to one inode: the second backup
    // links to the bytes that the first had to copy.
    QCOMPARE(kept().size(), 2);
    QCOMPARE(kept()[0], kept()[1]);
  }

  void photosGoToTheUploads() {
    Machine here(home.path());
    const auto entry = here.write("在公园", 2), cleared = here.write("在海边", 1),
               broken = here.write("坏了", 1);
    auto film = newEntry(QDate(2025, 2, 20));
    film.media += storePhoto(7, {8, 8});
    film.media[0].kind = JournalMediaKind::video;
    storeEntry(film);
    QCOMPARE(here.copyAll(), 4);
    const auto backup = here.imports.importBackups().at(0);
    QVERIFY(QFile::remove(backup.mediaPath(cleared.id, 0)));
    QFile photo(backup.mediaPath(broken.id, 0));
    // Alters the backup's file in place, with its size unchanged, so that it no longer matches
    // what was backed up.
    QVERIFY(photo.open(QFile::ReadWrite) && photo.write("?") == 1);
    photo.close();

    const auto resume = [&](bool wanted = true) {
      return here.service.resumeMedia([wanted] { return wanted; });
    };
    QCOMPARE(codeOf(resume(false)), "sync_paused");
    // Four entries with five files are waiting, and three uploads can begin. The others must not
    // keep them back.
    QCOMPARE(resultOf(resume()), 3);
    QVERIFY(photo.open(QFile::ReadWrite) && photo.write("\x89") == 1);  // as it was
    photo.close();
    // Mending the file is not enough: what has failed once is left alone until lookAgain is
    // called.
    QCOMPARE(resultOf(resume()), 0);  // it would be read again after every sync
    QCOMPARE(here.uploads->tasks().size(), 3);
    QStringList order;
    for (const auto& draft : here.store->drafts())
      if (draft->journal.body == "在公园") order = CloudSharingStore(*here.store).draftMediaOrder(*draft);
    QCOMPARE(order.size(), 2);
    QCOMPARE(here.imports.waiting().entries.size(), 4);

    // What the user has cancelled is begun anew, once it was tidied up.
    here.uploads->requestCancel(order[0]);
    // A cancellation that is only requested still blocks a new start. It takes the phase set
    // below, after which this one photo begins again.
    QCOMPARE(resultOf(resume()), 0);
    AppDatabase::instance().run("UPDATE cloud_media_task SET phase = 'cancelled' WHERE id = ?", order[0]);
    QCOMPARE(resultOf(resume()), 1);
    here.service.lookAgain();
    QCOMPARE(resultOf(resume()), 1);
  }

  // Local drafts move to the cloud only if nothing gets lost on either side. Each draft here is
  // one case, and those that must stay are collected in a set.
  void draftsGoOrStay() {
    Machine here(home.path());
    const auto saved = here.write("看鸭子"), opened = here.write("看天鹅"), edited = here.write("看松鼠"),
               damaged = here.write("少了照片", 1);
    const auto photo = here.write("在海边", 1);
    QVERIFY(QFile::remove(read(journalMediaStoreProvider)->fileFor(damaged.media[0])));
    here.copyAll();
    // Changes the cloud's copy after the import, so that the local draft of this entry is based on
    // older words.
    for (const auto& copy : here.store->entries())
      if (copy->desired.body == edited.body)
        here.store->save(copy->desired.edit({{"body", "看两只松鼠"}}), copy->localRevision);
    // Without an entry, this starts a new memory; with one, it writes a draft that edits it. The
    // id is the same either way.
    const auto draft = [](const QString& body, JournalEntry of = newEntry(QDate(2025, 2, 28))) {
      of.body = body;
      read(journalRepositoryProvider)->saveDraft(of);
      return of.id;
    };
    // Takes an existing copy as its pattern, so that the baby and the other fields fit, and sets
    // the date the local drafts have. Only the body can then make the two sides differ.
    const auto writeInCloud = [&](const QString& id, const QString& body) {
      CloudJournal entry = here.store->entries().at(0)->desired;
      entry.id = id;
      entry.body = body;
      entry.eventDate = "2025-02-28";
      CloudDraftStore(*here.store).write({.journal = entry, .baseRevision = 0, .draftVersion = 1});
    };
    const QString fresh = draft("新的"), known = draft("两边一样");
    writeInCloud(known, "两边一样");
    draft("看鸭子和鹅", saved);
    draft("看天鹅", opened);  // in which nothing was written

    // The three are a blank draft, one that is a single character over the limit of 5000, and one
    // whose entry was never copied because its photo is gone.
    QSet<QString> staying{draft(" "), draft(QString(5001, 'a')),
                          draft("还是少了照片", damaged.edit({.media = QList<JournalMedia>()}))};
    staying += draft("看松鼠！", edited);  // it would undo what was written in the cloud
    staying += draft("在海边", photo.edit({.media = QList<JournalMedia>()}));  // without the photo
    staying += draft("有照片", newEntry(QDate(2025, 2, 28)).edit({.media = {{storePhoto(1, {8, 8})}}}));
    const QString other = draft("这里改过"), erased = draft("云端删掉的");
    writeInCloud(other, "云端改过");
    AppDatabase::instance().run("INSERT INTO cloud_journal_erasure VALUES (?, ?, '2025')",
                                here.store->scope.scope, erased);
    staying += {other, erased};

    // Four drafts leave the machine but only two are counted: the new one and the edit. The one
    // that was equal on both sides and the one without changes had nothing to bring.
    QCOMPARE(here.imports.importLocalDrafts(here.baby), 2);
    QSet<QString> left;
    for (const auto& one : read(journalRepositoryProvider)->drafts().entries) left += one->id;
    QCOMPARE(left, staying);
    QCOMPARE(here.imports.importLocalDrafts(here.baby), 0);

    // That of a saved memory is an edit of its copy, not a second memory.
    QStringList texts;
    for (const auto& one : here.store->drafts()) texts += one->journal.body;
    texts.sort();
    QCOMPARE(texts, QStringList({"两边一样", "云端改过", "在海边", "新的", "看鸭子和鹅"}));
    // Only drafts that edit a published entry have a base revision. Publishing them must leave
    // three entries, with the edited text in place of the old one.
    for (const auto& one : here.store->drafts())
      if (one->baseRevision) CloudPublicationStore(*here.store).publishDraft(*one);
    texts.clear();
    for (const auto& one : here.store->entries()) texts += one->desired.body;
    texts.sort();
    QCOMPARE(texts, QStringList({"看两只松鼠", "看天鹅", "看鸭子和鹅"}));
    // The draft keeps its id on the way, so it can be found in the cloud's store by the local one.
    QVERIFY(CloudDraftStore(*here.store).draft(fresh));
  }

  // Each time the power goes one step later, and the next start goes on with what it left.
  void killedAtEveryStep() {
    CloudService service;
    TestDevice device(service);
    // An optional lets the machine be destroyed and built anew over the same home, as a restart
    // would do.
    std::optional<Machine> here(std::in_place, device.home());
    // Entries 0 and 35 get two photos each, which makes the 2 drafts and 4 media expected at the
    // end; the other 68 are plain text.
    for (int i = 0; i < 70; ++i) here->write(QString("第 %1 天").arg(i), i % 35 == 0 ? 2 : 0);
    const auto local = [] { return read(journalRepositoryProvider)->entries().entries; };
    QStringList before;
    for (const auto& entry : local()) before += entry->snapshotText();

    int kills = 0;
    // Each round starts a copy of what is left and lets it go as many steps as there were rounds
    // before. The first is cut off without a step, and the loop ends once a copy finishes within
    // its steps.
    for (bool done = false; !done; ++kills) {
      const auto copy = here->service.copy(here->service.preview(here->baby).copyable(), [] { return true; });
      for (int step = 0; step < kills && !copy.done(); ++step) {
        // One step lets the workers finish and then hands their results to this thread, so the
        // copy goes on by stages and not by chance.
        QThreadPool::globalInstance()->waitForDone();
        QCoreApplication::processEvents();
      }
      done = copy.done();
      // No worker may still be using the stores when the machine is taken down.
      QThreadPool::globalInstance()->waitForDone();
      device.kill();
      here.reset();
      here.emplace(device.home());
    }
    // Guards the test itself: if the copy ended after a few steps, hardly any place for a cut
    // would have been tried.
    QVERIFY2(kills > 20, qPrintable(QString::number(kills)));

    QStringList after, texts;
    for (const auto& entry : local()) after += entry->snapshotText();
    QCOMPARE(after, before);
    for (const auto& entry : here->store->entries()) texts += entry->desired.body;
    for (const auto& draft : here->store->drafts()) texts += draft->journal.body;
    QCOMPARE(texts.size(), 70);
    // The size before shows that none is missing, the size after that none came twice; a loss and
    // a double could otherwise cancel out.
    texts.removeDuplicates();
    QCOMPARE(texts.size(), 70);
    QCOMPARE(here->store->drafts().size(), 2);
    QCOMPARE(Machine::count("cloud_import_media"), 4);

    int backedUp = 0;
    for (const auto& backup : here->imports.importBackups()) {
      backedUp += backup.entryCount;
      QVERIFY(resultOf(here->service.document(backup)).size() > 0);
    }
    // The sum over all backups is exactly 70, so the interrupted rounds have not listed an entry
    // in two of them.
    QCOMPARE(backedUp, 70);
  }
};

QTEST_MAIN(CloudImportTest)
#include "cloud_import_test.moc"
