#pragma once
#include <map>
#include <set>

#include "core/db/sqlite_database.h"
#include "core/time/zone_history.h"

// When the baby has slept, to find quickly with which of many sleeps a new one would overlap. Of no use any
// longer when somebody else has written sleeps.
class SleepTimes {
 public:
  explicit SleepTimes(SqliteDatabase& database);

  bool overlaps(const Columns& sleep, std::optional<qint64> exceptId = {}) const;
  void set(qint64 id, const Columns& sleep);

 private:
  struct Span {
    Instant start;
    std::optional<Instant> end;  // none: still asleep
  };
  std::optional<Span> spanOf(const Columns& sleep) const;

  const ZoneHistory zones = ZoneHistory::ofThisMachine();
  std::map<qint64, Span> spans;
  std::set<std::pair<Instant, qint64>> byStart;
  Instant::Duration longest{};  // a sleep that began earlier has ended
};
