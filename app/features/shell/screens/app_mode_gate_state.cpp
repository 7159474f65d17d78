#include "features/shell/screens/app_mode_gate_state.h"

#include "features/shell/providers/app_mode_provider.h"
#include "features/shell/screens/app_mode_choice_screen_state.h"
#include "features/shell/screens/tandri_shell_state.h"

bool AppModeGateState::failed() { return watch(appModeProvider).failed(); }

bool AppModeGateState::loading() { return !failed() && !inner(); }

ScreenState* AppModeGateState::inner() {
  const auto mode = watch(appModeProvider);
  if (!mode.value) return nullptr;
  auto& screen = *mode.value ? shell : choice;
  if (!screen && *mode.value) screen = std::make_unique<TandriShellState>();
  if (!screen) screen = std::make_unique<AppModeChoiceScreenState>();
  return screen.get();
}

void AppModeGateState::retry() { invalidate(appModeProvider); }
