/*
 * Stores the baby's records and supplement plans through the repository and keeps the reminder of
 * a plan in step with it. Records go straight to the repository, while plans also pass through the
 * reminder service, so those jobs can fail halfway. A plan is therefore stored before its reminder
 * is made, which needs its id.
 */
#include "features/parenting/providers/parenting_data_provider.h"

#include "features/reminders/services/reminder_service.h"

ParentingNotifier::ParentingNotifier()
    : AllRecordsNotifier({"baby_feeding_record", "baby_diaper_record", "baby_sleep_check_record",
                          "baby_sleep_record", "baby_measurement_record", "baby_daily_record",
                          "baby_supplement_plan"}) {}

qint64 ParentingNotifier::save(ParentingKind kind, const ColumnMap& record) {
  return ParentingRepository::save(kind, record);
}

void ParentingNotifier::remove(ParentingKind kind, qint64 id) { ParentingRepository::remove(kind, id); }

// The plan says that it reminds only once the reminder is there.
Job<bool> ParentingNotifier::savePlan(BabySupplementPlan plan) {
  // isNew must be taken before the next line, which gives a new plan its id as well.
  const bool reminds = std::exchange(plan.reminder, false), isNew = !plan.id;
  plan.id = ParentingRepository::savePlan(plan);
  bool done = true;
  try {
    auto& reminders = holderOf(reminderServiceProvider);
    // Also when the plan no longer reminds: the reminder made for its former hour must go.
    if (!isNew) co_await reminders.cancelBabyPlan(*plan.id);
    if (reminds) {
      co_await reminders.scheduleBabyPlan(*plan.id, plan.hour, plan.minute);
      plan.reminder = true;
      ParentingRepository::savePlan(plan);
    }
  } catch (const std::exception&) {
    done = false;
  }
  co_return done;
}

Job<> ParentingNotifier::removePlan(qint64 id) {
  // In this order a failed cancellation leaves the plan in place, so that it can be removed again.
  co_await holderOf(reminderServiceProvider).cancelBabyPlan(id);
  ParentingRepository::removePlan(id);
}

const Provider<ParentingNotifier> parentingDataProvider;
const RecentRecordsProvider<ParentingData> recentParentingDataProvider{parentingDataProvider};
