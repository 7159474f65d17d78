/*
 * Erases an entry in the cloud first and then in the local store, by the id in the returned status
 * and with one lease for both. If the cloud call throws, the local entry is left as it was.
 */
#include "features/cloud_journal/providers/cloud_erasure_provider.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"

const Provider<CloudErasures> cloudErasuresProvider;

Job<> CloudErasures::erase(CloudErasurePreview confirmed) {
  const auto cloud = cloudSignIn();
  const auto store = read(cloudWorkspaceProvider);
  require(cloud && store, "session_expired");
  // Also the mark of an erasure under way: a second call fails until the guard below has reset it.
  require(!whenDropped, "busy");
  const auto lease = store->acquire();
  require(lease.has_value(), "sync_paused");
  whenDropped.emplace(*store, *lease);
  const auto end = qScopeGuard([this, self = QPointer(this)] {
    if (self) whenDropped.reset();
  });
  const CloudErasureStatus status = co_await eraseJournal(*cloud, confirmed);
  CloudErasureStore(*store).applyErasure(*lease, status.entryId);
}
