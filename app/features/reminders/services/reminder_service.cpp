/*
 * Keeps the notifications scheduled with the system in step with the settings, sessions and dates.
 * Changes in the providers and the return of the app start a refresh, which cancels the old kick
 * reminders and schedules those that kickReminders() lists. Refreshes of these take turns through
 * a counter, a flag and a list of waiting calls, and the outcome is published as the phase. Visit
 * and plan reminders have id ranges of their own and do not touch that phase.
 */
#include "features/reminders/services/reminder_service.h"

#include "core/db/records.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/platform_capabilities.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/postpartum_provider.h"
#include "features/reminders/services/kick_reminders.h"

// A null system means that the platform has no reminders. The public methods test for it;
// renewKickReminders() and cancelKickReminders() do not, as they are reached only through
// refreshKickReminders().
ReminderService::ReminderService(ScheduledNotifications* system)
    : Holder(system ? KickReminderPhase::idle : KickReminderPhase::unavailable), system(system) {}

void ReminderService::init() {
  if (!system) return;
  const auto refresh = [this](const auto&...) { refreshKickReminders(); };
  ::listen(this, sessionsProvider, refresh);
  ::listen(this, careStageProvider, refresh);
  ::listen(this, postpartumStartDateProvider, [this](const auto&...) { refreshVisitReminders(); });
  // Most kick reminders are worked out from the present moment, so coming back to the app works
  // them out again.
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, refresh);
  // Schedules all three kinds once at the start, without waiting for a change.
  refreshLanguage();
}

// A supplement plan, as far as it reminds: all else of it belongs to a feature that uses this one.
struct PlanReminder {
  qint64 plan;
  int hour, minute;

  static PlanReminder fromMap(const Columns& row) {
    return {row.get<qint64>("id"), row.get<int>("hour"), row.get<int>("minute")};
  }
};

static Records<PlanReminder> planReminders() {
  Records<PlanReminder> reminders;
  Statement rows(AppDatabase::instance(), "SELECT * FROM baby_supplement_plan WHERE reminder = 1");
  // A row that yields no record is left out, and the others still get their reminders.
  while (rows.next())
    if (auto reminder = readRecord<PlanReminder>(rows, "baby_supplement_plan"))
      reminders += std::move(reminder);
  return reminders;
}

Job<> ReminderService::refreshLanguage() {
  if (!system) co_return;
  co_await refreshKickReminders();
  co_await refreshVisitReminders();
  // The rows are read to the end first, so no statement stays open while the loop below waits for
  // the system.
  const auto reminders = planReminders();
  for (const auto& due : reminders) co_await scheduleBabyPlan(due->plan, due->hour, due->minute);
}

Job<> ReminderService::refreshVisitReminders() {
  const auto start = read(postpartumStartDateProvider);
  // Needs both a start date and the user's consent. When either is gone, the old reminders have to
  // be withdrawn.
  if (start && read(postpartumVisitReminderProvider))
    co_await schedulePostpartumVisitReminders(*start);
  else
    co_await cancelPostpartumVisitReminders();
}

Job<bool> ReminderService::requestPermissions() {
  if (!system) co_return false;
  co_return co_await system->requestPermission();
}

QString ReminderService::refusal() const {
  return system ? tr("请在系统设置中允许通知权限") : PlatformCapabilities::reminderUnavailable();
}

Job<bool> ReminderService::refreshKickReminders() {
  if (!system) co_return true;
  // Each call takes a number, and after its wait goes on only if no later call came. With one
  // running and calls 2 and 3 waiting, 2 wakes, finds 3 the newest and gives way; 3 does the work
  // for both.
  const int mine = ++newest;
  if (running) co_await waiting.emplace_back().job();
  if (mine != newest) co_return false;

  running = true;
  publish(KickReminderPhase::updating);
  // Failures derived from std::exception come back as a phase, not as a throw, so the flag below
  // is cleared and the waiting calls get their turn.
  publish(co_await renewKickReminders());
  running = false;
  // The flag is cleared and the list emptied before anybody wakes, since a woken call may start a
  // run of its own and others may then queue up anew.
  for (auto& turn : std::exchange(waiting, {})) turn.complete(true);
  co_return current != KickReminderPhase::failed;
}

Job<KickReminderPhase> ReminderService::renewKickReminders() {
  try {
    // Begins anew when the user changes a setting meanwhile.
    for (int attempt = 0; attempt < 3; ++attempt) {
      const auto settings = KickReminderSettings::stored();
      const bool wanted = settings.pregnancy && settings.anyOn();
      // Cancels even when none are wanted; that is how switching them off takes effect.
      co_await cancelKickReminders();
      if (wanted) {
        const auto sessions = co_await holderOf(sessionsProvider).settled();
        for (const auto& reminder : kickReminders(settings, sessions, Instant::now()))
          co_await system->schedule(reminder);
      }
      // The waits above give the user time to change something. The stage is compared too, so
      // leaving pregnancy meanwhile also starts another attempt. After three attempts that were
      // all overtaken, it ends as failed.
      if (settings == KickReminderSettings::stored())
        co_return !settings.pregnancy ? KickReminderPhase::paused
        : wanted                      ? KickReminderPhase::scheduled
                                      : KickReminderPhase::off;
    }
  } catch (const std::exception&) {
  }
  // Withdraws what a broken attempt may have scheduled already. A second error is swallowed, as
  // the phase is failed anyway.
  try {
    co_await cancelKickReminders();
  } catch (const std::exception&) {
  }
  co_return KickReminderPhase::failed;
}

// One that cannot be cancelled does not keep the others.
Job<> ReminderService::cancelKickReminders() {
  std::exception_ptr failure;
  for (const int id : kickReminderIds) {
    try {
      co_await system->cancel(id);
    } catch (const std::exception&) {
      // The last error is kept and thrown after all ids were tried, so the caller does not
      // schedule on top of reminders that may still stand.
      failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
}

Job<> ReminderService::cancelTodayAbnormal() {
  if (system) co_await system->cancel(fewKicksReminderId);
}

static constexpr int firstVisitId = 20, secondVisitId = 21;

Job<> ReminderService::schedulePostpartumVisitReminders(QDate start) {
  if (!system) co_return;
  // Comes first because a new start date can put a visit in the past. That visit is skipped below,
  // and its old reminder would otherwise stay.
  co_await cancelPostpartumVisitReminders();
  const struct {
    int id, days;
    QString text;
  } visits[]{{firstVisitId, 21, tr("建议和医生或产科确认一次产后恢复情况")},
             {secondVisitId, 84, tr("可以安排或确认一次全面产后检查")}};
  // A start on 1 March gives 22 March and 24 May, both at 9:00.
  for (const auto& [id, days, text] : visits)
    if (const Instant time(start.addDays(days), QTime(9, 0)); time > Instant::now())
      co_await system->schedule({id, time, false, tr("岚栖 产后提醒"), text});
}

Job<> ReminderService::cancelPostpartumVisitReminders() {
  if (!system) co_return;
  co_await system->cancel(firstVisitId);
  co_await system->cancel(secondVisitId);
}

// Plan 7 gets 1007, well above the ids of the kick and visit reminders, which end at 21.
static int planId(qint64 plan) { return int(1000 + plan); }

Job<> ReminderService::scheduleBabyPlan(qint64 plan, int hour, int minute) {
  if (!system) co_return;
  co_await system->schedule({planId(plan), nextAt(QTime(hour, minute), Instant::now()), true,
                             tr("岚栖 育儿提醒"), tr("有一项你设置的照护计划，请核对后记录")});
}

Job<> ReminderService::cancelBabyPlan(qint64 plan) {
  if (system) co_await system->cancel(planId(plan));
}

const Provider<ReminderService> reminderServiceProvider;
