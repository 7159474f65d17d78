/*
 * Shows the nursing session, or else a sleep, and keeps the shown time moving while one of them
 * counts. Both come from watched providers and are read anew on use, so no copy is kept here. The
 * timer raises changed, and changed leads back to tick, which arms it again.
 */
#include "features/shell/widgets/live_timer.h"

#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/profile/providers/app_navigation_provider.h"

LiveTimer::LiveTimer() {
  connect(&second, &Timer::timeout, this, &LiveTimer::changed);
  connect(this, &LiveTimer::changed, this, &LiveTimer::tick);
  tick();
}

bool LiveTimer::parenting() { return watch(careStageProvider).valueOr({}) == CareStage::parenting; }

NursingTimerState LiveTimer::session() {
  return parenting() ? watch(nursingTimerProvider) : NursingTimerState{};
}

std::shared_ptr<const BabySleepRecord> LiveTimer::sleep() {
  // Nursing wins over sleep, and the first tab gets none, so sleeping() is false there even while
  // the baby sleeps.
  if (tab == 0 || !parenting() || nursing()) return nullptr;
  return watch(recentParentingDataProvider).valueOr({}).activeSleep();
}

void LiveTimer::tick() {
  const auto asleep = sleep();
  const auto since = asleep ? asleep->startTime : session().segmentStartedAt;
  // One shot, aimed at the next full second since the start, so a late firing does not shift the
  // later ones. With nothing counting it stops until another change calls tick.
  since ? second.once(untilNextSecond(*since)) : second.stop();
}

QString LiveTimer::title() {
  if (const auto asleep = sleep())
    return AppText::translate("正在睡 · {0}", {durationLabel(Instant::now() - asleep->startTime)});
  const auto timer = session();
  return timer.running() ? label(*timer.activeSide) : tr("亲喂已暂停");
}

QString LiveTimer::clock() { return nursingClock(session().totalSecondsAt(Instant::now())); }

void LiveTimer::open() {
  if (nursing())
    showQuickFeedingSheet(true);
  else
    shellTabProvider.set(0);
}

void LiveTimer::switchSide() {
  if (nursing()) holderOf(careTapsProvider).switchNursingSide();
}
void LiveTimer::finish() {
  if (nursing()) holderOf(careTapsProvider).finishNursing();
}
void LiveTimer::wake() {
  if (sleeping()) holderOf(careTapsProvider).toggleSleep();
}
