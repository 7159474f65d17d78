/*
 * A screen state that QML knows by type but cannot create, with nothing added to its base.
 */
#pragma once
#include "core/navigation/screen_state.h"

class SettingsScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
