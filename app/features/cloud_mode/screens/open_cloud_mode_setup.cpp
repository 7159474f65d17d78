#include "features/cloud_mode/screens/open_cloud_mode_setup.h"

#include "core/navigation/navigator.h"
#include "features/account/screens/cloud_account_screen_state.h"
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "ui/dialogs/unsaved_changes_guard.h"

// Who is there need not move, only sign in again.
static bool isInCloud() {
  const auto mode = read(appModeProvider).valueOr({});
  return mode && mode->cloud();
}

// The tabs go with the move, and what was typed there.
Job<> openCloudModeSetup(ViewState&) {
  if (!isInCloud() && UnsavedChangesGuard::anyDirty() && !co_await confirmDiscard()) co_return;
  const bool known = read(cloudAccountProvider).valueOr({}).usable();
  if (!known) {
    const QVariant signedIn = co_await CloudAccountScreenState::open(true);
    if (!signedIn.toBool()) co_return;
  }
  if (isInCloud()) co_return;
  co_await Navigator::instance().push(std::make_unique<CloudModeSetupScreenState>(),
                                      {.name = "/cloud/setup", .follows = !known});
}
