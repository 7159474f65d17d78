/*
 * Keeps the export tasks of one workspace scope in the table cloud_export_task. prepareExport()
 * adds a task with its request, acceptExport() adds or updates one from a snapshot of the service,
 * and the two cancel methods mark the beginning and the end of a cancel. Steps that read before
 * they write do so in one transaction. A cancelled task takes no more snapshots.
 */
#include "features/cloud_exports/services/cloud_export_store.h"

std::vector<CloudExportTask> CloudExportStore::exportTasks(int most) {
  std::vector<CloudExportTask> tasks;
  // The first sort key is 1 for tasks that wait and 0 for others, so the limit cuts off finished
  // ones first. With 60 tasks and a limit of 50, the oldest is still found if it is waiting.
  Statement row(store.database(),
                "SELECT * FROM cloud_export_task WHERE scope = ? ORDER BY "
                "cancel_requested = 1 OR (snapshot IS NULL AND cancelled = 0) DESC, created_at DESC, id DESC "
                "LIMIT ?",
                store.scope.scope, most);
  while (row.next())
    if (const auto task = readRecord<CloudExportTask>(row, "cloud_export_task", &CloudExportTask::fromRow))
      tasks.push_back(*task);
  // The query put the waiting ones in front; this brings back the plain order by time, with the id
  // deciding between equal times.
  std::ranges::sort(tasks, [](const auto& a, const auto& b) {
    return std::tie(b.createdAt, b.id) < std::tie(a.createdAt, a.id);
  });
  return tasks;
}

// None also for a row that cannot be read: as soon as the service tells of that export again, it is replaced.
std::shared_ptr<const CloudExportTask> CloudExportStore::find(const QString& id) {
  Statement row(store.database(), "SELECT * FROM cloud_export_task WHERE scope = ? AND id = ?",
                store.scope.scope, id);
  return row.next() ? readRecord<CloudExportTask>(row, "cloud_export_task", &CloudExportTask::fromRow)
                    : nullptr;
}

CloudExportTask CloudExportStore::exportTask(const QString& id) {
  const auto task = find(id);
  require(task != nullptr, "not_found");
  return *task;
}

CloudExportTask CloudExportStore::prepareExport(const CloudExportScope& selection) {
  require(selection.valid(), "invalid_export_scope");
  Transaction transaction(store.database());
  // The default limit is enough here, because waiting tasks come first in the query.
  for (const auto& other : exportTasks())
    require(!other.unconfirmed() && !other.cancelRequested, "export_action_pending");
  const QString id = newCloudID();
  const CloudWrite request = exportRequest(id, selection);
  // Body, key and digest are stored together, so that the very same request can be sent again or
  // given up later.
  store.database().run(
      "INSERT INTO cloud_export_task (scope, id, selection, request_body, request_key, request_hash, "
      "created_at) VALUES (?, ?, ?, ?, ?, ?, ?)",
      store.scope.scope, id, writeJson(selection.toMap()), request.body, request.key, request.digest(),
      CloudSyncStore::now());
  const auto task = exportTask(id);
  transaction.commit();
  return task;
}

static bool isNews(const CloudExportJob& job, const CloudExportTask& known) {
  if (known.cancelled) return false;
  // A snapshot of the same time or later is taken, unless it would make an ended job active again:
  // once a job has ended, an active one from a minute later is ignored.
  return !known.job || (job.updatedAt >= known.job->updatedAt && (known.job->active() || !job.active()));
}

CloudExportTask CloudExportStore::acceptExport(const CloudExportJob& job) {
  Transaction transaction(store.database());
  const auto known = find(job.id);
  require(!known || known->selection == job.selection, "invalid_response");
  // REPLACE matters when a row exists but could not be read: find() gives none for it, and a plain
  // INSERT would collide with it. A readable row gets only a new snapshot, and only if that is
  // news and differs, so its request and cancel marks stay.
  if (!known)
    store.database().run(
        "INSERT OR REPLACE INTO cloud_export_task (scope, id, selection, snapshot, created_at) "
        "VALUES (?, ?, ?, ?, ?)",
        store.scope.scope, job.id, writeJson(job.selection.toMap()), writeJson(job.values),
        job.createdAt.toUtc());
  else if (isNews(job, *known) && (!known->job || known->job->values != job.values))
    store.database().run("UPDATE cloud_export_task SET snapshot = ? WHERE scope = ? AND id = ?",
                         writeJson(job.values), store.scope.scope, job.id);
  const auto task = exportTask(job.id);
  transaction.commit();
  return task;
}

CloudExportTask CloudExportStore::requestExportCancel(const QString& id) {
  Transaction transaction(store.database());
  // An export that has ended is returned unchanged; callers look at ended() to see that there is
  // nothing to cancel.
  if (const auto task = exportTask(id); task.ended()) return task;
  // coalesce() keeps the key of an earlier try, so that a repeated cancel is sent under the same
  // key.
  store.database().run(
      "UPDATE cloud_export_task SET cancel_requested = 1, cancel_key = coalesce(cancel_key, ?) "
      "WHERE scope = ? AND id = ?",
      newCloudID(), store.scope.scope, id);
  const auto task = exportTask(id);
  transaction.commit();
  return task;
}

void CloudExportStore::finishExportCancel(const QString& id) {
  // Without a requested cancel this changes nothing, and so does a second call.
  store.database().run(
      "UPDATE cloud_export_task SET cancelled = 1, cancel_requested = 0 "
      "WHERE scope = ? AND id = ? AND cancel_requested = 1",
      store.scope.scope, id);
}
