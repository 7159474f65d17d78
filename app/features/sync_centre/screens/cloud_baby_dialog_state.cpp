#include "features/sync_centre/screens/cloud_baby_dialog_state.h"

#include "core/runtime/composed_word.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "ui/dialogs/date_picker_state.h"

CloudBabyDialogState::CloudBabyDialogState(const QString& scope, const std::optional<CloudBaby>& baby)
    : scope(scope),
      baby(baby),
      name(baby ? baby->name : QString()),
      gender(baby ? baby->gender : "unknown"),
      birthDate(baby ? baby->birthDate.value_or(QString()) : QString()),
      dueDate(baby ? baby->dueDate.value_or(QString()) : QString()),
      before(fields()) {}

Job<> CloudBabyDialogState::pickBirthDate() {
  const QDate today = Instant::now().date();
  const auto known = birthDate.isEmpty() ? today : QDate::fromString(birthDate, Qt::ISODate);
  const auto picked = co_await showTandriDatePicker(
      {QDate(1900, 1, 1), std::min(known, today), today, [] { return tr("宝宝出生日期"); }});
  if (!picked) co_return;
  birthDate = picked->toString(Qt::ISODate);
  emit changed();
}

Job<> CloudBabyDialogState::pickDueDate() {
  const QDate today = Instant::now().date();
  const auto known = dueDate.isEmpty() ? today : QDate::fromString(dueDate, Qt::ISODate);
  const auto picked = co_await showTandriDatePicker(
      {QDate(1900, 1, 1), known, std::max(known, today.addDays(400)), [] { return tr("选择预产期"); }});
  if (!picked) co_return;
  dueDate = picked->toString(Qt::ISODate);
  emit changed();
}

void CloudBabyDialogState::save() {
  takeInComposedWord();
  refusal.reset();
  nameless = !hasName();
  if (!nameless) {
    const auto dateOrNone = [](const QString& date) {
      return date.isEmpty() ? std::nullopt : std::optional(date);
    };
    const CloudBabyInput typed{name, gender, dateOrNone(birthDate), dateOrNone(dueDate)};
    try {
      const auto store = read(cloudWorkspaceProvider);
      if (!store || store->scope.scope != scope) throw CloudFailure("session_changed");
      if (baby)
        CloudBabyStore(*store).editBaby(*baby, typed);
      else
        CloudBabyStore(*store).createBaby(typed);
      return close(true);
    } catch (const CloudFailure& failure) {
      refusal = failure;
    } catch (const std::exception& failure) {
      qWarning("a baby's profile could not be stored: %s", typeid(failure).name());
      refusal = CloudFailure("local_storage_failed");
    }
  }
  emit changed();
}
