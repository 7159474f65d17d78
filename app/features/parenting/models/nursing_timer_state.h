#pragma once
#include "core/json/json.h"
#include "features/parenting/models/baby_care_record.h"

// One breast-feeding, counted on each side. It does not tick: whoever shows it asks for the seconds at a
// moment.
struct NursingTimerState {
  std::optional<FeedingType> activeSide;    // none while it is paused
  std::optional<Instant> segmentStartedAt;  // since when this side runs
  std::optional<Instant> sessionStartedAt;
  qint64 leftSec = 0, rightSec = 0;     // of the segments that have ended
  std::optional<FeedingType> lastSide;  // is remembered for the next time

  static NursingTimerState fromJson(const Json& json);  // fails with a JsonError
  Json toJson() const;

  bool running() const { return activeSide && segmentStartedAt; }
  bool hasSession() const { return running() || leftSec > 0 || rightSec > 0; }
  qint64 leftSecondsAt(Instant now) const;
  qint64 rightSecondsAt(Instant now) const;
  qint64 totalSecondsAt(Instant now) const { return leftSecondsAt(now) + rightSecondsAt(now); }

  bool operator==(const NursingTimerState&) const = default;
};
