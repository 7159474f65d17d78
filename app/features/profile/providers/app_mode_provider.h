#pragma once
#include "core/state/async_notifier.h"
#include "features/profile/models/app_mode.h"

// None until a mode has been chosen. It fails while the preferences cannot be read: then nobody knows.
class AppModeNotifier : public AsyncNotifier<std::optional<AppMode>> {
 public:
  AppModeNotifier();
  void save(const AppMode& mode);

 protected:
  Job<std::optional<AppMode>> load() override;
};
extern const Provider<AppModeNotifier> appModeProvider;
