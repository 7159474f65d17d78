#pragma once
#include "core/navigation/screen_state.h"

// The way on when the file with the records is damaged.
class DamagedRecords : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString details READ details NOTIFY changed)

 public:
  QString details() const;  // where the file lies
  Q_INVOKABLE Job<> beginAnew();
};
