/*
 * Page state for choosing between local use and, where available, signing in.
 */
#pragma once
#include "core/navigation/screen_state.h"

class AppModeChoiceScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool cloudAvailable READ cloudAvailable NOTIFY changed)

 public:
  bool cloudAvailable();
  Q_INVOKABLE void useLocally();
  Q_INVOKABLE Job<> signIn();
};
