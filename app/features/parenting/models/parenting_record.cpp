/*
 * Turns the rows of the parenting tables into structs and back, and says which table a kind lives
 * in and which unit and range a metric has. In each type fromMap and toMap name the same columns,
 * so a column is added or renamed in both. Kinds and metrics are stored as words, and a row with
 * an unknown one throws instead of becoming another kind.
 */
#include "features/parenting/models/parenting_record.h"

// The entries stand in the order of ParentingKind, so a new kind needs its table at the same
// position. Care, play, milestone and intake, at 4 to 7, share one table.
const char* tableOf(ParentingKind kind) {
  constexpr const char* tables[] = {
      "baby_feeding_record",     "baby_diaper_record", "baby_sleep_record",
      "baby_measurement_record", "baby_daily_record",  "baby_daily_record",
      "baby_daily_record",       "baby_daily_record",  "baby_sleep_check_record"};
  return entryFor(kind, tables);
}

// In the order of BabyMetric: head, the third, gives 10 to 100 cm.
MetricRange rangeOf(BabyMetric metric) {
  constexpr MetricRange ranges[] = {{"kg", 0.1, 100}, {"cm", 10, 200}, {"cm", 10, 100}, {"°C", 20, 50}};
  return entryFor(metric, ranges);
}

// A word that no member has is a mistake here: the record would change its meaning.
template<class E>
static E memberIn(const Columns& row, const char* column) {
  const auto member = fromStored<E>(row.get<QString>(column));
  if (!member) throw UnreadableRow(std::string("unknown word in the column ") + column);
  return *member;
}

BabySleepRecord BabySleepRecord::fromMap(const Columns& row) {
  return {
      .id = row.get<std::optional<qint64>>("id"),
      .startTime = row.get<Instant>("start_time"),
      .endTime = row.get<std::optional<Instant>>("end_time"),
      .note = row.get<std::optional<QString>>("note"),
  };
}

// The written text is asked, because a time turned to local may still be written with a Z.
static bool isWrittenInUtc(Instant time) { return time.toString().endsWith('Z'); }

ColumnMap BabySleepRecord::toMap() const {
  // The table compares the two texts. So both are in the form of the start, which may come from another
  // device, and in UTC when one of them cannot be written in local time.
  Instant start = startTime;
  auto end = endTime;
  if (end) end = start.isUtc() ? end->toUtc() : end->toLocal();
  if (end && isWrittenInUtc(start) != isWrittenInUtc(*end)) {
    start = start.toUtc();
    end = end->toUtc();
  }
  return ColumnMap(id, {{"start_time", start}, {"end_time", end}, {"note", note}});
}

// The part of the sleep between the day's two midnights, never counting past now. A sleep from
// 22:30 to 06:10 gives 1 h 30 min to the first day and 6 h 10 min to the second.
Instant::Duration BabySleepRecord::withinDay(QDate day, Instant now) const {
  const Instant beginning = std::max(startTime, Instant(day));
  const Instant finish = std::min({endTime.value_or(now), now, Instant(day.addDays(1))});
  // A sleep that does not touch the day gives a negative difference here, which must not lessen a
  // sum.
  return std::max(finish - beginning, Instant::Duration::zero());
}

// Throws on an unknown metric, but does not compare the value with rangeOf.
BabyMeasurement BabyMeasurement::fromMap(const Columns& row) {
  return {
      .id = row.get<std::optional<qint64>>("id"),
      .recordTime = row.get<Instant>("record_time"),
      .metric = memberIn<BabyMetric>(row, "metric"),
      .value = row.get<double>("value"),
      .note = row.get<std::optional<QString>>("note"),
  };
}

// The unit is not stored. Another unit in rangeOf would change what the stored values mean.
ColumnMap BabyMeasurement::toMap() const {
  return ColumnMap(
      id, {{"record_time", recordTime}, {"metric", storedText(metric)}, {"value", value}, {"note", note}});
}

BabyDailyRecord BabyDailyRecord::fromMap(const Columns& row) {
  return {
      .id = row.get<std::optional<qint64>>("id"),
      .recordTime = row.get<Instant>("record_time"),
      .kind = memberIn<ParentingKind>(row, "kind"),
      .title = row.get<QString>("title"),
      .minutes = row.get<std::optional<int>>("minutes"),
      .dose = row.get<std::optional<double>>("dose"),
      .unit = row.get<std::optional<QString>>("unit"),
      .note = row.get<std::optional<QString>>("note"),
      .planId = row.get<std::optional<qint64>>("plan_id"),
  };
}

// The kind must go along, as four kinds share this table.
ColumnMap BabyDailyRecord::toMap() const {
  return ColumnMap(id, {{"record_time", recordTime},
                        {"kind", storedText(kind)},
                        {"title", title},
                        {"minutes", minutes},
                        {"dose", dose},
                        {"unit", unit},
                        {"note", note},
                        {"plan_id", planId}});
}

BabySupplementPlan BabySupplementPlan::fromMap(const Columns& row) {
  return {
      .id = row.get<std::optional<qint64>>("id"),
      .name = row.get<QString>("name"),
      .dose = row.get<double>("dose"),
      .unit = row.get<QString>("unit"),
      .note = row.get<std::optional<QString>>("note"),
      .reminder = row.get<bool>("reminder"),
      .hour = row.get<int>("hour"),
      .minute = row.get<int>("minute"),
  };
}

// Hour and minute are written even when the reminder is off, so the chosen time outlasts switching
// it off.
ColumnMap BabySupplementPlan::toMap() const {
  return ColumnMap(id, {{"name", name},
                        {"dose", dose},
                        {"unit", unit},
                        {"note", note},
                        {"reminder", reminder},
                        {"hour", hour},
                        {"minute", minute}});
}
