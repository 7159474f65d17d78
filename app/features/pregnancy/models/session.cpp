#include "features/pregnancy/models/session.h"

KickSession KickSession::fromMap(const Columns& row) {
  KickSession session{
      .id = row.get<qint64>("id"),
      .startTime = row.get<Instant>("start_time"),
      .endTime = row.get<std::optional<Instant>>("end_time"),
      .kickCount = row.get<int>("kick_count"),
      .hiccupCount = row.get<std::optional<int>>("hiccup_count").value_or(0),
      .mode = row.get<std::optional<QString>>("mode").value_or("ten"),
      .note = row.get<std::optional<QString>>("note"),
      .targetReachedAt = row.get<std::optional<Instant>>("target_reached_at"),
      .kickStrength = row.get<std::optional<int>>("kick_strength"),
  };
  // The first versions did not keep the time of the tenth kick.
  if (!session.targetReachedAt && session.kickCount >= 10)
    session.targetReachedAt = session.endTime.value_or(session.startTime);
  return session;
}

static std::optional<Instant::Duration> between(Instant start, std::optional<Instant> end) {
  if (!end) return {};
  return *end - start;
}

std::optional<Instant::Duration> KickSession::elapsed() const { return between(startTime, endTime); }
std::optional<Instant::Duration> KickSession::targetDuration() const {
  return between(startTime, targetReachedAt);
}
