/*
 * Holds at most one upload run and publishes its state. Starting makes the run, passes its changes
 * on, waits for its work and publishes the outcome before letting it go. The account, the network,
 * erased entries and the program going to the background all act on that same run. It can be
 * dropped while its start still waits, so that is checked before the run is touched again.
 */
#include "features/cloud_uploads/providers/cloud_upload_activity.h"

#include "core/l10n/app_text.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"
#include "features/cloud_uploads/services/cloud_upload_network.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

CloudUploadActivityNotifier::CloudUploadActivityNotifier() {
  holderOf(cloudSyncProvider).addFollowUp([this](auto cloud) { return tidy(cloud); });
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] { pauseAll(true); });
  ::listen(this, cloudAccountProvider,
           [this](const auto&, const auto&) {  // perhaps it is the run that says so
             // Queued, because ending the run deletes it: done directly, that could pull it away
             // beneath its own code that is still executing.
             QMetaObject::invokeMethod(this, &CloudUploadActivityNotifier::endUnwanted, Qt::QueuedConnection);
           });
  ::listen(this, cloudUploadNetworkProvider, [this](const auto&, const auto&) {
    if (run) run->followNetwork();
  });
}

// An entry that was erased for good takes its photos along. The others only wait for the next run.
void CloudUploadActivityNotifier::followErasures(const QString& scope) {
  ::listen(run.get(), cloudErasedIdsProvider(scope), [this](const auto& before, const auto& now) {
    // Only growth between two known lists counts. From 2 ids to 3 the run is stopped; from no
    // value to 3 ids it is not, as that is just the first load.
    if (before.value && now.value && now.value->size() > before.value->size())
      pauseAll(true, "record_erased");
  });
}

void CloudUploadActivityNotifier::endUnwanted() {
  if (!run || run->cloud->isCurrent()) return;
  run.reset();
  publish({});
}

void CloudUploadActivityNotifier::show() {
  publish({.scope = run->store->scope(),
           .current = run->current,
           .queued = run->queued,
           .errors = run->errors,
           .running = true,
           .stopping = run->stopping});
}

// The functions copy the code or the number and not the run, which is gone when they are called. A
// reason goes before the errors, and these before a plain stop.
static std::function<QString()> endOf(const CloudUploadRun& run) {
  if (run.reason) return [code = *run.reason] { return CloudFailure(code).message(); };
  if (const size_t left = run.errors.size())
    return [left] { return AppText::translate("有 {0} 项未完成，副本仍保留。", {int(left)}); };
  if (run.stopping) return [] { return AppText::translate("本次上传已停止。"); };
  return {};
}

Job<> CloudUploadActivityNotifier::start(QString scope, QStringList ids, CloudUploadRun::Options options) {
  const auto store = read(cloudUploadStoreProvider);
  const auto cloud = cloudSignIn();
  const bool possible = store && store->scope() == scope && cloud && AppLifecycle::instance().foreground();
  // Here it also ends for another workspace, without a sign-in or in the background. Nothing is
  // published then, and the last result stays.
  if (run || ids.isEmpty() || !possible) co_return;
  run = std::make_unique<CloudUploadRun>(store, cloud, ids, options);
  // Turns null when endUnwanted deletes the run during the wait. The member would not tell, as it
  // may hold a newer run by then.
  const QPointer mine(run.get());
  connect(run.get(), &CloudUploadRun::changed, this, &CloudUploadActivityNotifier::show);
  followErasures(scope);
  try {
    co_await run->work();
  } catch (const Abandoned&) {
  }
  if (!mine) co_return;  // the account has gone meanwhile
  publish({.scope = scope, .errors = run->errors, .message = endOf(*run)});
  run.reset();
}

void CloudUploadActivityNotifier::pause(const QString& scope, const QString& id) {
  if (run && run->store->scope() == scope)
    run->pause(id);
  else if (const auto store = read(cloudUploadStoreProvider); store && store->scope() == scope)
    store->pause({id}, false);
}

void CloudUploadActivityNotifier::pauseAll(bool automatic, const std::optional<QString>& reason) {
  if (run) run->stop(automatic, reason);
}

// In which the program is used: there all follows by itself, and files stay to be shown.
static bool isOwnWorkspace(const QString& scope) {
  const auto mode = read(appModeProvider).valueOr({});
  return mode && mode->scope == scope;
}

// A removal may have been cut off, or have come with an entry that was erased.
Job<> CloudUploadActivityNotifier::tidy(std::shared_ptr<CloudSignIn> cloud) {
  const auto store = read(cloudUploadStoreProvider);
  if (!store || store->scope() != cloud->scope.scope) co_return;
  const auto network = read(cloudUploadNetworkProvider);
  const bool sends = isOwnWorkspace(store->scope()) && network && !network->objection(false);
  QStringList ids;
  const auto tasks = store->tasks();
  // A requested removal is taken up even where nothing may be sent. With sends false, an
  // "uploading" task is listed only if its cancelRequested is set.
  for (const auto& task : tasks)
    if ((task->cancelRequested && task->open()) || (sends && task->goesOn())) ids += task->id;
  // Not awaited, so the cleaning does not wait for the batch to end.
  start(store->scope(), ids, {.automatic = true});
  co_await clean(cloud);
}

Job<int> CloudUploadActivityNotifier::clean(std::shared_ptr<CloudSignIn> cloud) {
  const auto store = read(cloudUploadStoreProvider);
  require(store && cloud && store->scope() == cloud->scope.scope, "session_changed");
  co_return co_await cleanPublished(*store, cloud, isOwnWorkspace(store->scope()));
}

const Provider<CloudUploadActivityNotifier> cloudUploadActivityProvider;
