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

void CloudSyncNotifier::endUnwanted() {
  if (!engine || engine->isCurrent()) return;
  engine.reset();
  publish({});
}

Job<> CloudSyncNotifier::run() {
  const auto store = read(cloudWorkspaceProvider);
  const auto cloud = cloudSignIn();
  if (current.busy || !store || !cloud) co_return;

  const QString scope = store->scope.scope;
  engine = std::make_unique<CloudSyncEngine>(store, cloud);
  const QPointer mine(engine.get());
  publish({.scope = scope, .busy = true});
  std::function<QString()> message;
  try {
    co_await engine->runUntilDone();
    if (store->status().enabled) message = co_await follow(cloud);
  } catch (const CloudFailure& failure) {
    message = [failure] { return failure.message(); };
  } catch (const std::exception&) {
    message = [] { return AppText::translate("同步未完成，请稍后重试。"); };
  }
  if (!mine) co_return;  // the account has gone meanwhile
  engine.reset();
  publish({.scope = scope, .message = message});
}

// The first one that fails ends it, and is told.
Job<std::function<QString()>> CloudSyncNotifier::follow(std::shared_ptr<CloudSignIn> cloud) {
  std::function<QString()> why;
  try {
    for (const auto& work : followUps) co_await work(cloud);
    co_return why;
  } catch (const CloudFailure& failure) {
    why = [failure] { return failure.message(); };
  } catch (const std::exception& failure) {
    qWarning("the work after a sync has failed: %s", typeid(failure).name());
    why = [] { return AppText::translate("请稍后重试。"); };
  }
  co_return [why] { return AppText::translate("同步已结束，部分任务核对或暂存清理未完成。{0}", {why()}); };
}

const Provider<CloudSyncNotifier> cloudSyncProvider;
