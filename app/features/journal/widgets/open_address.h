#pragma once
#include "core/navigation/screen_state.h"

// Opens a link that stands in an entry; the page says when that cannot be done.
Job<> openAddress(ScreenState& page, QString address);
