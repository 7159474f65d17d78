/*
 * Reads the export tasks of the current workspace from the local database, limited until showAll()
 * is called; without a workspace the list is empty.
 */
#include "features/cloud_exports/providers/cloud_export_tasks.h"

#include "features/cloud_exports/services/cloud_export_store.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

void CloudExportTasks::showAll() {
  all = true;
  invalidate();
}

std::vector<CloudExportTask> CloudExportTasks::readDatabase() {
  const auto store = watch(cloudWorkspaceProvider);
  if (!store) return {};
  return CloudExportStore(*store).exportTasks(all ? -1 : CloudExportStore::mostTasks);
}
