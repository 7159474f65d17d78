#pragma once
#include "core/navigation/screen_state.h"

// The way to the families from where the program is used in cloud mode.
class FamilyLink : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool open READ isOpen NOTIFY changed)  // to the account signed in
  Q_PROPERTY(QString details READ details NOTIFY changed)

 public:
  bool isOpen();
  QString details();
  Q_INVOKABLE void follow();
};
