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
  if (asked || !read(cloudWorkspaceProvider) || !cloud) co_return;

  asked = cloud;
  publish({.scope = cloud->scope.scope, .busy = true});
  std::function<QString()> message;
  try {
    co_await runUnseen(cloud, QDeadlineTimer::Forever);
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
const Provider<CloudSyncNotifier> cloudSyncProvider;
