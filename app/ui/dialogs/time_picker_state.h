#pragma once
#include <QTime>

#include "core/async/job.h"
#include "core/navigation/screen_state.h"

// Lets the user enter a time of day; none when the dialog is dismissed.
Job<std::optional<QTime>> showTandriTimePicker(QTime initialTime);

// Whether the desktop writes 20:30 rather than 8:30 PM.
bool systemUses24Hours();
QString timeText(QTime time, bool uses24Hours = systemUses24Hours());

class TimePickerState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString hour MEMBER hour NOTIFY changed)
  Q_PROPERTY(QString minute MEMBER minute NOTIFY changed)
  Q_PROPERTY(bool afternoon MEMBER afternoon NOTIFY changed)
  Q_PROPERTY(bool uses24Hours MEMBER uses24Hours CONSTANT)
  Q_PROPERTY(QString hourError MEMBER hourError NOTIFY changed)
  Q_PROPERTY(QString minuteError MEMBER minuteError NOTIFY changed)

 public:
  explicit TimePickerState(QTime initial, bool uses24Hours = systemUses24Hours());

  Q_INVOKABLE void submit();

 private:
  const bool uses24Hours;
  QString hour, minute;
  bool afternoon;
  QString hourError, minuteError;
};
