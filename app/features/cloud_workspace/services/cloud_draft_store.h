#pragma once
#include "core/cloud/cloud_family.h"
#include "features/cloud_workspace/models/cloud_draft_upload.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// The drafts of a workspace, at most one for each entry. Whoever changes a draft names it as he last got it,
// and goes on with the one that is returned: of two who write at once, the second fails with
// "local_version_conflict". CloudSyncStore::drafts() lists them.
class CloudDraftStore {
 public:
  explicit CloudDraftStore(CloudSyncStore& store) : store(store) {}

  // The draft of an entry, begun now or earlier; or a new one about a baby, to be read by a family, or by its
  // author alone.
  struct Opening {
    std::optional<QString> entryId;  // then the baby is the entry's
    std::optional<CloudFamily> family;
  };
  CloudDraft openDraft(const QString& babyId, const Opening& opening = {});
  void keepBeside(CloudJournal content);  // of a draft that has moved on or gone: in one of its own
  CloudDraft saveDraft(const CloudDraft& draft, const CloudJournal& content);  // for the same readers
  void discardDraft(const CloudDraft& draft);

  std::optional<CloudDraft> draft(const QString& entryId);
  std::shared_ptr<const CloudJournal> begunFrom(const CloudDraft& draft);  // the entry as it was then
  std::vector<CloudDraftUpload> draftUploads(const QString& entryId, bool includeRetired = false);
  QStringList importedMedia(const QString& entryId);  // of the local entry of which it is the copy, in order

  // Within a transaction of the caller.
  CloudDraft current(const CloudDraft& draft);         // as it is stored, if that is still the one named
  CloudJournal withheld(const CloudJournal& content);  // from those who can no longer read its entry
  CloudDraft change(CloudDraft draft, const CloudJournal& content);  // with valid content
  void write(const CloudDraft& draft);

 private:
  CloudDraft openEntry(const QString& id);
  bool changesNothing(const CloudDraft& edit);
  CloudDraft openNew(const QString& babyId, const std::optional<CloudFamily>& family);
  CloudDraft begin(const CloudJournal& content, qint64 baseRevision);

  CloudSyncStore& store;
};
