#pragma once
#include "features/cloud_workspace/services/cloud_sync_store.h"

// Remembers for ever which entries of a workspace were erased for good, and removes from this machine all
// that is left of them. Nothing can write such an entry again: the tables refuse it. Screens hear of it by
// cloudErasedIdsProvider.
class CloudErasureStore {
 public:
  explicit CloudErasureStore(CloudSyncStore& store) : store(store) {}

  bool isErased(const QString& id);

  void observePurges(const CloudSyncLease& lease, const CloudSyncPage& page);  // without applying it
  void acknowledgeErasure(const CloudSyncLease& lease, const CloudPendingWrite& write);
  void applyErasure(const CloudSyncLease& lease, const QString& id);  // this account has asked for it

  // Within a transaction of the caller.
  void requireNotErased(const QString& id);  // "record_erased"
  void purge(const QString& id);

 private:
  CloudSyncStore& store;
};
