/*
 * Turns today's sessions, the due date and the kick insights into the texts of the first tab, and
 * leads from there to other pages. The getters read providers through watch() and fall back to
 * zero, an empty text or a placeholder while a value is absent. Only the greeting is remembered:
 * eyebrow() stores what it showed, and a timer compares that with the current one. The actions
 * push a page, switch tabs or, for the reminder, work through a chain of steps.
 */
#include "features/pregnancy/screens/home_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/preferences.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/pregnancy/providers/kick_insights_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/pregnancy/screens/movement_alert_screen_state.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "features/profile/widgets/stage_switch.h"
#include "features/reminders/services/reminder_service.h"
#include "features/settings/screens/settings_screen_state.h"

static QString greeting() {
  // Each limit belongs to the later greeting: 5:59 is still night, 6:00 morning, 12:00 afternoon
  // and 18:00 evening.
  const int hour = Instant::now().time().hour();
  return hour < 6    ? AppText::translate("夜深了")
         : hour < 12 ? AppText::translate("早上好")
         : hour < 18 ? AppText::translate("下午好")
                     : AppText::translate("晚上好");
}

static QString formatDate(QDate date) {
  static constexpr const char* weekdays[]{QT_TR_NOOP("周一"), QT_TR_NOOP("周二"), QT_TR_NOOP("周三"),
                                          QT_TR_NOOP("周四"), QT_TR_NOOP("周五"), QT_TR_NOOP("周六"),
                                          QT_TR_NOOP("周日")};
  // Qt numbers the weekdays from 1 for Monday to 7 for Sunday, so Sunday reads index 6. The date
  // must be valid, as an invalid one has weekday 0.
  return AppText::translate("{0}月{1}日 {2}",
                            {date.month(), date.day(), AppText::translate(weekdays[date.dayOfWeek() - 1])});
}

// The date changes by itself, the greeting also within a day.
HomeScreenState::HomeScreenState() : LoadingScreenState(recentSessionsProvider) {
  // Emitting makes the page read eyebrow() again, which updates the stored greeting. One change of
  // greeting therefore leads to one signal, not one every minute.
  connect(&minute, &Timer::timeout, this, [this] {
    if (greeted != greeting()) emit changed();
  });
  minute.every(std::chrono::minutes(1));
}

QString HomeScreenState::eyebrow() {
  const QDate today = watch(todayProvider);
  greeted = greeting();
  return AppText::translate("{0}，{1}", {greeted, formatDate(today)});
}

QString HomeScreenState::title() {
  const QDate today = watch(todayProvider);
  const auto due = watch(dueDateProvider);
  // Counts back from a term of 280 days. A due date 100 days ahead gives day 180, shown as 25
  // weeks and 5 days. Day 294, two weeks past the due date, still shows; later days, days before 0
  // and a missing due date get the general title.
  const qint64 days = due ? 280 - today.daysTo(*due) : -1;
  if (days < 0 || days > 294) return tr("听听宝宝的\n小动静");
  return AppText::translate("孕 {0} 周 {1} 天", {days / 7, days % 7});
}

QString HomeScreenState::subtitle() {
  const auto due = watch(dueDateProvider);
  if (!due) return tr("填写预产期后，会显示当前孕周。");
  // Negative once the due date has passed, hence the changed sign in the last text.
  const qint64 left = watch(todayProvider).daysTo(*due);
  if (left == 0) return tr("今天是预产期");
  return left > 0 ? AppText::translate("距离预产期还有 {0} 天", {left})
                  : AppText::translate("已过预产期 {0} 天", {-left});
}

QString HomeScreenState::kicksNote() {
  if (kicks() == 0) return tr("未记录");
  // The sum of the day's sessions is compared with the target, not a single session.
  return kicks() < kickTarget ? tr("继续观察") : tr("计数完成");
}

int HomeScreenState::kicks() {
  int sum = 0;
  // A list without a value counts as empty, so the page shows 0.
  for (const auto& session : watch(todaySessionsProvider).valueOr({})) sum += session->kickCount;
  return sum;
}
int HomeScreenState::sessionCount() { return int(watch(todaySessionsProvider).valueOr({}).size()); }

QString HomeScreenState::latestSession() {
  const auto today = watch(todaySessionsProvider).valueOr({});
  return today.isEmpty() ? QString() : today.first()->startText();
}

QVariantList HomeScreenState::sessions() {
  QVariantList cards;
  // With fewer than three sessions, mid() returns those there are.
  for (const auto& session : watch(todaySessionsProvider).valueOr({}).mid(0, 3)) {
    cards += QVariantMap{
        {"title", AppText::translate("{0} 开始", {session->startText()})},
        {"details",
         AppText::translate("{0} 次 · 用时 {1}{2}",
                            {session->kickCount, session->elapsedText(tr("进行中")), session->noteText()})},
        {"kicks", session->kickCount},
        {"reached", session->kickCount >= kickTarget}};
  }
  return cards;
}

QString HomeScreenState::rhythm() {
  // Absent insights and insights without an average strength both reach formatStrength() as an
  // empty optional.
  const auto insights = watch(kickInsightsProvider).value;
  return AppText::translate(
      "到10次约 {0} · 力度 {1}",
      {insights ? KickInsightsService::formatDuration(insights->avgTimeToTarget) : tr("暂无趋势"),
       KickInsightsService::formatStrength(insights ? insights->avgStrength : std::nullopt)});
}
QString HomeScreenState::activeHours() {
  const auto insights = watch(kickInsightsProvider).value;
  return AppText::translate(
      "常见活跃时段：{0}", {insights ? KickInsightsService::formatHours(insights->activeHours) : tr("暂无")});
}
bool HomeScreenState::offersReminder() {
  // Missing insights become default ones without active hours, so no reminder is offered until
  // there is an hour to remind of.
  return !watch(kickInsightsProvider).valueOr({}).activeHours.empty();
}

int HomeScreenState::careCount() {
  return careCountOn(watch(todayProvider), MotherCareStage::pregnancy,
                     watch(recentMotherCareProvider).valueOr({}));
}

Job<> HomeScreenState::startCounting() {
  const QVariant mode = co_await Navigator::instance().showSheet(std::make_unique<CountingModeSheetState>());
  // Counting opens only if the sheet closed with a value.
  if (mode.isValid()) openCounting(mode.toString());
}
void HomeScreenState::countTen() { openCounting("ten"); }
void HomeScreenState::openMovementAlert() {
  Navigator::instance().push(std::make_unique<MovementAlertScreenState>());
}
void HomeScreenState::openSettings() { Navigator::instance().push(std::make_unique<SettingsScreenState>()); }
void HomeScreenState::openMotherCare() {
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::pregnancy, true));
}
void HomeScreenState::openRecords() {
  // The sub tab is chosen before the main tab, so the records already stand on the right page when
  // they come to the front. openGrowth() keeps the same order.
  recordsSubTabProvider.set(0);
  shellTabProvider.set(1);
}
void HomeScreenState::openGrowth() {
  recordsSubTabProvider.set(1);
  shellTabProvider.set(1);
}
void HomeScreenState::openParentingTransition() { StageSwitch::openParentingTransition(); }

Job<> HomeScreenState::enablePatternReminder() {
  auto& reminders = holderOf(reminderServiceProvider);
  // Each step runs only if the one before succeeded: the setting is not written without
  // permission, and the reminders are not refreshed unless it was stored. Success is announced
  // only when the refresh returns true.
  if (!co_await reminders.requestPermissions())
    snackBars()->show(reminders.refusal());
  else if (!Preferences::instance().set("pattern_enabled", true))
    snackBars()->show(tr("设置未能保存，请重试"));
  else if (co_await reminders.refreshKickReminders())
    snackBars()->show(tr("已开启宝宝活跃时段提醒"));
}
