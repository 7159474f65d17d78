/*
 * Moves journal entries between drafts, saved rows and versions in SQLite. Text reaches a saved
 * row through save(), which checks the attached files, compares version numbers, and then writes
 * the row, its attachments, a revision and an outbox item in one transaction. The version number
 * guards against stale copies: a caller whose number differs from the stored one is turned away.
 * Drafts are compared by their whole snapshot text instead. Coroutines suspend before their
 * transaction begins, so whatever they read earlier is checked again inside it.
 */
#include "features/journal/services/journal_repository.h"

#include <QFile>
#include <QUuid>

#include "core/runtime/failure.h"

// Callers mark the text with QT_TR_NOOP, and it is translated only here, when the check has
// failed.
static void require(bool holds, const char* otherwise) {
  if (!holds) throw UserFailure(AppText::translate(otherwise));
}

static QString randomId() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }
static Instant nowInUtc() { return Instant::now().toUtc(); }

// Whatever is wrong within a stored record: its row cannot be understood.
template<class Work>
static auto understood(Work work) {
  // Only these two exceptions become an UnreadableRow. Others, such as those of the database, pass
  // through unchanged.
  try {
    return work();
  } catch (const UserFailure&) {
    throw UnreadableRow("a broken history of edits");
  } catch (const JsonError&) {
    throw UnreadableRow("broken JSON");
  }
}

static JournalEntry entryIn(const Columns& row) {
  return understood([&] { return JournalEntry::fromSnapshot(row.get<QString>("snapshot")); });
}

// --- Reading

// Each entry with its attachments, which one statement finds for all of them.
static std::function<JournalEntry(const Columns&)> startReading(SqliteDatabase& database) {
  // The reader is a std::function, which must be copyable, so the statement is held by a shared
  // pointer. It is prepared once and restarted with the id of each entry.
  const auto attachments = std::make_shared<Statement>(
      database,
      "SELECT m.* FROM journal_attachment a JOIN journal_media m ON m.id = a.media_id WHERE a.entry_id = ? "
      "ORDER BY a.position");
  return [attachments](const Columns& row) {
    QList<JournalMedia> media;
    attachments->restart(row.value("id"));
    while (attachments->next()) media += understood([&] { return JournalMedia::fromMap(*attachments); });
    return JournalEntry::fromMap(row, media);
  };
}

static std::weak_ordering newestDayFirst(const JournalEntry& a, const JournalEntry& b) {
  // The operands are swapped to put later days first: for a on 2 May and b on 1 May, b <=> a is
  // less, so a comes before b.
  if (a.eventDate != b.eventDate) return b.eventDate.toJulianDay() <=> a.eventDate.toJulianDay();
  // Times are compared as text. A missing one counts as "", so it comes after "08:30" of the same
  // day.
  if (a.eventTime != b.eventTime) return b.eventTime.value_or("").compare(a.eventTime.value_or("")) <=> 0;
  return b.createdAt <=> a.createdAt;
}

JournalRepository::JournalRepository(std::shared_ptr<JournalMediaStore> store)
    : store(std::move(store)),
      kept("journal_entry", "deleted_at IS NULL", newestDayFirst, startReading),
      binned("journal_entry", "deleted_at IS NOT NULL", newestDayFirst, startReading) {}

JournalEntries JournalRepository::entries(bool deleted) {
  auto& table = deleted ? binned : kept;
  auto entries = table.read();
  return {entries, table.unreadable()};
}

// A snapshot that gives no entry is counted and the loop goes on, so one bad row does not hide the
// rest.
static JournalEntries readSnapshots(Statement rows, const char* table) {
  JournalEntries result;
  while (rows.next()) {
    if (auto entry = readRecord<JournalEntry>(rows, table, entryIn))
      result.entries += std::move(entry);
    else
      ++result.unreadable;
  }
  return result;
}

JournalEntries JournalRepository::drafts() {
  // The rowid settles the order of drafts written at the same instant.
  return readSnapshots(
      {AppDatabase::instance(), "SELECT snapshot FROM journal_draft ORDER BY updated_at DESC, rowid DESC"},
      "journal_draft");
}

JournalEntries JournalRepository::revisions(const QString& id) {
  return readSnapshots({AppDatabase::instance(),
                        "SELECT snapshot FROM journal_revision WHERE entry_id = ? ORDER BY version DESC", id},
                       "journal_revision");
}

// --- Drafts

// What the journal_entry row of an entry says.
struct SavedState {
  int version;
  bool deleted;
};
// Empty means that the entry was never saved. An entry in the recycle bin still has its row and
// gives a state with `deleted` set, so callers can tell the two apart.
static std::optional<SavedState> savedState(SqliteDatabase& database, const QString& id) {
  Statement row(database, "SELECT version, deleted_at FROM journal_entry WHERE id = ?", id);
  if (!row.next()) return {};
  return SavedState{row.get<int>("version"), !row.value("deleted_at").isNull()};
}

static std::optional<QString> storedDraft(SqliteDatabase& database, const QString& id) {
  return database.read<std::optional<QString>>("SELECT snapshot FROM journal_draft WHERE id = ?", id);
}

static void storeDraft(SqliteDatabase& database, const JournalEntry& draft) {
  // Needs the caller's transaction, so that the entry cannot be binned between this check and the
  // write below.
  const auto saved = savedState(database, draft.id);
  require(!saved || !saved->deleted, QT_TR_NOOP("这条记录已移入回收站，不能继续修改"));
  database.run(
      "INSERT INTO journal_draft (id, snapshot, updated_at) VALUES (?, ?, ?) "
      "ON CONFLICT (id) DO UPDATE SET snapshot = excluded.snapshot, updated_at = excluded.updated_at",
      draft.id, draft.snapshotText(), nowInUtc());
}

// Gives the stored value for the key, or makes and stores one at the first call. It runs within
// the caller's transaction, so a new value is kept only if the draft is.
static QString identity(SqliteDatabase& database, const char* key) {
  if (const auto known =
          database.read<std::optional<QString>>("SELECT value FROM journal_identity WHERE key = ?", key))
    return *known;
  const QString id = randomId();
  database.insert("journal_identity", {{"key", key}, {"value", id}});
  return id;
}

JournalEntry JournalRepository::createDraft() {
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  const QString baby = identity(database, "baby"), author = identity(database, "author"),
                space = identity(database, "space");
  const auto draft = JournalEntry::empty({.author = author, .baby = baby, .space = space});
  storeDraft(database, draft);
  transaction.commit();
  return draft;
}

JournalEntry JournalRepository::openDraft(const JournalEntry& entry) {
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  Statement row(database, "SELECT snapshot FROM journal_draft WHERE id = ?", entry.id);
  const bool stored = row.next();
  auto draft = stored ? entryIn(row) : entry;
  const auto saved = savedState(database, entry.id);
  // The saved row decides. Without one the draft keeps its own number, so a stored draft of a new
  // entry is returned as it is.
  const int version = saved ? saved->version : draft.version;
  if (stored && draft.version == version) return draft;
  // A draft of version 3 whose entry has since reached 4 is stored again as 4 with its text
  // unchanged. save() then accepts it and makes version 5.
  draft.version = version;
  storeDraft(database, draft);
  transaction.commit();
  return draft;
}

bool JournalRepository::hasDraft(const QString& id) {
  return AppDatabase::instance().read<bool>("SELECT count(*) FROM journal_draft WHERE id = ?", id);
}

void JournalRepository::saveDraft(const JournalEntry& draft) {
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  storeDraft(database, draft);
  transaction.commit();
}

bool JournalRepository::saveDraft(const JournalEntry& draft, const QString& known) {
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  Statement row(database, "SELECT snapshot FROM journal_draft WHERE id = ?", draft.id);
  // With no stored draft, `other` is the given draft itself. Its text then equals the one compared
  // below, and nothing counts as overtaken.
  auto other = row.next() ? entryIn(row) : draft;
  const QString stored = other.snapshotText();
  // Suppose the caller knows text A and wants to store C. Finding A or C is no conflict, while
  // finding B is, and B is then kept apart.
  const bool overtaken = stored != known && stored != draft.snapshotText();
  if (overtaken) {
    // With a new id and version 0 the other text becomes the draft of a new entry, which save()
    // will insert as version 1. Under the old id, the write below would replace it.
    other.id = randomId();
    other.version = 0;
    storeDraft(database, other);
  }
  storeDraft(database, draft);
  transaction.commit();
  return overtaken;
}

void JournalRepository::discardDraft(const QString& id) {
  AppDatabase::instance().run("DELETE FROM journal_draft WHERE id = ?", id);
}

// --- Saved entries

// Each version stays whole, and waits to be sent should the user ever ask for that.
static void keepVersion(SqliteDatabase& database, const JournalEntry& entry, const char* operation) {
  // The entry must carry its new version number already, and the caller's transaction must cover
  // this too, or an entry could change without its revision. Both rows share one time.
  const Instant now = nowInUtc();
  database.insert("journal_revision", {{"entry_id", entry.id},
                                       {"version", entry.version},
                                       {"snapshot", entry.snapshotText()},
                                       {"created_at", now}});
  database.insert("journal_outbox", {{"id", randomId()},
                                     {"entry_id", entry.id},
                                     {"version", entry.version},
                                     {"operation", operation},
                                     {"state", "awaiting_consent"},
                                     {"created_at", now}});
}

static void storeAttachments(SqliteDatabase& database, const JournalEntry& entry) {
  // Only the links are removed and then numbered again from 0, so a reordered or shortened list
  // leaves no gaps. The rows in journal_media stay.
  database.run("DELETE FROM journal_attachment WHERE entry_id = ?", entry.id);
  int position = 0;
  for (const auto& media : entry.media) {
    // A record that is known already never changes.
    if (!database.read<bool>("SELECT count(*) FROM journal_media WHERE id = ?", media.id))
      database.insert("journal_media", media.toMap());
    database.insert("journal_attachment",
                    {{"entry_id", entry.id}, {"media_id", media.id}, {"position", position++}});
  }
}

Job<JournalEntry> JournalRepository::save(JournalEntry draft) {
  draft.validate();
  // Read before the first suspension. Another window may store a newer draft while the files are
  // verified, and this text is what tells the two apart at the end.
  const auto stored = storedDraft(AppDatabase::instance(), draft.id);
  for (const auto& media : draft.media) {
    // Files are checked before the transaction opens, so that it is not held while this coroutine
    // is suspended.
    co_await store->verify(media);
    media.photoVersions();
  }

  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  const auto saved = savedState(database, draft.id);
  // A draft made from version 3 is refused once the row says 4, so a later save is not silently
  // overwritten.
  require(!saved || (saved->version == draft.version && !saved->deleted),
          QT_TR_NOOP("这条记录已发生变化，草稿已保留，请返回重新打开"));
  // Without a row only a new entry may be saved. Any other number means that the row it came from
  // is gone.
  require(saved || draft.version == 0, QT_TR_NOOP("原记录已不存在，草稿已保留"));
  // A new entry goes from 0 to 1, and one at version 3 to 4.
  const auto next = draft.edit({.updatedAt = Instant::now(), .version = draft.version + 1});
  if (saved)
    database.update("journal_entry", next.id, next.toRow());
  else
    database.insert("journal_entry", next.toRow());
  storeAttachments(database, next);
  keepVersion(database, next, "save");
  // Deletes the draft only if its text is still the one read at the start. What was written since
  // then stays.
  database.run("DELETE FROM journal_draft WHERE id = ? AND snapshot = ?", next.id, stored);
  transaction.commit();
  co_return next;
}

void JournalRepository::setDeleted(const JournalEntry& entry, bool deleted) {
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  // The version in the condition makes a stale entry find no row, which fails just below.
  Statement row(database, "SELECT * FROM journal_entry WHERE id = ? AND version = ?", entry.id,
                entry.version);
  require(row.next(), QT_TR_NOOP("记录已变化，请刷新后重试"));
  // A draft in which nothing was written is no loss.
  database.run("DELETE FROM journal_draft WHERE id = ? AND snapshot = ?", entry.id, entry.snapshotText());
  // This must follow the delete above: a draft equal to the entry is gone by now, so one that is
  // left holds other text. A failure here ends the transaction without a commit, which also brings
  // back the deleted draft. Restoring does not ask.
  require(!deleted || !hasDraft(entry.id), QT_TR_NOOP("已有未完成草稿，请先保存或丢弃后再移入回收站"));

  auto next = JournalEntry::fromMap(row, entry.media);
  next.updatedAt = Instant::now();
  next.deletedAt = deleted ? std::optional(next.updatedAt) : std::nullopt;
  // Binning and restoring each count as a version: 3 becomes 4 in the bin and 5 when it is back.
  // Copies that still say 3 can no longer be saved.
  ++next.version;
  database.update("journal_entry", next.id, next.toRow());
  keepVersion(database, next, deleted ? "delete" : "restore");
  transaction.commit();
}

// --- Photos of a draft

static qsizetype placeOf(const JournalEntry& draft, const QString& mediaId) {
  // Gives an index and not an iterator, as callers use it on copies of the draft, where an
  // iterator would not be valid.
  const auto found = std::ranges::find(draft.media, mediaId, &JournalMedia::id);
  require(found != draft.media.end(), QT_TR_NOOP("照片已不在这份草稿中"));
  return found - draft.media.begin();
}

// Nobody may have written to the draft or its entry meanwhile.
static void requireStored(SqliteDatabase& database, const JournalEntry& draft) {
  // A draft that is no longer stored fails as well, since an empty optional equals no text. An
  // entry without a row must still be at version 0.
  const auto saved = savedState(database, draft.id);
  require(storedDraft(database, draft.id) == draft.snapshotText() &&
              (saved ? saved->version == draft.version && !saved->deleted : draft.version == 0),
          QT_TR_NOOP("记录或草稿已变化，未替换照片，请返回重新打开"));
}

static JournalEntry replace(JournalEntry draft, qsizetype place, const JournalMedia& photo,
                            const std::stop_token& cancelled = {}) {
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  // Repeated inside the transaction because the caller may have been suspended for long since it
  // last looked.
  requireStored(database, draft);
  // The last moment to cancel. The default token has no stop state, so for restorePhoto() this
  // holds.
  require(!cancelled.stop_requested(), QT_TR_NOOP("照片编辑已取消"));
  draft.media[place] = photo;
  storeDraft(database, draft);
  transaction.commit();
  return draft;
}

Job<JournalEntry> JournalRepository::editPhoto(JournalEntry draft, QString mediaId, PhotoEditRecipe recipe,
                                               std::stop_token cancelled) {
  const auto place = placeOf(draft, mediaId);
  // Spares the costly edit when the draft is already out of date. replace() checks again
  // afterwards.
  requireStored(AppDatabase::instance(), draft);
  const auto edited = co_await store->editPhoto(draft.media[place], recipe, cancelled);
  // Until replace() commits, no stored draft names the new file, so any failure there removes it.
  // The guard is dismissed only after the commit, when the draft relies on the file.
  auto unused = qScopeGuard([file = store->fileFor(edited)] { QFile::remove(file); });
  auto next = replace(draft, place, edited, cancelled);
  unused.dismiss();
  co_return next;
}

Job<JournalEntry> JournalRepository::restorePhoto(JournalEntry draft, QString mediaId) {
  const auto place = placeOf(draft, mediaId);
  const auto first = draft.media[place].photoVersions().last();
  // A photo that was never edited is its own first version and may be put back in its place.
  // Otherwise the first version must not be in the draft already, or it would be there twice.
  const bool alone =
      first.id == mediaId || std::ranges::find(draft.media, first.id, &JournalMedia::id) == draft.media.end();
  require(alone, QT_TR_NOOP("最初副本已在这份草稿中，请移除重复照片后再恢复"));
  co_await store->verify(first);
  co_return replace(draft, place, first);
}
