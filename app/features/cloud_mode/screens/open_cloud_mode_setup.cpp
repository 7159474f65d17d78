#include "features/cloud_mode/screens/open_cloud_mode_setup.h"

#include "features/account/screens/cloud_account_screen_state.h"

Job<QVariant> openCloudModeSetup() { return CloudAccountScreenState::open(); }
