#pragma once
#include "ui/dialogs/date_picker_state.h"

struct DateRange {
  QDate from, to;  // both belong to it

  QString text() const;  // 2025.02.01 至 2025.03.02

  bool operator==(const DateRange&) const = default;
};

// Lets the user pick the first and the last day of a range, each within the question's dates; none when the
// dialog is dismissed. The question's initial date is not looked at.
Job<std::optional<DateRange>> showTandriDateRangePicker(DateQuestion question, DateRange initial);

// A click, the space bar or Enter sets one end, the next one the other. Between them the range follows the
// arrow keys.
class DateRangePickerState : public DatePickerState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString range READ range NOTIFY rangeChanged)

 public:
  DateRangePickerState(const DateQuestion& question, DateRange initial);

  QString range() const { return chosen().text(); }
  void confirm() override { close(QVariant::fromValue(chosen())); }

 signals:
  void rangeChanged();

 private:
  DateRange chosen() const { return {month.from(), month.to()}; }
  void pick(QDate day) override;
  void reach(QDate day) override;

  std::optional<QDate> begun;  // one end, while the other is still open
};
