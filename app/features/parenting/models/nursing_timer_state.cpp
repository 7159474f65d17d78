/*
 * Writes the nursing timer to JSON, reads it back and works out the seconds of each side at a
 * given moment. Ended segments are kept as sums and the running one only as its start time, so
 * nothing has to be saved while it runs.
 */
#include "features/parenting/models/nursing_timer_state.h"

using enum FeedingType;

static std::optional<QString> textAt(const Json& json, const char* key) {
  const auto found = json.find(key);
  // A missing key and a null both mean no value; toJson writes null.
  if (found == json.end() || found->is_null()) return {};
  return found->get<QString>();
}

static std::optional<FeedingType> sideAt(const Json& json, const char* key) {
  const auto side = fromStored<FeedingType>(textAt(json, key).value_or(QString()));
  // A valid feeding type that is no breast side, such as bottle, is read as none.
  return side == breastLeft || side == breastRight ? side : std::nullopt;
}

static std::optional<Instant> timeAt(const Json& json, const char* key) {
  const auto time = Instant::parse(textAt(json, key).value_or(QString()));
  // Turns the UTC written by toJson back into local time.
  return time ? std::optional(time->toLocal()) : time;
}

NursingTimerState NursingTimerState::fromJson(const Json& json) {
  return {
      .activeSide = sideAt(json, "active_side"),
      .segmentStartedAt = timeAt(json, "segment_started_at"),
      .sessionStartedAt = timeAt(json, "session_started_at"),
      .leftSec = json.value("left_sec", qint64()),
      .rightSec = json.value("right_sec", qint64()),
      .lastSide = sideAt(json, "last_side"),
  };
}

Json NursingTimerState::toJson() const {
  const auto side = [](const auto& value) { return value ? Json(storedText(*value)) : Json(); };
  // In UTC: the timer also runs while the clock is set to another time zone.
  const auto time = [](const auto& value) { return value ? Json(value->toUtc().toString()) : Json(); };
  return {{"active_side", side(activeSide)},
          {"segment_started_at", time(segmentStartedAt)},
          {"session_started_at", time(sessionStartedAt)},
          {"left_sec", leftSec},
          {"right_sec", rightSec},
          {"last_side", side(lastSide)}};
}

static qint64 secondsOf(FeedingType side, qint64 ended, const NursingTimerState& timer, Instant now) {
  // While paused, or when the other side runs, the ended segments are all there is.
  if (!timer.running() || timer.activeSide != side) return ended;
  const auto segment = std::chrono::duration_cast<std::chrono::seconds>(now - *timer.segmentStartedAt);
  // With 120 seconds ended and a segment running for 90, the result is 210. A negative segment
  // counts as 0, so the sum never falls below 120.
  return ended + std::max<qint64>(segment.count(), 0);  // somebody may have set the clock back
}

qint64 NursingTimerState::leftSecondsAt(Instant now) const {
  return secondsOf(breastLeft, leftSec, *this, now);
}
qint64 NursingTimerState::rightSecondsAt(Instant now) const {
  return secondsOf(breastRight, rightSec, *this, now);
}
