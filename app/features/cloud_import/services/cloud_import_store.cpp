/*
 * Decides which journal entries may be copied into the workspace, and writes the copies. A plan
 * from previewImport() is turned into sources() and then committed slice by slice. Entries of text
 * alone are stored as finished journal entries, while those with media become drafts with one row
 * for each photo or video, which waiting() and pendingImportMedia() follow. The last part moves
 * the drafts of the local journal, and lets go of one only when the workspace holds the same
 * words.
 */
#include "features/cloud_import/services/cloud_import_store.h"

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"
#include "core/db/json_columns.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/journal/models/journal_entry.h"

// --- What can be copied

static std::optional<QString> reasonToStay(const Columns& row, const QString& babyId) {
  // What has been copied is judged first, and its media and text no longer matter then. The first
  // reason found is the one that is given.
  const auto copiedFor = row.get<std::optional<QString>>("copied_for");
  if (copiedFor && copiedFor != babyId) return "different_baby";
  if (copiedFor && row.value("copied_version") != row.value("version")) return "changed";
  // It waits as long as the draft made for its media exists.
  if (copiedFor) return row.get<bool>("waits") ? "waiting" : "copied";
  const int media = row.get<int>("media_count");
  // `attached` counts the links, `media_count` the media rows behind them: 3 and 2 mean that one
  // photo has lost its row.
  if (row.get<int>("attached") != media) return "media_missing";
  if (row.get<QString>("kind") == "mother" && !row.get<bool>("allow_mother")) return "mother";
  const QString text = row.get<QString>("body") + row.get<std::optional<QString>>("milestone").value_or("");
  if (media == 0 && text.trimmed().isEmpty()) return "empty";
  return {};
}

CloudImportPlan CloudImportStore::previewImport(const QString& babyId) {
  CloudBabyStore(store).requireOwnBaby(babyId);
  CloudImportPlan plan{.scope = store.scope.scope, .babyId = babyId};
  // requireConsent() compares it later, so that a plan made before the epoch changed is refused.
  plan.epoch =
      store.database().read<qint64>("SELECT epoch FROM cloud_sync_scope WHERE scope = ?", plan.scope);
  const auto candidate = [&](const Columns& row) -> CloudImportCandidate {
    return {.id = row.get<QString>("id"),
            .version = row.get<qint64>("version"),
            .milestone = row.get<std::optional<QString>>("milestone"),
            .body = row.get<QString>("body"),
            .eventDate = row.get<QString>("event_date"),
            .mediaCount = row.get<int>("media_count"),
            .discarded = row.get<bool>("discarded"),
            .reason = reasonToStay(row, babyId)};
  };
  // The LEFT JOINs keep entries in the list that have no copy or no media. The import is looked up
  // for this scope alone, so a copy in another workspace does not count.
  Statement row(
      store.database(),
      "SELECT e.id, e.version, e.kind, e.milestone, e.body, e.event_date, i.baby_id AS copied_for, "
      "i.source_version AS copied_version, count(a.media_id) AS attached, count(m.id) AS media_count, "
      "s.allow_mother, EXISTS (SELECT 1 FROM cloud_import_discarded d WHERE d.scope = s.scope AND "
      "d.source_id = e.id) AS discarded, EXISTS (SELECT 1 FROM cloud_import_media m JOIN cloud_draft d ON "
      "d.scope = m.scope AND d.id = m.target_id WHERE m.scope = i.scope AND m.target_id = i.target_id) AS "
      "waits "
      "FROM journal_entry e JOIN cloud_sync_scope s ON s.scope = ? "
      "LEFT JOIN cloud_import i ON i.scope = s.scope AND i.source_id = e.id "
      "LEFT JOIN journal_attachment a ON a.entry_id = e.id LEFT JOIN journal_media m ON m.id = a.media_id "
      "WHERE e.deleted_at IS NULL GROUP BY e.id ORDER BY e.event_date DESC, e.id",
      plan.scope);
  while (row.next())
    if (auto found = readRecord<CloudImportCandidate>(row, "journal_entry", candidate))
      plan.candidates += std::move(found);
  return plan;
}

std::vector<CloudImportBackup> CloudImportStore::importBackups() {
  std::vector<CloudImportBackup> all;
  Statement row(store.database(), "SELECT * FROM cloud_import_batch WHERE scope = ? ORDER BY created_at DESC",
                store.scope.scope);
  while (row.next())
    if (const auto backup =
            readRecord<CloudImportBackup>(row, "cloud_import_batch", &CloudImportBackup::fromRow))
      all.push_back(*backup);
  return all;
}

// --- Copying entries

static Instant timeIn(const Columns& row, const char* column, Instant otherwise) {
  Instant time;
  return row.value(column).read(time) ? time : otherwise;
}

// What an entry or draft of the local journal says, as one of the cloud's that only its author reads.
static CloudJournal copyOf(const Columns& local, const CloudScope& scope, const QString& babyId) {
  // Each missing time has a substitute: now for `created_at`, and that creation time for the other
  // two.
  const Instant created = timeIn(local, "created_at", CloudSyncStore::now());
  // The new id is only a first one: sources() replaces it for entries without media, and
  // asCloudDraft() for each draft.
  return {.id = newCloudID(),
          .authorId = scope.accountId,
          .babyId = babyId,
          .kind = local.get<std::optional<QString>>("kind").value_or("baby"),
          .body = local.get<std::optional<QString>>("body").value_or(""),
          .milestone = local.get<std::optional<QString>>("milestone").value_or(""),
          .eventDate = journalDate(timeIn(local, "event_date", created).date()),
          .timezoneName = local.get<std::optional<QString>>("timezone_name").value_or("UTC"),
          .eventTime = local.get<std::optional<QString>>("event_time"),
          .timezoneOffsetMinutes = local.get<std::optional<qint64>>("timezone_offset_minutes").value_or(0),
          .createdAt = created,
          .updatedAt = timeIn(local, "updated_at", created)};
}

// Asked for the plan, and again inside the transaction: an entry may be edited, deleted or copied
// between the two.
bool CloudImportStore::isToBeCopied(const QString& id, qint64 version) {
  return store.database().read<bool>(
      "SELECT count(*) FROM journal_entry WHERE id = ? AND version = ? AND deleted_at IS NULL AND NOT EXISTS "
      "(SELECT 1 FROM cloud_import WHERE scope = ? AND source_id = journal_entry.id)",
      id, version, store.scope.scope);
}

Records<CloudImportSource> CloudImportStore::sources(const CloudImportPlan& plan) {
  Statement entry(store.database(),
                  "SELECT *, (SELECT count(*) FROM journal_attachment WHERE entry_id = journal_entry.id) AS "
                  "media_count FROM journal_entry WHERE id = ?");
  Statement media(store.database(),
                  "SELECT m.* FROM journal_attachment a JOIN journal_media m ON m.id = a.media_id "
                  "WHERE a.entry_id = ? ORDER BY a.position");
  const auto read = [&](const Columns&) {
    CloudImportSource source{.row = toJson(entry.columns())};
    Json& rows = source.row["media"] = Json::array();
    // Ordered by `position`, but numbered by place: attachments at 0 and 2 become media 0 and 1.
    // The backup and storeWaiting() count alike, which is what makes their paths agree.
    for (media.restart(entry.value("id")); media.next();) {
      rows.push_back(toJson(media.columns()));
      source.media += JournalMedia::fromMap(media);
    }
    source.copy = copyOf(entry, store.scope, plan.babyId);
    // The same one on a machine that has a copy or a backup of this folder: a column that is added to the
    // journal must stay out of it. One with photos has its own uploads.
    if (rows.empty()) source.copy.id = cloudIDOf({store.scope.scope, plan.babyId, writeJson(source.row)});
    source.copy =
        source.copy.validate(rows.empty() ? CloudJournal::Source::Local : CloudJournal::Source::Draft);
    return source;
  };
  Records<CloudImportSource> all;
  for (const auto& candidate : plan.candidates) {
    // An entry left out here is missing from the result, from which soundSources() concludes that
    // it stays.
    if (!isToBeCopied(candidate->id, candidate->version)) continue;
    entry.restart(candidate->id);
    entry.next();
    try {
      if (auto source = readRecord<CloudImportSource>(entry, "journal_entry", read)) all += std::move(source);
    } catch (const UserFailure&) {
      qWarning("an entry of the journal cannot become one of the cloud's");
    }
  }
  return all;
}

// Finds a copy without media by its derived id, also one that was erased: neither is stored a
// second time, though commitImport() still records the entry as copied.
bool CloudImportStore::isKnown(const QString& copyId) {
  return store.database().read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_journal WHERE scope = ?1 AND id = ?2) OR "
      "EXISTS (SELECT 1 FROM cloud_journal_erasure WHERE scope = ?1 AND id = ?2)",
      store.scope.scope, copyId);
}

// The scope, its epoch and the switch must all fit the plan: made at epoch 3, it fails at epoch 4
// even with `enabled` set.
void CloudImportStore::requireConsent(const CloudImportPlan& plan) {
  const bool given =
      plan.scope == store.scope.scope &&
      store.database().read<bool>(
          "SELECT count(*) FROM cloud_sync_scope WHERE scope = ? AND epoch = ? AND enabled = 1", plan.scope,
          plan.epoch);
  require(given, "consent_required");
  CloudBabyStore(store).requireOwnBaby(plan.babyId);
}

int CloudImportStore::commitImport(const CloudImportPlan& plan, const CloudImportBackup& backup,
                                   const Records<CloudImportSource>& sources) {
  auto& database = store.database();
  const QuickCommits quick(database);  // what a power cut undoes is copied again
  Transaction transaction(database);
  // Inside the transaction, because files were read and backed up since copy() asked first.
  requireConsent(plan);
  int copied = 0;
  for (const auto& source : sources) {
    if (!isToBeCopied(source->id(), source->version())) continue;
    if (!source->media.isEmpty())
      storeWaiting(*source, backup);
    else if (!isKnown(source->copy.id))
      store.persist({.desired = source->copy, .localRevision = 1, .dirty = true}, "imported");
    database.run(
        "INSERT INTO cloud_import (scope, source_id, source_version, target_id, baby_id, batch_id) "
        "VALUES (?, ?, ?, ?, ?, ?)",
        plan.scope, source->id(), source->version(), source->copy.id, plan.babyId, backup.id);
    ++copied;
  }
  // Each slice of a batch comes by here: 25, 25 and 10 copied entries add up to 60 in one row,
  // which keeps the first `created_at`. A slice that copied nothing leaves no row.
  if (copied)
    database.run(
        "INSERT INTO cloud_import_batch (scope, id, backup_path, backup_sha256, entry_count, created_at) "
        "VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT (scope, id) DO UPDATE SET "
        "entry_count = entry_count + excluded.entry_count",
        plan.scope, backup.id, backup.path, backup.sha256, copied, CloudSyncStore::now());
  transaction.commit();
  return copied;
}

// A draft that is published by itself once its photos and videos are in the cloud.
void CloudImportStore::storeWaiting(const CloudImportSource& source, const CloudImportBackup& backup) {
  auto& database = store.database();
  const auto& [scope, id] = std::tie(store.scope.scope, source.copy.id);
  CloudDraftStore(store).write(
      {.journal = source.copy, .baseRevision = 0, .draftVersion = 1, .updatedAt = CloudSyncStore::now()});
  database.run("INSERT INTO cloud_auto_publish (scope, id, draft_version) VALUES (?, ?, 1)", scope, id);
  int position = 0;
  // The snapshot lets pendingImportMedia() restore the media without the journal, and the task id
  // is set now, before any upload task exists.
  for (const Json& media : source.row.at("media")) {
    database.run(
        "INSERT INTO cloud_import_media (scope, target_id, position, task_id, snapshot, backup_path) "
        "VALUES (?, ?, ?, ?, ?, ?)",
        scope, id, position, newCloudID(), writeJson(media), backup.mediaPath(source.id(), position));
    ++position;
  }
}

// --- Their photos

CloudImportStore::Waiting CloudImportStore::waiting() {
  Waiting all;
  // A row counts only as long as its draft exists. An entry with three photos gives three rows.
  Statement row(
      store.database(),
      "SELECT m.target_id, m.task_id FROM cloud_import_media m JOIN cloud_draft d ON d.scope = m.scope AND "
      "d.id = m.target_id WHERE m.scope = ? ORDER BY m.target_id, m.position",
      store.scope.scope);
  while (row.next()) {
    all.entries += row.get<QString>("target_id");
    all.taskIds += row.get<QString>("task_id");
  }
  return all;
}

// Videos wait without a word: nothing here can prepare them.
std::vector<CloudImportMedia> CloudImportStore::pendingImportMedia() {
  std::vector<CloudImportMedia> all;
  // Leaves out photos whose task has its input and was not cancelled, as the uploads have these in
  // hand. A photo without a task, or with a cancelled one, is listed again. The join with the
  // batch brings the backup, where handOver() finds a second file.
  Statement row(store.database(), R"(
    SELECT m.*, i.source_id, b.* FROM cloud_import_media m JOIN cloud_import i USING (scope, target_id)
    JOIN cloud_import_batch b ON b.scope = m.scope AND b.id = i.batch_id
    WHERE m.scope = ?1 AND m.snapshot ->> 'kind' = 'photo'
    AND EXISTS (SELECT 1 FROM cloud_draft d WHERE d.scope = m.scope AND d.id = m.target_id)
    AND m.task_id NOT IN
      (SELECT id FROM cloud_media_task WHERE scope = ?1 AND input IS NOT NULL AND cancel_requested = 0)
    ORDER BY m.target_id, m.position)",
                store.scope.scope);
  const auto read = [](const Columns& from) -> CloudImportMedia {
    const Json snapshot = parseJson(from.get<QString>("snapshot"));
    return {.draftId = from.get<QString>("target_id"),
            .taskId = from.get<QString>("task_id"),
            .media = JournalMedia::fromMap(JsonColumns(snapshot)),
            .backup = CloudImportBackup::fromRow(from),
            .entryId = from.get<QString>("source_id"),
            .position = from.get<int>("position")};
  };
  while (row.next())
    if (const auto media = readRecord<CloudImportMedia>(row, "cloud_import_media", read))
      all.push_back(*media);
  return all;
}

QString CloudImportStore::renewCancelledImportMedia(const QString& draftId, const QString& taskId) {
  auto& database = store.database();
  const auto& scope = store.scope.scope;
  Transaction transaction(database);
  CloudErasureStore(store).requireNotErased(draftId);
  const auto phase = database.read<std::optional<QString>>(
      "SELECT phase FROM cloud_media_task WHERE scope = ? AND entry_id = ? AND id = ?", scope, draftId,
      taskId);
  // Asked again within the transaction, since the caller read the task outside it. A task that is
  // not there has no phase, and fails as well.
  require(phase == "cancelled" || phase == "finished", "media_cleanup_required");
  const QString renewed = newCloudID();
  // With the old id in the condition, a second renewal of the same task finds no row and fails.
  const int changed = database.run(
      "UPDATE cloud_import_media SET task_id = ? WHERE scope = ? AND target_id = ? AND task_id = ?", renewed,
      scope, draftId, taskId);
  require(changed == 1, "local_version_conflict");
  transaction.commit();
  return renewed;
}

// --- Moving drafts

static bool saysTheSame(const CloudJournal& a, const CloudJournal& b) {
  // Compares only what the user writes; ids, times and time zone do not count. The entry is taken
  // by reference, because std::tie points into it and would dangle on a local copy.
  const auto written = [](const CloudJournal& entry) {
    return std::tie(entry.body, entry.milestone, entry.kind, entry.eventDate);
  };
  return written(a) == written(b);
}

// The draft of a saved memory belongs to the copy of that, or it would become a second memory. Without a copy
// it stays with the memory, and so does one in which the memory's photos were removed.
std::optional<QString> CloudImportStore::targetOfDraft(const QString& id, const QString& babyId) {
  auto& database = store.database();
  // A draft that belongs to no entry keeps its own id. Deleted entries count here too, so their
  // drafts do not become memories of their own.
  if (!database.read<bool>("SELECT count(*) FROM journal_entry WHERE id = ?", id)) return id;
  return database.read<std::optional<QString>>(
      "SELECT target_id FROM cloud_import WHERE scope = ? AND source_id = ? AND baby_id = ? "
      "AND NOT EXISTS (SELECT 1 FROM journal_attachment WHERE entry_id = source_id)",
      store.scope.scope, id, babyId);
}

// In the cloud, since the memory was copied: its draft would undo that without a question.
bool CloudImportStore::wasEdited(const CloudJournal& copy, const QString& sourceId) {
  // Builds the copy once more from the entry and compares it with what the workspace has now. The
  // entry must still have the copied version, or it could not tell what was copied.
  Statement copied(store.database(),
                   "SELECT journal_entry.* FROM journal_entry JOIN cloud_import ON source_id = id AND "
                   "source_version = version WHERE scope = ? AND id = ?",
                   store.scope.scope, sourceId);
  return copied.next() && !saysTheSame(copy, copyOf(copied, store.scope, copy.babyId));
}

// As the cloud's drafts would have it. Fails, or gives none, when it has to stay.
std::optional<CloudDraft> CloudImportStore::asCloudDraft(const QString& id, const Json& local,
                                                         const QString& babyId) {
  const auto target = targetOfDraft(id, babyId);
  const bool hasMedia = !local.value("media", Json::array()).empty();
  if (!target || hasMedia || CloudErasureStore(store).isErased(*target)) return {};

  CloudDraft draft{
      .journal = copyOf(JsonColumns(local), store.scope, babyId), .baseRevision = 0, .draftVersion = 1};
  draft.journal.id = *target;
  draft.updatedAt = draft.journal.updatedAt;
  // Only a copy that says something else needs more care: where the words agree, moveDraft() finds
  // them there and writes nothing.
  if (const auto entry = store.replica(*target); entry && !saysTheSame(entry->desired, draft.journal)) {
    // `*target == id` means a draft without an entry, whose id the workspace already uses for
    // other words. It stays, as do those whose copy was deleted, is in conflict or was edited
    // there.
    if (*target == id || entry->desired.deletedAt || entry->conflict || wasEdited(entry->desired, id))
      return {};
    // The draft builds on the copy's present revision. `written` refers to the journal that is
    // replaced below, and is read before the assignment.
    draft.baseRevision = entry->localRevision;
    const auto& written = draft.journal;
    draft.journal = entry->desired.edit({{"body", written.body},
                                         {"milestone", written.milestone},
                                         {"kind", written.kind},
                                         {"event_date", written.eventDate}},
                                        CloudJournal::Source::Draft);
  }
  draft.journal = draft.journal.validate(CloudJournal::Source::Draft);
  // An empty draft gives none and so stays in the journal.
  return draft.journal.isEmpty() ? std::nullopt : std::optional(draft);
}

// Whether it is in the cloud now, under its id and word for word: only then it may go here.
bool CloudImportStore::moveDraft(const CloudDraft& draft, int& begun) {
  CloudDraftStore drafts(store);
  // A draft there is not overwritten: if it has other words, the local one stays.
  if (const auto known = drafts.draft(draft.journal.id)) return saysTheSame(known->journal, draft.journal);
  const auto entry = store.replica(draft.journal.id);
  if (entry && saysTheSame(entry->desired, draft.journal)) return true;
  drafts.write(draft);
  // Counts only what was written; true is also the answer for words that were there before.
  ++begun;
  return true;
}

int CloudImportStore::importLocalDrafts(const QString& babyId) {
  auto& database = store.database();
  Transaction transaction(database);
  CloudBabyStore(store).requireOwnBaby(babyId);
  // Read in full first, since the loop deletes from the same table.
  std::vector<std::pair<QString, QString>> all;
  for (Statement row(database, "SELECT id, snapshot FROM journal_draft ORDER BY updated_at DESC");
       row.next();)
    all.emplace_back(row.get<QString>("id"), row.get<QString>("snapshot"));

  int begun = 0;
  for (const auto& [id, snapshot] : all) {
    // A draft that fails in one of these ways stays where it is, and the next is tried. Other
    // exceptions leave the loop before the commit.
    try {
      const auto draft = asCloudDraft(id, parseJson(snapshot), babyId);
      // The new draft and the deletion share a transaction, so a draft is not lost or doubled
      // between them.
      if (draft && moveDraft(*draft, begun)) database.run("DELETE FROM journal_draft WHERE id = ?", id);
    } catch (const CloudFailure&) {  // the cloud does not take it
    } catch (const JsonError&) {     // the journal cannot read it either
    } catch (const UnreadableRow&) {
    }
  }
  transaction.commit();
  return begun;
}
