#pragma once
#include "core/navigation/screen_state.h"

// Signs the user in and moves the records into the cloud; done when its pages are closed. Whoever is signed
// in already comes to the move at once.
Job<> openCloudModeSetup(ViewState& page);
