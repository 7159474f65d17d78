#pragma once
#include "core/db/local_records_notifier.h"
#include "features/cloud_uploads/services/cloud_upload_preparation.h"

// The uploads of the workspace whose account is signed in; empty while there is none.
extern const DerivedProvider<std::shared_ptr<CloudUploadStore>> cloudUploadStoreProvider;
extern const DerivedProvider<std::shared_ptr<CloudUploadPreparation>> cloudUploadPreparationProvider;

// All of them, the oldest first.
class CloudUploadTasksNotifier : public DatabaseNotifier<Records<CloudUploadTask>> {
 public:
  CloudUploadTasksNotifier() : DatabaseNotifier({"cloud_media_task"}) {}

 private:
  bool readAhead() override;
  Records<CloudUploadTask> readDatabase() override;
};
extern const Provider<CloudUploadTasksNotifier> cloudUploadTasksProvider;
