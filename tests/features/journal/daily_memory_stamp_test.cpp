/*
 * Checks the one line that sums up a day, composed from the care stage, the saved dates and the
 * records. Both tests first see the bare date and then save data, so that each part of the line is
 * seen to come from what was saved. The clock is set some time after the day in question, so a
 * part must go by that day and not by now.
 */
#include "features/journal/services/daily_memory_stamp.h"

#include <QtTest>

#include "core/db/database.h"
#include "core/runtime/preferences.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

static Instant at(const char* time) { return *Instant::parse(time); }

class DailyMemoryStampTest : public QObject {
  Q_OBJECT

 private slots:
  void aDayOfPregnancyHasItsWeekAndKicks() {
    TestApp app;
    TestClock clock("2024-05-01T08:30", "Europe/Berlin");  // an hour is missing on the way
    holderOf(careStageProvider).save(CareStage::pregnancy);
    QCOMPARE(composeDailyMemoryStamp({2024, 3, 1}), "> 时光印记 · 2024-03-01");
    Preferences::instance().save("due_date", Instant(QDate(2024, 6, 1)).toString());
    // The due date is week 40, so week 0 begins 280 days earlier, on 2023-08-26. 2024-03-01 is day
    // 188, which is 26 × 7 + 6. Before week 0 and after 42 weeks there is no week.
    const QList<QPair<QDate, QString>> days = {{{2023, 8, 25}, ""},
                                               {{2023, 8, 26}, " · 孕 0 周 0 天"},
                                               {{2024, 3, 1}, " · 孕 26 周 6 天"},
                                               {{2024, 6, 1}, " · 孕 40 周 0 天"},
                                               {{2024, 6, 15}, " · 孕 42 周 0 天"},
                                               {{2024, 6, 16}, ""}};
    for (const auto& [day, week] : days)
      QCOMPARE(composeDailyMemoryStamp(day), "> 时光印记 · " + day.toString(Qt::ISODate) + week);

    // The session of the evening before is left out, the one at midnight counts: 10 + 12 = 22.
    for (const auto& [time, kicks] :
         {std::pair("2024-02-29T23:50", 5), {"2024-03-01T00:00", 10}, {"2024-03-01T20:00", 12}})
      AppDatabase::insertSession({{"start_time", at(time)}, {"kick_count", kicks}});
    QCOMPARE(composeDailyMemoryStamp({2024, 3, 1}),
             "> 时光印记 · 2024-03-01 · 孕 26 周 6 天 · 记录胎动 22 次");
  }

  void aDayOfTheBabyHasWhatWasRecorded() {
    TestApp app;
    TestClock clock("2025-03-10T08:30");
    const QDate day(2025, 3, 8);
    QCOMPARE(composeDailyMemoryStamp(day), "> 时光印记 · 2025-03-08");
    Preferences::instance().save("baby_birth_date", Instant(day).toString());
    auto& records = holderOf(parentingDataProvider);
    const auto weigh = [&](const char* time, double value) {
      records.save(
          ParentingKind::measurement,
          BabyMeasurement{.recordTime = at(time), .metric = BabyMetric::weight, .value = value}.toMap());
    };
    // Saved out of order: the newest weight up to the end of the day counts, 3.25, not the one of
    // the next midnight.
    weigh("2025-03-09T00:00", 3.6);
    weigh("2025-03-06T10:00", 3.25);
    weigh("2025-03-01T10:00", 3);
    records.save(ParentingKind::feeding, BabyFeedingRecord{.feedTime = at("2025-03-08T23:59")}.toMap());
    // No end is given, so the sleep counts up to midnight: 91 minutes, shown as 1.5 hours.
    records.save(ParentingKind::sleep, BabySleepRecord{.startTime = at("2025-03-08T22:29")}.toMap());
    QCOMPARE(composeDailyMemoryStamp(day),
             "> 时光印记 · 2025-03-08 · 出生第 1 天 · 喂养 1 次 · 睡眠 1.5 小时 · 体重 3.25 kg");
    QCOMPARE(composeDailyMemoryStamp({2025, 3, 2}), "> 时光印记 · 2025-03-02 · 体重 3.0 kg");
  }
};

QTEST_MAIN(DailyMemoryStampTest)
#include "daily_memory_stamp_test.moc"
