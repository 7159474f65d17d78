#include "features/profile/screens/parenting_transition_screen_state.h"

#include <QLocale>

#include "core/time/instant.h"
#include "ui/dialogs/date_picker_state.h"

void ParentingTransitionScreenState::load() {
  draft = CareStageSetupController::load();
  if (draft) {
    birthDate = draft->snapshot.birthDate();
    useForMother = !draft->snapshot.visitReminderEnabled;
  }
  emit changed();
}

static QString shortDate(const std::optional<QDate>& date) {
  return date ? QLocale().toString(*date, QLocale::ShortFormat) : QString();
}

QString ParentingTransitionScreenState::birthDateText() const { return shortDate(birthDate); }
QString ParentingTransitionScreenState::motherDateText() const {
  return draft ? shortDate(draft->snapshot.motherDate()) : QString();
}

Job<> ParentingTransitionScreenState::pickDate() {
  const QDate today = Instant::now().date();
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
    close(true);
  } catch (const std::exception& failure) {
    error = messageOf(failure, tr("设置未能保存，请重试"));
  }
  emit changed();
}
