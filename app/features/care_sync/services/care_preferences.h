#pragma once
#include <array>

#include "core/json/json.h"

// A setting that the machines of a family have in common: CloudPreferencesSync keeps them so.
struct CarePreference {
  const char* key;  // in the preferences of each, and in the cloud's record
  const char* label;
};
extern const std::array<CarePreference, 16> carePreferences;  // in the order of the record

// Those of this machine, null where one is not set. Dates are days: "2025-03-01".
Json storedCarePreferences();

// All of them as one text, whatever else `settings` has or lacks. Equal settings have equal texts.
QString carePreferencesText(const Json& settings);
