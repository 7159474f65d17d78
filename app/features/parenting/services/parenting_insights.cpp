/*
 * Picks records out of the baby's lists and turns them into timelines, counts, a summary and a CSV
 * table. The timelines share one path: `visitLists` hands over each list with its time field, a
 * chooser takes records from it, and `timeline` writes and sorts the events. The day functions
 * share `recordsOf`, so the list, the count and the table of a day agree on what belongs to it.
 * Nothing is kept between calls; `now` is passed in to give a running sleep its end.
 */
#include "features/parenting/services/parenting_insights.h"

#include <cmath>

#include "core/csv/csv.h"
#include "core/json/json.h"
#include "features/parenting/models/parenting_texts.h"

// Calls `visit` with each list and the time by which it is sorted.
template<class Visit>
static void visitLists(const ParentingData& data, Visit visit) {
  visit(data.feedings, &BabyFeedingRecord::feedTime);
  visit(data.diapers, &BabyDiaperRecord::recordTime);
  visit(data.sleeps, &BabySleepRecord::startTime);
  visit(data.measurements, &BabyMeasurement::recordTime);
  visit(data.dailies, &BabyDailyRecord::recordTime);
  visit(data.sleepChecks, &BabySleepCheckRecord::recordTime);
}

// Events of the same moment are ordered by kind and then by the higher id. Without this their
// order could change from call to call, as the sort does not keep equal entries in place.
static bool newestFirst(const ParentingEvent& a, const ParentingEvent& b) {
  if (a.time != b.time) return a.time > b.time;
  return a.kind != b.kind ? a.kind < b.kind : a.id > b.id;
}

// One timeline of what `choose` takes from each list.
template<class Choose>
static std::vector<ParentingEvent> timeline(const ParentingData& data, Choose choose) {
  // Only what was chosen goes through `eventOf`, so the cost of the texts depends on the choice
  // and not on the size of the lists.
  std::vector<ParentingEvent> events;
  visitLists(data, [&](const auto& records, auto time) {
    for (const auto& record : choose(records, time)) events.push_back(eventOf(*record));
  });
  std::ranges::sort(events, newestFirst);
  return events;
}

std::vector<ParentingEvent> ParentingInsights::latest(const ParentingData& data, int count) {
  // Each list is newest first, so its first `count` records are enough. For 3 events at most 18
  // are written, 3 from each of six lists, and the newest 3 of them remain.
  auto events = timeline(data, [count](const auto& records, auto) { return records.mid(0, count); });
  // The minimum keeps `resize` from adding empty events when there are fewer than `count`.
  events.resize(std::min(events.size(), size_t(count)));
  return events;
}

static ParentingKind kindOf(const BabyFeedingRecord&) { return ParentingKind::feeding; }
static ParentingKind kindOf(const BabyDiaperRecord&) { return ParentingKind::diaper; }
static ParentingKind kindOf(const BabySleepRecord&) { return ParentingKind::sleep; }
static ParentingKind kindOf(const BabyMeasurement&) { return ParentingKind::measurement; }
// This list holds records of several kinds, so the kind comes from the record and not from its
// type.
static ParentingKind kindOf(const BabyDailyRecord& daily) { return daily.kind; }
static ParentingKind kindOf(const BabySleepCheckRecord&) { return ParentingKind::sleepCheck; }

template<class Wanted>
static std::vector<ParentingEvent> timelineWhere(const ParentingData& data, Wanted wanted) {
  return timeline(data, [&](const auto& records, auto) {
    // An empty list of the same record type as the one visited.
    std::remove_cvref_t<decltype(records)> found;
    for (const auto& record : records)
      if (wanted(*record)) found += record;
    return found;
  });
}

std::vector<ParentingEvent> ParentingInsights::ofKind(const ParentingData& data, ParentingKind kind) {
  return timelineWhere(data, [kind](const auto& record) { return kindOf(record) == kind; });
}

// The kind is compared as well as the id, since records from different tables can have the same
// id.
std::optional<ParentingEvent> ParentingInsights::find(const ParentingData& data, ParentingKind kind,
                                                      qint64 id) {
  const auto found =
      timelineWhere(data, [=](const auto& record) { return kindOf(record) == kind && record.id == id; });
  if (found.empty()) return {};
  return found.front();
}

// All are looked at: a sleep may have begun long before the day.
Records<BabySleepRecord> ParentingInsights::sleepsOn(const ParentingData& data, QDate day, Instant now) {
  // The day includes its first midnight and excludes the next. A sleep from 22:00 to 07:00 is
  // found on both days, one that ended exactly at midnight only on the first. A running sleep
  // reaches up to `now`, so it is not found on days still to come.
  const Instant beginning(day), end(day.addDays(1));
  Records<BabySleepRecord> found;
  for (const auto& sleep : data.sleeps)
    if (sleep->startTime < end &&
        (sleep->startTime >= beginning || std::min(sleep->endTime.value_or(now), now) > beginning))
      found += sleep;
  return found;
}

// The chooser for one day. Sleeps are taken by the time they cover, all others by their own
// moment. It holds `data` by reference, so it must not outlive it.
static auto recordsOf(const ParentingData& data, QDate day, Instant now) {
  return [&data, day, now](const auto& records, auto time) {
    if constexpr (std::is_same_v<decltype(records), const Records<BabySleepRecord>&>)
      return ParentingInsights::sleepsOn(data, day, now);
    else
      return ParentingInsights::onDay(records, time, day);
  };
}

std::vector<ParentingEvent> ParentingInsights::forDay(const ParentingData& data, QDate day, Instant now) {
  return timeline(data, recordsOf(data, day, now));
}

// Counts the same choice that `forDay` lists, but writes no texts.
int ParentingInsights::countOf(const ParentingData& data, QDate day, Instant now) {
  const auto choose = recordsOf(data, day, now);
  qsizetype count = 0;
  visitLists(data, [&](const auto& records, auto time) { count += choose(records, time).size(); });
  return int(count);
}

// Adds up only the part of each sleep within the day, so a night's sleep is shared between two
// days.
Instant::Duration ParentingInsights::sleepDuration(const ParentingData& data, QDate day, Instant now) {
  Instant::Duration sum{};
  for (const auto& sleep : sleepsOn(data, day, now)) sum += sleep->withinDay(day, now);
  return sum;
}

// The types whose amount goes into the bottle total; one without an amount adds 0.
static bool isBottle(FeedingType type) {
  return type == FeedingType::bottle || type == FeedingType::expressedMilk || type == FeedingType::formula;
}

QString ParentingInsights::summary(const ParentingData& data, QDate day, Instant now,
                                   const QString& babyName) {
  const auto feedings = onDay(data.feedings, &BabyFeedingRecord::feedTime, day);
  double bottleMl = 0;
  for (const auto& feeding : feedings)
    if (isBottle(feeding->type)) bottleMl += feeding->amountMl.value_or(0);
  bottleMl = std::round(bottleMl * 1000) / 1000;  // 60.1 and 30.2 are 90.3, not 90.30000000000001

  int wet = 0, stools = 0;
  for (const auto& diaper : onDay(data.diapers, &BabyDiaperRecord::recordTime, day)) {
    // A type that is neither of the two counts in both. One wet, one dirty and one mixed diaper
    // give 2 and 2, so the sum can exceed the number of diapers.
    wet += diaper->type != DiaperType::poop;
    stools += diaper->type != DiaperType::pee;
  }
  return AppText::translate(
      "岚栖 · {0}的日常\n{1}\n喂养/饮食记录 {2} 次 · 已记录瓶喂奶量 {3} ml（不含亲喂）\n"
      "小便 {4} 次 · 大便 {5} 次\n已记录睡眠 {6}（跨日按当天时段计算）\n"
      "仅汇总已记录内容，不代表全天实际总量或医学判断。",
      {babyName, day.toString("yyyy-MM-dd"), feedings.size(), numberText(bottleMl), wet, stools,
       durationLabel(sleepDuration(data, day, now))});
}

QString ParentingInsights::csv(const ParentingData& data, QDate day, Instant now) {
  QList<QStringList> rows = {{AppText::translate("日期"), AppText::translate("记录时间"),
                              AppText::translate("类型"), AppText::translate("项目"),
                              AppText::translate("详情"), AppText::translate("结束时间"),
                              AppText::translate("当日睡眠分钟")}};
  for (const auto& event : forDay(data, day, now)) {
    // These stay empty for other kinds, so that each row has the seven columns of the heading.
    QString end, minutes;
    if (event.kind == ParentingKind::sleep) {
      // The event carries its record only as a map, so the sleep is read back from it to get at
      // its end.
      const auto sleep = BabySleepRecord::fromMap(event.values);
      if (sleep.endTime) end = sleep.endTime->toLocal().toString();
      minutes = QString::number(sleep.withinDay(day, now) / std::chrono::minutes(1));
    }
    // The first column is the day asked for. A sleep that began the evening before has an earlier
    // date in the second column, while its minutes are those of this day.
    rows += {day.toString("yyyy-MM-dd"),
             event.time.toLocal().toString(),
             label(event.kind),
             event.title,
             event.detail,
             end,
             minutes};
  }
  return csvTable(rows);
}

// The upper limits are exclusive: a baby of exactly 3 months gets the second group, and from 12
// months on it is the last one.
QStringList ParentingInsights::playIdeas(std::optional<QDate> birthDate, QDate day) {
  if (!birthDate) return {AppText::translate("轻声说话与唱歌"), AppText::translate("一起翻看绘本")};
  const int months = babyAgeMonths(*birthDate, day);
  if (months < 3)
    return {AppText::translate("面对面说话"), AppText::translate("轻声唱歌"),
            AppText::translate("清醒时有人看护的趴玩")};
  if (months < 6)
    return {AppText::translate("伸手探索安全玩具"), AppText::translate("一起看布书"),
            AppText::translate("模仿声音")};
  if (months < 9)
    return {AppText::translate("地垫上的玩具探索"), AppText::translate("指认绘本图片"),
            AppText::translate("唱歌互动")};
  if (months < 12)
    return {AppText::translate("躲猫猫"), AppText::translate("寻找藏起来的玩具"),
            AppText::translate("说说身边的事物")};
  return {AppText::translate("亲子阅读"), AppText::translate("唱歌与模仿"), AppText::translate("户外观察")};
}
