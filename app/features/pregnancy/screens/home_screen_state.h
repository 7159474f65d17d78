#pragma once
#include "core/navigation/screen_state.h"

class HomeScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString text READ text NOTIFY changed)

 public:
  QString text();
};
