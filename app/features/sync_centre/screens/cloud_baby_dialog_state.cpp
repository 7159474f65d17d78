/*
 * Edits the fields of a baby's profile and stores them as a new baby or as a change to the known
 * one. The fields are compared with the values last taken from storage, which tells what the user
 * typed from what may be replaced. A save that fails leaves the dialog open with a reason; after a
 * version conflict the newer profile is merged in, and the next save builds on it.
 */
#include "features/sync_centre/screens/cloud_baby_dialog_state.h"

#include "core/runtime/composed_word.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "ui/dialogs/date_picker_state.h"

// At first before holds the untouched form, so follow finds nothing typed and fills in all four
// fields.
CloudBabyDialogState::CloudBabyDialogState(const QString& scope, const std::optional<CloudBaby>& baby)
    : scope(scope), before(fields()) {
  if (baby) follow(*baby);
}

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
  // The upper end stretches to a known date beyond 400 days, so that it stays within the range.
  const auto picked = co_await showTandriDatePicker(
      {QDate(1900, 1, 1), known, std::max(known, today.addDays(400)), [] { return tr("选择预产期"); }});
  if (!picked) co_return;
  dueDate = picked->toString(Qt::ISODate);
  emit changed();
}

// What was typed stays, all else is as in the profile.
void CloudBabyDialogState::follow(const CloudBaby& profile) {
  baby = profile;
  const QStringList stored{profile.name, profile.gender, profile.birthDate.value_or(QString()),
                           profile.dueDate.value_or(QString())};
  const std::array here{&name, &gender, &birthDate, &dueDate};
  // With "A" stored before, "B" typed and "C" stored now, the name stays "B"; an untouched gender
  // takes the new value.
  for (qsizetype i = 0; i < stored.size(); ++i)
    if (*here[i] == before[i]) *here[i] = stored[i];
  before = stored;
}

QString CloudBabyDialogState::failure() const {
  if (!refusal) return {};
  if (refusal->code != "local_version_conflict") return refusal->message();
  return AppText::translate("这份档案刚刚在别处改过，那里的昵称是“{0}”。再次保存，就会采用这里的内容。",
                            {baby->name});
}

void CloudBabyDialogState::save() {
  // Comes before the name is checked and the fields are copied, so that a word still being
  // composed is part of both.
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
      // The workspace is read at the moment of saving: one of another scope, or none, must not
      // receive this baby.
      if (!store || store->scope.scope != scope) throw CloudFailure("session_changed");
      if (baby)
        CloudBabyStore(*store).editBaby(*baby, typed);
      else
        CloudBabyStore(*store).createBaby(typed);
      return close(true);
    } catch (const CloudFailure& failure) {
      refusal = failure;
      const auto workspace = read(cloudWorkspaceDataProvider).valueOr({}).value_or(CloudWorkspaceData());
      const auto known = baby ? workspace.baby(baby->id) : std::nullopt;
      if (known && failure.code == "local_version_conflict") follow(known->baby);
    } catch (const std::exception& failure) {
      qWarning("a baby's profile could not be stored: %s", typeid(failure).name());
      refusal = CloudFailure("local_storage_failed");
    }
  }
  emit changed();
}
