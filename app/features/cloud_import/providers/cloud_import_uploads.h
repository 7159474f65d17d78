#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_import/providers/cloud_import_provider.h"

// Has the photos of copied entries made ready at the end of each sync, which does not wait for it: the user
// sees among the uploads what becomes of each. What was cut off or has failed goes on after the next one.
class CloudImportUploads : public Holder<bool> {  // true while it is at work
 public:
  CloudImportUploads();

 private:
  Job<> begin(std::shared_ptr<CloudSignIn> cloud);
  Job<> resume(std::shared_ptr<CloudImportService> service, std::shared_ptr<CloudSignIn> cloud);
};
extern const Provider<CloudImportUploads> cloudImportUploadsProvider;
