#include "features/shell/widgets/live_timer.h"

#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/shell/providers/app_navigation_provider.h"

using namespace std::chrono;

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
  if (tab == 0 || !parenting() || nursing()) return nullptr;
  return watch(parentingDataProvider).valueOr({}).activeSleep();
}

bool LiveTimer::present() {
  const bool shown = nursing() || sleeping();
  return isPresent = shown || (isPresent && watch(careTapsProvider));
}

// Wakes up when the next second of what is shown is full.
void LiveTimer::tick() {
  const auto asleep = sleep();
  const auto since = asleep ? asleep->startTime : session().segmentStartedAt;
  if (!since) return second.stop();
  const auto counted = Instant::now() - *since;
  second.once(ceil<milliseconds>(floor<seconds>(counted) + 1s - counted));
}

QString LiveTimer::title() {
  if (const auto asleep = sleep())
    return AppText::translate("正在睡 · {0}", {durationLabel(Instant::now() - asleep->startTime)});
  const auto timer = session();
  return timer.running() ? label(*timer.activeSide) : tr("亲喂已暂停");
}

QString LiveTimer::clock() {
  const qint64 counted = session().totalSecondsAt(Instant::now());
  return QString("%1:%2").arg(counted / 60, 2, 10, QChar('0')).arg(counted % 60, 2, 10, QChar('0'));
}

void LiveTimer::open() {
  if (nursing())
    showQuickFeedingSheet(true);
  else if (!read(careTapsProvider))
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
