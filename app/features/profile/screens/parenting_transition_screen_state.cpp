/*
 * Prepares, shows and confirms the move to parenting. load() takes a draft and fills the fields
 * from it, pickDate() changes only the birth date in memory, and confirm() hands draft and choices
 * to the controller, which does the storing.
 */
#include "features/profile/screens/parenting_transition_screen_state.h"

#include "core/time/instant.h"
#include "features/profile/models/earlier_child.h"
#include "ui/dialogs/date_picker_state.h"

void ParentingTransitionScreenState::load() {
  draft = CareStageSetupController::load();
  if (draft) {
    const auto& profile = draft->snapshot;
    birthDate = profile.birthDate();
    // A stored birth 200 days before the due date is dropped as an earlier child's, while one 30
    // days before is kept.
    if (isOfAnEarlierChild(birthDate, profile.dueDate())) birthDate.reset();
    fromProfile = birthDate.has_value();
    useForMother = !profile.visitReminderEnabled;
  }
  emit changed();
}

static QString dateText(const std::optional<QDate>& date) {
  return date ? date->toString(AppText::translate("yyyy/M/d")) : QString();
}

QString ParentingTransitionScreenState::birthDateText() const { return dateText(birthDate); }
QString ParentingTransitionScreenState::motherDateText() const {
  if (!draft) return {};
  const auto& profile = draft->snapshot;
  // With a birth date chosen, this shows the mother's date as it would follow from that choice,
  // not as it is stored.
  const auto date = birthDate ? profile.motherDateWith(*birthDate) : profile.motherDate();
  return isOfAnEarlierChild(date, birthDate ? birthDate : profile.dueDate())
             ? AppText::translate("{0} · 上一次分娩的日期，请在产后恢复页更新", {dateText(date)})
             : dateText(date);
}

Job<> ParentingTransitionScreenState::pickDate() {
  const QDate today = Instant::now().date();
  // A stored date may lie ahead of today or before 2000. The first is cut to today, the second
  // widens the range: 1998 lets it start on 1 January 1998.
  const QDate initial = std::min(birthDate.value_or(today), today);
  const QDate first(std::min(2000, initial.year()), 1, 1);
  const auto picked =
      co_await showTandriDatePicker({first, initial, today, [] { return tr("选择出生日期"); }});
  if (!picked) co_return;
  birthDate = picked;
  error.clear();
  emit changed();
}

void ParentingTransitionScreenState::confirm() {
  if (!draft || !birthDate) return;
  error.clear();
  try {
    CareStageSetupController::complete(*draft, *birthDate, useForMother);
    // Skipped when complete() throws, so the page stays open with the error.
    close(true);
  } catch (const std::exception& failure) {
    error = messageOf(failure, tr("设置未能保存，请重试"));
  }
  emit changed();
}
