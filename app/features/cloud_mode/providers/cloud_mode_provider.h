#pragma once
#include "core/state/provider.h"

// How much waits for the user in that workspace: entries, care records, babies and settings.
extern const DerivedProvider<int> cloudReviewsProvider;

// Whether what the family has told on other machines has been read since the start.
inline const StateProvider<bool> familySettingsReadProvider{false};
