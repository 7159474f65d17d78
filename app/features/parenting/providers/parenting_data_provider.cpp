#include "features/parenting/providers/parenting_data_provider.h"

#include "features/shell/services/reminder_service.h"

qint64 ParentingNotifier::save(ParentingKind kind, const ColumnMap& record) {
  const qint64 id = ParentingRepository::save(kind, record);
  refresh();
  return id;
}

void ParentingNotifier::remove(ParentingKind kind, qint64 id) {
  ParentingRepository::remove(kind, id);
  refresh();
}

// The plan says that it reminds only once the reminder is there.
Job<bool> ParentingNotifier::savePlan(BabySupplementPlan plan) {
  const bool reminds = std::exchange(plan.reminder, false), isNew = !plan.id;
  plan.id = ParentingRepository::savePlan(plan);
  bool done = true;
  try {
    auto& reminders = holderOf(reminderServiceProvider);
    if (!isNew) co_await reminders.cancelBabyPlan(*plan.id);
    if (reminds) {
      co_await reminders.scheduleBabyPlan(*plan.id, plan.hour, plan.minute);
      plan.reminder = true;
      ParentingRepository::savePlan(plan);
    }
  } catch (const std::exception&) {
    done = false;
  }
  refresh();
  co_return done;
}

Job<> ParentingNotifier::removePlan(qint64 id) {
  co_await holderOf(reminderServiceProvider).cancelBabyPlan(id);
  ParentingRepository::removePlan(id);
  refresh();
}
