#pragma once
#include "core/navigation/screen_state.h"

// The way to the journal of this machine, in cloud mode.
class LocalJournal : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int entries READ entries NOTIFY changed)
  Q_PROPERTY(QString waiting READ waiting NOTIFY changed)  // why some are not in the cloud; may be empty

 public:
  int entries();
  QString waiting();
  Q_INVOKABLE void open();
};
