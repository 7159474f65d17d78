#pragma once
#include <QAnyStringView>
#include <QDateTime>
#include <chrono>

// A moment, exact to the microsecond. It remembers whether it is held in local time or in UTC, so that a
// stored text is written back as it was read. Date and time of day are always those of the local calendar;
// count days with them (a.date().daysTo(b.date())), never by 24 hours.
class Instant {
 public:
  using Duration = std::chrono::microseconds;

  constexpr Instant() = default;                           // 1970
  explicit Instant(QDate date, QTime time = QTime(0, 0));  // local; a time that the clocks skip lies after it
  constexpr explicit Instant(Duration sinceEpoch, bool utc = false) : since(sinceEpoch), inUtc(utc) {}
  static Instant now();  // local

  // Reads ISO-8601 texts: a date alone is its local midnight, a text without zone is local, one with "Z" or
  // an offset is held in UTC. Fields beyond their range roll over: 30 February is a day in March.
  static std::optional<Instant> parse(QAnyStringView text);

  // 2025-03-01T08:30:00.000 or …00.000123. With "Z" when it is held in UTC, and in the hour that comes twice
  // when the clocks go back: its second pass has no local text of its own.
  QString toString() const;

  QDate date() const;
  QTime time() const;                           // to the millisecond
  QString toString(const QString& form) const;  // of the local calendar: "MM/dd HH:mm"
  constexpr Duration sinceEpoch() const { return since; }

  constexpr bool isUtc() const { return inUtc; }
  constexpr Instant toLocal() const { return Instant(since, false); }
  constexpr Instant toUtc() const { return Instant(since, true); }

  constexpr Instant operator+(Duration duration) const { return Instant(since + duration, inUtc); }
  constexpr Instant operator-(Duration duration) const { return Instant(since - duration, inUtc); }
  constexpr Duration operator-(Instant other) const { return since - other.since; }
  constexpr bool operator==(const Instant& other) const { return since == other.since; }
  constexpr auto operator<=>(const Instant& other) const { return since <=> other.since; }

  // To be called when the system's time zone may be another one. Until then the one before stays in force.
  // These two are for the UI thread, all else for any.
  static void rereadTimeZone();
  static QByteArray timeZone();  // the one in force

 private:
  Duration since{};
  bool inUtc = false;
};

// When a clock shows this time that is so far ahead of UTC at each moment. A time that it skips lies after
// the change; of two it is the first.
template<class OffsetAt>
Instant::Duration momentOfClock(Instant::Duration time, OffsetAt offsetAt) {
  constexpr std::chrono::days day(1);
  const auto before = offsetAt(time - day), after = offsetAt(time + day);
  if (before == after || offsetAt(time - before) == before) return time - before;
  const bool skipped = offsetAt(time - after) != after;
  return time - (skipped ? before : after);
}

// How long until one more second since then is full: whoever counts from it shows the same one.
std::chrono::milliseconds untilNextSecond(Instant since);
