/*
 * Checks the parenting records, and the words made from them, by value and without a database or a
 * window. Maps go through fromMap() and toMap() and must come back unchanged; sleeps are cut to
 * days; ages, durations and series are worked out for fixed dates. What hangs on the zone or on
 * Instant::now() takes it from a TestClock, which has to be made before those calls.
 */
#include <QtTest>

#include "features/parenting/models/baby_care_record.h"
#include "features/parenting/models/measurement_series.h"
#include "features/parenting/models/parenting_texts.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

static Instant at(const char* text) { return Instant::parse(text).value(); }

class ParentingModelsTest : public QObject {
  Q_OBJECT

 private slots:
  // Whole maps are compared, so a column that is lost, added or written in another form fails
  // here. That is why the empty columns are listed too. Microseconds and a closing Z must both
  // survive the way through the record.
  void recordsAreWrittenBackAsTheyWereRead() {
    const ColumnMap feeding = {{"id", 7},
                               {"feed_time", "2025-03-01T08:30:00.000123"},
                               {"type", "expressed_milk"},
                               {"amount_ml", 90.0},
                               {"duration_minutes", {}},
                               {"note", "岚"},
                               {"created_at", "2025-03-01T00:31:00.000Z"}};
    QVERIFY(BabyFeedingRecord::fromMap(feeding).toMap() == feeding);
    const ColumnMap diaper = {{"id", 7},
                              {"record_time", "2025-03-01T08:30:00.000"},
                              {"type", "both"},
                              {"stool_color", "黄"},
                              {"stool_texture", {}},
                              {"stool_amount", {}},
                              {"note", {}},
                              {"created_at", "2025-03-01T08:30:00.000"}};
    QVERIFY(BabyDiaperRecord::fromMap(diaper).toMap() == diaper);
    const ColumnMap daily = {{"id", 7},          {"record_time", "2025-03-01T00:30:00.000Z"},
                             {"kind", "intake"}, {"title", "维生素 D"},
                             {"minutes", {}},    {"dose", 0.5},
                             {"unit", "ml"},     {"note", {}},
                             {"plan_id", 3}};
    QVERIFY(BabyDailyRecord::fromMap(daily).toMap() == daily);
    const ColumnMap plan = {{"id", 7},    {"name", "维生素 D"}, {"dose", 1.0}, {"unit", "滴"},
                            {"note", {}}, {"reminder", 1},      {"hour", 20},  {"minute", 5}};
    QVERIFY(BabySupplementPlan::fromMap(plan).toMap() == plan);
    const ColumnMap measurement = {{"id", 7},
                                   {"record_time", "2025-03-01T00:30:00.000Z"},
                                   {"metric", "head"},
                                   {"value", 34.5},
                                   {"note", {}}};
    QVERIFY(BabyMeasurement::fromMap(measurement).toMap() == measurement);

    // Without an id the first column has to be start_time, so no empty id may lead the map.
    QVERIFY(BabySleepRecord{.startTime = at("2025-03-01")}.toMap().begin()->first == "start_time");
  }

  // One row serves three record types, which pass over the columns of the others. A missing or
  // strange feeding type becomes bottle and a strange diaper type pee, but a measurement has no
  // metric to fall back on and is refused.
  void unknownWordsAreReadAsTheUsualOnesOrNotAtAll() {
    ColumnMap row = {
        {"id", 1}, {"feed_time", "2025-03-01"}, {"record_time", "2025-03-01"}, {"created_at", "2025-03-01"}};
    QVERIFY(BabyFeedingRecord::fromMap(row).type == FeedingType::bottle);
    row.set("type", "cake");
    QVERIFY(BabyFeedingRecord::fromMap(row).type == FeedingType::bottle);
    QVERIFY(BabyDiaperRecord::fromMap(row).type == DiaperType::pee);

    row.set("value", 3);
    row.set("metric", "Weight");
    QVERIFY_THROWS_EXCEPTION(DatabaseError, BabyMeasurement::fromMap(row));
    row.set("metric", "weight");
    QCOMPARE(BabyMeasurement::fromMap(row).value, 3.0);
    row.set("record_time", "yesterday");
    QVERIFY_THROWS_EXCEPTION(DatabaseError, BabyMeasurement::fromMap(row));
  }

  void aSleepCheckSaysWhatWasRight() {
    BabySleepCheckRecord check{.note = "  "};
    QCOMPARE(check.summary(), "已记录睡眠检查");
    check.backSleep = true;
    check.note = " 好 ";
    QCOMPARE(check.summary(), "仰卧 · 好");
    const auto stored = check.toMap();
    // A stored 2 does not count as a tick, so the summary falls back on its general sentence.
    QVERIFY(BabySleepCheckRecord::fromMap(ColumnMap{{"id", 1},
                                                    {"record_time", "2025-03-01"},
                                                    {"created_at", "2025-03-01"},
                                                    {"back_sleep", 2}})
                .summary() == "已记录睡眠检查");
    QVERIFY(BabySleepCheckRecord::fromMap(stored).backSleep);
  }

  // toMap() writes the end in the form of the start, local or UTC, so that the two texts sort as
  // the times do. In New York 03:00Z on 1 March is 22:00 on 28 February.
  void theTableTakesTheEndOfEverySleep() {
    const auto textsOf = [](const char* start, const char* end) {
      const auto map = BabySleepRecord{.startTime = at(start), .endTime = at(end)}.toMap();
      return map.get<QString>("start_time") + " " + map.get<QString>("end_time");
    };
    // This zone has a night in which local texts mislead: 06:10Z is 01:10 by the clock and reads
    // as earlier than the start at 01:50, so both times are then written in UTC.
    const TestClock clock("2025-11-02", "America/New_York");
    QCOMPARE(textsOf("2025-03-01T02:00Z", "2025-02-28T22:00"),
             "2025-03-01T02:00:00.000Z 2025-03-01T03:00:00.000Z");
    QCOMPARE(textsOf("2025-02-28T21:00", "2025-03-01T03:00Z"),
             "2025-02-28T21:00:00.000 2025-02-28T22:00:00.000");
    // In the night in which the clocks go back:
    QCOMPARE(textsOf("2025-11-02T01:50", "2025-11-02T06:10Z"),
             "2025-11-02T05:50:00.000Z 2025-11-02T06:10:00.000Z");
  }

  // The night is cut at midnight: 2 hours fall on the first day and 7 on the second. A sleep
  // without an end runs to the moment handed in, here from 11:00 to noon.
  void aSleepCountsForTheDaysOnWhichItFalls() {
    const TestClock clock("2025-03-02");
    const BabySleepRecord night{.startTime = at("2025-03-01T22:00"), .endTime = at("2025-03-02T07:00")};
    const Instant noon = at("2025-03-02T12:00");
    QVERIFY(night.withinDay(QDate(2025, 3, 1), noon) == 2h);
    QVERIFY(night.withinDay(QDate(2025, 3, 2), noon) == 7h);
    QVERIFY(night.withinDay(QDate(2025, 3, 3), noon) == 0h);
    QVERIFY(BabySleepRecord{.startTime = at("2025-03-02T11:00")}.withinDay(QDate(2025, 3, 2), noon) == 1h);
  }

  void durationsAreToldInWords() {
    QCOMPARE(durationLabel(59min + 59s), "59 分钟");
    QCOMPARE(durationLabel(60min), "1 小时 0 分钟");
    QCOMPARE(durationLabel(-5min), "0 分钟");
    QCOMPARE(durationLabel(125min), "2 小时 5 分钟");
    // Rounded to a tenth of an hour: 75 minutes are 1.25 hours and become 1.3. An exact hour has
    // no decimal, so 120 minutes and the rounded 119 differ in their text.
    const QList<QPair<int, const char*>> shorts = {{59, "59 分钟"},  {90, "1.5 小时"},  {120, "2 小时"},
                                                   {75, "1.3 小时"}, {100, "1.7 小时"}, {119, "2.0 小时"}};
    for (const auto& [minutes, text] : shorts) QCOMPARE(durationShortLabel(minutes * 1min), text);
    const Instant now = at("2025-03-02T12:00");
    // A time still to come and less than two full minutes both count as just now. A full hour
    // leaves its minutes out, and 24 hours are told as a day.
    const QList<QPair<Instant::Duration, const char*>> elapsed = {{-1h, "刚刚"},          {119s, "刚刚"},
                                                                  {2min, "2 分钟前"},     {3h, "3 小时前"},
                                                                  {185min, "3小时5分前"}, {24h, "1 天前"}};
    for (const auto& [duration, text] : elapsed) QCOMPARE(relativeElapsedShort(now - duration, now), text);
  }

  void theBabysAgeFollowsTheCalendar() {
    // A month without a 31st is complete on its last day, so in 2024 the first month is full on 29
    // February and not on the 28th.
    const QDate birth(2024, 1, 31);
    QCOMPARE(babyAgeMonths(birth, QDate(2024, 2, 28)), 0);
    QCOMPARE(babyAgeMonths(birth, QDate(2024, 2, 29)), 1);
    QCOMPARE(babyAgeMonths(birth, QDate(2023, 1, 1)), 0);
    QCOMPARE(babyAgeLabel({}, birth), "尚未设置出生日期");
    QCOMPARE(babyAgeLabel(birth, birth.addDays(-1)), "请核对出生日期");
    QCOMPARE(babyAgeLabel(birth, birth), "出生 0 天");
    QCOMPARE(babyAgeLabel(birth, QDate(2024, 3, 1)), "1 月龄 · 出生 30 天");
    // The day of birth counts as the first, so 29 February is the thirtieth day and is celebrated;
    // the day after is not.
    QCOMPARE(specialBabyMilestoneDay(birth, QDate(2024, 2, 29), "岚岚")->title, "岚岚满月啦");
    QVERIFY(!specialBabyMilestoneDay(birth, QDate(2024, 3, 1), "岚岚"));
    const QDate leapDay(2024, 2, 29), aYearLater(2025, 2, 28);
    QCOMPARE(specialBabyMilestoneDay(leapDay, aYearLater, "岚岚")->title, "岚岚一周岁快乐");
    QCOMPARE(babyAgeMonths(leapDay, aYearLater), 12);
  }

  void aSeriesHoldsWhatLiesInItsWindow() {
    // The 30 days include today and are whole calendar days: from 31 March the window reaches back
    // to 2 March at 00:00 and leaves out 1 March at 23:59.
    const TestClock clock("2025-03-31T08:00");
    Records<BabyMeasurement> all;
    const auto add = [&](std::optional<qint64> id, const char* time, BabyMetric metric = BabyMetric::weight) {
      all += std::make_shared<BabyMeasurement>(
          BabyMeasurement{.id = id, .recordTime = at(time), .metric = metric});
    };
    add(5, "2025-03-30");
    add({}, "2025-03-30");
    add(2, "2025-03-02");
    add(1, "2025-03-01T23:59");
    add(9, "2025-03-30", BabyMetric::head);

    const MeasurementSeries series(all, BabyMetric::weight, Instant::now(), MeasurementWindow::days30);
    // The total counts the weight outside the window too, but not the head. Points run from oldest
    // to newest, and of two at the same time the one without an id comes first, which makes id 5
    // the latest.
    QCOMPARE(series.total, 4);
    QCOMPARE(series.points, (Records<BabyMeasurement>{all[2], all[1], all[0]}));
    QVERIFY(series.hasTimeSpan() && series.latest()->id == 5);
    const MeasurementSeries heads(all, BabyMetric::head, Instant::now(), MeasurementWindow::all);
    QVERIFY(!heads.hasTimeSpan() && heads.points.size() == 1);
    QVERIFY(!MeasurementSeries({}, BabyMetric::head, Instant::now(), MeasurementWindow::all).latest());

    // Zeros are dropped after a decimal point alone: 4.0 loses its own, but 10 must not become 1.
    QCOMPARE(measurementNumber(4.0), "4");
    QCOMPARE(measurementNumber(4.05), "4.05");
    QCOMPARE(measurementNumber(10), "10");
  }
};

QTEST_GUILESS_MAIN(ParentingModelsTest)
#include "parenting_models_test.moc"
