/*
 * Works out how long the baby has been asleep or awake and words it for a card. An active sleep
 * counts from its start; without one, the latest plausible waking does. A change runs tick(),
 * which sets a one-shot timer for the next full minute, and its timeout signals a change again.
 * Starting and ending a sleep is left to the shared care taps.
 */
#include "features/parenting/widgets/sleep_timer.h"

#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"

using namespace std::chrono;

SleepTimer::SleepTimer() {
  holderOf(careTapsProvider).followRecords();
  connect(&minute, &Timer::timeout, this, &SleepTimer::changed);
  connect(this, &SleepTimer::changed, this, &SleepTimer::tick);
  tick();
}

std::shared_ptr<const BabySleepRecord> SleepTimer::sleep() {
  return watch(recentParentingDataProvider).valueOr({}).activeSleep();
}

std::optional<Instant> SleepTimer::lastWake() {
  const Instant now = Instant::now();
  std::optional<Instant> latest;
  for (const auto& sleep : watch(recentParentingDataProvider).valueOr({}).sleeps) {
    // Relies on the newest start coming first. The ends need not follow that order, so those
    // within the 48 hours are compared.
    if (sleep->startTime < now - 48h) break;
    if (sleep->endTime && *sleep->endTime <= now && (!latest || *sleep->endTime > *latest))
      latest = sleep->endTime;
  }
  return latest && now - *latest < 18h ? latest : std::nullopt;
}

// Wakes up when the next minute of what is shown is full.
void SleepTimer::tick() {
  const auto asleep = sleep();
  const auto since = asleep ? asleep->startTime : lastWake();
  if (!since) return minute.stop();
  const auto counted = Instant::now() - *since;
  // With 5 min 20 s counted this waits 40 s. Rounding up to the millisecond keeps the timer from
  // firing just before the minute is full.
  minute.once(ceil<milliseconds>(floor<minutes>(counted) + 1min - counted));
}

static double part(Instant::Duration elapsed, double minutes, double most) {
  // Counts whole minutes: 45 of 90 give 0.5. Anything under 0.12 is raised to it, so the progress
  // is never empty.
  return std::clamp(double(elapsed / 1min) / minutes, 0.12, most);
}

QVariantMap SleepTimer::card() {
  const Instant now = Instant::now();
  if (const auto asleep = sleep()) {
    const auto slept = now - asleep->startTime;
    return {{"title", AppText::translate("正在睡 · {0}", {durationLabel(slept)})},
            {"badge", tr("计时中")},
            {"value", durationShortLabel(slept)},
            {"caption", asleep->startTime.toString("HH:mm")},
            {"description", AppText::translate("入睡 {0}", {asleep->startTime.toString("MM/dd HH:mm")})},
            {"progress", part(slept, 90, 1)}};
  }
  const auto woke = lastWake();
  // Without a known waking this is zero, which leaves the progress at its least.
  const auto awake = woke ? now - *woke : Instant::Duration();
  return {{"title", woke ? AppText::translate("已清醒 · {0}", {durationLabel(awake)}) : tr("宝宝醒着")},
          {"badge", tr("清醒")},
          {"value", tr("宝宝醒着")},
          {"caption", woke ? AppText::translate("醒于 {0}", {woke->toString("HH:mm")}) : tr("准备小睡")},
          {"description", tr("入睡时点一下，醒来再点一下。")},
          {"progress", part(awake, 150, 0.92)}};
}

bool SleepTimer::busy() { return watch(careTapsProvider) && holderOf(careTapsProvider).saving(); }
void SleepTimer::toggle() { holderOf(careTapsProvider).toggleSleep(); }
