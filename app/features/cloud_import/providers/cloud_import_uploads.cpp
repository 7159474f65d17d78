/*
 * Hooks into the sync to have copied photos made ready afterwards, and publishes true while that
 * runs.
 */
#include "features/cloud_import/providers/cloud_import_uploads.h"

#include "features/cloud_workspace/providers/cloud_sync_provider.h"

CloudImportUploads::CloudImportUploads() {
  holderOf(cloudSyncProvider).addFollowUp([this](auto cloud) { return begin(cloud); });
}

Job<> CloudImportUploads::begin(std::shared_ptr<CloudSignIn> cloud) {
  const auto service = read(cloudImportServiceProvider);
  // The published value is also the lock: while it is true, the end of another sync starts
  // nothing. A service of another scope than the synced one is left alone.
  if (service && service->store->scope.scope == cloud->scope.scope && !current) resume(service, cloud);
  co_return;
}

Job<> CloudImportUploads::resume(std::shared_ptr<CloudImportService> service,
                                 std::shared_ptr<CloudSignIn> cloud) {
  publish(true);
  try {
    co_await service->resumeMedia([cloud] { return cloud->isCurrent(); });
  } catch (const std::exception& failure) {
    qWarning("not all copied photos could be made ready: %s", typeid(failure).name());
  }
  publish(false);
}

const Provider<CloudImportUploads> cloudImportUploadsProvider;
