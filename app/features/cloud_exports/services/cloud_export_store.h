#pragma once
#include "features/cloud_exports/models/cloud_export_task.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// The exports of a workspace. Nothing about one is sent before it is kept here.
class CloudExportStore {
 public:
  explicit CloudExportStore(CloudSyncStore& store) : store(store) {}

  static constexpr int mostTasks = 50;
  // Newest first. Those that wait for the service's word are among them, however old they are.
  std::vector<CloudExportTask> exportTasks(int most = mostTasks);  // -1: all
  CloudExportTask exportTask(const QString& id);                   // "not_found"

  CloudExportTask prepareExport(const CloudExportScope& selection);
  // What the service says of an export. It may be older than what is known, and then changes nothing.
  CloudExportTask acceptExport(const CloudExportJob& job);
  CloudExportTask requestExportCancel(const QString& id);
  void finishExportCancel(const QString& id);

 private:
  std::shared_ptr<const CloudExportTask> find(const QString& id);

  CloudSyncStore& store;
};
