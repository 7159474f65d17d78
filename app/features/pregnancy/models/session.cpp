/*
 * Reads a kick session from its row, filling in what older rows lack, and derives the durations
 * and texts that lists show. Both durations go through one helper, so a running session or a
 * missing tenth kick gives none instead of zero.
 */
#include "features/pregnancy/models/session.h"

#include "core/l10n/app_text.h"

KickSession KickSession::fromMap(const Columns& row) {
  // A null hiccup_count reads as 0 and a null mode as "ten", the same as the defaults of the
  // struct.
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
  if (!session.targetReachedAt && session.kickCount >= kickTarget)
    session.targetReachedAt = session.endTime.value_or(session.startTime);
  return session;
}

// Never below zero, although an older session may hold an end from before its start: the clock was set back.
static std::optional<Instant::Duration> between(Instant start, std::optional<Instant> end) {
  if (!end) return {};
  return std::max(Instant::Duration(0), *end - start);
}

std::optional<Instant::Duration> KickSession::elapsed() const { return between(startTime, endTime); }
std::optional<Instant::Duration> KickSession::targetDuration() const {
  return between(startTime, targetReachedAt);
}

QString KickSession::startText() const { return startTime.toString("HH:mm"); }
QString KickSession::elapsedText(const QString& whileRunning) const {
  const auto duration = elapsed();
  if (!duration) return whileRunning;
  // Cut to whole seconds. 3725 of them give 62 minutes and 5 seconds, as there is no hour part.
  const qint64 seconds = *duration / std::chrono::seconds(1);
  return AppText::translate("{0}分{1}秒", {seconds / 60, seconds % 60});
}
// An empty note counts as none, or the separator would stand alone.
QString KickSession::noteText() const { return note && !note->isEmpty() ? " · " + *note : QString(); }
