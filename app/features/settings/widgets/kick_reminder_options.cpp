/*
 * Shows and changes the kick reminders straight from the stored settings, with no copy of its own.
 * Each change goes through save(), which edits a freshly read PregnancySettings, emits changed()
 * and then has the reminder service refresh. Turning a reminder on asks for permission first;
 * turning one off or picking a time does not. The texts are worked out on request from the
 * settings, the recorded sessions and the phase of the service.
 */
#include "features/settings/widgets/kick_reminder_options.h"

#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/services/kick_insights_service.h"
#include "features/reminders/services/reminder_service.h"
#include "ui/dialogs/time_picker_state.h"

bool KickReminderOptions::available() {
  return watch(reminderServiceProvider) != KickReminderPhase::unavailable;
}

Job<bool> KickReminderOptions::save(Change change) {
  const bool saved = saveSettings(snackBars(), [&] {
    auto settings = PregnancySettings::stored();
    change(settings);
    settings.save();
  });
  // Emitted after a failure too: saveSettings() has then reloaded the preferences, and the
  // controls must fall back to them.
  emit changed();
  if (!saved) co_return false;
  co_return co_await holderOf(reminderServiceProvider).refreshKickReminders();
}

Job<bool> KickReminderOptions::mayRemind() {
  auto& service = holderOf(reminderServiceProvider);
  if (co_await service.requestPermissions()) co_return true;
  snackBars()->show(service.refusal());
  co_return false;
}

Job<> KickReminderOptions::turn(bool on, bool KickReminderSettings::* reminder) {
  if (on && !co_await mayRemind()) co_return;
  // The job is not awaited, so the change copies on and reminder and does not depend on this
  // coroutine's frame.
  save([=](PregnancySettings& settings) { settings.reminders.*reminder = on; });
}

Job<> KickReminderOptions::enableBusyHours() {
  if (!co_await mayRemind()) co_return;
  // Awaited, unlike in turn(), because the notice may appear only when the setting is stored and
  // the refresh has succeeded.
  if (co_await save([](PregnancySettings& settings) { settings.reminders.busyHours = true; }))
    snackBars()->show(tr("已开启宝宝活跃时段提醒"));
}

Job<> KickReminderOptions::pickDailyTime() {
  const auto picked = co_await showTandriTimePicker(stored().dailyTime);
  if (picked) save([picked](PregnancySettings& settings) { settings.reminders.dailyTime = *picked; });
}

Job<> KickReminderOptions::pickFewKicksHour() {
  // Only the hour is kept: 20 is shown as 20:00, and picking 21:45 stores 21.
  const auto picked = co_await showTandriTimePicker(QTime(fewKicksHour(), 0));
  if (picked)
    save([picked](PregnancySettings& settings) { settings.reminders.fewKicksHour = picked->hour(); });
}

// --- Texts

QString KickReminderOptions::dailyTime() const { return timeText(stored().dailyTime); }

bool KickReminderOptions::hoursKnown() {
  return !detectPeakHours(watch(sessionsProvider).valueOr({})).empty();
}

QString KickReminderOptions::hours() {
  const auto sessions = watch(sessionsProvider).value;
  // No value is told apart from an empty list, which goes on and has its size reported as 0.
  if (!sessions) return tr("暂无数据");
  const auto hours = detectPeakHours(*sessions);
  if (hours.empty()) return AppText::translate("记录满5次后自动分析（当前 {0} 次）", {sessions->size()});
  return KickInsightsService::formatHours(hours) + "\n" +
         AppText::translate("基于历史{0}条记录分析", {sessions->size()});
}

QString KickReminderOptions::pause() {
  switch (watch(reminderServiceProvider)) {
    case KickReminderPhase::unavailable:
      return tr("育儿阶段保留孕期提醒设置");
    case KickReminderPhase::failed:
      return tr("胎动通知暂停待确认");
    case KickReminderPhase::paused:
      return tr("胎动提醒已暂停");
    default:
      return tr("正在核对胎动通知");
  }
}

QString KickReminderOptions::kept() {
  const auto settings = stored();
  QStringList kept;
  if (settings.daily) kept += tr("每日固定提醒") + " · " + timeText(settings.dailyTime);
  if (settings.afterSession) kept += tr("超时提醒");
  if (settings.fewKicks) kept += tr("目标观察提醒") + " · " + timeText(QTime(settings.fewKicksHour, 0));
  if (settings.busyHours) kept += tr("规律时间提醒");
  return kept.join("\n");
}
