/*
 * Decides when the cloud's pages are covered and when they are closed. Lifecycle signals make
 * covered() be read anew, and coming back also resumes the session. Changes of the account go to
 * follow(), which sets closing and queues closePages(); closing keeps the cover on until the pages
 * are gone.
 */
#include "features/account/widgets/cloud_lifecycle_guard.h"

#include "core/runtime/app_lifecycle.h"
#include "features/account/services/cloud_route_observer.h"
#include "features/profile/providers/app_mode_provider.h"

static bool usesCloud(const AsyncValue<std::optional<AppMode>>& mode) {
  return CloudRouteObserver::hasCloudRoutes() || (mode.value && *mode.value && (*mode.value)->cloud());
}

CloudLifecycleGuard::CloudLifecycleGuard() {
  const auto* lifecycle = &AppLifecycle::instance();
  // Pages that save when the user leaves do so first, while they are still seen.
  connect(lifecycle, &AppLifecycle::left, this, &CloudLifecycleGuard::changed, Qt::QueuedConnection);
  connect(lifecycle, &AppLifecycle::resumed, this, &CloudLifecycleGuard::comeBack);
  listen(this, cloudAccountProvider, [this](auto& before, auto& now) { follow(before, now); });
}

bool CloudLifecycleGuard::covered() {
  if (closing) return true;
  if (AppLifecycle::instance().foreground() || !watch(cloudEndpointProvider)) return false;
  const auto account = watch(cloudAccountProvider).value;
  return account && account->session && usesCloud(watch(appModeProvider));
}

void CloudLifecycleGuard::comeBack() {
  emit changed();
  if (read(cloudEndpointProvider) && usesCloud(read(appModeProvider)))
    holderOf(cloudAccountProvider).resume();
}

void CloudLifecycleGuard::follow(const AsyncValue<CloudAccountState>& before,
                                 const AsyncValue<CloudAccountState>& now) {
  // Only a settled state that follows one with a session is judged. While closing is set, a second
  // change queues nothing more.
  if (closing || !before.value || !before.value->session || !now.value || now.loading || now.error) return;
  const auto& session = now.value->session;
  // New account data under the same credential leaves the pages open. A lock, a sign-out or
  // another credential closes them.
  if (!now.value->locked && session && session->sameCredential(*before.value->session)) return;
  if (CloudRouteObserver::endingRoutes().empty()) return;
  closing = true;
  emit changed();
  // Queued, so the pages go once control is back in the event loop, with covered() already true.
  QMetaObject::invokeMethod(this, &CloudLifecycleGuard::closePages, Qt::QueuedConnection);
}

void CloudLifecycleGuard::closePages() {
  CloudRouteObserver::closeCloudRoutes();
  closing = false;
  emit changed();
}
