#include "features/cloud_import/providers/cloud_import_uploads.h"

#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"

CloudImportUploads::CloudImportUploads() {
  holderOf(cloudSyncProvider).addFollowUp([this](auto cloud) { return begin(cloud); });
}

Job<> CloudImportUploads::begin(std::shared_ptr<CloudSignIn> cloud) {
  const auto uploads = read(cloudUploadPreparationProvider);
  const bool possible = uploads && uploads->store->scope() == cloud->scope.scope;
  if (possible && !current) handOver(uploads, cloud);
  co_return;
}

// None when it must not go there now.
static std::optional<NewCloudUpload> uploadOf(CloudUploadStore& uploads, const CloudImportMedia& one) {
  const auto draft = CloudDraftStore(*uploads.workspace).draft(one.draftId);
  if (!draft) return {};
  const auto known = uploads.get(one.taskId);
  const bool cancelled = known && known->cancelRequested;
  if (cancelled && known->open()) return {};  // it is still being removed
  return NewCloudUpload{
      .path = one.backup.mediaPath(one.entryId, one.position),
      .record = one.media,
      .draft = *draft,
      .taskId = cancelled
                    ? CloudImportStore(*uploads.workspace).renewCancelledImportMedia(one.draftId, one.taskId)
                    : one.taskId};
}

Job<> CloudImportUploads::handOver(std::shared_ptr<CloudUploadPreparation> uploads,
                                   std::shared_ptr<CloudSignIn> cloud) {
  const auto pending = CloudImportStore(*uploads->store->workspace).pendingImportMedia();
  if (pending.empty()) co_return;
  publish(true);
  for (const auto& one : pending) {
    if (!cloud->isCurrent()) break;
    try {
      if (auto upload = uploadOf(*uploads->store, one)) {
        upload->guard = [cloud] { cloud->guard(); };
        co_await uploads->add(*upload);
      }
    } catch (const std::exception& failure) {  // it holds up no other
      qWarning("a copied photo could not be made ready: %s", typeid(failure).name());
    }
  }
  publish(false);
}

const Provider<CloudImportUploads> cloudImportUploadsProvider;
