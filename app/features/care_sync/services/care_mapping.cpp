/*
 * Turns a row of the record tables into the content of a cloud record, and a cloud record into
 * column values, both guided by one list of tables and members. Going up, plainContent()
 * translates the row alone, combined() lays the result over the record it came from, and
 * contentOf() turns a failure into a marked content. Going down, columnsOf() fills the columns;
 * combined() uses it too, to see what the record had looked like as a row.
 */
#include "features/care_sync/services/care_mapping.h"

#include "core/cloud/cloud_failure.h"

// How a column becomes a payload member: as it is, as a moment, as a yes or no, as a mode that is
// spelled differently in the cloud, or as a plan's cloud id in place of its row id.
enum class As { stored, time, truth, mode, plan };

struct CareColumn {
  const char* name;  // of the column and in the payload
  As as = As::stored;
  SqlValue missing = {};  // what the column holds when the payload does not say
};

struct CareTable {
  const char* name;
  const char* kind;
  const char* time;  // of the record; a plan has none
  bool created;      // whether it also knows when it was recorded
  std::vector<CareColumn> members;
};

// Reading, writing and merging all walk these members, so apart from the time columns, one that is
// not listed is neither sent nor filled from a record. A default such as 0 for kick_count goes
// into the row when the payload lacks the member.
static const std::vector<CareTable> tables{
    {"session",
     "fetal_movement",
     "start_time",
     false,
     {{"mode", As::mode, "ten"},
      {"kick_count", As::stored, 0},
      {"hiccup_count", As::stored, 0},
      {"target_reached_at", As::time},
      {"end_time", As::time},
      {"kick_strength"},
      {"note"}}},
    {"fetal_growth_record",
     "fetal_growth",
     "exam_date",
     true,
     {{"gestational_age_days"},
      {"bpd_mm"},
      {"hc_mm"},
      {"ac_mm"},
      {"fl_mm"},
      {"efw_grams"},
      {"efw_source", As::stored, "none"},
      {"note"}}},
    {"baby_feeding_record",
     "feeding",
     "feed_time",
     true,
     {{"type"}, {"amount_ml"}, {"duration_minutes"}, {"note"}}},
    {"baby_diaper_record",
     "diaper",
     "record_time",
     true,
     {{"type"}, {"stool_color"}, {"stool_texture"}, {"stool_amount"}, {"note"}}},
    {"baby_sleep_check_record",
     "sleep_check",
     "record_time",
     true,
     {{"back_sleep", As::truth},
      {"firm_flat_surface", As::truth},
      {"no_loose_items", As::truth},
      {"separate_sleep_space", As::truth},
      {"note"}}},
    {"mother_care_record", "mother_care", "record_time", true, {{"stage"}, {"type"}, {"value"}, {"note"}}},
    {"baby_sleep_record", "sleep", "start_time", false, {{"end_time", As::time}, {"note"}}},
    {"baby_measurement_record", "measurement", "record_time", false, {{"metric"}, {"value"}, {"note"}}},
    {"baby_daily_record",
     "daily",
     "record_time",
     false,
     {{"kind"}, {"title"}, {"minutes"}, {"dose"}, {"unit"}, {"note"}, {"plan_id", As::plan}}},
    {"baby_supplement_plan",
     "supplement_plan",
     nullptr,
     false,
     {{"name"}, {"dose"}, {"unit"}, {"note"}, {"hour"}, {"minute"}}},
};

// Looks a table up by whichever text `field` points to, so kinds and table names share one search
// and one failure for an unknown value.
static const CareTable& tableWith(const char* CareTable::* field, QByteArrayView value) {
  for (const CareTable& table : tables)
    if (value == table.*field) return table;
  throw CloudFailure("invalid_care_record");
}

const char* CareMapping::tableOf(const QString& kind) {
  return tableWith(&CareTable::kind, kind.toUtf8()).name;
}

const char* CareMapping::kindOf(const QByteArray& table) { return tableWith(&CareTable::name, table).kind; }

// An absent member and a null one both give nullptr. The pointer leads into `payload` and holds
// only while that object lives and keeps the member.
static const Json* memberOf(const Json& payload, const char* name) {
  const auto found = payload.find(name);
  return found == payload.end() || found->is_null() ? nullptr : &*found;
}

// Other programs of the family send some times as their clock showed them.
static std::optional<Instant> timeIn(const ZoneHistory& zones, const Json* value) {
  return value && value->is_string() ? zones.read(value->get<QString>()) : std::nullopt;
}

static Instant momentIn(const ZoneHistory& zones, const SqlValue& column, std::optional<Instant> known) {
  const auto* const text = std::get_if<QString>(&column.held);
  const auto time = text ? zones.read(*text, known) : std::nullopt;
  if (!time) throw CloudFailure("invalid_care_record");
  return *time;
}

static Json asStored(const SqlValue& column) {
  if (const auto* number = std::get_if<qint64>(&column.held)) return *number;
  if (const auto* real = std::get_if<double>(&column.held)) return *real;
  if (const auto* text = std::get_if<QString>(&column.held)) return *text;
  throw CloudFailure("invalid_care_record");
}

CareContent CareMapping::plainContent(const QByteArray& name, const Columns& row,
                                      const CloudCareRecord* taken) const {
  const CareTable& table = tableWith(&CareTable::name, name);
  Json payload = Json::object();
  const auto valueOf = [&](const CareColumn& member, const SqlValue& column) -> Json {
    switch (member.as) {
      case As::time:
        return momentIn(zones, column,
                        taken ? timeIn(zones, memberOf(taken->payload, member.name)) : std::nullopt)
            .toString();
      case As::truth:
        return column == SqlValue(1);
      case As::mode:
        return column == SqlValue("twelve") ? Json("twelve_hour") : asStored(column);
      case As::plan: {
        const auto plan = database.read<std::optional<QString>>(
            "SELECT cloud_id FROM cloud_care_replica "
            "WHERE scope = ? AND source_table = 'baby_supplement_plan' AND source_id = ?",
            scope, column);
        // Without a cloud id for the plan this is null, which the loop below leaves out of the
        // payload.
        return plan ? Json(*plan) : Json();
      }
      case As::stored:
        return asStored(column);
    }
    return {};
  };
  for (const CareColumn& member : table.members) {
    const SqlValue column = row.value(member.name);
    // Nulls are skipped, since asStored() and momentIn() fail on them. A truth column is said even
    // then, as false.
    if (column.isNull() && member.as != As::truth) continue;
    Json value = valueOf(member, column);
    if (!value.is_null()) payload[member.name] = std::move(value);
  }
  const auto known = taken ? std::optional(taken->recordTime) : std::nullopt;
  return {table.kind, table.time ? momentIn(zones, row.value(table.time), known) : Instant(), payload};
}

CareContent CareMapping::contentOf(const QByteArray& table, const Columns& row,
                                   const CloudCareRecord* taken) const {
  try {
    return combined(table, row, taken);
  } catch (const CloudFailure&) {
    // kindOf() looks the table up again, so an unknown table still throws from here.
    return {kindOf(table), Instant(), {{"unreadable", true}}};
  }
}

CareContent CareMapping::combined(const QByteArray& table, const Columns& row,
                                  const CloudCareRecord* taken) const {
  CareContent content = plainContent(table, row, taken);
  if (!taken || taken->kind != content.kind) return content;
  // The record goes into row form and back, so that `brought` has the same defaults and spellings
  // as `content` and only edits differ. With no kick_count in the record and 0 in the row, both
  // sides say 0 and the payload stays without it; a row with 3 puts 3 in.
  const CareContent brought = plainContent(table, columnsOf(*taken), taken);
  Json payload = taken->payload;
  for (const CareColumn& member : tableWith(&CareTable::name, table).members) {
    const Json* const now = memberOf(content.payload, member.name);
    const Json* const then = memberOf(brought.payload, member.name);
    if (now && then ? *now == *then : now == then) continue;
    if (!now && member.as == As::plan) continue;  // it came after the record: nobody takes a plan out of one
    payload.erase(member.name);
    if (now) payload[member.name] = *now;
  }
  // If the time in the row was not edited, the record's own moment is kept rather than the one
  // read back from the row.
  const bool sameTime = content.recordTime == brought.recordTime;
  return {content.kind, sameTime ? taken->recordTime : content.recordTime, payload};
}

static SqlValue asColumn(const Json& value) {
  if (value.is_boolean()) return value.get<bool>();
  // is_number() is true for integers as well, so they are asked for first and stay whole numbers.
  if (value.is_number_integer()) return value.get<qint64>();
  if (value.is_number()) return value.get<double>();
  if (value.is_string()) return value.get<QString>();
  throw CloudFailure("invalid_care_record");
}

ColumnMap CareMapping::columnsOf(const CloudCareRecord& record) const {
  const CareTable& table = tableWith(&CareTable::kind, record.kind.toUtf8());
  ColumnMap row;
  // The two lists run side by side: times[i] belongs in timeColumns[i]. A time that is absent or
  // cannot be read joins neither, and its column keeps the default.
  std::vector<const char*> timeColumns;
  std::vector<Instant> times;
  if (table.time) timeColumns.push_back(table.time), times.push_back(record.recordTime);
  for (const CareColumn& member : table.members) {
    const Json* const value = memberOf(record.payload, member.name);
    row.set(member.name, member.missing);
    if (member.as == As::truth) {
      row.set(member.name, value && value->get<bool>());
    } else if (member.as == As::time) {
      const auto time = timeIn(zones, value);
      if (time) timeColumns.push_back(member.name), times.push_back(*time);
    } else if (value && member.as == As::mode) {
      row.set(member.name, *value == "twelve_hour" ? SqlValue("twelve") : asColumn(*value));
    } else if (value && member.as == As::plan) {
      // Only a plan that is still here is linked, so the lookup leaves out replicas marked as
      // deleted.
      row.set(member.name, database.read<std::optional<qint64>>(
                               "SELECT source_id FROM cloud_care_replica WHERE scope = ? AND cloud_id = ? "
                               "AND source_table = 'baby_supplement_plan' AND deleted = 0",
                               scope, value->get<QString>()));
    } else if (value) {
      row.set(member.name, asColumn(*value));
    }
  }
  const auto texts = zones.write(times);
  for (size_t i = 0; i < texts.size(); ++i) row.set(timeColumns[i], texts[i]);

  // This has to follow the loop above, which fills target_reached_at. A session without an end
  // then ends when its target was reached, or has no end if that is missing too.
  if (record.kind == "fetal_movement" && row.value("end_time").isNull())
    row.set("end_time", row.value("target_reached_at"));
  if (record.kind == "fetal_growth") {
    if (row.value("gestational_age_days").isNull()) throw CloudFailure("invalid_care_record");
    // Replaces the text that the loop above wrote for the same column.
    row.set("exam_date", record.timeHere());
  }
  if (table.created) row.set("created_at", zones.write({record.createdAt}).front());
  return row;
}
