#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"

// Makes entries of drafts. The draft is gone then, and the next pass sends the entry.
class CloudPublicationStore {
 public:
  explicit CloudPublicationStore(CloudSyncStore& store) : store(store), drafts(store) {}

  // Fails with "media_upload_pending" while a photo or video is on its way. As a new entry it leaves the one
  // that it was an edit of as it is.
  CloudReplica publishDraft(const CloudDraft& draft, bool asNew = false);

  // The draft as an edit of its entry as that is by now, for its readers unless others were chosen. None
  // where more than these has changed.
  std::optional<CloudDraft> followEntry(const CloudDraft& draft);

  // To be published when its photos and videos are ready, unless somebody opens it before.
  void queueDraftPublication(const CloudDraft& draft);

 private:
  friend Job<int> finishQueuedPublications(CloudSignIn& cloud, std::shared_ptr<CloudSyncStore> store);
  std::vector<CloudDraft> readyPublications();
  bool publishQueued(const CloudDraft& draft);  // false: it is not queued any more

  CloudReplica publish(const CloudDraft& draft, bool asNew);
  CloudJournal contentOf(const CloudDraft& draft);
  qint64 baseOf(const CloudDraft& draft, const std::optional<CloudReplica>& replica);

  CloudSyncStore& store;
  CloudDraftStore drafts;
};

// Publishes what was queued and is ready, and says how many these were. One that fails holds up no other: the
// first failure comes at the end. Fails with "sync_paused" when the work is no longer wanted.
Job<int> finishQueuedPublications(CloudSignIn& cloud, std::shared_ptr<CloudSyncStore> store);
