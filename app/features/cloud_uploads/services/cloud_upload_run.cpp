/*
 * Works through a batch of upload tasks one at a time. The constructor orders the ids, work()
 * takes them from the queue, makeReady() decides whether one may be sent now, and passes() runs
 * the engine on it until it rests. `until` is new for each task, so pause() can end the task at
 * work alone, while stop() also sets `stopping` and ends the loop. A failure is noted in `errors`
 * under the id of its task, and the loop goes on with the next.
 */
#include "features/cloud_uploads/services/cloud_upload_run.h"

#include "core/async/wait.h"
#include "features/cloud_uploads/services/cloud_upload_network.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"

using namespace std::chrono_literals;

static constexpr auto betweenPasses = 3s, mostTime = 300s;  // for one task

CloudUploadRun::CloudUploadRun(std::shared_ptr<CloudUploadStore> given, std::shared_ptr<CloudSignIn> signIn,
                               QStringList ids, Options options)
    : store(std::move(given)),
      cloud(std::move(signIn)),
      options(options),
      engine(store, cloud, options.allowCellular) {
  QSet<QString> cancelled;
  const auto tasks = store->tasks();
  for (const auto& task : tasks)
    if (task->cancelRequested) cancelled += task->id;
  ids.removeDuplicates();
  QStringList removals;
  // Both groups keep the order in which they were given: a, b, c becomes b, a, c when b is to be
  // removed. An id that the store does not know lands among the uploads, and workOn() passes over
  // it.
  for (const QString& id : std::as_const(ids)) (cancelled.contains(id) ? removals : queued) += id;
  queued = removals + queued;
}

Job<> CloudUploadRun::work() {
  while (!stopping && !queued.isEmpty()) {
    current = queued.takeFirst();
    // pause() may have cancelled the one before, and that must not end this task too.
    until = Cancellation();
    emit changed();
    try {
      co_await workOn(current);
    } catch (const CloudFailure& failure) {
      // A pause raises the generation of the task, so the pass at work may fail just because of
      // it. That is no error to show.
      if (!until.cancelled()) errors[current] = failure.code;
    } catch (const std::exception& failure) {
      qWarning("an upload could not be worked on: %s", typeid(failure).name());
      errors[current] = "media_storage_failed";
    }
    sending = false;
    current.clear();
  }
}

Job<> CloudUploadRun::workOn(QString id) {
  const auto task = store->get(id);
  if (!task || !task->open()) co_return;
  // A removal skips the question about the network, and `sending` stays false for it, so
  // followNetwork() does not interrupt it either.
  if (!task->cancelRequested && !makeReady(*task)) co_return;
  co_await passes(id);
}

std::optional<QString> CloudUploadRun::objection() const {
  const auto network = read(cloudUploadNetworkProvider);
  return network ? network->objection(options.allowCellular) : "upload_network_unknown";
}

void CloudUploadRun::followNetwork() {
  if (!sending) return;
  if (const auto why = objection()) stop(true, why);
}

// Whether it can be sent now.
bool CloudUploadRun::makeReady(const CloudUploadTask& task) {
  const bool failed = task.phase == "failed" || task.phase == "processing_failed";
  if (task.phase == "ready" || (options.automatic && (task.pausedByUser || failed))) return false;
  const CloudUploadNetworkPreference preference(store->installation, store->scope());
  // The consent for the batch is held against the preference again for each task, as that may have
  // changed since.
  require(!options.allowCellular || !preference.wifiOnly(), "upload_mobile_confirmation_required");
  if (const auto why = objection()) {  // it holds for all the others too
    errors[task.id] = *why;
    stop(true, why);
    return false;
  }
  sending = true;
  require(task.input.has_value(), "media_preparation_interrupted");
  // retry() lifts a pause as well, so a task that has failed and is paused needs no resume().
  if (failed)
    store->retry(task.id);
  else if (task.paused)
    store->resume(task.id, options.automatic);
  const auto babies = CloudBabyStore(*store->workspace).babies();
  const auto baby = std::ranges::find(babies, task.babyId, [](const auto& one) { return one.baby.id; });
  // A baby that is not in the list does not hold the task up; one whose creation is still
  // unconfirmed does.
  require(baby == babies.end() || !baby->isCreate(), "baby_setup_pending");
  return true;
}

Job<> CloudUploadRun::passes(QString id) {
  const Instant end = Instant::now() + mostTime;
  while (!until.cancelled()) {
    co_await engine.run(id, until);
    const auto task = store->get(id);
    const bool rests = !task || !task->open() || task->paused || task->phase == "ready" ||
                       task->phase == "failed" || task->phase == "processing_failed";
    if (rests) co_return;
    require(!task->leaseOwner, "upload_busy");
    // Looked at only between two passes: a long pass is not cut short, and a task that comes to
    // rest in it still ends well.
    require(Instant::now() < end, "media_not_ready");
    co_await waitFor(*this, betweenPasses, until);
  }
}

// --- Pausing. What is stored comes first: from then on the pass at work can change nothing more.

void CloudUploadRun::pause(const QString& id) {
  store->pause({id}, false);
  queued.removeOne(id);
  if (id == current) until.cancel();
  emit changed();
}

void CloudUploadRun::stop(bool automatic, const std::optional<QString>& why) {
  // The first call decides the reason; later ones change nothing.
  if (std::exchange(stopping, true)) return;
  reason = why;
  try {
    store->pause(QStringList(current) + queued, automatic);
  } catch (const DatabaseError&) {
    // Even when the pause cannot be stored, the queue is emptied and the work cancelled below.
    errors[current] = "media_storage_failed";
  }
  queued.clear();
  until.cancel();
  emit changed();
}
