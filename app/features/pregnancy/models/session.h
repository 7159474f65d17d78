#pragma once
#include "core/db/column_map.h"

inline constexpr int kickTarget = 10;  // of a session, and of a day

// One session of kick counting.
struct KickSession {
  qint64 id = 0;
  Instant startTime;
  std::optional<Instant> endTime;  // none while it runs
  int kickCount = 0;
  int hiccupCount = 0;
  QString mode = "ten";  // "ten": up to ten kicks, "twelve": over twelve hours
  std::optional<QString> note;
  std::optional<Instant> targetReachedAt;  // the tenth kick
  std::optional<int> kickStrength;         // felt, 1 very light to 5 very strong

  static KickSession fromMap(const Columns& row);

  std::optional<Instant::Duration> elapsed() const;
  std::optional<Instant::Duration> targetDuration() const;

  // For lists of sessions.
  QString startText() const;
  QString elapsedText(const QString& whileRunning) const;  // in minutes, also beyond an hour
  QString noteText() const;                                // what follows the other words, if there is a note
};
