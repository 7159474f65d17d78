#pragma once
#include "core/db/local_records_notifier.h"
#include "features/cloud_import/services/cloud_import_service.h"

// For the workspace of the account signed in; empty while that cannot be used. Who waits for it keeps a copy
// of the pointer.
extern const DerivedProvider<std::shared_ptr<CloudImportService>> cloudImportServiceProvider;

// What was copied into that workspace.
struct CloudImports {
  std::vector<CloudImportBackup> backups;  // the newest first
  CloudImportStore::Waiting waiting;
};
class CloudImportsNotifier : public DatabaseNotifier<CloudImports> {
 public:
  CloudImportsNotifier() : DatabaseNotifier({"cloud_import_batch", "cloud_import_media", "cloud_draft"}) {}

 private:
  CloudImports readDatabase() override;
};
extern const Provider<CloudImportsNotifier> cloudImportsProvider;
