#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/state/provider.h"
#include "features/cloud_import/services/cloud_import_store.h"
#include "features/cloud_uploads/services/cloud_upload_preparation.h"

// Gives the photos of copied entries to the uploads, where the user sees what becomes of each. It begins at
// the end of each sync, which does not wait for it; what was cut off or has failed goes on after the next
// one.
class CloudImportUploads : public Holder<bool> {  // true while it is at work
 public:
  CloudImportUploads();

 private:
  Job<> begin(std::shared_ptr<CloudSignIn> cloud);
  Job<> handOver(std::shared_ptr<CloudUploadPreparation> uploads, std::shared_ptr<CloudSignIn> cloud);
};
extern const Provider<CloudImportUploads> cloudImportUploadsProvider;
