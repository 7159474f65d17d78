#pragma once
#include "core/state/provider.h"

// Whether the program is used in the cloud, but nobody is signed in to that workspace. While the account is
// read or checked nothing is locked: what stands on the screen stays.
extern const DerivedProvider<bool> cloudModeLockedProvider;

// How much waits for the user in that workspace: entries, care records, babies and settings.
extern const DerivedProvider<int> cloudReviewsProvider;

// Whether what the family has told on other machines has been read since the start.
inline const StateProvider<bool> familySettingsReadProvider{false};
