/*
 * Converts between moments in UTC, local calendar fields and ISO texts. Local offsets come from
 * the C library and are cached for each thread by UTC day; reading the time zone again raises a
 * counter that makes each thread drop its cache at its next lookup. Conversion from local fields
 * goes through momentOfClock, which settles skipped and repeated hours, and toString uses the same
 * path to test whether a local text would lead back to its moment.
 */
#include "core/time/instant.h"

#include <QHash>
#include <QTimeZone>
#include <atomic>
#include <ctime>

#include "core/time/clock.h"

using namespace std::chrono;
using Duration = Instant::Duration;

constexpr qint64 julianDayOf1970 = 2440588;

static std::atomic<int> zoneReadings;

static seconds systemOffset(seconds sinceEpoch) {
  const time_t time = sinceEpoch.count();
  tm local{};
  localtime_r(&time, &local);
  return seconds(local.tm_gmtoff);
}

// Kept for each day: the system takes too long for a whole list of records.
static seconds offsetAtStartOf(days day) {
  thread_local QHash<days::rep, seconds> known;
  thread_local int reading = 0;
  // The cache belongs to one thread and needs no lock; the shared counter tells it that its
  // offsets may be from an earlier zone.
  if (const int newest = zoneReadings; std::exchange(reading, newest) != newest) known.clear();
  const auto found = known.constFind(day.count());
  return found != known.cend() ? *found : *known.insert(day.count(), systemOffset(day));
}

// How far local time is ahead of UTC.
static seconds offsetAt(Duration utc) {
  const auto day = floor<days>(utc);
  const auto offset = offsetAtStartOf(day);
  // Equal offsets at both ends of the UTC day serve for all of it. On a day when the clocks change
  // they differ, and the system is asked for the exact second.
  return offset == offsetAtStartOf(day + days(1)) ? offset : systemOffset(floor<seconds>(utc));
}

// Where clocks go from +1 to +2 hours at 01:00 UTC, the skipped 02:30 becomes 01:30 UTC, shown as
// 03:30. When they go back, the repeated 02:30 becomes 00:30 UTC, its first pass.
static Duration utcFromLocal(Duration local) { return momentOfClock(local, offsetAt); }

Instant::Instant(QDate date, QTime time)
    : since(utcFromLocal(days(date.toJulianDay() - julianDayOf1970) +
                         milliseconds(time.msecsSinceStartOfDay()))) {}

Instant Instant::now() { return Instant(Clock::current().now()); }

QDate Instant::date() const {
  // floor rounds down also before 1970: one microsecond earlier is day -1, not day 0.
  return QDate::fromJulianDay(julianDayOf1970 + floor<days>(since + offsetAt(since)).count());
}

QTime Instant::time() const {
  const auto local = since + offsetAt(since);
  return QTime::fromMSecsSinceStartOfDay(int(floor<milliseconds>(local - floor<days>(local)).count()));
}

// Their fields are taken as they are, also where the clocks change.
QString Instant::toString(const QString& form) const {
  return QDateTime(date(), time(), QTimeZone::utc()).toString(form);
}

QString Instant::toString() const {
  const auto local = since + offsetAt(since);
  // In the second pass of a repeated hour, 01:30 UTC shows as 02:30 but leads back to 00:30 UTC,
  // so the text must be 01:30 with "Z".
  const bool utc = inUtc || utcFromLocal(local) != since;
  const auto fields = utc ? since : local;
  const auto day = floor<days>(fields);
  const year_month_day date{sys_days(day)};
  const hh_mm_ss time(fields - day);
  const int micros = int(time.subseconds().count());
  auto text = QString::asprintf("%04d-%02u-%02uT%02d:%02d:%02d.%03d", int(date.year()),
                                unsigned(date.month()), unsigned(date.day()), int(time.hours().count()),
                                int(time.minutes().count()), int(time.seconds().count()), micros / 1000);
  if (micros % 1000) text += QString::asprintf("%03d", micros % 1000);
  return utc ? text + 'Z' : text;
}

static char16_t unit(QChar character) { return character.unicode(); }
// Through uchar, since a signed char above 127 would otherwise widen to a different code unit.
static char16_t unit(char character) { return uchar(character); }

template<class View>
static std::optional<Instant> parseText(View text) {
  auto at = text.begin();
  bool readable = true;
  const auto skip = [&](char16_t wanted) {
    const bool there = at != text.end() && unit(*at) == wanted;
    if (there) ++at;
    return there;
  };
  const auto isDigit = [&] { return at != text.end() && unit(*at) >= '0' && unit(*at) <= '9'; };
  const auto number = [&](int digits) {
    int value = 0;
    for (; digits && isDigit(); --digits) value = value * 10 + unit(*at++) - '0';
    // Too few digits only mark the text as unreadable; parsing runs on with a partial value, and
    // the checks before each return reject it.
    readable &= digits == 0;
    return value;
  };

  const int year = number(4);
  const int month = skip('-') ? number(2) : 0;
  const int day = skip('-') ? number(2) : 0;
  if (!readable || !month || !day) return {};
  // Adding from the first of the month lets large fields roll over: 2025-02-30 is 1 February plus
  // 29 days, 2 March. Month 13 is January of the next year.
  Duration fields = (sys_days((std::chrono::year(year) / January + months(month - 1)) / 1) + days(day - 1))
                        .time_since_epoch();

  if (skip('T') || skip(' ')) {
    fields += hours(number(2));
    if (skip(':')) fields += minutes(number(2));
    if (skip(':')) fields += seconds(number(2));
    if (skip('.')) {
      fields += microseconds(100000 * number(1));
      // ".12" gives 100000 + 2 * 10000 = 120000 microseconds. After six digits place is 0, so
      // further digits are read but add nothing.
      for (int place = 10000; isDigit(); place /= 10) fields += microseconds(place * number(1));
    }
    bool utc = skip('Z');
    const int sign = skip('+') ? 1 : skip('-') ? -1 : 0;
    if (!utc && sign) {
      // The offset is how far the text is ahead of UTC, so it is subtracted: 08:30+02:00 is 06:30
      // UTC. "+02" and "+0200" are read too.
      fields -= sign * hours(number(2));
      if (skip(':') || isDigit()) fields -= sign * minutes(number(2));
      utc = true;
    }
    if (readable && at == text.end() && utc) return Instant(fields, true);
  }
  if (!readable || at != text.end()) return {};
  return Instant(utcFromLocal(fields));
}

std::optional<Instant> Instant::parse(QAnyStringView text) {
  return text.visit([](auto view) { return parseText(view); });
}

static QByteArray& zoneInForce() {
  static QByteArray zone = QTimeZone::systemTimeZoneId();
  return zone;
}
QByteArray Instant::timeZone() { return zoneInForce(); }

void Instant::rereadTimeZone() {
  tzset();
  zoneInForce() = QTimeZone::systemTimeZoneId();
  // Raised last, after tzset, so that a thread which sees the new number fills its cache by the
  // new zone.
  ++zoneReadings;
}

std::chrono::milliseconds untilNextSecond(Instant since) {
  using namespace std::chrono;
  const auto counted = Instant::now() - since;
  // After 2.3 seconds this gives 700 ms, and at exactly 2 seconds a full 1000 ms, not 0. Rounding
  // up keeps a timer from firing just before the second is full.
  return ceil<milliseconds>(floor<seconds>(counted) + 1s - counted);
}
