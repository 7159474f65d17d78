/*
 * Edits one supplement plan, new or stored, in a screen pushed on the navigator. The constructor
 * copies the plan into the fields of the form, `check` writes the fields back into `plan`, and
 * `store` saves that, so `check` has to run before `store`. `stored` keeps the version the user
 * began from, which is compared with the database before it is overwritten.
 */
#include "features/parenting/screens/supplement_plan_editor_state.h"

#include "core/json/json.h"
#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "core/runtime/platform_capabilities.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/reminders/services/reminder_service.h"
#include "ui/dialogs/time_picker_state.h"

void openSupplementPlanEditor(std::optional<BabySupplementPlan> plan) {
  Navigator::instance().push(std::make_unique<SupplementPlanEditorState>(std::move(plan)));
}

// The order of the members matters: `plan` copies `opened` before `stored` moves it away, and the
// reminder fields then read from `plan`.
SupplementPlanEditorState::SupplementPlanEditorState(std::optional<BabySupplementPlan> opened)
    : plan(opened.value_or(BabySupplementPlan())),
      stored(std::move(opened)),
      reminder(plan.reminder),
      reminderTime(plan.hour, plan.minute) {
  if (stored) {
    name = plan.name;
    number = numberText(plan.dose);
    unit = plan.unit;
    note = plan.note.value_or(QString());
  }
  begin(stored ? std::optional(stored->toMap()) : std::nullopt);
}

QString SupplementPlanEditorState::time() const { return timeText(reminderTime); }

Job<> SupplementPlanEditorState::pickTime() {
  const auto picked = co_await showTandriTimePicker(reminderTime);
  if (!picked) co_return;
  reminderTime = *picked;
  emit changed();
}

bool SupplementPlanEditorState::check() {
  plan.name = required("name", QT_TR_NOOP("名称"));
  required("number", QT_TR_NOOP("每次剂量"));
  plan.dose = positive("number").value_or(0);
  plan.unit = required("unit", QT_TR_NOOP("剂量单位"));
  plan.note = note.trimmed();
  plan.hour = reminderTime.hour();
  plan.minute = reminderTime.minute();
  return accepted();
}

// A new plan has no id and so matches none of the stored ones.
static std::optional<BabySupplementPlan> storedPlan(std::optional<qint64> id) {
  AppDatabase::instance().lookForForeignChanges();
  for (const auto& plan : read(recentParentingDataProvider).valueOr({}).plans)
    if (plan->id == id) return *plan;
  return {};
}

Job<bool> SupplementPlanEditorState::store() {
  // A refusal turns the switch off and saves nothing; the next attempt then goes through without a
  // reminder.
  if (reminder && PlatformCapabilities::scheduledReminders() &&
      !co_await holderOf(reminderServiceProvider).requestPermissions()) {
    reminder = false;
    throw UserFailure(tr("通知权限未开启，可关闭提醒后保存计划"));
  }
  using Editor = SupplementPlanEditorState;
  // `stored` takes the version just read while the former one is compared, so another attempt is
  // measured against what is there now.
  if (const auto now = storedPlan(plan.id))
    checkUnchanged(Editor(std::exchange(stored, now)), Editor(now), &Editor::reminder, &Editor::reminderTime);
  plan.reminder = reminder;
  // False still means that the plan is saved, so the editor closes either way.
  if (!co_await holderOf(parentingDataProvider).savePlan(plan))
    snackBars()->show(tr("计划已保存，提醒设置未完成，请检查系统通知权限"));
  close();
  co_return true;
}

Job<> SupplementPlanEditorState::removeStored() {
  co_await holderOf(parentingDataProvider).removePlan(*plan.id);
  close();
}
