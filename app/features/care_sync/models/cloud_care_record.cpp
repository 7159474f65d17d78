/*
 * Reads care records and pages of them from the service's JSON, writes records back, and decides
 * which contents are valid. The rules stand in a table: for each kind its members, each with a
 * check made by one of the small functions at the top. validCareContent() applies the table first
 * and then the rules that need more than one value. fromMap() puts each record through it, so a
 * record from the cloud meets the same rules as any other content that is checked with it.
 */
#include "features/care_sync/models/cloud_care_record.h"

#include <cmath>

#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"

using namespace std::chrono;

using Words = std::vector<const char*>;
using Check = std::function<bool(const Json& value)>;

// For strings only, and without a copy; the checks below test is_string() before they call it.
static const std::string& textOf(const Json& value) { return value.get_ref<const std::string&>(); }

static Check text(qsizetype most) {
  return [most](const Json& value) {
    // In UTF-8 the bytes after a character's first look like 10xxxxxx and are not counted. "婴" is
    // e5 a9 b4, three bytes but one character, so text(40) takes 40 of them in 120 bytes.
    const auto startsCharacter = [](char byte) { return (byte & 0xc0) != 0x80; };
    return value.is_string() && std::ranges::count_if(textOf(value), startsCharacter) <= most;
  };
}
// The list is copied into the check, because the table's temporary one is gone by the time the
// check runs.
static Check oneOf(const Words& words) {
  return [words](const Json& value) {
    return value.is_string() && std::ranges::find(words, textOf(value)) != words.end();
  };
}
// Both limits are included. The JSON type counts too: 30 passes and 30.0 does not, which is why
// CareContent turns whole numbers into integers.
static Check integer(qint64 least, qint64 most) {
  return [=](const Json& value) {
    return value.is_number_integer() && value.get<qint64>() >= least && value.get<qint64>() <= most;
  };
}
// Takes integers and fractions alike; zero is refused and the upper limit is included.
static Check positive(double most) {
  return [=](const Json& value) {
    return value.is_number() && value.get<double>() > 0 && value.get<double>() <= most;
  };
}
static bool truth(const Json& value) { return value.is_boolean(); }
static bool date(const Json& value) { return value.is_string() && isCloudDate(value.get<QString>()); }
static bool id(const Json& value) { return value.is_string() && cloudID(value.get<QString>()); }

// None for what is not a string, cannot be parsed, or is a time that is not in UTC.
static std::optional<Instant> instantIn(const Json& value) {
  const auto time = value.is_string() ? Instant::parse(value.get<QString>()) : std::nullopt;
  return time && time->isUtc() ? time : std::nullopt;
}
static bool instant(const Json& value) { return instantIn(value).has_value(); }

// One row of the table. Members are optional unless the row ends in "required".
struct PayloadMember {
  const char* key;
  Check check;
  bool required = false;
};
// Only there to let a row say "required" where it would otherwise say true.
constexpr bool required = true;

// The members of each kind's payload. There are no others.
static const std::map<QString, std::vector<PayloadMember>> payloads{
    {"feeding",
     {{"type",
       oneOf({"breast_left", "breast_right", "bottle", "expressed_milk", "formula", "solid", "water"}),
       required},
      {"amount_ml", positive(5000)},
      {"duration_minutes", integer(0, 1440)},
      {"note", text(500)}}},
    {"diaper",
     {{"type", oneOf({"pee", "poop", "both"}), required},
      {"stool_color", text(80)},
      {"stool_texture", text(80)},
      {"stool_amount", text(80)},
      {"note", text(500)}}},
    {"sleep_check",
     {{"back_sleep", truth},
      {"firm_flat_surface", truth},
      {"no_loose_items", truth},
      {"separate_sleep_space", truth},
      {"note", text(500)}}},
    {"mother_care",
     {{"stage", oneOf({"pregnancy", "postpartum"}), required},
      {"type",
       oneOf({"water", "meal", "rest", "mood", "discomfort", "lochia", "pain", "temperature",
              "blood_pressure", "breastfeeding"}),
       required},
      {"value", text(120)},
      {"note", text(500)}}},
    {"fetal_growth",
     {{"gestational_age_days", integer(1, 400)},
      {"bpd_mm", positive(200)},
      {"hc_mm", positive(500)},
      {"ac_mm", positive(500)},
      {"fl_mm", positive(150)},
      {"efw_grams", positive(10000)},
      {"efw_source", text(32)},
      {"note", text(500)}}},
    {"fetal_movement",
     {{"mode", oneOf({"ten", "twelve_hour"}), required},
      {"kick_count", integer(0, 500)},
      {"hiccup_count", integer(0, 500)},
      {"target_reached_at", text(64)},
      {"end_time", instant},
      {"kick_strength", integer(1, 5)},
      {"note", text(500)}}},
    {"sleep", {{"end_time", instant}, {"note", text(500)}}},
    {"measurement",
     {{"metric", oneOf({"weight", "length", "head", "temperature"}), required},
      {"value", positive(200), required},
      {"note", text(500)}}},
    {"daily",
     {{"kind", oneOf({"care", "play", "milestone", "intake"}), required},
      {"title", text(120), required},
      {"minutes", integer(0, 1440)},
      {"dose", positive(100000)},
      {"unit", text(40)},
      {"note", text(500)},
      {"plan_id", id}}},
    {"supplement_plan",
     {{"name", text(120), required},
      {"dose", positive(100000), required},
      {"unit", text(40), required},
      {"note", text(500)},
      {"hour", integer(0, 23), required},
      {"minute", integer(0, 59), required}}},
    {"care_preferences",
     {{"baby_name", text(60)},
      {"baby_gender", oneOf({"unknown", "boy", "girl"})},
      {"baby_birth_date", date},
      {"due_date", date},
      {"hospital_name", text(60)},
      {"hospital_phone", text(40)},
      {"postpartum_start_date", date},
      {"postpartum_visit_reminder_enabled", truth},
      {"reminder_enabled", truth},
      {"reminder_hour", integer(0, 23)},
      {"reminder_minute", integer(0, 59)},
      {"smart_enabled", truth},
      {"abnormal_enabled", truth},
      {"abnormal_hour", integer(0, 23)},
      {"pattern_enabled", truth},
      {"tandri_home_destination", integer(0, 1)}}},
};

// The table allows 0 to 200 for each measurement, and this narrows it by metric: a weight of 120
// passes there and fails here. The metric has to be one of these four, since at() throws for
// others; a new one belongs both here and in the table.
static bool inRange(const QString& metric, double value) {
  static const std::map<QString, std::pair<double, double>> ranges{
      {"weight", {0.1, 100}}, {"length", {10, 200}}, {"head", {10, 100}}, {"temperature", {20, 50}}};
  const auto [least, most] = ranges.at(metric);
  return value >= least && value <= most;
}

// Goes from the coarse to the fine: a known kind and an object, no foreign members, each member by
// its check, and then the rules across members. The last step reads values without testing them
// and relies on the earlier ones.
bool validCareContent(const QString& kind, Instant recordTime, const Json& payload) {
  const auto known = payloads.find(kind);
  if (known == payloads.end() || !payload.is_object()) return false;
  // A member that the kind does not have refuses the whole payload, even if its value is null.
  for (const auto& [key, value] : payload.items())
    if (std::ranges::find(known->second, key, &PayloadMember::key) == known->second.end()) return false;
  for (const auto& [key, check, required] : known->second) {
    const auto value = payload.find(key);
    const bool given = value != payload.end() && !value->is_null();
    // Null counts as not given: an optional member may be null or missing, a required one neither.
    if (given ? !check(*value) : required) return false;
  }
  // Both members are required and have passed their checks, so they can be read directly.
  if (kind == "measurement") return inRange(payload["metric"].get<QString>(), payload["value"].get<double>());
  const auto end = payload.find("end_time");
  // A sleep has to end later than it began: from 22:00 to 22:00 is refused. One without an end
  // passes. Other kinds that have an end_time, such as fetal_movement, are not compared with the
  // record's time.
  return kind != "sleep" || end == payload.end() || end->is_null() || instantIn(*end) > recordTime;
}

CloudCareRecord CloudCareRecord::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys({"id", "account_id", "baby_id", "kind", "record_time", "payload", "version", "created_at",
                    "updated_at", "deleted_at"});
  CloudCareRecord record{.id = from.id("id"),
                         .accountId = from.id("account_id"),
                         .babyId = from.id("baby_id"),
                         .kind = from.text("kind"),
                         .recordTime = from.instant("record_time"),
                         .createdAt = from.instant("created_at"),
                         .updatedAt = from.instant("updated_at"),
                         .payload = from.object("payload"),
                         .version = from.integer("version", 1),
                         .deletedAt = from.instantOrNone("deleted_at")};
  // Comes last because the payload can only be judged together with the kind and the time.
  from.require(validCareContent(record.kind, record.recordTime, record.payload));
  return record;
}

// Writes the same ten keys that fromMap() names; a member added to one has to be added to the
// other.
Json CloudCareRecord::toMap() const {
  return {{"id", id},
          {"account_id", accountId},
          {"baby_id", babyId},
          {"kind", kind},
          {"record_time", cloudTime(recordTime)},
          {"payload", payload},
          {"version", version},
          {"created_at", cloudTime(createdAt)},
          {"updated_at", cloudTime(updatedAt)},
          {"deleted_at", cloudTime(deletedAt)}};
}

Instant CloudCareRecord::timeHere() const {
  if (kind != "fetal_growth") return recordTime;
  // But for a few islands, clocks are up to 13 hours ahead of UTC, or up to 10 behind.
  const auto sameDayInUtc = recordTime.sinceEpoch() + 13h + 30min;
  // Adding 13:30 lands on the day that was meant. The start of 10 May is 11:00 UTC on 9 May at
  // UTC+13, which becomes 00:30 on 10 May; at UTC-10 it is 10:00 UTC on 10 May, which becomes
  // 23:30 the same day. floor() rounds down before 1970 as well, where a cast would round towards
  // zero and give the next day.
  return Instant(QDate(1970, 1, 1).addDays(floor<days>(sameDayInUtc).count()));
}

CloudCarePage CloudCarePage::fromMap(const Json& map) {
  const CloudMap from(map);
  from.allowKeys({"records", "next_cursor"});
  // The page's sum stays empty here: it is of the bytes, and those cannot be told from the parsed
  // map.
  CloudCarePage page{.nextCursor = from.idOrNone("next_cursor")};
  for (const Json& record : from.list("records"))
    page.records += std::make_shared<const CloudCareRecord>(CloudCareRecord::fromMap(record));
  return page;
}
