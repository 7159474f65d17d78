/*
 * Carries out the actions on exports by keeping the local tasks and the service in step. A
 * creation or a cancel is written to the store first, then sent, and what the service answers is
 * stored again. After a break the stored task still holds the request or the wish to cancel, so
 * submit() and cancel() can take it up once more.
 */
#include "features/cloud_exports/services/cloud_export_service.h"

// One that the service no longer knows is over.
Job<CloudExportJob> CloudExportService::refresh(QString id) {
  std::optional<CloudExportJob> job;
  try {
    job = co_await exportJob(*cloud, id);
  } catch (const CloudFailure& failure) {
    const auto task = tasks().exportTask(id);
    // Without a known job, 404 means that the creation has not arrived. submit() relies on getting
    // that failure.
    if (failure.status != 404 || !task.job) throw;
    job = task.job->expired();
  }
  tasks().acceptExport(*job);
  co_return *job;
}

Job<CloudExportPage> CloudExportService::page(std::optional<QString> cursor) {
  const auto page = co_await exports(*cloud, cursor);
  for (const auto& job : page.jobs) tasks().acceptExport(job);
  co_return page;
}

Job<> CloudExportService::create(CloudExportScope selection) {
  cloud->guard();
  const auto task = tasks().prepareExport(selection);
  co_await submit(task.id);
}

Job<> CloudExportService::submit(QString id) {
  cloud->guard();
  // Asked again after the wait for the service, since the export may have been cancelled
  // meanwhile.
  const auto wanted = [&] {
    const auto task = tasks().exportTask(id);
    return !task.ended() && !task.cancelRequested;
  };
  if (!wanted()) co_return;
  try {
    co_await refresh(id);
    co_return;
  } catch (const CloudFailure& failure) {
    if (failure.status != 404) throw;
  }
  if (wanted()) co_await send(tasks().exportTask(id));
}

static void requireSame(const CloudExportJob& job, const CloudExportTask& task) {
  require(job.id == task.id && job.selection == task.selection, "invalid_response");
}

Job<> CloudExportService::send(CloudExportTask task) {
  require(task.request.has_value(), "not_found");
  std::optional<CloudFailure> refusal;
  try {
    requireSame(CloudExportJob::fromMap(co_await cloud->write(*task.request)), task);
  } catch (const CloudFailure& failure) {
    // Only a status below 500 that is no call to log in counts as a refusal. After a 503 or a
    // broken connection the request may still have arrived, so the task is left as it is.
    const bool refused = failure.status && *failure.status < 500 && !failure.requiresLogin();
    if (!refused) throw;
    // Kept for later, as cancel() has to be awaited and a catch block does not allow that.
    refusal = failure;
  }
  if (!refusal) {
    co_await refresh(task.id);
    co_return;
  }
  // Nothing will come of it, and as long as it waited no other export could be created.
  try {
    co_await cancel(task.id);
  } catch (const CloudFailure&) {
    // The user can go on with that.
  }
  throw *refusal;
}

Job<> CloudExportService::cancel(QString id) {
  cloud->guard();
  // The wish is stored before anything is sent and cleared only at the end, so a failure in
  // between leaves it to be repeated.
  const auto task = tasks().requestExportCancel(id);
  if (task.ended()) co_return;
  if (task.request)
    co_await abandonExport(*cloud, id, *task.request);
  else
    co_await cancelListed(task);
  tasks().finishExportCancel(id);
}

Job<> CloudExportService::cancelListed(CloudExportTask task) {
  const CloudWrite write{"POST", "/v1/exports/" + task.id + "/cancel", "{}", *task.cancelKey};
  try {
    requireSame(CloudExportJob::fromMap(co_await cloud->write(write)), task);
  } catch (const CloudFailure& failure) {
    // A refusal is not final: the refresh below shows whether the export is over, and one still
    // active fails.
    if (!failure.isRefusal()) throw;  // else it may be over already
  }
  const auto job = co_await refresh(task.id);
  require(!job.active(), "invalid_response");
}
