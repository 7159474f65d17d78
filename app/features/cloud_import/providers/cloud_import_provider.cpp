/*
 * Provides the import service for the current workspace and a snapshot of its backups and waiting
 * imports. Both watch the workspace and are empty without one.
 */
#include "features/cloud_import/providers/cloud_import_provider.h"

#include <QStandardPaths>

#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/journal/providers/journal_provider.h"

const DerivedProvider<std::shared_ptr<CloudImportService>> cloudImportServiceProvider{[](Observer& reader) {
  const auto store = reader.watch(cloudWorkspaceProvider);
  if (!store) return std::shared_ptr<CloudImportService>();
  // The upload preparation is read through a function at each call instead of being watched, so a
  // change of it does not replace the service.
  return std::make_shared<CloudImportService>(
      store, reader.watch(journalMediaStoreProvider),
      QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
      [] { return read(cloudUploadPreparationProvider); });
}};

CloudImports CloudImportsNotifier::readDatabase() {
  const auto store = watch(cloudWorkspaceProvider);
  if (!store) return {};
  CloudImportStore imports(*store);
  return {.backups = imports.importBackups(), .waiting = imports.waiting()};
}
const Provider<CloudImportsNotifier> cloudImportsProvider;
