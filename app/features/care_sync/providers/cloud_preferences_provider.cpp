#include "features/care_sync/providers/cloud_preferences_provider.h"

#include "core/runtime/preferences_provider.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

// Whether the program is still used with this baby, by the same sign-in.
static bool isBound(const AppMode& mode, const CloudSession& session) {
  const auto store = read(cloudWorkspaceProvider);
  const auto now = read(cloudAccountProvider).valueOr({}).session;
  return read(appModeProvider).valueOr({}) == mode && store && store->scope.scope == mode.scope && now &&
         now->sameCredential(session);
}

const DerivedProvider<std::shared_ptr<CloudPreferencesSync>> cloudPreferencesSyncProvider{
    [](Observer& reader) {
      const auto mode = reader.watch(appModeProvider).valueOr({});
      const auto store = reader.watch(cloudWorkspaceProvider);
      const auto api = reader.watch(cloudApiProvider);
      const auto session = reader.watch(cloudAccountProvider).valueOr({}).session;
      if (!mode || !mode->cloud() || !api || !session || !isBound(*mode, *session))
        return std::shared_ptr<CloudPreferencesSync>();
      return std::make_shared<CloudPreferencesSync>(
          store, api, *session, *mode->baby,
          [mode = *mode, session = *session] { return isBound(mode, session); });
    }};

std::optional<CloudPreferencesSync::Conflict> CloudPreferencesConflictNotifier::readDatabase() {
  watch(preferencesProvider);
  const auto sync = watch(cloudPreferencesSyncProvider);
  return sync ? sync->conflict() : std::nullopt;
}
const Provider<CloudPreferencesConflictNotifier> cloudPreferencesConflictProvider;
