/*
 * Extends the picker of one date to a range. The first pick stores one end in begun, key moves
 * then stretch the range from there, and the next pick closes it. While begun is empty, key moves
 * leave the range as it is.
 */
#include "ui/dialogs/date_range_picker_state.h"

#include "core/navigation/navigator.h"

QString DateRange::text() const {
  const QString form = "yyyy.MM.dd";
  return AppText::translate("{0} 至 {1}", {from.toString(form), to.toString(form)});
}

Job<std::optional<DateRange>> showTandriDateRangePicker(DateQuestion question, DateRange initial) {
  // The base class opens on this date, which becomes the start of the range.
  question.initialDate = initial.from;
  return Navigator::instance().askDialog<DateRange>(
      std::make_unique<DateRangePickerState>(question, initial));
}

DateRangePickerState::DateRangePickerState(const DateQuestion& question, DateRange initial)
    : DatePickerState(question) {
  // The start is already clamped by the calendar, so the end is held between it and the last date;
  // the inner max keeps those bounds in order.
  month.choose(month.from(), std::clamp(initial.to, month.from(), std::max(month.from(), question.lastDate)));
  connect(&month, &CalendarMonth::changed, this, &DateRangePickerState::rangeChanged);
}

void DateRangePickerState::pick(QDate day) {
  if (begun) {
    // This has to come before the reset, as reach does nothing without begun.
    reach(day);
    begun.reset();
  } else {
    begun = day;
    month.choose(day, day);
  }
}

void DateRangePickerState::reach(QDate day) {
  // The ends may come in either order: begun on the 10th, a move to the 4th gives the 4th to the
  // 10th.
  if (begun) month.choose(std::min(*begun, day), std::max(*begun, day));
}
