/*
 * Reads the tasks of an entry from the workspace at work, or none without a workspace, and hangs
 * the ending of given-up tasks onto each sync.
 */
#include "features/writing_help/providers/writing_help_provider.h"

#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/writing_help/services/cloud_ai_service.h"

const StateProvider<bool> cloudAIEnabledProvider{false};

std::vector<CloudAITask> CloudAITasks::readDatabase() {
  const auto store = watch(cloudWorkspaceProvider);
  if (!store) return {};
  return CloudAIStore(*store).aiTasks(entryId);
}

CloudAICancellations::CloudAICancellations() {
  holderOf(cloudSyncProvider).addFollowUp([this](auto cloud) { return end(cloud); });
}

Job<> CloudAICancellations::end(std::shared_ptr<CloudSignIn> cloud) {
  const auto store = read(cloudWorkspaceProvider);
  // The sync may belong to another workspace than the one open now. The tasks of one scope must
  // not be settled with the sign-in of another.
  if (!store || store->scope.scope != cloud->scope.scope) co_return;
  CloudAIService service(store, cloud);
  co_await service.endCancelled();
}
const Provider<CloudAICancellations> cloudAICancellationsProvider;
