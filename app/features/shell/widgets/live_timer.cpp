#include "features/shell/widgets/live_timer.h"

#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/shell/providers/app_navigation_provider.h"

using namespace std::chrono;

LiveTimer::LiveTimer() {
  connect(&second, &Timer::timeout, this, &LiveTimer::changed);
  connect(&pause, &Timer::timeout, this, &LiveTimer::changed);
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
  else if (!busy())
    shellTabProvider.set(0);
}

// Half a second belongs to each click: a double click must not also press what has taken the button's place,
// nor switch the side and back.
bool LiveTimer::begin() {
  if (busy()) return false;
  pause.once(500ms);
  emit changed();
  return true;
}

void LiveTimer::switchSide() {
  if (!nursing() || !begin()) return;
  changeCare(snackBars(), [] { holderOf(nursingTimerProvider).switchOtherSide(); });
}

void LiveTimer::finish() {
  if (!nursing() || !begin()) return;
  changeCare(snackBars(), [this] {
    const auto saved = holderOf(nursingTimerProvider).finishAndSave();
    if (!saved) return;
    showUndoCareSnackBar(
        snackBars(),
        AppText::translate("已保存{0} · {1} 分钟", {label(saved->type), saved->durationMinutes.value_or(1)}),
        [id = *saved->id] { holderOf(parentingDataProvider).remove(ParentingKind::feeding, id); });
  });
}

void LiveTimer::wake() {
  const auto asleep = sleep();
  if (!asleep || !begin()) return;
  changeCare(snackBars(), [&] {
    const Instant now = Instant::now();
    saveSleep(*asleep, now);
    showUndoCareSnackBar(
        snackBars(), AppText::translate("已记录醒来 · 睡了 {0}", {durationLabel(now - asleep->startTime)}),
        [asleep] { saveSleep(*asleep, std::nullopt); });
  });
}
