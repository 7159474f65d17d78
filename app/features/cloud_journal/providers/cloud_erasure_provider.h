#pragma once
#include "core/async/job.h"
#include "core/state/provider.h"
#include "features/cloud_workspace/models/cloud_erasure.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// Erases entries of the account's journal for good, in the cloud and here. What was sent goes on when the
// page that asked for it has gone, or the entry would stay on this machine.
class CloudErasures : public Node {
 public:
  // Sends nothing while a pass brings the workspace in step ("busy"), or sync is off ("sync_paused").
  Job<> erase(CloudErasurePreview confirmed);

 private:
  void make() override {}

  std::optional<CloudLeaseGuard> whenDropped;
};
extern const Provider<CloudErasures> cloudErasuresProvider;
