/*
 * Keeps a list of the machine's time zones with the moment each began, and uses it to translate
 * between stored clock times and moments. The stays must be in order of time and not empty;
 * ofThisMachine adds one when the system's zone differs from the last. Reading tries the stays
 * from newest to oldest and accepts a moment that falls within the stay whose zone produced it.
 * Writing reads its own local texts back and turns to UTC if they are ambiguous.
 */
#include "core/time/zone_history.h"

#include <QTimeZone>

#include "core/runtime/preferences.h"

using namespace std::chrono;

static constexpr auto preference = "time_zones";

static std::vector<ZoneHistory::Stay> storedStays() {
  std::vector<ZoneHistory::Stay> stays;
  try {
    for (const Json& stay : Preferences::instance().value(preference)) {
      const auto since = Instant::parse(stay.at("since").get<QString>());
      // A time that cannot be parsed drops this entry alone, whereas a missing key or a wrong type
      // throws and drops the whole list.
      if (since) stays.push_back({stay.at("zone").get<QByteArray>(), *since});
    }
  } catch (const JsonError&) {
    stays.clear();  // somebody else has written there
  }
  return stays;
}

ZoneHistory ZoneHistory::ofThisMachine() {
  auto stays = storedStays();
  const QByteArray zone = QTimeZone::systemTimeZoneId();
  if (!stays.empty() && stays.back().zone == zone) return ZoneHistory(stays);
  Instant::rereadTimeZone();
  // Held in UTC, so the stored text ends in "Z" and keeps its meaning when the zone changes.
  stays.push_back({zone, stays.empty() ? Instant().toUtc() : Instant::now().toUtc()});
  Json list = Json::array();
  for (const auto& stay : stays) list.push_back({{"zone", stay.zone}, {"since", stay.since.toString()}});
  if (!Preferences::instance().set(preference, list)) qWarning("the time zone could not be noted");
  return ZoneHistory(stays);
}

size_t ZoneHistory::stayAt(Instant time) const {
  // Times before the first stay also belong to it, as the search stops at 0.
  size_t stay = stays.size() - 1;
  while (stay > 0 && time < stays[stay].since) --stay;
  return stay;
}

Instant::Duration ZoneHistory::offset(size_t stay, Instant::Duration utc) const {
  const QTimeZone zone(stays[stay].zone);
  // A zone name unknown to this system is treated as having no offset, that is, as UTC.
  if (!zone.isValid()) return {};
  return seconds(
      zone.offsetFromUtc(QDateTime::fromSecsSinceEpoch(floor<seconds>(utc).count(), QTimeZone::utc())));
}

std::optional<Instant> ZoneHistory::read(const QString& text, std::optional<Instant> known) const {
  const auto here = Instant::parse(text);
  if (!here || here->isUtc() || stays.size() == 1) return here ? std::optional(here->toUtc()) : here;
  // The clock reading as if it were UTC, so that each stay's own offset can be taken off it. A
  // text of up to 10 characters is a date alone and needs a time before the "Z".
  const auto clock = Instant::parse(text.size() > 10 ? text + 'Z' : text + "T00:00Z")->sinceEpoch();

  const Instant now = Instant::now();
  std::optional<Instant> found;
  Instant skipped;  // by the clock on the way east: then the user means the time where the machine arrived
  for (size_t stay = stays.size(); stay-- > 0;) {
    // The day leaves room for the zone's offset, since the clock reading is not yet a moment.
    if (clock + days(1) < stays[stay].since.sinceEpoch()) continue;  // long before it
    const bool last = stay + 1 == stays.size();
    const Instant time =
        last ? here->toUtc()
             : Instant(momentOfClock(clock, [&](auto utc) { return offset(stay, utc); }), true);
    if (stayAt(time) == stay) {
      // Going from +9 to +1 hours at 10:00 UTC, the clock shows 15:00 at 06:00 and at 14:00 UTC.
      // Asked at 12:00 UTC this passes over 14:00 and takes 06:00; asked at 15:00 UTC it takes
      // 14:00.
      if (known ? time == *known : time <= now) return time;
      if (!found || *found > now) found = time;
    } else if (time < stays[stay].since) {
      skipped = time;
    }
    // So long after the move, no earlier zone's clock could still give a moment before it.
    if (time > stays[stay].since + days(2)) break;
  }
  return found ? found : skipped;
}

std::vector<QString> ZoneHistory::write(const std::vector<Instant>& times) const {
  std::vector<QString> local, utc;
  const Instant now = Instant::now();
  bool clear = true;
  for (const Instant time : times) {
    const size_t stay = stayAt(time);
    QString text = time.toLocal().toString();
    if (stay + 1 < stays.size()) {
      const auto clock = time.sinceEpoch() + offset(stay, time.sinceEpoch());
      // The fields are those of the older zone's clock; the "Z" comes only from formatting them as
      // UTC and is cut off.
      text = Instant(clock, true).toString().chopped(1);
    }
    // All times must lie in one stay and read back to the same moment; a single failure puts the
    // whole record in UTC.
    clear = clear && stay == stayAt(times.front()) && !text.endsWith('Z') && read(text, time) == time;
    // After a flight west, what others recorded in the last hours would seem to be still to come.
    clear = clear && (time > now || Instant::parse(text) <= now);
    local.push_back(text);
    utc.push_back(time.toUtc().toString());
  }
  return clear ? local : utc;
}
