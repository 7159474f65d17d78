#include "features/cloud_workspace/providers/cloud_sync_provider.h"

#include "core/cloud/cloud_failure.h"
#include "core/l10n/app_text.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

CloudSyncNotifier::CloudSyncNotifier() {
  ::listen(this, cloudAccountProvider,
           [this](const auto&, const auto&) {  // perhaps it is the pass that says so
             QMetaObject::invokeMethod(this, &CloudSyncNotifier::endUnwanted, Qt::QueuedConnection);
           });
}

// Nobody waits for the answers that are still on their way.
void CloudSyncNotifier::endUnwanted() {
  if (engine && !engine->isCurrent()) {
    engine.reset();
    turns = Turns();
  }
  if (asked && !asked->isCurrent()) {
    asked.reset();
    publish({});
  }
}

Job<> CloudSyncNotifier::run() {
  const auto cloud = cloudSignIn();
  again = asked != nullptr;  // with what was changed since that began
  if (asked || !read(cloudWorkspaceProvider) || !cloud) co_return;

  asked = cloud;
  publish({.scope = cloud->scope.scope, .busy = true});
  std::function<QString()> message;
  try {
    do {
      again = false;
      co_await bringInStep(cloud, QDeadlineTimer::Forever);
      const auto store = read(cloudWorkspaceProvider);
      if (store && store->status().enabled) message = co_await follow(cloud);
    } while (again);
  } catch (const CloudFailure& failure) {
    message = [failure] { return failure.message(); };
  } catch (const std::exception&) {
    message = [] { return AppText::translate("同步未完成，请稍后重试。"); };
  }
  if (asked != cloud) co_return;  // the account has gone meanwhile
  asked.reset();
  publish({.scope = cloud->scope.scope, .message = message});
}

Job<bool> CloudSyncNotifier::runUnseen(std::shared_ptr<CloudSignIn> cloud, QDeadlineTimer until) {
  const bool done = co_await bringInStep(cloud, until);
  if (!done) co_return false;
  const auto left = co_await follow(cloud);  // what fails there is tried again after the next run
  if (!left && !asked && value().message) publish({.scope = cloud->scope.scope});  // that is made good
  co_return true;
}

Job<bool> CloudSyncNotifier::bringInStep(std::shared_ptr<CloudSignIn> cloud, QDeadlineTimer until) {
  const auto turn = co_await turns.next();
  const auto store = read(cloudWorkspaceProvider);
  require(store && cloud->isCurrent(), "session_changed");
  engine = std::make_unique<CloudSyncEngine>(store, cloud);
  const QPointer mine(engine.get());
  std::exception_ptr failure;
  bool done = false;
  try {
    done = co_await engine->runUntilDone(until);
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  if (mine) engine.reset();
  if (failure) std::rethrow_exception(failure);
  co_return done;
}

// One that fails holds up no other; the first failure is told.
Job<std::function<QString()>> CloudSyncNotifier::follow(std::shared_ptr<CloudSignIn> cloud) {
  std::function<QString()> why;
  const auto all = followUps;  // a page that opens meanwhile may bring one more
  for (const auto& work : all) {
    try {
      cloud->guard();
      co_await work(cloud);
    } catch (const CloudFailure& failure) {
      if (!why) why = [failure] { return failure.message(); };
    } catch (const std::exception& failure) {
      qWarning("the work after a sync has failed: %s", typeid(failure).name());
      if (!why) why = [] { return AppText::translate("请稍后重试。"); };
    }
  }
  if (!why) co_return why;
  co_return [why] { return AppText::translate("同步已结束，部分任务核对或暂存清理未完成。{0}", {why()}); };
}

const Provider<CloudSyncNotifier> cloudSyncProvider;
