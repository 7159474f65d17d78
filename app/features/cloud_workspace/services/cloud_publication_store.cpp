/*
 * Drafts become journal entries here, either at once or when their uploads are ready.
 * publishDraft() and publishQueued() open the transaction, and publish() does the work in it: it
 * reads the draft afresh, settles content and base revision, saves the entry, hands the uploads
 * over and deletes the draft. The queue keeps the id together with the draft version, so a draft
 * that has changed since is not published by itself. finishQueuedPublications() fetches the ready
 * drafts once and then publishes each in its own transaction.
 */
#include "features/cloud_workspace/services/cloud_publication_store.h"

#include <QCoroTimer>

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"

using namespace std::chrono_literals;

// --- Publishing

CloudReplica CloudPublicationStore::publishDraft(const CloudDraft& draft, bool asNew) {
  Transaction transaction(store.database());
  const CloudReplica published = publish(draft, asNew);
  transaction.commit();
  return published;
}

CloudReplica CloudPublicationStore::publish(const CloudDraft& named, bool asNew) {
  const CloudDraft draft = drafts.current(named);
  const QString id = draft.journal.id;
  CloudJournal entry = contentOf(draft);
  const auto replica = store.replica(id);
  qint64 base = 0;
  if (asNew) {
    if (entry.familyId)
      require(!replica || !replica->blocked, "read_only");
    else
      CloudBabyStore(store).requireOwnBaby(entry.babyId);
    entry.id = newCloudID();
  } else {
    // Only an edit has a base. A new entry is saved with base 0.
    base = baseOf(draft, replica);
  }
  CloudReplica published = store.save(entry, base);

  auto& database = store.database();
  const auto& scope = store.scope.scope;
  // Its author had left the family before the cloud got it, and may be back: there is no other way on.
  if (published.blocked == "access_revoked" && !published.remote) {
    // The row and the returned copy are both cleared, so that the caller sees what is stored.
    database.run("UPDATE cloud_journal SET blocked = NULL WHERE scope = ? AND id = ?", scope, entry.id);
    published.blocked.reset();
  }
  // Uploads are found by the draft's id and given the entry's, which differ for a new entry.
  // Retired ones, which contentOf() lets pass, are not in phase 'ready' by this condition alone
  // and are linked only if they are.
  database.run(
      "UPDATE cloud_media_task SET phase = 'linked', entry_id = ?, generation = generation + 1, "
      "lease_owner = NULL, lease_until = NULL WHERE scope = ? AND entry_id = ? AND phase = 'ready'",
      entry.id, scope, id);
  // These go by the draft's id, also when the entry has got a new one.
  for (const char* rows :
       {"cloud_draft WHERE scope = ? AND id = ?", "cloud_auto_publish WHERE scope = ? AND id = ?",
        "cloud_import_media WHERE scope = ? AND target_id = ?"})
    database.run(std::string("DELETE FROM ") + rows, scope, id);
  return published;
}

CloudJournal CloudPublicationStore::contentOf(const CloudDraft& draft) {
  const auto uploads = drafts.draftUploads(draft.journal.id, true);
  QStringList ready;
  for (const auto& upload : uploads) {
    require(upload.isReady() || upload.isRetired(), "media_upload_pending");
    if (upload.isReady()) ready += upload.id;
  }
  const QStringList imported = drafts.importedMedia(draft.journal.id);
  // A retired upload passes the loop above but is not in `ready`. An imported photo or video
  // therefore stops the publication if its upload is retired or absent.
  for (const auto& id : imported) require(ready.contains(id), "media_upload_pending");

  CloudJournal entry = draft.journal;
  entry.mediaIds = mediaWithUploads(entry.mediaIds, uploads);
  if (draft.draftVersion == 1) {  // nobody has arranged them otherwise
    // Imported media go first and in their own order: with a and b imported, c, b, a becomes a, b,
    // c. They are taken out beforehand so that none appears twice.
    entry.mediaIds.removeIf([&](const QString& id) { return imported.contains(id); });
    entry.mediaIds = imported + entry.mediaIds;
  }
  require(!entry.isEmpty(), "journal_empty");
  return entry;
}

// The revision that the draft is an edit of. That may be a later one than it was begun from, if that says the
// same: the service has confirmed it meanwhile, for example.
qint64 CloudPublicationStore::baseOf(const CloudDraft& draft, const std::optional<CloudReplica>& replica) {
  // Take a draft begun from revision 3 while the entry is at 4. The result is 4 if both revisions
  // say the same, with or without regard to who may read them, and otherwise 3, so that save()
  // gets the older base. The same happens when the revision it was begun from cannot be found.
  if (!replica || replica->localRevision == draft.baseRevision) return draft.baseRevision;
  const auto before = drafts.begunFrom(draft);
  if (!before) return draft.baseRevision;
  CloudJournal shared = *before;  // as both are by now: who sees an entry may change while it is edited
  shared.familyId = draft.journal.familyId;
  shared.readerIds = draft.journal.readerIds;
  const auto& now = replica->desired;
  return before->sameIntent(now) || shared.sameIntent(now) ? replica->localRevision : draft.baseRevision;
}

static CloudJournal withReadersOf(const CloudJournal& other, CloudJournal entry) {
  entry.familyId = other.familyId;
  entry.readerIds = other.readerIds;
  return entry;
}

std::optional<CloudDraft> CloudPublicationStore::followEntry(const CloudDraft& named) {
  Transaction transaction(store.database());
  CloudDraft draft = drafts.current(named);
  const auto begun = drafts.begunFrom(draft);
  const auto entry = store.replica(draft.journal.id);
  // The readers of the entry are put into the old revision first, so a change of readers alone
  // does not stop the draft from following. Any other change does, and then nothing is written.
  if (!begun || !entry || !withReadersOf(entry->desired, *begun).sameIntent(entry->desired)) return {};
  // What was made the mother's meanwhile is read by nobody else.
  const bool choosesReaders =
      draft.journal.kind == "mother" || withReadersOf(*begun, draft.journal) != draft.journal;
  // Giving the draft the readers it began with changes it only if it has others by now. That is
  // how a choice of readers is told from an edit of the text.
  draft.baseRevision = entry->localRevision;
  draft = drafts.change(draft, choosesReaders ? draft.journal : withReadersOf(entry->desired, draft.journal));
  transaction.commit();
  return draft;
}

// --- When all is ready

void CloudPublicationStore::queueDraftPublication(const CloudDraft& draft) {
  Transaction transaction(store.database());
  drafts.current(draft);
  // A row for an earlier version of the same draft is replaced, so the queue holds one version for
  // each draft.
  store.database().run(
      "INSERT OR REPLACE INTO cloud_auto_publish (scope, id, draft_version) VALUES (?, ?, ?)",
      store.scope.scope, draft.journal.id, draft.draftVersion);
  transaction.commit();
}

// One question for all: a thousand may wait.
static const auto readyDrafts = std::string(R"(
  WITH upload AS (
    SELECT id, entry_id, phase = 'ready' AND cancel_requested = 0 AS ready
    FROM cloud_media_task WHERE scope = ?1 AND )") +
                                CloudDraftUpload::notRetired + R"()
  SELECT d.* FROM cloud_auto_publish JOIN cloud_draft d USING (scope, id) WHERE scope = ?1
  AND id NOT IN (SELECT entry_id FROM upload WHERE NOT ready)
  AND id NOT IN (SELECT target_id FROM cloud_import_media WHERE scope = ?1
                 AND task_id NOT IN (SELECT id FROM upload WHERE ready)))";

std::vector<CloudDraft> CloudPublicationStore::readyPublications() {
  const auto& scope = store.scope.scope;
  // What was edited or discarded since then is no longer to be published by itself.
  store.database().run(
      "DELETE FROM cloud_auto_publish AS q WHERE scope = ? AND NOT EXISTS (SELECT 1 FROM cloud_draft d "
      "WHERE d.scope = q.scope AND d.id = q.id AND d.draft_version = q.draft_version)",
      scope);
  std::vector<CloudDraft> ready;
  // A draft without uploads or imports passes as well, as neither list names it. An upload whose
  // cancelling was requested counts as not ready even in phase 'ready'.
  Statement row(store.database(), readyDrafts, scope);
  while (row.next())
    if (const auto draft = readRecord<CloudDraft>(row, "cloud_draft", &CloudDraft::fromRow))
      ready.push_back(*draft);
  return ready;
}

bool CloudPublicationStore::publishQueued(const CloudDraft& draft) {
  Transaction transaction(store.database());
  // The list of ready drafts may be old by now. Asking again for id and version in the transaction
  // that publishes keeps out a draft that was edited or taken from the queue in between.
  const bool queued = store.database().read<bool>(
      "SELECT count(*) FROM cloud_auto_publish WHERE scope = ? AND id = ? AND draft_version = ?",
      store.scope.scope, draft.journal.id, draft.draftVersion);
  if (!queued) return false;
  publish(draft, false);
  transaction.commit();
  return true;
}

Job<int> finishQueuedPublications(CloudSignIn& cloud, std::shared_ptr<CloudSyncStore> store) {
  CloudPublicationStore publications(*store);
  int published = 0;
  std::exception_ptr failure;
  for (const auto& draft : publications.readyPublications()) {
    co_await QCoro::sleepFor(0ms);  // each one waits for the disk
    // This stands outside the try, so a lost session ends the whole run at once. What was
    // published before that stays.
    require(cloud.isCurrent(), "sync_paused");
    try {
      // Adds 1 if the draft was published and 0 if it was no longer queued.
      published += publications.publishQueued(draft);
    } catch (const CloudFailure& other) {  // one that is still pending has been changed just now
      // An upload that is pending again is no failure of the run: publish() was not committed, so
      // the draft keeps its place in the queue.
      if (!failure && other.code != "media_upload_pending") failure = std::current_exception();
    } catch (const DatabaseError&) {
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
  co_return published;
}
