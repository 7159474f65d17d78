/*
 * Gives the upload store of the current workspace, the preparation built on it and the list of its
 * tasks. The latter two watch the store, so a change of workspace makes a new store and they
 * follow. Without a workspace the store and the preparation are null and the list is empty.
 */
#include "features/cloud_uploads/providers/cloud_upload_providers.h"

#include "core/files/own_folders.h"
#include "features/account/services/cloud_session_store.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

const DerivedProvider<std::shared_ptr<CloudUploadStore>> cloudUploadStoreProvider{[](Observer& reader) {
  const auto workspace = reader.watch(cloudWorkspaceProvider);
  // Typed, because both returns must have the same type for the lambda's to be deduced.
  if (!workspace) return std::shared_ptr<CloudUploadStore>();
  return std::make_shared<CloudUploadStore>(workspace, cloudInstallationId(), applicationFolder());
}};

const DerivedProvider<std::shared_ptr<CloudUploadPreparation>> cloudUploadPreparationProvider{
    [](Observer& reader) {
      const auto store = reader.watch(cloudUploadStoreProvider);
      return store ? std::make_shared<CloudUploadPreparation>(store) : nullptr;
    }};

bool CloudUploadTasksNotifier::readAhead() {
  const auto store = watch(cloudUploadStoreProvider);
  return store && store->readAhead();
}
Records<CloudUploadTask> CloudUploadTasksNotifier::readDatabase() {
  const auto store = watch(cloudUploadStoreProvider);
  return store ? store->tasks() : Records<CloudUploadTask>();
}
const Provider<CloudUploadTasksNotifier> cloudUploadTasksProvider;
