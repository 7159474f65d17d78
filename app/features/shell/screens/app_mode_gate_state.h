#pragma once
#include "core/navigation/screen_state.h"

// The home route: asks how the program is used, and shows the shell once that is stored.
class AppModeGateState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(ScreenState* inner READ inner NOTIFY changed)

 public:
  AppModeGateState();

  bool loading();
  bool failed();
  ScreenState* inner();  // the mode choice or the shell
  Q_INVOKABLE void retry();

 private:
  void tellOfDamage();

  std::unique_ptr<ScreenState> choice, shell;
};
