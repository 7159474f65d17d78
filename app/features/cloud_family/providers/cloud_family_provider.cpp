/*
 * Ties the family service to the app's state. What is shown of families watches one counter, and
 * refreshFamilies() raises it to have everything read again. Changes run through perform() or
 * retry() and end in finish(), which refreshes the families and, after a success, starts a sync.
 * Values that belong to an account are dropped as soon as the workspace's scope is another.
 */
#include "features/cloud_family/providers/cloud_family_provider.h"

#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"

void refreshFamilies() { familyRefreshesProvider.set(read(familyRefreshesProvider) + 1); }

// Makes a new service at each call, from the workspace and sign-in of that moment.
std::shared_ptr<CloudFamilyService> cloudFamilyService() {
  const auto store = read(cloudWorkspaceProvider);
  const auto cloud = cloudSignIn();
  require(store && cloud, "session_expired");
  return std::make_shared<CloudFamilyService>(cloud, store);
}

// Whoever was invited may have joined while the user was away.
FamilyMembersNotifier::FamilyMembersNotifier() {
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, &Node::invalidate);
}

FamilyMembersNotifier& FamilyMembersNotifier::of(const QString& familyId) {
  // Asking for the same family again reads nothing. For another one the old members are dropped
  // first, or load() could show them for the wrong family when there is no connection.
  if (std::exchange(family, familyId) != familyId) {
    current = {};
    invalidate();
  }
  return *this;
}
Job<std::vector<CloudFamilyMember>> FamilyMembersNotifier::load() {
  watch(familyRefreshesProvider);
  if (family.isEmpty()) co_return std::vector<CloudFamilyMember>();
  const auto service = cloudFamilyService();
  try {
    co_return co_await familyMembers(*service->cloud, family);
  } catch (const CloudFailure& failure) {
    // Only a lost connection is passed over, and only if members were read before; other failures
    // reach the view.
    if (!current.value || !failure.isOffline()) throw;
  }
  co_return *current.value;  // who comes back without a connection goes on with those
}

template<class T>
Job<std::optional<T>> AccountFamilyNotifier<T>::load() {
  this->watch(familyRefreshesProvider);
  const auto store = this->watch(cloudWorkspaceProvider);
  const QString now = store ? store->scope.scope : QString();
  // Done before anything is awaited, so one account's value is gone while the next one's is still
  // being read. Signing out changes the scope too.
  if (std::exchange(scope, now) != now) this->current.value.reset();
  if (!store) co_return std::nullopt;
  co_return co_await ask(cloudFamilyService());
}

CloudFamilyDataNotifier::CloudFamilyDataNotifier() {
  holderOf(cloudSyncProvider).addFollowUp([this](auto) { return makeGood(); });
}

// What could not be read, such as without a connection, is read again after a sync.
Job<> CloudFamilyDataNotifier::makeGood() {
  // Only after a failure; otherwise each sync would read all families again.
  if (current.failed()) refreshFamilies();
  co_return;
}

Job<std::optional<CloudFamilyData>> CloudFamilyDataNotifier::ask(
    std::shared_ptr<CloudFamilyService> service) {
  // The reference holds across the awaits, because the coroutine keeps its own share of the
  // service.
  CloudSignIn& cloud = *service->cloud;
  const auto families = co_await cloudFamilies(cloud);
  const auto babies = co_await cloud.api->babies(cloud.session);
  cloud.guard();
  co_await service->pending();  // not before a change under way has ended
  co_return CloudFamilyData{families, babies};
}
const Provider<CloudFamilyDataNotifier> cloudFamilyDataProvider;

Job<std::optional<CloudFamilyAction>> CloudFamilyPendingNotifier::ask(
    std::shared_ptr<CloudFamilyService> service) {
  co_return co_await service->pending();
}

Job<CloudFamilyAction> CloudFamilyPendingNotifier::perform(CloudFamilyOperation operation) {
  const auto service = cloudFamilyService();
  co_return co_await finish(service, service->perform(operation));
}
Job<CloudFamilyAction> CloudFamilyPendingNotifier::retry(QString key) {
  const auto service = cloudFamilyService();
  co_return co_await finish(service, service->retry(key));
}

Job<CloudFamilyAction> CloudFamilyPendingNotifier::finish(std::shared_ptr<CloudFamilyService> service,
                                                          Job<CloudFamilyAction> change) {
  std::optional<CloudFamilyAction> action;
  std::exception_ptr failure;
  try {
    action = co_await std::move(change);
    // A confirmed change needs no more attention and is dismissed. An invitation stays, since its
    // receipt holds the token to pass on, and so does a refused change.
    if (action->result && !action->is("invite")) co_await service->dismiss(action->key());
  } catch (const std::exception&) {
    // Kept for later, because the refresh below must happen after a failure as well. If only
    // dismiss() failed, the action is already set and the sync still runs.
    failure = std::current_exception();
  }
  refreshFamilies();
  if (action && action->result) holderOf(cloudSyncProvider).run();
  if (failure) std::rethrow_exception(failure);
  // Without a failure the action has been set, so it can be read here.
  co_return *action;
}
const Provider<CloudFamilyPendingNotifier> cloudFamilyPendingProvider;
