/*
 * Derives the settings sync for the workspace and baby in use, and the conflict that it holds. A
 * change of mode, workspace or account derives the sync anew, and the conflict follows it: where
 * there is no sync, there is no conflict either.
 */
#include "features/care_sync/providers/cloud_preferences_provider.h"

#include "core/runtime/preferences_provider.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

// Whether the program is still used with this baby.
static bool isBound(const AppMode& mode) {
  const auto store = read(cloudWorkspaceProvider);
  return read(appModeProvider).valueOr({}) == mode && store && store->scope.scope == mode.scope;
}

const DerivedProvider<std::shared_ptr<CloudPreferencesSync>> cloudPreferencesSyncProvider{
    [](Observer& reader) {
      const auto mode = reader.watch(appModeProvider).valueOr({});
      const auto store = reader.watch(cloudWorkspaceProvider);
      reader.watch(cloudAccountProvider);
      if (!mode || !mode->cloud() || !isBound(*mode)) return std::shared_ptr<CloudPreferencesSync>();
      // The check keeps its own copy of the mode, so it compares with the baby of this moment, and
      // fails once the program has moved on to another one.
      const auto cloud = cloudSignIn([mode = *mode] { return isBound(mode); });
      return cloud ? std::make_shared<CloudPreferencesSync>(store, cloud, *mode->baby) : nullptr;
    }};

std::optional<CloudPreferencesSync::Conflict> CloudPreferencesConflictNotifier::readDatabase() {
  watch(preferencesProvider);
  const auto sync = watch(cloudPreferencesSyncProvider);
  return sync ? sync->conflict() : std::nullopt;
}
const Provider<CloudPreferencesConflictNotifier> cloudPreferencesConflictProvider;
