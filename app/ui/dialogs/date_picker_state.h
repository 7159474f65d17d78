#pragma once
#include "core/async/job.h"
#include "core/navigation/screen_state.h"
#include "ui/dialogs/calendar_month.h"

struct DateQuestion {
  QDate firstDate, initialDate, lastDate;
  std::function<QString()> helpText = {};  // the dialog's title, read again when the language changes
};

// Lets the user pick a date from the first to the last; none when the dialog is dismissed.
Job<std::optional<QDate>> showTandriDatePicker(DateQuestion question);

class DatePickerState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString helpText READ helpText NOTIFY changed)
  Q_PROPERTY(CalendarMonth* calendar READ calendar CONSTANT)

 public:
  explicit DatePickerState(const DateQuestion& question);

  QString helpText() const { return title ? title() : QString(); }
  CalendarMonth* calendar() { return &month; }
  Q_INVOKABLE virtual void confirm() { close(month.from()); }

 protected:
  virtual void pick(QDate day) { month.choose(day, day); }   // with a click or the space bar
  virtual void reach(QDate day) { month.choose(day, day); }  // with the keys that move

  CalendarMonth month;

 private:
  const std::function<QString()> title;
};
