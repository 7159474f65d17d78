#include "features/cloud_mode/screens/open_cloud_mode_setup.h"

#include "core/navigation/navigator.h"
#include "features/account/screens/cloud_account_screen_state.h"
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"

Job<> openCloudModeSetup(ViewState&) {
  const bool known = read(cloudAccountProvider).valueOr({}).usable();
  if (!known) {
    const QVariant signedIn = co_await CloudAccountScreenState::open(true);
    if (!signedIn.toBool()) co_return;
  }
  const auto mode = read(appModeProvider).valueOr({});
  if (mode && mode->cloud()) co_return;  // who is in the cloud need not move there
  co_await Navigator::instance().push(std::make_unique<CloudModeSetupScreenState>(),
                                      {.name = "/cloud/setup", .follows = !known});
}
