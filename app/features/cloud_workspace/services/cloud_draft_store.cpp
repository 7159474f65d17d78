#include "features/cloud_workspace/services/cloud_draft_store.h"

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/journal/models/journal_entry.h"

// --- Reading

std::optional<CloudDraft> CloudDraftStore::draft(const QString& entryId) {
  Statement row(store.database(), "SELECT * FROM cloud_draft WHERE scope = ? AND id = ?", store.scope.scope,
                entryId);
  if (!row.next()) return {};
  return CloudDraft::fromRow(row);
}

CloudDraft CloudDraftStore::current(const CloudDraft& named) {
  CloudErasureStore(store).requireNotErased(named.journal.id);
  const auto stored = draft(named.journal.id);
  // The version begins anew when a draft was discarded and another one begun.
  require(stored && stored->draftVersion == named.draftVersion && stored->updatedAt == named.updatedAt,
          "local_version_conflict");
  return *stored;
}

std::shared_ptr<const CloudJournal> CloudDraftStore::begunFrom(const CloudDraft& draft) {
  Statement row(store.database(),
                "SELECT snapshot FROM cloud_journal_revision WHERE scope = ? AND id = ? AND revision = ?",
                store.scope.scope, draft.journal.id, draft.baseRevision);
  if (!row.next()) return nullptr;
  return readRecord<CloudJournal>(row, "cloud_journal_revision", [](const Columns& revision) {
    return journalIn(revision.get<QString>("snapshot"));
  });
}

bool CloudDraftStore::changesNothing(const CloudDraft& edit) {
  const auto before = begunFrom(edit);
  return before && before->sameIntent(edit.journal);
}

std::vector<CloudDraftUpload> CloudDraftStore::draftUploads(const QString& entryId, bool includeRetired) {
  std::vector<CloudDraftUpload> uploads;
  Statement row(store.database(),
                "SELECT * FROM cloud_media_task WHERE scope = ? AND entry_id = ? ORDER BY created_at, id",
                store.scope.scope, entryId);
  while (row.next())
    if (auto upload = CloudDraftUpload::fromRow(row); includeRetired || !upload.isRetired())
      uploads.push_back(std::move(upload));
  return uploads;
}

QStringList CloudDraftStore::importedMedia(const QString& entryId) {
  QStringList ids;
  Statement row(store.database(),
                "SELECT task_id FROM cloud_import_media WHERE scope = ? AND target_id = ? ORDER BY position",
                store.scope.scope, entryId);
  while (row.next()) ids += row.get<QString>("task_id");
  return ids;
}

// --- Opening

// Begun here and now, as an entry of the local journal is.
static CloudJournal emptyEntry(const QString& author, const QString& baby) {
  const auto begun = JournalEntry::empty({.author = author, .baby = baby, .space = {}});
  const Instant now = CloudSyncStore::now();
  return {.id = begun.id,
          .authorId = author,
          .babyId = baby,
          .kind = "baby",
          .eventDate = journalDate(begun.eventDate),
          .timezoneName = begun.timezoneName,
          .timezoneOffsetMinutes = begun.timezoneOffsetMinutes,
          .createdAt = now,
          .updatedAt = now};
}

CloudDraft CloudDraftStore::openDraft(const QString& babyId, const Opening& opening) {
  Transaction transaction(store.database());
  const CloudDraft draft = opening.entryId ? openEntry(*opening.entryId) : openNew(babyId, opening.family);
  transaction.commit();
  return draft;
}

CloudDraft CloudDraftStore::openNew(const QString& babyId, const std::optional<CloudFamily>& family) {
  CloudJournal entry = emptyEntry(store.scope.accountId, babyId);
  if (family) {
    require(cloudID(family->id) && cloudID(babyId) && family->babyId == babyId && family->canWrite(),
            "read_only");
    entry.familyId = family->id;
  } else {
    CloudBabyStore(store).requireOwnBaby(babyId);
  }
  return begin(entry, 0);
}

CloudDraft CloudDraftStore::openEntry(const QString& id) {
  CloudErasureStore(store).requireNotErased(id);
  // What is being edited is not published by itself.
  store.database().run("DELETE FROM cloud_auto_publish WHERE scope = ? AND id = ?", store.scope.scope, id);
  const auto begun = draft(id);
  if (begun && !changesNothing(*begun)) return *begun;

  const auto replica = store.replica(id);
  const bool editable = replica && replica->desired.authorId == store.scope.accountId &&
                        !replica->desired.deletedAt && !replica->conflict;
  if (begun && (!editable || begun->journal.sameIntent(replica->desired))) return *begun;
  require(replica.has_value(), "not_found");
  require(editable, "read_only");
  // An edit that changes nothing would only bring back what the entry said then.
  store.database().run("DELETE FROM cloud_draft WHERE scope = ? AND id = ?", store.scope.scope, id);
  return begin(replica->desired, replica->localRevision);
}

// --- Writing

void CloudDraftStore::write(const CloudDraft& draft) {
  store.database().run(
      "INSERT INTO cloud_draft (scope, id, snapshot, base_revision, draft_version, updated_at) "
      "VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT (scope, id) DO UPDATE SET snapshot = excluded.snapshot, "
      "base_revision = excluded.base_revision, draft_version = excluded.draft_version, "
      "updated_at = excluded.updated_at",
      store.scope.scope, draft.journal.id, journalText(draft.journal), draft.baseRevision, draft.draftVersion,
      draft.updatedAt);
}

CloudDraft CloudDraftStore::begin(const CloudJournal& content, qint64 baseRevision) {
  return change({.baseRevision = baseRevision, .draftVersion = 0}, content);
}

CloudDraft CloudDraftStore::change(CloudDraft draft, const CloudJournal& content) {
  draft.journal = content;
  ++draft.draftVersion;
  draft.updatedAt = CloudSyncStore::now();
  write(draft);
  return draft;
}

CloudDraft CloudDraftStore::saveDraft(const CloudDraft& draft, const CloudJournal& content) {
  Transaction transaction(store.database());
  const CloudDraft before = current(draft);
  const CloudJournal edited = content.validate(CloudJournal::Source::Draft);
  const auto fixed = [](const CloudJournal& entry) {
    return std::tie(entry.id, entry.authorId, entry.babyId, entry.familyId, entry.readerIds);
  };
  require(fixed(edited) == fixed(before.journal), "invalid_request");
  require(edited.aiWriting || !before.journal.aiWriting, "ai_attribution_required");
  const CloudDraft saved = change(before, edited);
  transaction.commit();
  return saved;
}

CloudJournal CloudDraftStore::withheld(const CloudJournal& content) {
  const auto entry = store.replica(content.id);
  return entry ? entry->withheldAsThere(content.withheldAs(entry->desired)) : content;
}

void CloudDraftStore::keepBeside(CloudJournal content) {
  Transaction transaction(store.database());
  CloudErasureStore(store).requireNotErased(content.id);
  if (const auto now = draft(content.id)) content = content.sharedAtMostAs(now->journal);
  content = withheld(content);
  for (const auto& upload : draftUploads(content.id, true))  // they stay with that draft, or have left it
    if (!upload.isRetired() || upload.phase == "cancelled") content.mediaIds.removeAll(upload.id);
  content.id = newCloudID();
  content.version = 0;
  begin(content.validate(CloudJournal::Source::Draft), 0);
  transaction.commit();
}

void CloudDraftStore::discardDraft(const CloudDraft& draft) {
  const auto& [scope, id] = std::tie(store.scope.scope, draft.journal.id);
  auto& database = store.database();
  Transaction transaction(database);
  const bool writingHelp = database.read<bool>(
      "SELECT count(*) > 0 FROM cloud_ai_task WHERE scope = ? AND entry_id = ? AND phase IN ('pending', "
      "'queued', 'running', 'succeeded', 'cancelling')",
      scope, id);
  require(!writingHelp, "ai_cleanup_required");
  require(draftUploads(id).empty(), "media_cleanup_required");
  current(draft);
  database.run("DELETE FROM cloud_draft WHERE scope = ? AND id = ?", scope, id);
  if (!store.replica(id)) {  // it was the copy of a local entry, perhaps
    database.run(
        "INSERT OR IGNORE INTO cloud_import_discarded SELECT scope, source_id FROM cloud_import "
        "WHERE scope = ? AND target_id = ?",
        scope, id);
    for (const std::string table : {"cloud_import", "cloud_import_media"})
      database.run("DELETE FROM " + table + " WHERE scope = ? AND target_id = ?", scope, id);
  }
  transaction.commit();
}
