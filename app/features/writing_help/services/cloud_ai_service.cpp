/*
 * Carries tasks between the store and the service. Each step reads the task from the database and
 * writes the outcome back there, and after a wait it does not rely on what it had read before.
 * Giving up is recorded here first and settled with the service afterwards.
 */
#include "features/writing_help/services/cloud_ai_service.h"

Job<> CloudAIService::submit(QString id, CloudAIStore::IsCurrent isWanted) {
  cloud->guard();
  CloudAITask task = tasks().aiTask(id);
  if (task.phase != "pending") co_return;
  if (Instant::now() >= task.expiresAt) {
    // Giving up also removes the stored text, so a request that came too late cannot be sent
    // later.
    tasks().cancelAI(id);
    throw CloudFailure("ai_cancelled");
  }
  const auto offered = co_await aiModels(*cloud);
  // Models are equal only if all their fields are. A new notice or region under the same id
  // therefore also stops the sending.
  require(std::ranges::find(offered, task.model) != offered.end(), "ai_consent_changed");

  task = tasks().aiTask(id);  // it may have been given up meanwhile
  if (task.phase != "pending") co_return;
  // The last question before the text leaves.
  require(isWanted(), "session_changed");
  const auto job = co_await sendAI(*cloud, task.request());
  tasks().acceptAI(id, job);
}

Job<> CloudAIService::refresh(QString id) {
  cloud->guard();
  const auto task = tasks().aiTask(id);
  if (task.is({"cancelling", "cancelled", "adopted", "restored"})) co_return;
  try {
    const auto job = co_await aiJob(*cloud, id);
    tasks().acceptAI(id, job);
  } catch (const CloudFailure& failure) {
    // A pending task stays pending after a 404, so that it can be sent again. For any other phase
    // the service should know the task, and the failure goes on.
    if (task.phase != "pending" || failure.status != 404) throw;  // else it has simply not arrived
  }
}

Job<> CloudAIService::cancel(QString id) {
  cloud->guard();
  tasks().cancelAI(id);
  co_await settle(id);
}

Job<> CloudAIService::settle(QString id) {
  const auto task = tasks().aiTask(id);
  if (task.phase != "cancelling") co_return;
  co_await abandonAI(*cloud, id, task.requestKey, task.requestHash);
  tasks().finishAICancel(id);
}

// One that the service does not end is not in the way of the others.
Job<> CloudAIService::endCancelled() {
  std::optional<CloudFailure> refusal;
  const QStringList ids = tasks().unconfirmedCancellations();
  for (const QString& id : ids) {
    cloud->guard();
    try {
      co_await settle(id);
    } catch (const CloudFailure& failure) {
      // These would meet the remaining tasks as well, so the loop ends at once. Any other refusal
      // concerns one task: the rest are still tried, and the last refusal is thrown at the end.
      if (failure.isOffline() || failure.requiresLogin() || failure.status.value_or(0) >= 500) throw;
      refusal = failure;
    }
  }
  if (refusal) throw *refusal;
}
