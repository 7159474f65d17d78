/*
 * Decides what a page may show by comparing the scope it was opened for with the workspace of the
 * account signed in. The last store and the last data are kept between readings, so that a
 * provider that is empty for a moment does not blank the page. The page of one entry searches that
 * same data.
 */
#include "features/cloud_workspace/widgets/cloud_page_state.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/profile/providers/app_mode_provider.h"

CloudPageState::CloudPageState(const QString& scope)
    : LoadingScreenState(cloudWorkspaceDataProvider), scope(scope) {}

QString CloudPageState::currentScope() {
  if (const auto store = read(cloudWorkspaceProvider)) return store->scope.scope;
  return read(appModeProvider).valueOr({}).value_or(AppMode()).scope.value_or(QString());
}

bool CloudPageState::accountPending() {
  const auto account = watch(cloudAccountProvider);
  if (!account.value) return account.loading;
  return account.value->busy && account.value->session && !account.value->locked;
}

std::shared_ptr<CloudSyncStore> CloudPageState::store() {
  const auto signedIn = watch(cloudWorkspaceProvider);
  // An empty answer replaces the known store only once the account is settled; until then the old
  // one stays.
  if (signedIn || !accountPending()) knownStore = signedIn;
  return knownStore && knownStore->scope.scope == scope ? knownStore : nullptr;
}

const std::optional<CloudWorkspaceData>& CloudPageState::known() {
  const auto now = watch(cloudWorkspaceDataProvider).valueOr({});
  // Missing data leaves the old in place only while `store()` has a workspace. Without one it is
  // dropped, so nothing of it outlasts the lock.
  if (now || !store()) knownData = now;
  return knownData;
}
const CloudWorkspaceData CloudPageState::data() {
  return store() ? known().value_or(CloudWorkspaceData()) : CloudWorkspaceData();
}

bool CloudPageState::failed() {
  return LoadingScreenState::failed() || (watch(cloudWorkspaceDataProvider).failed() && !known());
}
bool CloudPageState::loading() {
  return LoadingScreenState::loading() || (!failed() && !locked() && !known());
}

bool CloudPageState::syncing() {
  const auto sync = watch(cloudSyncProvider);
  return sync.busy && sync.scope == scope;
}

bool CloudPageState::perform(const std::function<void(CloudSyncStore& store)>& action) {
  const auto workspace = store();
  if (!workspace) return false;
  try {
    action(*workspace);
    return true;
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
    return false;
  }
}

CloudSignIn& CloudPageState::cloud() {
  if (!signIn || !signIn->isCurrent()) signIn = cloudSignIn();
  // A renewed sign-in may belong to another account, hence the scope is compared each time.
  require(signIn && signIn->scope.scope == scope, "session_expired");
  return *signIn;
}

// --- One entry

bool CloudEntryPageState::erased() {
  return watch(cloudErasedIdsProvider(scope)).valueOr({}).contains(entryId);
}

std::shared_ptr<const CloudReplica> CloudEntryPageState::entry() {
  const auto all = data().entries;
  // The same shared list gives the same result, including "none", without a new search.
  if (all.isSharedWith(searched)) return found;
  searched = all;
  const auto place = std::ranges::find_if(all, [&](const auto& one) { return one->desired.id == entryId; });
  return found = place == all.end() ? nullptr : *place;
}

qint64 CloudEntryPageState::revisionOf(const CloudReplica& seen) {
  const auto now = entry();
  // If the intent is unchanged, the present revision counts. Otherwise the one that was seen is
  // returned.
  return now && now->desired.sameIntent(seen.desired) ? now->localRevision : seen.localRevision;
}
