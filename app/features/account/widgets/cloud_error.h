#pragma once
#include "core/navigation/screen_state.h"

// Tells on this page that something to do with the cloud has failed. Only a CloudFailure has a text of its
// own.
void cloudError(const ViewState& page, const std::exception& failure);
