#pragma once
#include "core/async/job.h"
#include "core/navigation/screen_state.h"
#include "ui/calendar_month.h"

struct DateQuestion {
  QDate firstDate, initialDate, lastDate;
  QString helpText = {};  // the dialog's title
};

// Lets the user pick a date from the first to the last; none when the dialog is dismissed.
Job<std::optional<QDate>> showTandriDatePicker(DateQuestion question);

class DatePickerState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString helpText MEMBER helpText CONSTANT)
  Q_PROPERTY(CalendarMonth* calendar READ calendar CONSTANT)

 public:
  explicit DatePickerState(const DateQuestion& question);

  CalendarMonth* calendar() { return &month; }
  Q_INVOKABLE void confirm() { close(month.from()); }

 private:
  const QString helpText;
  CalendarMonth month;
};
