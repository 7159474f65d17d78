/*
 * Uploads care records by itself, at the start and whenever the app is resumed, for the one baby
 * that this device is bound to. run() lets one upload through at a time and checks what can be
 * known locally; upload() waits for the account and then hands the work to a CloudCareSyncService.
 * The permission is kept per workspace and baby, and the service is given a function that looks it
 * up afresh. The number of open conflicts is provided here too.
 */
#include "features/care_sync/providers/cloud_care_sync_provider.h"

#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/services/cloud_session_store.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

std::unique_ptr<CloudCareSyncService> cloudCareSync(const QString& scope, const QString& babyId,
                                                    std::function<bool()> wanted) {
  const auto cloud = cloudSignIn(std::move(wanted));
  // Being signed out and having an expired session give the same code. The scope is looked at only
  // afterwards, when there is a sign-in to take it from.
  require(cloud && !cloud->session.expired(), "session_expired");
  require(cloud->scope.scope == scope, "session_changed");
  return std::make_unique<CloudCareSyncService>(cloud, babyId);
}

std::optional<CareBinding> careBinding() {
  Statement row(AppDatabase::instance(), "SELECT scope, baby_id FROM cloud_care_binding");
  // No row means that no baby is bound yet.
  if (!row.next()) return {};
  return CareBinding{row.get<QString>("scope"), row.get<QString>("baby_id")};
}

int CareConflictsNotifier::readDatabase() {
  const auto store = watch(cloudWorkspaceProvider);
  // Without a workspace there are no conflicts to count; with one, only those of its own scope.
  return !store ? 0
                : store->database().read<int>("SELECT count(*) FROM cloud_care_conflict_v2 WHERE scope = ?",
                                              store->scope.scope);
}
const Provider<CareConflictsNotifier> careConflictsProvider;

// --- Following by itself

static QString keyOf(const QString& scope, const QString& babyId) {
  // Scope and baby are both in the key, so allowing it for one baby or account allows nothing for
  // another.
  return "cloud_care_auto_sync_v2:" + scope + ":" + babyId;
}
bool CloudCareAutoSyncPreferences::enabled(const QString& scope, const QString& babyId) {
  // Off until somebody turns it on.
  return Preferences::instance().boolean(keyOf(scope, babyId)).value_or(false);
}
void CloudCareAutoSyncPreferences::setEnabled(const QString& scope, const QString& babyId, bool on) {
  Preferences::instance().save(keyOf(scope, babyId), on);
}

CloudCareAutoSync::CloudCareAutoSync() {
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, &CloudCareAutoSync::run);
  // Queued, so run() begins from the event loop, after the constructor has returned.
  QMetaObject::invokeMethod(this, [this] { run(); }, Qt::QueuedConnection);  // he has just started it
}

static bool isAllowed(const CareBinding& binding) {
  const auto mode = read(appModeProvider).value;
  // As long as the mode has not been loaded it counts as cloud mode, and nothing is uploaded. Once
  // it is loaded and turns out to be none, the preference alone decides.
  const bool cloudMode = !mode || (*mode && (*mode)->cloud());
  return !cloudMode && CloudCareAutoSyncPreferences::enabled(binding.scope, binding.babyId);
}

Job<> CloudCareAutoSync::run() {
  // The state itself is the lock: nothing is awaited between this test and publish(true), so a
  // resume during an upload finds it true and leaves.
  if (current || !read(cloudEndpointProvider)) co_return;
  publish(true);
  try {
    // Whoever has never signed in may not even have a database yet, and whoever has allowed nothing is not
    // asked for the keyring.
    const auto binding = hasCloudInstallationId() ? careBinding() : std::nullopt;
    if (binding && isAllowed(*binding)) {
      co_await upload(*binding);
    }
  } catch (const std::exception&) {
    // What was not sent waits for the next time.
  }
  // Reached after failures too, as they end in the handler above; otherwise no later run would get
  // past the first line.
  publish(false);
}

Job<> CloudCareAutoSync::upload(CareBinding binding) {
  // The wait comes before wanted(), which reads the workspace and should not judge it while the
  // account is still settling.
  co_await holderOf(cloudAccountProvider).settled();
  // Keeps its own copy of the binding but reads workspace and permission at each call. That way
  // the service can notice a change while it is at work, and not only before it starts.
  const auto wanted = [binding] {
    const auto store = read(cloudWorkspaceProvider);
    return store && store->scope.scope == binding.scope && store->status().enabled && isAllowed(binding);
  };
  if (!wanted()) co_return;
  // Fails with a code if the session has run out or belongs to another scope; run() catches that.
  // The service is held here until its upload has ended.
  const auto service = cloudCareSync(binding.scope, binding.babyId, wanted);
  co_await service->uploadUnseen();
}
const Provider<CloudCareAutoSync> cloudCareAutoSyncProvider;
