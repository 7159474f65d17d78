/*
 * Works out the first, preselected and last day for each kind of date and hands them, with a
 * title, to one shared date picker. The first day moves back where a known date is earlier, so an
 * old entry stays within reach. Nothing is saved here; the caller gets the picker's answer.
 */
#include "features/profile/widgets/family_dates.h"

#include "core/l10n/app_text.h"
#include "core/time/instant.h"
#include "ui/dialogs/date_picker_state.h"

Job<std::optional<QDate>> pickDueDate(std::optional<QDate> known, std::optional<QDate> birth) {
  // A baby born on 1 June moves the first day offered to 2 May.
  const QDate today = Instant::now().date(), soonest = birth.value_or(today).addDays(-30);
  // A known due date wins, then the birth date, then a guess 90 days ahead.
  const QDate due = known.value_or(birth.value_or(today.addDays(90)));
  return showTandriDatePicker({std::min(soonest, due), due, std::max(today.addDays(300), due),
                               [] { return AppText::translate("选择预产期"); }});
}

Job<std::optional<QDate>> pickBirthDate(std::optional<QDate> known) {
  const QDate today = Instant::now().date();
  const QDate birth = known.value_or(today);
  return showTandriDatePicker(
      {std::min(QDate(2000, 1, 1), birth), birth, today, [] { return AppText::translate("宝宝出生日期"); }});
}

Job<std::optional<QDate>> pickPostpartumStart(std::optional<QDate> known) {
  const QDate today = Instant::now().date();
  const QDate start = known.value_or(today);
  return showTandriDatePicker({std::min(QDate(2000, 1, 1), start), start, std::max(today, start),
                               [] { return AppText::translate("选择分娩日期"); }});
}
