/*
 * Runs the repository against a real database and real media files and checks what becomes of
 * drafts, versions, lists and photos when something else writes in between. `Journal` sets up the
 * application, clock, store and repository; its `result` turns the event loop until a job is done
 * and passes on its failure. The other window is played by writing directly through the same
 * repository or database. A refused action is then followed by a look at what was left, since
 * drafts and files matter as much as the message.
 */
#include "features/journal/services/journal_repository.h"

#include <QtTest>

#include "core/files/own_folders.h"
#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

// Edits a photo by copying it; `meanwhile` happens before it is done.
class TestStore : public JournalMediaStore {
 public:
  using JournalMediaStore::JournalMediaStore;

  // Size and checksum belong to the three bytes of this one character, so a photo counts as intact
  // only while its file holds exactly that.
  JournalMedia add(const QString& id) {
    const JournalMedia media{.id = id,
                             .relativePath = id + ".png",
                             .mimeType = "image/png",
                             .byteSize = 3,
                             .sha256 = QCryptographicHash::hash("岚", QCryptographicHash::Sha256).toHex(),
                             .provenance = JournalProvenance::decodedPhoto,
                             .createdAt = Instant::now()};
    write(media, "岚");
    return media;
  }
  // Replaces the content but not the record, which is how a test damages a photo and later mends
  // it.
  void write(const JournalMedia& media, const char* content) {
    QFile file(fileFor(media));
    if (!file.open(QFile::WriteOnly) || file.write(content) < 0) qFatal("no media folder");
  }

  // The new file is written before `meanwhile()` runs. Whatever a test does there finds a finished
  // copy that has to be cleared away if the edit is refused. The id gains a "+", so an edit of "2"
  // is "2+".
  Job<JournalMedia> editPhoto(JournalMedia media, PhotoEditRecipe recipe, std::stop_token) override {
    JournalMedia edited = add(media.id + "+");
    edited.provenance = JournalProvenance::editedPhoto;
    edited.sourceMediaId = media.id;
    edited.source = std::make_shared<const JournalMedia>(media);
    edited.recipe = recipe;
    meanwhile();
    co_return edited;
  }
  std::function<void()> meanwhile = [] {};
};

// The order of the members matters: they are made from top to bottom and destroyed in reverse, so
// the application is there before the store asks for its folder and outlives the repository.
struct Journal : QObject {
  TestApp app;
  TestClock clock{"2025-03-01T08:30"};
  std::shared_ptr<TestStore> store = std::make_shared<TestStore>(applicationFolder());
  JournalRepository repository{store};

  JournalEntry draft(const QString& body, const QList<JournalMedia>& media = {}) {
    const auto draft = repository.createDraft().edit({.body = body, .media = media});
    repository.saveDraft(draft);
    return draft;
  }
  // Throws what the job has thrown, so `failureOf` can be put around it like around a plain call.
  JournalEntry save(const JournalEntry& draft) { return result(repository.save(draft)); }
  JournalEntry save(const QString& body, const QList<JournalMedia>& media = {}) {
    return save(draft(body, media));
  }

  // Awaits the job and leaves its value or its exception in the variables of `result`. Those must
  // live until it is done, which the loop there sees to.
  template<class T>
  Job<> keep(Job<T> job, std::optional<T>* value, std::exception_ptr* failure) {
    try {
      *value = co_await std::move(job);
    } catch (const std::exception&) {
      *failure = std::current_exception();
    }
  }
  template<class T>
  T result(Job<T> job) {
    std::optional<T> value;
    std::exception_ptr failure;
    // The job must be kept in a variable while events are handled, as it is asked again and again
    // whether it is done.
    const auto kept = keep(std::move(job), &value, &failure);
    while (!kept.done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    if (failure) std::rethrow_exception(failure);
    return *value;
  }

  // Returns an empty text if nothing was refused; other exceptions go on and fail the test.
  static QString failureOf(const std::function<void()>& work) {
    try {
      work();
    } catch (const UserFailure& failure) {
      return failure.message();
    }
    return {};
  }

  // Keeps the order of the list, so one comparison covers content and sorting.
  static QString bodies(const JournalEntries& list) {
    QStringList all;
    for (const auto& entry : list.entries) all += entry->body;
    return all.join(' ');
  }
  static int count(const char* table) {
    return AppDatabase::instance().read<int>(std::string("SELECT count(*) FROM ") + table);
  }
};

static const QString overtaken = "这条记录已发生变化，草稿已保留，请返回重新打开",
                     changed = "记录或草稿已变化，未替换照片，请返回重新打开";

class JournalRepositoryTest : public QObject {
  Q_OBJECT

 private slots:
  void aDraftBecomesTheNextVersion() {
    Journal journal;
    const auto draft = journal.draft("a");
    QCOMPARE(Journal::bodies(journal.repository.drafts()), "a");
    const auto first = journal.save(draft);
    QCOMPARE(first.version, 1);
    QVERIFY(!journal.repository.hasDraft(first.id));
    // Saved without a draft stored before. The version in the entry is the one it was made from,
    // and saving gives the next.
    const auto second = journal.save(first.edit({.body = "b"}));
    QCOMPARE(Journal::bodies(journal.repository.revisions(first.id)), "b a");
    QCOMPARE(Journal::bodies(journal.repository.entries()), "b");
    // Each save leaves its own row: version 2 does not replace the waiting row of version 1.
    QCOMPARE(AppDatabase::instance().read<QString>(
                 "SELECT group_concat(version || operation || state) FROM journal_outbox"),
             "1saveawaiting_consent,2saveawaiting_consent");

    const auto other = journal.repository.createDraft();
    QVERIFY(other.authorId == first.authorId && other.babyId == first.babyId &&
            other.spaceId == first.spaceId);
    // The three ids are compared with each other as well, so that none has slipped into the place
    // of another.
    QVERIFY(QSet<QString>({other.authorId, other.babyId, other.spaceId}).size() == 3);
  }

  void aDraftThatWasOvertakenIsKeptAndCanStillBeSaved() {
    Journal journal;
    const auto first = journal.save("a");
    const auto draft = journal.repository.openDraft(first).edit({.body = "mine"});
    journal.repository.saveDraft(draft);
    auto& database = AppDatabase::instance();
    database.run("UPDATE journal_entry SET version = 2");  // another window has saved
    // The draft comes from version 1 while the table says 2, so saving it would overwrite a
    // version its writer has not seen.
    QCOMPARE(Journal::failureOf([&] { journal.save(draft); }), overtaken);
    QCOMPARE(Journal::bodies(journal.repository.drafts()), "mine");
    const auto opened = journal.repository.openDraft(first);
    QCOMPARE(opened.body, "mine");
    // Opening it again keeps the text but sets it on the present version 2, so the save gives 3.
    QCOMPARE(journal.save(opened).version, 3);

    const auto lost = first.edit({.version = 2});
    database.run("DELETE FROM journal_entry");
    QCOMPARE(Journal::failureOf([&] { journal.save(lost); }), "原记录已不存在，草稿已保留");
  }

  void whatAnotherWindowHasWrittenStaysADraft() {
    Journal journal;
    const auto opened = journal.repository.openDraft(journal.save("a"));
    const auto mine = opened.edit({.body = "mine"});
    // The second argument is the text the writer believes to be stored. The answer is false here,
    // as nothing foreign was in the way.
    QVERIFY(!journal.repository.saveDraft(mine, opened.snapshotText()));
    journal.repository.saveDraft(opened.edit({.body = "theirs"}));
    // The writer expects its own text but finds "theirs". That is put aside as a draft of its own
    // before "mine" takes the place, and the answer is true.
    QVERIFY(journal.repository.saveDraft(mine, mine.snapshotText()));
    const auto drafts = journal.repository.drafts().entries;
    QCOMPARE(drafts.size(), 2);
    QCOMPARE(journal.repository.openDraft(opened).body, "mine");
    const auto theirs = std::ranges::find(drafts, "theirs", &JournalEntry::body);
    QVERIFY(theirs != drafts.end());
    journal.save(**theirs);
    // Two entries, so the draft put aside has an id of its own and does not become a version of
    // the first.
    QCOMPARE(journal.repository.entries().entries.size(), 2);
  }

  void whatAnotherWindowWritesWhileAnEntryIsSavedStaysADraft() {
    Journal journal;
    const auto draft = journal.draft("a", {journal.store->add("1")});
    // The job stops at its first wait, and the next line writes while it is under way. It must
    // save "a", the text it was given, and leave the newer draft alone.
    auto saving = journal.repository.save(draft);  // its photo is looked at first
    journal.repository.saveDraft(draft.edit({.body = "a and b"}));
    QCOMPARE(journal.result(std::move(saving)).body, "a");
    QCOMPARE(Journal::bodies(journal.repository.drafts()), "a and b");
    const auto opened = journal.repository.openDraft(draft);
    // The remaining draft now rests on the version just saved, so it becomes 2 and does not count
    // as overtaken.
    QCOMPARE(journal.save(opened).version, 2);
    QCOMPARE(Journal::bodies(journal.repository.drafts()), "");
  }

  void anEntryThatWasOnlyOpenedStaysAsItWas() {
    Journal journal;
    const auto photo = journal.store->add("1");
    // Wide spaces at the start, a Windows line end, empty lines and a trailing space: whatever a
    // tidy-up would change must survive opening and saving.
    const auto saved = journal.save("　　岚\r\n\n\n![a](media:1) \n", {photo});
    const auto opened = journal.repository.openDraft(*journal.repository.entries().entries.first());
    QCOMPARE(opened.snapshotText(), saved.snapshotText());
    QCOMPARE(journal.save(opened).body, saved.body);
  }

  void noEntryPointsToAFileThatIsNotThere() {
    Journal journal;
    const auto one = journal.store->add("1"), two = journal.store->add("2");
    const auto saved = journal.save("a", {one, two});
    // Swapping the photos is a change too; the order is stored and not just the set.
    QCOMPARE(journal.save(saved.edit({.media = {{two, one}}})).media.first().id, "2");
    QCOMPARE(journal.repository.entries().entries.first()->media.first().id, "2");

    const auto draft = journal.draft("b", {one});
    const QString damaged = "附件不完整，请重新选择后保存";
    // One byte where the record tells of three with another checksum.
    journal.store->write(one, "x");
    QCOMPARE(Journal::failureOf([&] { journal.save(draft); }), damaged);
    QFile::remove(journal.store->fileFor(one));
    QCOMPARE(Journal::failureOf([&] { journal.save(draft); }), damaged);
    // Only a plain file name is accepted. An empty one, a dot name or one with a slash could lead
    // to a folder or out of the one for media.
    for (const QString path : {"", ".", "..", "a/b", "/a", "a/"}) {
      auto outside = one;
      outside.relativePath = path;
      QCOMPARE(Journal::failureOf([&] { journal.save(draft.edit({.media = {{outside}}})); }), "附件路径无效");
    }
    // The refusals have left neither an entry nor a lost draft. Once the file is whole again, the
    // same draft can be saved.
    QCOMPARE(Journal::count("journal_entry"), 1);
    QVERIFY(journal.repository.hasDraft(draft.id));
    journal.store->write(one, "岚");
    journal.save(draft);
  }

  void theRecycleBinTakesNoUnfinishedText() {
    Journal journal;
    const auto saved = journal.save("a");
    const auto draft = journal.repository.openDraft(saved);
    journal.repository.saveDraft(draft.edit({.body = "b"}));
    QCOMPARE(Journal::failureOf([&] { journal.repository.setDeleted(saved, true); }),
             "已有未完成草稿，请先保存或丢弃后再移入回收站");
    // A draft equal to its entry does not count as unfinished, so opening an entry without a
    // change does not block the recycle bin.
    journal.repository.saveDraft(draft);  // nothing was written after all
    journal.repository.setDeleted(saved, true);
    QCOMPARE(Journal::bodies(journal.repository.entries(true)), "a");
    QCOMPARE(Journal::bodies(journal.repository.entries()), "");
    QCOMPARE(Journal::failureOf([&] { journal.repository.saveDraft(draft); }),
             "这条记录已移入回收站，不能继续修改");
    // `saved` is still version 1, while moving it to the bin has made version 2. The entry has to
    // be read again before it can be restored.
    QCOMPARE(Journal::failureOf([&] { journal.repository.setDeleted(saved, false); }),
             "记录已变化，请刷新后重试");
    journal.repository.setDeleted(*journal.repository.entries(true).entries.first(), false);
    const auto back = journal.repository.entries().entries.first();
    // Saved, deleted and restored are three versions, each with its revision.
    QVERIFY(back->version == 3 && !back->deletedAt);
    QCOMPARE(journal.repository.revisions(saved.id).entries.size(), 3);
  }

  void listsFollowWhoeverWrites() {
    Journal journal;
    const auto old = journal.save(journal.draft("old").edit({.eventDate = QDate(2025, 2, 1)}));
    journal.save("first");
    // Both entries are of the same day, so the minute decides that "later" comes before "first".
    journal.clock.pass(std::chrono::minutes(1));
    const auto later = journal.save("later", {journal.store->add("1")});
    const auto before = read(journalEntriesProvider).value.value();
    QCOMPARE(Journal::bodies(before), "later first old");
    journal.save(old.edit({.body = "new", .eventDate = QDate(2025, 2, 2)}));
    journal.draft("draft");
    const auto now = read(journalEntriesProvider).value.value();
    QCOMPARE(Journal::bodies(now), "later first new");
    // Compares the shared pointers and not the contents: an entry nobody has changed must be the
    // same object in the new list.
    QCOMPARE(now.entries.first(), before.entries.first());  // not read again
    QCOMPARE(now.entries.first()->media.size(), 1);
    QCOMPARE(Journal::bodies(read(journalDraftsProvider).value.value()), "draft");
    journal.repository.setDeleted(later, true);
    QCOMPARE(Journal::bodies(read(journalEntriesProvider).value.value()), "first new");
    QCOMPARE(Journal::bodies(read(journalTrashProvider).value.value()), "later");
  }

  void anUnreadableEntryHidesNoOther() {
    Journal journal;
    for (const auto* body : {"a", "b", "c"}) journal.save(body, {journal.store->add(body)});
    journal.draft("d");
    journal.draft("e");
    auto& database = AppDatabase::instance();
    QCOMPARE(journal.repository.entries().unreadable, 0);
    // A kind the model does not know makes the row unreadable. It is counted and left out, and the
    // list goes on with the others.
    database.run("UPDATE journal_entry SET kind = 'cloud' WHERE body = 'a'");
    database.run("UPDATE journal_draft SET snapshot = '{' WHERE snapshot LIKE '%\"d\"%'");
    QCOMPARE(Journal::bodies(journal.repository.entries()), "b c");
    QCOMPARE(journal.repository.entries().unreadable, 1);
    database.run("UPDATE journal_media SET source_snapshot = '[]' WHERE id = 'b'");
    // A new repository has read nothing yet, so it cannot give back an entry kept from before.
    // Unreadable are now "a" by its kind and "b" by its photo.
    const auto anew = JournalRepository(journal.store).entries();
    QCOMPARE(Journal::bodies(anew), "c");
    QCOMPARE(anew.unreadable, 2);
    QCOMPARE(Journal::bodies(journal.repository.drafts()), "e");
    QCOMPARE(journal.repository.drafts().unreadable, 1);
    database.run("UPDATE journal_entry SET kind = 'baby'");
    // "a" can be read again once its kind is right; "b" still fails by its photo.
    QCOMPARE(journal.repository.entries().unreadable, 1);
  }

  void anotherPhotoTakesItsPlaceOnlyInAnUntouchedDraft() {
    Journal journal;
    const auto draft = journal.draft("a", {journal.store->add("1"), journal.store->add("2")});
    const auto edit = [&](const JournalEntry& of, const char* id, const std::stop_token& cancelled = {}) {
      return journal.result(journal.repository.editPhoto(of, id, PhotoEditRecipe(), cancelled));
    };
    const auto next = edit(draft, "2");
    QCOMPARE(next.media.last().id, "2+");
    QCOMPARE(journal.repository.openDraft(draft).snapshotText(), next.snapshotText());
    // `next` holds "2+" in the place of "2", so the old id is no longer found.
    QCOMPARE(Journal::failureOf([&] { edit(next, "2"); }), "照片已不在这份草稿中");
    // `draft` still has photo "1", but the stored draft is `next` by now. An edit based on the
    // older text would undo the first one.
    QCOMPARE(Journal::failureOf([&] { edit(draft, "1"); }), changed);

    std::stop_source stop;
    // Stops after the copy has been written, the latest moment at which cancelling still has
    // something to clear away.
    journal.store->meanwhile = [&] { stop.request_stop(); };
    QCOMPARE(Journal::failureOf([&] { edit(next, "1", stop.get_token()); }), "照片编辑已取消");
    journal.store->meanwhile = [&] { journal.repository.saveDraft(next.edit({.body = "typed"})); };
    QCOMPARE(Journal::failureOf([&] { edit(next, "1"); }), changed);
    // No "1+.png" is left by the refused edits. "2.png" stays although the draft shows "2+",
    // because restoring needs it.
    QCOMPARE(QDir(journal.store->root()).entryList(QDir::Files), (QStringList{"1.png", "2+.png", "2.png"}));

    // Puts back the draft that "typed" has replaced, or the restoring would be refused as changed.
    journal.repository.saveDraft(next);
    const auto restored = journal.result(journal.repository.restorePhoto(next, "2+"));
    QCOMPARE(restored.snapshotText(), draft.snapshotText());
    // Makes the list 1, 2+, 2. Restoring "2+" would bring in "2" a second time, and an entry may
    // hold a photo just once.
    const auto both = next.edit({.media = next.media + draft.media.mid(1)});
    journal.repository.saveDraft(both);
    QCOMPARE(Journal::failureOf([&] { journal.result(journal.repository.restorePhoto(both, "2+")); }),
             "最初副本已在这份草稿中，请移除重复照片后再恢复");
  }
};
QTEST_MAIN(JournalRepositoryTest)
#include "journal_repository_test.moc"
