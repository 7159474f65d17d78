#pragma once
#include "core/navigation/screen_state.h"

// The stored contact of the hospital, and the ways to use it.
class HospitalContactCard : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString name READ name NOTIFY changed)
  Q_PROPERTY(QString phone READ phone NOTIFY changed)  // as entered; empty when it cannot be dialled

 public:
  QString name();
  QString phone();

  Q_INVOKABLE Job<> dial();
  Q_INVOKABLE void copy();
  Q_INVOKABLE void openSettings();
};
