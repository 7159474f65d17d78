#pragma once
#include "core/db/local_records_notifier.h"
#include "features/cloud_exports/models/cloud_export_task.h"

// The exports of the workspace at work, newest first: the last fifty until all are asked for. Each page has
// its own.
class CloudExportTasks : public DatabaseNotifier<std::vector<CloudExportTask>> {
 public:
  CloudExportTasks() : DatabaseNotifier({"cloud_export_task"}) {}
  void showAll();

 private:
  std::vector<CloudExportTask> readDatabase() override;

  bool all = false;
};
