#pragma once
#include "features/cloud_workspace/models/cloud_snapshot.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// How far the recovery of a workspace has come.
struct CloudRecovery {
  CloudWrite request;                     // for the snapshot
  std::optional<CloudSnapshot> snapshot;  // none until the service has answered
  qint64 nextOffset;                      // so many of its entries lie here
  std::optional<QString> catchupCursor;   // from where the changes since then are still to be read
  bool ready;                             // none are left
  bool restored;                          // the service has come back from a backup: what it has may be older

  QString snapshotId() const { return parseJson(request.body).at("snapshot_id").get<QString>(); }
};

// When the changes of the journal can no longer be followed, or the service has come back from a backup, all
// entries are read anew and compared with those here. They are collected first, in any number of passes, and
// merged at once: nothing that the service lacks, or has otherwise, replaces what the user wrote.
class CloudRecoveryStore {
 public:
  explicit CloudRecoveryStore(CloudSyncStore& store) : store(store) {}

  std::optional<CloudRecovery> recovery();

  // The steps, in their order.
  void beginRecovery(const CloudSyncLease& lease);                                // unless one is under way
  void beginAfterRestore(const CloudSyncLease& lease);                            // anew, if one is
  std::optional<CloudPendingWrite> recoveryPending(const CloudSyncLease& lease);  // its outcome comes first
  void acceptSnapshot(const CloudSyncLease& lease, const CloudWrite& request, const CloudSnapshot& snapshot);
  void stageSnapshot(const CloudSyncLease& lease, const CloudSnapshotPage& page);
  void stageRecoveryChanges(const CloudSyncLease& lease, const CloudSyncPage& page, const QString& sent);
  std::optional<QString> nextRecoveryErasureCheck(const CloudSyncLease& lease);  // was this entry erased?
  void acceptRecoveryErasureCheck(const CloudSyncLease& lease, const QString& id, bool erased);
  void finishRecovery(const CloudSyncLease& lease);

  void restartRecovery(const CloudSyncLease& lease);  // with another snapshot

  // A new private entry in place of one that the service lacks ("cloud_record_missing").
  CloudReplica copyMissingRecord(const QString& id, qint64 expectedRevision);

 private:
  // An entry as the service has it: none when it is not, or no longer, in this account's view.
  std::optional<CloudJournal> staged(const QString& id);
  void stage(const CloudChange& change, bool follows);
  void guardKnown();
  void requestSnapshot(bool restored = false);
  std::optional<QString> erasureCandidate();

  Instant backupReaches();
  void takeNew();
  void merge(const QString& id, std::optional<Instant> restoredTo);
  void markMissing(CloudReplica replica);
  bool knownToService(const CloudReplica& replica);

  CloudSyncStore& store;
};
