#include "features/parenting/providers/nursing_timer_provider.h"

#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/parenting/providers/parenting_data_provider.h"

using enum FeedingType;

static constexpr auto key = "tandri_nursing_timer_v1";

static NursingTimerState stored() {
  try {
    return NursingTimerState::fromJson(parseJson(Preferences::instance().string(key).value_or("{}")));
  } catch (const JsonError&) {
    return {};
  }
}

static FeedingType otherSide(FeedingType side) { return side == breastLeft ? breastRight : breastLeft; }

static int minutes(qint64 seconds) { return int(std::max<qint64>((seconds + 30) / 60, 1)); }

// The program may run twice: what was ended in the other window must not be saved again in this one.
NursingTimerNotifier::NursingTimerNotifier() : DerivedHolder([](Observer&) { return stored(); }) {
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, [this] {
    Preferences::instance().reload();
    invalidate();
  });
}

bool NursingTimerNotifier::keep(const NursingTimerState& next) {
  publish(next);
  const bool worthKeeping = next.hasSession() || next.lastSide;
  return Preferences::instance().set(key, worthKeeping ? Json(writeJson(next.toJson())) : Json());
}

void NursingTimerNotifier::toggleSide(FeedingType side) {
  const auto before = value();
  const Instant now = Instant::now();
  const bool pauses = before.running() && before.activeSide == side;
  const bool kept = keep({
      .activeSide = pauses ? std::nullopt : std::optional(side),
      .segmentStartedAt = pauses ? std::nullopt : std::optional(now),
      .sessionStartedAt = before.hasSession() ? before.sessionStartedAt.value_or(now) : now,
      .leftSec = before.leftSecondsAt(now),
      .rightSec = before.rightSecondsAt(now),
      .lastSide = side,
  });
  if (!kept) throw std::runtime_error("could not store the nursing timer");
}

void NursingTimerNotifier::switchOtherSide() {
  toggleSide(otherSide(value().activeSide.value_or(breastRight)));
}

void NursingTimerNotifier::cancel() {
  if (!keep({.lastSide = value().lastSide})) throw std::runtime_error("could not store the nursing timer");
}

void NursingTimerNotifier::resume(const NursingTimerState& session) {
  const auto before = value();
  if (before.hasSession() || keep(session)) return;
  publish(before);
  throw std::runtime_error("could not store the nursing timer");
}

std::optional<BabyFeedingRecord> NursingTimerNotifier::finishAndSave() {
  const auto timer = value();
  const Instant now = Instant::now();
  const qint64 left = timer.leftSecondsAt(now), right = timer.rightSecondsAt(now);
  if (!timer.running() && left + right < 1) return {};

  BabyFeedingRecord record{
      .feedTime = timer.sessionStartedAt.value_or(now),
      .type = timer.lastSide.value_or(right > left ? breastRight : breastLeft),
      .durationMinutes = minutes(left + right),
      .createdAt = now,
  };
  if (left > 0 && right > 0)
    record.note = AppText::translate("左侧 {0} 分钟 · 右侧 {1} 分钟", {minutes(left), minutes(right)});
  record.id = holderOf(parentingDataProvider).save(ParentingKind::feeding, record.toMap());

  if (!keep({.lastSide = record.type})) qWarning("the finished nursing timer comes back at the next start");
  return record;
}

BreastSideMemory resolveBreastSideMemory(const Records<BabyFeedingRecord>& feedings,
                                         const NursingTimerState& timer) {
  for (const auto& feeding : feedings)
    if (feeding->type == breastLeft || feeding->type == breastRight)
      return {feeding, otherSide(feeding->type)};
  return {nullptr, timer.lastSide == breastLeft ? breastRight : breastLeft};
}

const Provider<NursingTimerNotifier> nursingTimerProvider;
