/*
 * Shows how long ago the birth was and when the two check-ups are due, and keeps the visit
 * reminders in line with the date. The getters watch the start date, today and the reminder
 * setting, so the page follows them. pickDate, clearDate and remind share setReminders, which asks
 * the reminder service first and stores the switch afterwards.
 */
#include "features/mother/screens/postpartum_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/platform_capabilities.h"
#include "core/time/today.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/mother/screens/postpartum_safety_screen_state.h"
#include "features/profile/providers/postpartum_provider.h"
#include "features/profile/widgets/family_dates.h"
#include "features/reminders/services/reminder_service.h"
#include "features/settings/services/save_settings.h"

QString PostpartumScreenState::day() {
  const auto start = watch(postpartumStartDateProvider);
  if (!start) return tr("未设置");
  // The day of birth is day 1: born on 1 May, 3 May is day 3. A start in the future still shows 1,
  // and anything beyond 999 shows 999.
  const qint64 day = start->daysTo(watch(todayProvider)) + 1;
  return AppText::translate("第 {0} 天", {std::clamp<qint64>(day, 1, 999)});
}

QString PostpartumScreenState::date() {
  const auto start = watch(postpartumStartDateProvider);
  return start ? start->toString("yyyy/MM/dd") : QString();
}

QVariantList PostpartumScreenState::visits() {
  const auto start = watch(postpartumStartDateProvider);
  if (!start) return {};
  const auto visit = [&](int days, const QString& title, const QString& details) {
    const QDate date = start->addDays(days);
    // Negative once the date has passed. With a birth on 1 May the first visit falls on 22 May: on
    // 20 May 2 days are left, on 23 May it is late.
    const qint64 left = watch(todayProvider).daysTo(date);
    return QVariantMap{{"title", title + " · " + date.toString("MM/dd")},
                       {"details", details},
                       {"due", left < 0    ? tr("建议尽快安排")
                               : left == 0 ? tr("今天")
                                           : AppText::translate("还剩 {0} 天", {left})},
                       {"late", left < 0}};
  };
  return {visit(21, tr("3 周内联系医生/产科"), tr("确认妈妈恢复、出血、疼痛、哺乳、情绪和用药等问题。")),
          visit(84, tr("12 周内全面产后检查"), tr("回看身体恢复、慢性病、心理状态、避孕和后续照护计划。"))};
}

bool PostpartumScreenState::reminds() { return watch(postpartumVisitReminderProvider); }

Job<> PostpartumScreenState::pickDate() {
  const auto picked = co_await pickPostpartumStart(read(postpartumStartDateProvider));
  if (!picked || !saveSettings(snackBars(), [&] { holderOf(postpartumStartDateProvider).save(*picked); }))
    co_return;
  // setReminders reads the start date itself, so it must run after the save to plan for the new
  // date.
  if (read(postpartumVisitReminderProvider)) co_await setReminders(true);
}

Job<> PostpartumScreenState::clearDate() {
  // Both values are read before anything changes, because setReminders(false) overwrites the
  // stored switch and the undo needs the old one.
  const auto before = read(postpartumStartDateProvider);
  const bool reminded = read(postpartumVisitReminderProvider);
  auto* const messages = snackBars();
  if (!before || !co_await setReminders(false) ||
      !saveSettings(messages, [] { holderOf(postpartumStartDateProvider).clear(); }))
    co_return;
  // The undo captures the messages and the old values but not this, so it does not depend on the
  // screen still being open.
  messages->showWithPill(tr("已清除产后日期和随访提醒"), tr("撤销"), [messages, before, reminded] {
    saveSettings(messages, [&] {
      holderOf(postpartumVisitReminderProvider).save(reminded);
      holderOf(postpartumStartDateProvider).save(*before);  // the system's reminders follow it
    });
  });
}

Job<> PostpartumScreenState::remind(bool on) {
  // Permission is asked for only when switching on. If it is refused, neither the service nor the
  // stored switch is touched.
  if (on && !co_await holderOf(reminderServiceProvider).requestPermissions()) {
    const bool able = read(reminderServiceProvider) != KickReminderPhase::unavailable;
    snackBars()->showAtOnce(able ? tr("没有通知权限，暂时只显示页面内提醒")
                                 : PlatformCapabilities::reminderUnavailable());
  } else if (co_await setReminders(on)) {
    snackBars()->showAtOnce(on ? tr("已开启产后随访提醒") : tr("已关闭产后随访提醒"));
  }
}

// The switch is on only when the system has taken the reminders.
Job<bool> PostpartumScreenState::setReminders(bool on) {
  auto& service = holderOf(reminderServiceProvider);
  const auto start = read(postpartumStartDateProvider);
  bool done = true;
  try {
    co_await (on && start ? service.schedulePostpartumVisitReminders(*start)
                          : service.cancelPostpartumVisitReminders());
  } catch (const std::exception&) {
    done = false;
    snackBars()->showAtOnce(tr("设置未能保存，请重试"));
  }
  // If the service failed, the switch is stored as off, whichever way was asked. The result is
  // true only when both the service and the save succeeded, and clearDate relies on that before it
  // clears the date.
  if (!saveSettings(snackBars(), [&] { holderOf(postpartumVisitReminderProvider).save(on && done); }))
    co_return false;
  co_return done;
}

void PostpartumScreenState::openMotherCare() {
  // The stage is locked and no recovery action is passed, so that screen offers neither.
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::postpartum, true));
}
void PostpartumScreenState::openSafety() {
  Navigator::instance().push(std::make_unique<PostpartumSafetyScreenState>());
}
