#pragma once
#include "core/navigation/screen_state.h"

class AppModeChoiceScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool cloudAvailable READ cloudAvailable NOTIFY changed)
  Q_PROPERTY(bool syncs READ syncs NOTIFY changed)

 public:
  bool cloudAvailable();
  bool syncs();  // whoever signs in has the records in the cloud
  Q_INVOKABLE void useLocally();
  Q_INVOKABLE Job<> signIn();
};
