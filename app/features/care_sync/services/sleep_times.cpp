/*
 * Keeps each readable sleep by id and again in order of start, so that a search can walk back from
 * the new sleep's end and stop early.
 */
#include "features/care_sync/services/sleep_times.h"

SleepTimes::SleepTimes(SqliteDatabase& database) {
  Statement rows(database, "SELECT id, start_time, end_time FROM baby_sleep_record");
  while (rows.next()) set(rows.get<qint64>("id"), rows);
}

// A row whose times cannot be read overlaps with nothing.
std::optional<SleepTimes::Span> SleepTimes::spanOf(const Columns& sleep) const {
  const auto end = sleep.get<std::optional<QString>>("end_time");
  const auto from = zones.read(sleep.get<QString>("start_time")), to = end ? zones.read(*end) : std::nullopt;
  if (!from || (end && !to)) return {};
  return Span{*from, to};
}

void SleepTimes::set(qint64 id, const Columns& sleep) {
  // The old entry goes first: a row whose new times cannot be read drops out.
  if (const auto known = spans.find(id); known != spans.end()) {
    byStart.erase({known->second.start, id});
    spans.erase(known);
  }
  const auto span = spanOf(sleep);
  if (!span) return;
  spans.emplace(id, *span);
  byStart.emplace(span->start, id);
  // Never shrinks, which only lengthens the walk. An open sleep counts as a quarter of the
  // maximum, leaving room to add it to a start.
  longest = std::max(longest, span->end ? *span->end - span->start : Instant::Duration::max() / 4);
}

bool SleepTimes::overlaps(const Columns& sleep, std::optional<qint64> exceptId) const {
  const auto span = spanOf(sleep);
  if (!span) return false;
  auto next = span->end ? byStart.lower_bound({*span->end, 0}) : byStart.end();
  while (next != byStart.begin()) {
    const auto& [start, id] = *--next;
    // Starts only get earlier: with a longest of 3 hours and a new sleep from 12:00, one begun at
    // 9:00 ends the search.
    if (start + longest <= span->start) return false;
    const auto& end = spans.at(id).end;
    if (id != exceptId && (!end || span->start < *end)) return true;
  }
  return false;
}
