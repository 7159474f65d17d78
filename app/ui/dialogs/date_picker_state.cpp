#include "ui/dialogs/date_picker_state.h"

#include "core/navigation/navigator.h"

Job<std::optional<QDate>> showTandriDatePicker(DateQuestion question) {
  return Navigator::instance().askDialog<QDate>(std::make_unique<DatePickerState>(question));
}

DatePickerState::DatePickerState(const DateQuestion& question)
    : title(question.helpText), month(question.firstDate, question.lastDate, question.initialDate) {
  const auto choose = [this](QDate day) { month.choose(day, day); };
  connect(&month, &CalendarMonth::picked, this, choose);
  connect(&month, &CalendarMonth::reached, this, choose);
}
