#pragma once
#include "core/navigation/screen_state.h"

class CountingScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  explicit CountingScreenState(QString countingMode) : mode(std::move(countingMode)) {}
  const QString mode;  // that of its KickSession
};
