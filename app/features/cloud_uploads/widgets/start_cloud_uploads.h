#pragma once
#include "core/navigation/screen_state.h"

// Sends what the user has asked to be sent; the run itself says how that goes. Where his photos and videos
// may also travel by mobile data, he is asked for each batch. A failure is told on this page.
Job<> startCloudUploads(ViewState& page, QString scope, QStringList ids);
