#pragma once
#include "core/navigation/screen_state.h"
#include "core/runtime/companion_bridge.h"
#include "features/profile/models/care_stage.h"

// What a companion outside the window can do: the shortcuts of the care stage. It is heard while the shell
// lives.
class ShellShortcuts : public ScreenState {
 public:
  explicit ShellShortcuts(ScreenState* shell);

  std::vector<TandriShortcutItem> items();
  void run(const QString& id);

 private:
  std::optional<CareStage> stage();

  TandriCompanionBridge bridge;
};
