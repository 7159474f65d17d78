/*
 * Counts a breast-feeding by side and keeps its state as JSON in the preferences, so that it
 * outlasts the program. Changes go through keep, which publishes the state and then writes it.
 * While a write has failed, the value comes from memory, otherwise from stored(). The session's
 * start becomes the record's feedTime, and by that time stored() recognizes a session that has
 * already been saved.
 */
#include "features/parenting/providers/nursing_timer_provider.h"

#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/parenting/providers/parenting_data_provider.h"

using enum FeedingType;

// Under another key a running session and the last side would no longer be found.
static constexpr auto key = "tandri_nursing_timer_v1";

static bool isSaved(Instant start) {
  try {
    // If the database cannot answer, the session counts as unsaved and goes on rather than being
    // lost.
    return ParentingRepository::hasFeeding(start);
  } catch (const DatabaseError&) {
    return false;
  }
}

// A session that has become a record is over, even if the program was killed before it could write that here.
static NursingTimerState stored() {
  try {
    const auto timer =
        NursingTimerState::fromJson(parseJson(Preferences::instance().string(key).value_or("{}")));
    const auto start = timer.hasSession() ? timer.sessionStartedAt : std::nullopt;
    // The last side is kept, as the next suggestion may need it.
    if (start && isSaved(*start)) return {.lastSide = timer.lastSide};
    return timer;
  } catch (const JsonError&) {
    return {};
  }
}

static FeedingType otherSide(FeedingType side) { return side == breastLeft ? breastRight : breastLeft; }

// To the nearest minute, but at least one: 89 seconds give 1, 90 give 2, and 10 give 1.
static int minutes(qint64 seconds) { return int(std::max<qint64>((seconds + 30) / 60, 1)); }

// The program may run twice: what was ended in the other window must not be saved again in this one. What the
// disk has refused is only known here: it counts until it is written.
NursingTimerNotifier::NursingTimerNotifier()
    : DerivedHolder([this](Observer&) { return refused ? current : stored(); }) {
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, [this] {
    Preferences::instance().reload();
    // Before invalidate: once this succeeds, the new value is read from the disk again.
    if (refused) write();
    invalidate();
  });
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] {
    if (refused) write();
  });
}

bool NursingTimerNotifier::keep(const NursingTimerState& next) {
  // Must come first, since write stores current.
  publish(next);
  return write();
}

bool NursingTimerNotifier::write() {
  const bool worthKeeping = current.hasSession() || current.lastSide;
  refused = !Preferences::instance().set(key, worthKeeping ? Json(writeJson(current.toJson())) : Json());
  return !refused;
}

// Each tap closes the running stretch: its seconds go into the sums, and a new stretch begins now
// unless the tap pauses. After 120 seconds on the left, a tap on the right keeps 120 for the left
// and starts the right.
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
  // The new state counts all the same. It is written again when the program is left or resumed.
  if (!kept) throw std::runtime_error("could not store the nursing timer");
}

void NursingTimerNotifier::switchOtherSide() {
  // The side named here is not the running one, so toggleSide starts it and never pauses.
  toggleSide(otherSide(value().activeSide.value_or(breastRight)));
}

void NursingTimerNotifier::replace(const NursingTimerState& next) {
  const auto before = value();
  if (keep(next)) return;
  publish(before);
  throw std::runtime_error("could not store the nursing timer");
}

void NursingTimerNotifier::cancel() { replace({.lastSide = value().lastSide}); }

void NursingTimerNotifier::resume(const NursingTimerState& session) {
  auto next = value();
  // The session returns whole. If it was running, the time since it was given up counts too.
  if (!next.hasSession()) return replace(session);
  // The old session counts only up to the start of the new one, so no second counts twice. Left
  // running from 10:00 and a new session from 10:06 add 6 minutes to the left.
  const Instant end = next.sessionStartedAt.value_or(Instant::now());
  next.leftSec += session.leftSecondsAt(end);
  next.rightSec += session.rightSecondsAt(end);
  next.sessionStartedAt = session.sessionStartedAt;
  replace(next);
}

std::optional<BabyFeedingRecord> NursingTimerNotifier::finishAndSave() {
  const auto timer = value();
  const Instant now = Instant::now();
  const qint64 left = timer.leftSecondsAt(now), right = timer.rightSecondsAt(now);
  // A timer that runs is saved even in its first second, as 1 minute.
  if (!timer.running() && left + right < 1) return {};

  BabyFeedingRecord record{
      .feedTime = timer.sessionStartedAt.value_or(now),
      .type = timer.lastSide.value_or(right > left ? breastRight : breastLeft),
      .durationMinutes = minutes(left + right),
      .createdAt = now,
  };
  // Each side is rounded by itself: 400 and 100 seconds read as 7 and 2 minutes, while the whole
  // is 8.
  if (left > 0 && right > 0)
    record.note = AppText::translate("左侧 {0} 分钟 · 右侧 {1} 分钟", {minutes(left), minutes(right)});
  // Saved before the timer is cleared: if this throws, the session is untouched.
  record.id = holderOf(parentingDataProvider).save(ParentingKind::feeding, record.toMap());

  // A refused write does no harm to the record: this window goes on from memory, and after a
  // restart stored() finds the feeding by its start.
  keep({.lastSide = record.type});
  return record;
}

BreastSideMemory resolveBreastSideMemory(const Records<BabyFeedingRecord>& feedings,
                                         const NursingTimerState& timer) {
  // The first breast-feeding in the list decides, and bottles are passed over. Without one the
  // timer's last side does, and without that the left is suggested.
  for (const auto& feeding : feedings)
    if (feeding->type == breastLeft || feeding->type == breastRight)
      return {feeding, otherSide(feeding->type)};
  return {nullptr, timer.lastSide == breastLeft ? breastRight : breastLeft};
}

const Provider<NursingTimerNotifier> nursingTimerProvider;
