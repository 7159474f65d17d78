/*
 * Turns a care record from the cloud into the title, icon, day, time and line of details that
 * lists show. Title and icon come from one table keyed by the record's kind; the rest is read from
 * the JSON payload or the record's own time. The details are gathered from a type label, parts
 * that depend on the kind, and the note, and the empty ones are dropped at the end. Plans go a way
 * of their own, since the date of their record means nothing.
 */
#include "features/care_sync/widgets/cloud_care_texts.h"

#include "features/mother/models/mother_care_record.h"
#include "features/parenting/models/baby_care_record.h"
#include "features/parenting/models/parenting_record.h"

struct KindLooks {
  const char *title, *icon;
};
static KindLooks looksOf(const QString& kind) {
  // The titles are only marked for translation here; careTitle() translates them at each call, so
  // no language is fixed in this static table.
  static const std::map<QString, KindLooks> all{
      {"feeding", {QT_TR_NOOP("喂养"), "local_drink"}},
      {"diaper", {QT_TR_NOOP("大小便"), "baby_changing_station"}},
      {"sleep_check", {QT_TR_NOOP("睡眠安全"), "nightlight"}},
      {"mother_care", {QT_TR_NOOP("妈妈照护"), "favorite"}},
      {"fetal_growth", {QT_TR_NOOP("胎儿成长"), "show_chart"}},
      {"fetal_movement", {QT_TR_NOOP("胎动"), "touch_app"}},
      {"sleep", {QT_TR_NOOP("睡眠"), "notes"}},
      {"measurement", {QT_TR_NOOP("生长与体征"), "notes"}},
      {"daily", {QT_TR_NOOP("日常护理与互动"), "notes"}},
      {"supplement_plan", {QT_TR_NOOP("补充与用药计划"), "notes"}},
  };
  const auto found = all.find(kind);
  // A kind that is not in the table still gets a general title and icon, so its record can be
  // listed.
  return found == all.end() ? KindLooks{QT_TR_NOOP("照护记录"), "notes"} : found->second;
}
QString careTitle(const QString& kind) { return AppText::translate(looksOf(kind).title); }
const char* careIcon(const QString& kind) { return looksOf(kind).icon; }

// Empty when there is none; a number as it stands in the payload.
static QString memberText(const Json& payload, const char* key) {
  const auto member = payload.find(key);
  if (member == payload.end() || member->is_null()) return {};
  return member->is_string() ? member->get<QString>() : writeJson(*member);
}

// A plan is of no day in particular: its record says 1970.
static bool isPlan(const CloudCareRecord& record) { return record.kind == "supplement_plan"; }

QString careDay(const CloudCareRecord& record) {
  // All plans thus come under one heading, their title, instead of under a date.
  return isPlan(record) ? careTitle(record.kind) : record.timeHere().toString("yyyy.MM.dd");
}
QString careTime(const CloudCareRecord& record, const QString& form) {
  // A form of "MM-dd HH:mm" loses its clock part and then the space before it, which leaves
  // "MM-dd".
  if (record.kind == "fetal_growth")  // an exam has a day only
    return record.timeHere().toString(QString(form).remove("HH:mm").trimmed());
  if (!isPlan(record)) return record.timeHere().toString(form);
  // The form plays no part for a plan: hour 8 and minute 5 give "08:05". at() throws when a member
  // is missing, so a plan must have both.
  return QTime(record.payload.at("hour").get<int>(), record.payload.at("minute").get<int>())
      .toString("HH:mm");
}

static QString typeLabel(const QString& kind, const QString& type) {
  if (kind == "feeding") return label(fromStoredOrDefault<FeedingType>(type));
  if (kind == "diaper") return label(fromStoredOrDefault<DiaperType>(type));
  return label(fromStoredOrDefault<MotherCareType>(type));
}

static QString sleepText(const CloudCareRecord& sleep) {
  // A missing or null end_time arrives as an empty text; when no instant can be read from it, the
  // sleep counts as still going on.
  const auto end = Instant::parse(memberText(sleep.payload, "end_time"));
  if (!end) return AppText::translate("正在睡眠");
  // A sleep recorded on 03-01 that ends at 06:10 the next day reads "03-02 06:10", so the end is
  // not taken for one on the same day.
  const bool sameDay = end->date() == sleep.recordTime.date();
  return AppText::translate("结束于 {0}", {end->toString(sameDay ? "HH:mm" : "MM-dd HH:mm")});
}

// By these the user chooses one of two versions.
static QStringList detailsOfKind(const CloudCareRecord& record) {
  const auto text = [&](const char* key) { return memberText(record.payload, key); };
  const auto amount = [&](const char* key, const QString& unit) {
    // Without a number the unit is left out too; careDetails() then drops the empty part.
    return text(key).isEmpty() ? QString() : text(key) + ' ' + unit;
  };
  const auto minutes = [&](const char* key) {
    return text(key).isEmpty() ? QString() : AppText::translate("{0} 分钟", {text(key)});
  };
  const QString& kind = record.kind;
  if (kind == "feeding") return {amount("amount_ml", "ml"), minutes("duration_minutes")};
  if (kind == "fetal_movement" && !text("kick_count").isEmpty())
    return {AppText::fill(AppText::tr("{0} 次", "kicks"), {text("kick_count")})};
  if (kind == "mother_care") return {text("value")};
  if (kind == "measurement") {
    // The unit follows from the metric and is not looked for in the payload.
    const auto metric = fromStoredOrDefault<BabyMetric>(text("metric"));
    return {label(metric), text("value") + " " + rangeOf(metric).unit};
  }
  if (kind == "daily") return {text("title"), minutes("minutes"), amount("dose", text("unit"))};
  if (kind == "supplement_plan") return {text("name"), text("dose") + " " + text("unit")};
  if (kind == "sleep") return {sleepText(record)};
  return {};
}

QString careDetails(const CloudCareRecord& record) {
  QStringList parts;
  if (const QString type = memberText(record.payload, "type"); !type.isEmpty())
    parts += typeLabel(record.kind, type);
  parts += detailsOfKind(record);
  parts += memberText(record.payload, "note").trimmed();
  // Empty parts have to go before the join, or separators would stand side by side: a feeding of
  // 120 ml without duration or note becomes its type label, " · " and "120 ml".
  parts.removeAll("");
  return parts.join(" · ");
}
