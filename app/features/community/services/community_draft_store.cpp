/*
 * Keeps drafts in SQLite in three tables: a row for each scope, its photos in their order, and
 * their bytes in pieces. keepPhoto writes the bytes first, in the background; save then names them
 * in one transaction with the text, and load reads it all back from one snapshot and checks it.
 * Between those two steps `unnamed` protects the bytes from removeUnnamed, which follows a save or
 * a clear and deletes pieces that no draft names.
 */
#include "features/community/services/community_draft_store.h"

#include "core/async/background.h"
#include "core/db/database.h"
#include "core/db/database_file.h"
#include "core/files/plain_file.h"

// A photo of 2.5 MiB takes three pieces, numbered 0 to 2, the last one half full.
static constexpr qint64 pieceSize = 1 << 20;

// What went wrong without a reason for the user.
static CloudFailure failureOf(const std::exception& failure, const char* code) {
  // A CloudFailure keeps its own code, such as that of a conflict. Anything else is logged by its
  // type and gets the code of the caller.
  if (const auto* known = dynamic_cast<const CloudFailure*>(&failure)) return *known;
  qWarning("the draft of a post: %s", typeid(failure).name());
  return CloudFailure(code);
}

// The way to the file for another connection, once its tables are up to date.
static QString upToDateFile() {
  AppDatabase::instance();
  return DatabaseFile::path();
}

static std::optional<QString> textOf(const std::optional<Json>& json) {
  return json ? std::optional(writeJson(*json)) : std::nullopt;
}
template<class T>
static std::optional<T> readText(const std::optional<QString>& text) {
  return text ? std::optional(T::fromMap(parseJson(*text))) : std::nullopt;
}

// --- Reading

static QByteArray readBytes(SqliteDatabase& database, const QString& scope,
                            const CommunityDraftPhoto& photo) {
  QByteArray bytes;
  qint64 pieces = 0;
  Statement piece(database,
                  "SELECT chunk_index, data FROM community_draft_chunk WHERE scope = ? AND id = ? "
                  "ORDER BY chunk_index",
                  scope, photo.id);
  while (piece.next()) {
    bytes += piece.get<QByteArray>("data");
    // Pieces must be numbered 0, 1, 2 without a gap: after 0, a 2 fails because 1 is expected. The
    // size is checked with each piece, so that surplus data ends the reading early.
    require(piece.get<qint64>("chunk_index") == pieces++ && bytes.size() <= photo.bytes,
            "community_draft_corrupt");
  }
  // Pieces missing at the end show in the size, changed bytes in the checksum.
  require(bytes.size() == photo.bytes && hasSha256(bytes, photo.checksum), "community_draft_corrupt");
  return bytes;
}

static StoredCommunityDraft readDraft(const QString& file, const QString& scope) {
  SqliteDatabase database(file);
  // Draft, photos and pieces are read in one transaction. Without it, a save from another window
  // could come between the queries and mix two revisions.
  const Transaction snapshot(database, Transaction::Kind::DEFERRED);
  Statement row(database, "SELECT * FROM community_draft WHERE scope = ?", scope);
  // An account without a row gets an empty draft. save fits this: it takes a missing row for
  // revision 0.
  if (!row.next()) return {};
  StoredCommunityDraft stored;
  stored.draft = {.revision = row.get<qint64>("revision"),
                  .body = row.get<QString>("body"),
                  .publication = readText<CloudWrite>(row.get<std::optional<QString>>("publication")),
                  .restoreGeneration = row.get<std::optional<qint64>>("restore_generation")};
  Statement photo(database, "SELECT * FROM community_draft_media WHERE scope = ? ORDER BY position", scope);
  while (photo.next()) {
    require(!photo.get<bool>("video"), "community_draft_corrupt");  // this machine sends none
    stored.draft.photos.push_back(
        {.id = photo.get<QString>("id"),
         .bytes = photo.get<qint64>("bytes"),
         .checksum = photo.get<QString>("checksum"),
         .attachment = readText<CloudAttachment>(photo.get<std::optional<QString>>("attachment"))});
    // Added in step with draft.photos, so the same index gives a photo and its bytes.
    stored.photos.push_back(readBytes(database, scope, stored.draft.photos.back()));
  }
  stored.draft.validate();
  return stored;
}

Job<StoredCommunityDraft> CommunityDraftStore::load(QString scope) {
  try {
    // The capture is evaluated before the background work begins, so AppDatabase is used on the
    // caller's side and the worker gets only the path.
    co_return co_await inBackground([file = upToDateFile(), scope] { return readDraft(file, scope); });
  } catch (const std::exception& failure) {
    throw failureOf(failure, "community_draft_corrupt");
  }
}

// --- Writing

static void writePieces(const QString& file, const QString& scope, const QString& id,
                        const QByteArray& bytes) {
  SqliteDatabase database(file);
  database.execute("PRAGMA synchronous = NORMAL");  // the disk has them with the draft that names them
  // Each piece is a statement of its own outside a transaction, so other connections can write in
  // between. REPLACE lets a photo be written again after an attempt that broke off.
  for (qint64 at = 0; at < bytes.size(); at += pieceSize)
    database.run(
        "INSERT OR REPLACE INTO community_draft_chunk (scope, id, chunk_index, data) VALUES (?, ?, ?, ?)",
        scope, id, at / pieceSize, bytes.mid(at, pieceSize));
}

Job<> CommunityDraftStore::keepPhoto(QString scope, QString id, QByteArray bytes) {
  // Noted before the writing starts: a save that ends meanwhile would otherwise find pieces
  // without a draft and delete them.
  unnamed += id;
  try {
    co_await inBackground([=, file = upToDateFile()] { writePieces(file, scope, id, bytes); });
  } catch (const std::exception& failure) {
    throw failureOf(failure, "community_draft_unavailable");
  }
}

static void writePhotos(SqliteDatabase& database, const QString& scope,
                        const std::vector<CommunityDraftPhoto>& photos) {
  // Out of the way, so that none meets the place of another.
  database.run("UPDATE community_draft_media SET position = -position - 1 WHERE scope = ?", scope);
  // The positions 0, 1, 2 are now -1, -2, -3; the extra 1 makes the first one negative too. Each
  // photo of the draft takes its new place from here on.
  for (size_t i = 0; i < photos.size(); ++i) {
    const auto& photo = photos[i];
    const auto attachment =
        textOf(photo.attachment ? std::optional(photo.attachment->toMap()) : std::nullopt);
    // A changed row means that the photo was there already, and only its place and attachment are
    // renewed. With none changed it is new and is inserted below.
    if (database.run("UPDATE community_draft_media SET position = ?, attachment = ? "
                     "WHERE scope = ? AND id = ? AND checksum = ?",
                     i, attachment, scope, photo.id, photo.checksum))
      continue;
    database.insert("community_draft_media", {{"scope", scope},
                                              {"id", photo.id},
                                              {"position", i},
                                              {"video", false},
                                              {"bytes", photo.bytes},
                                              {"checksum", photo.checksum},
                                              {"attachment", attachment}});
  }
  // What is still negative was not in the draft, so it has been taken out of the post. Its bytes
  // are left for removeUnnamed.
  database.run("DELETE FROM community_draft_media WHERE scope = ? AND position < 0", scope);
}

qint64 CommunityDraftStore::save(const QString& scope, const CommunityDraft& draft) {
  draft.validate();
  const qint64 next = draft.revision + 1;
  try {
    auto& database = AppDatabase::instance();
    Transaction transaction(database);
    const auto stored =
        database.read<std::optional<qint64>>("SELECT revision FROM community_draft WHERE scope = ?", scope);
    // The draft must build on what is stored. If it was read at revision 4 and another window has
    // saved 5 since, this fails and does not overwrite the newer text. Reading and writing share
    // the transaction, so both concern the same state.
    require(stored.value_or(0) == draft.revision, "community_draft_conflict");
    database.run(
        "INSERT OR REPLACE INTO community_draft "
        "(scope, revision, body, publication, restore_generation, updated_at) VALUES (?, ?, ?, ?, ?, ?)",
        scope, next, draft.body,
        textOf(draft.publication ? std::optional(draft.publication->toMap()) : std::nullopt),
        draft.restoreGeneration, Instant::now().toUtc());
    writePhotos(database, scope, draft.photos);
    transaction.commit();
    // Only after the commit: if the save fails before it, the photos are still unnamed and their
    // bytes must stay protected.
    for (const auto& photo : draft.photos) unnamed.remove(photo.id);
    removeUnnamed(scope);
  } catch (const std::exception& failure) {
    throw failureOf(failure, "community_draft_unavailable");
  }
  return next;
}

void CommunityDraftStore::clear(const QString& scope, std::optional<qint64> revision) {
  try {
    auto& database = AppDatabase::instance();
    Transaction transaction(database);
    // Without a revision, coalesce compares the column with itself, so the draft matches whatever
    // its revision is. The CAST gives a number even for a damaged value: 'abc' counts as 0 and
    // becomes 1. The row stays and its revision rises, so a window that still holds the old draft
    // gets a conflict when it saves.
    const bool cleared = database.run(
        "UPDATE community_draft SET revision = CAST(revision AS INTEGER) + 1, body = '', "
        "publication = NULL, restore_generation = NULL, updated_at = ? "
        "WHERE scope = ? AND revision = coalesce(?, revision)",
        Instant::now().toUtc(), scope, revision);
    // No row, or another revision than the one asked for: the photos must stay too, as they belong
    // to that other draft.
    if (!cleared) return;
    database.run("DELETE FROM community_draft_media WHERE scope = ?", scope);
    transaction.commit();
    removeUnnamed(scope);
  } catch (const std::exception& failure) {
    throw failureOf(failure, "community_draft_unavailable");
  }
}

// --- Bytes that no draft names any more, or never did because the program was killed

// Another window may be writing some right now. But this draft is a newer one now, so it cannot name them.
void CommunityDraftStore::removeUnnamed(const QString& scope) {
  QStringList photos;
  Statement photo(AppDatabase::instance(),
                  "SELECT DISTINCT id FROM community_draft_chunk WHERE scope = ? AND id NOT IN "
                  "(SELECT id FROM community_draft_media WHERE scope = ?)",
                  scope, scope);
  // Pieces without a row in the media table may still be wanted: those in `unnamed` wait for their
  // first save.
  while (photo.next())
    if (const auto id = photo.get<QString>("id"); !unnamed.contains(id)) photos += id;
  // Not awaited, so neither save nor clear waits for the deletion.
  if (!photos.isEmpty()) remove(scope, photos);
}

static void removePieces(const QString& file, const QString& scope, const QStringList& photos) {
  SqliteDatabase database(file);
  database.execute("PRAGMA synchronous = NORMAL");
  // One piece goes with each statement, which keeps every write lock short; the loop ends when no
  // row was deleted. The subquery holds the LIMIT because SQLite accepts one on DELETE itself only
  // if it was built with that option.
  for (const auto& id : photos)
    while (
        database.run("DELETE FROM community_draft_chunk WHERE rowid = "
                     "(SELECT rowid FROM community_draft_chunk WHERE scope = ? AND id = ? LIMIT 1)",
                     scope, id))
      continue;
}

Job<> CommunityDraftStore::remove(QString scope, QStringList photos) {
  try {
    co_await inBackground([=, file = upToDateFile()] { removePieces(file, scope, photos); });
  } catch (const DatabaseError&) {
    // It is logged, and the next save tries again.
  }
}

const Provider<CommunityDraftStore> communityDraftStoreProvider;
