#pragma once
#include "core/navigation/screen_state.h"

// Hands all kick counts or all ultrasound exams to the user, for the doctor. One export runs at a time.
class RecordExport : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(RecordExport::Records records MEMBER records NOTIFY changed)
  Q_PROPERTY(bool possible READ possible NOTIFY changed)  // there are some
  Q_PROPERTY(bool busy MEMBER busy NOTIFY changed)

 public:
  enum Records { Kicks, Exams };
  Q_ENUM(Records)

  bool possible();
  Q_INVOKABLE Job<> run();

 private:
  Records records = Kicks;
  bool busy = false;
};
