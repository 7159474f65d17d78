#pragma once
#include "core/runtime/preferences.h"
#include "core/state/provider.h"

// Watched by whatever is worked out from preferences, so that it follows them, whoever has written.
class PreferencesHolder : public Holder<int> {
 public:
  PreferencesHolder() {
    connect(&Preferences::instance(), &Preferences::changed, this, [this] { publish(current + 1); });
  }
};
extern const Provider<PreferencesHolder> preferencesProvider;
