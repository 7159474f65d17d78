#pragma once
#include "features/cloud_workspace/services/cloud_draft_store.h"

// What an entry brings to whom: who reads it, and which photos and videos its draft has.
class CloudSharingStore {
 public:
  explicit CloudSharingStore(CloudSyncStore& store) : store(store), drafts(store) {}

  // --- Readers: these of a family, or without any all of it; without a family the author alone.
  // Of an entry, at the local revision that the user saw. The next pass tells the service.
  void changeSharing(const QString& entryId, qint64 expectedRevision,
                     const std::optional<CloudFamily>& family, const QStringList& readers = {});
  CloudDraft changeDraftSharing(const CloudDraft& draft, const std::optional<CloudFamily>& family,
                                const QStringList& readers = {});
  // To those who may still read its entry: as an entry of its own it must not be read by more.
  CloudDraft limitDraftSharing(const CloudDraft& draft);

  // --- Photos and videos, by their ids in the cloud, which those still on the way have already
  QStringList draftMediaOrder(const CloudDraft& draft);
  // Those of a copied local entry that nobody has made ready yet, and perhaps nobody can: its draft waits for
  // them all the same.
  struct Waiting {
    QString id;
    bool isVideo;
  };
  std::vector<Waiting> waitingMedia(const QString& entryId);
  // In another order, and perhaps without one of them; its upload then ends. With the last one go the lines
  // of the text that showed them.
  CloudDraft editDraftMedia(const CloudDraft& draft, const QStringList& order,
                            const std::optional<QString>& removed = {});

 private:
  Json audience(const CloudJournal& entry, const std::optional<CloudFamily>& family,
                const QStringList& readers);
  CloudDraft withhold(const CloudDraft& draft);

  CloudSyncStore& store;
  CloudDraftStore drafts;
};
