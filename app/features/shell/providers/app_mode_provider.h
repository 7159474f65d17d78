#pragma once
#include "core/state/async_notifier.h"
#include "features/shell/models/app_mode.h"

// None until a mode has been chosen.
class AppModeNotifier : public AsyncNotifier<std::optional<AppMode>> {
 public:
  void save(const AppMode& mode);

 protected:
  Job<std::optional<AppMode>> load() override;
};
extern const Provider<AppModeNotifier> appModeProvider;
