/*
 * Opens the date dialog and passes the calendar's clicks and key moves on to pick and reach.
 */
#include "ui/dialogs/date_picker_state.h"

#include "core/navigation/navigator.h"

Job<std::optional<QDate>> showTandriDatePicker(DateQuestion question) {
  return Navigator::instance().askDialog<QDate>(std::make_unique<DatePickerState>(question));
}

DatePickerState::DatePickerState(const DateQuestion& question)
    : month(question.firstDate, question.lastDate, question.initialDate), title(question.helpText) {
  // The lambdas make virtual calls when a signal arrives, so a derived picker's overrides take
  // effect although the base constructor connects them.
  connect(&month, &CalendarMonth::picked, this, [this](QDate day) { pick(day); });
  connect(&month, &CalendarMonth::reached, this, [this](QDate day) { reach(day); });
}
