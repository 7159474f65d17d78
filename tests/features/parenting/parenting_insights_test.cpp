/*
 * Tests the functions that turn stored records into a day's list, counts, summary, CSV table and
 * play ideas. They work on a ParentingData filled by hand, with no database or window. Records are
 * added newest first within each list, and results depend on the fixed clock and its time zone.
 * Expected texts are Chinese unless a test switches the language.
 */
#include <QtTest>

#include "features/parenting/services/parenting_insights.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

static Instant at(const QString& text) { return Instant::parse(text).value(); }

// T is deduced from the list alone, so callers can pass a braced initializer. Ids start at 1 in
// each list, and so records of different lists share them.
template<class T>
static void add(Records<T>& records, T record) {
  record.id = records.size() + 1;
  records += std::make_shared<const T>(std::move(record));
}

static QString told(const std::vector<ParentingEvent>& events) {
  QStringList lines;
  for (const auto& event : events) lines += event.title + ": " + event.detail;
  return lines.join('\n');
}

class ParentingInsightsTest : public QObject {
  Q_OBJECT

 private slots:
  // Also undoes the switch to English at the end of the first test.
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void aDayIsToldAndCounted() {
    const TestClock clock("2025-03-02T07:30");
    const QDate today(2025, 3, 2);
    const Instant now = Instant::now();
    ParentingData data;
    add(data.feedings,
        {.feedTime = at("2025-03-02T07:00"), .type = FeedingType::breastLeft, .durationMinutes = 12});
    add(data.feedings, {.feedTime = at("2025-03-02T06:00"), .type = FeedingType::water, .amountMl = 5});
    add(data.feedings, {.feedTime = at("2025-03-02T05:00"), .amountMl = 60.1, .note = "=吐奶 \"多\""});
    add(data.feedings, {.feedTime = at("2025-03-02T00:00"), .type = FeedingType::formula, .amountMl = 30.2});
    // One minute before midnight: this must be missing from the day's list and from its amount of
    // milk.
    add(data.feedings, {.feedTime = at("2025-03-01T23:59"), .amountMl = 500});
    add(data.diapers, {.recordTime = at("2025-03-02T05:00"),
                       .type = DiaperType::both,
                       .stoolColor = "黄色",
                       .stoolTexture = "像粥",
                       .note = ""});
    add(data.diapers, {.recordTime = at("2025-03-02T04:00")});
    add(data.sleeps, {.startTime = at("2025-03-01T22:00")});
    add(data.measurements, {.recordTime = at("2025-03-02T03:00"), .value = 4, .note = "晨起"});
    add(data.dailies, {.recordTime = at("2025-03-02T02:00"),
                       .kind = ParentingKind::intake,
                       .title = " -D3",
                       .dose = 0.5,
                       .unit = "ml"});
    add(data.sleepChecks, {.recordTime = at("2025-03-02T01:00"), .backSleep = true});

    // Newest first over all the lists. The sleep comes last because it began the evening before,
    // and it is included because it is still going on. An empty note adds no separator.
    QCOMPARE(told(ParentingInsights::forDay(data, today, now)),
             "亲喂左侧: 12 分钟\n"
             "饮水: 5.0 ml\n"
             "瓶喂（未分类）: 60.1 ml · =吐奶 \"多\"\n"
             "大小便: 黄色 · 像粥\n"
             "小便: \n"
             "体重: 4.0 kg · 晨起\n"
             " -D3: 0.5 ml\n"
             "安全睡眠检查: 仰卧\n"
             "配方奶: 30.2 ml\n"
             "正在睡眠: 03/01 22:00 → 尚未醒来");
    QCOMPARE(ParentingInsights::countOf(data, today, now), 10);
    // The late feeding and the sleep, which counts on both days that it touches. An open sleep
    // does not reach into tomorrow.
    QCOMPARE(ParentingInsights::countOf(data, today.addDays(-1), now), 2);
    QCOMPARE(ParentingInsights::countOf(data, today.addDays(1), now), 0);
    QVERIFY(ParentingInsights::sleepDuration(data, today.addDays(-1), now) == 2h);

    // 60.1 and 30.2 make 90.3 ml: the water counts as a feeding but not as milk. A diaper with
    // both counts once as pee and once as poop. The sleep counts from midnight until now, at
    // 07:30.
    QCOMPARE(ParentingInsights::summary(data, today, now, "岚岚"),
             "岚栖 · 岚岚的日常\n2025-03-02\n喂养/饮食记录 4 次 · 已记录瓶喂奶量 90.3 ml（不含亲喂）\n"
             "小便 2 次 · 大便 1 次\n已记录睡眠 7 小时 30 分钟（跨日按当天时段计算）\n"
             "仅汇总已记录内容，不代表全天实际总量或医学判断。");
    QVERIFY(ParentingInsights::summary({}, today, now, "").contains("0 次 · 已记录瓶喂奶量 0.0 ml"));

    QStringList lines = ParentingInsights::csv(data, today, now).split("\r\n");
    QCOMPARE(lines[0],
             "\uFEFF\"日期\",\"记录时间\",\"类型\",\"项目\",\"详情\",\"结束时间\",\"当日睡眠分钟\"");
    // Quotes inside a field are doubled. The equals sign needs no apostrophe, as the amount stands
    // before it in the field.
    QCOMPARE(lines[3],
             "\"2025-03-02\",\"2025-03-02T05:00:00.000\",\"喂养\",\"瓶喂（未分类）\",\"60.1 ml · =吐奶 "
             "\"\"多\"\"\",\"\",\"\"");
    // Spreadsheets may read a text that begins with a minus as a formula, so an apostrophe is put
    // in front, even where a space comes first.
    QVERIFY(lines[7].contains("\"' -D3\""));
    // 450 minutes are the 7.5 hours of this day, and the end is empty as the sleep goes on. A
    // header, ten records and the line break at the end make twelve parts.
    QVERIFY(lines[10].endsWith(",\"\",\"450\"") && lines[11].isEmpty() && lines.size() == 12);

    AppText::setLanguage(AppLanguage::english);
    lines = ParentingInsights::csv(data, today, now).split("\r\n");
    QVERIFY(lines[4].contains("\"Diaper\",\"Pee and poop\"") && lines[5].contains("\"Diaper\",\"Pee\""));
  }

  void theNewestAndSingleRecordsAreFound() {
    const TestClock clock("2025-03-02T12:00");
    ParentingData data;
    for (const int hour : {9, 8, 7, 6}) {
      add(data.diapers, {.recordTime = Instant(QDate(2025, 3, 2), QTime(hour, 0))});
      // Odd hours are play and even ones milestones, all in one list with ids 1 to 4: 9, 8, 7 and
      // 6 o'clock.
      add(data.dailies, {.recordTime = Instant(QDate(2025, 3, 2), QTime(hour, 0)),
                         .kind = hour % 2 ? ParentingKind::play : ParentingKind::milestone,
                         .title = QString::number(hour)});
    }
    // Both lists have a record at 9 and at 8. The newest three are the two from 9 and the diaper
    // from 8.
    QCOMPARE(told(ParentingInsights::latest(data, 3)), "小便: \n9: \n小便: ");
    QCOMPARE(ParentingInsights::latest({}, 3).size(), 0);
    QCOMPARE(told(ParentingInsights::ofKind(data, ParentingKind::milestone)), "8: \n6: ");
    QCOMPARE(ParentingInsights::find(data, ParentingKind::play, 3)->title, "7");
    // Id 2 exists in the same list, but as a milestone, so the kind has to match as well.
    QVERIFY(!ParentingInsights::find(data, ParentingKind::play, 2));
  }

  void aSleepBelongsToEachDayThatItTouches() {
    TestClock clock("2025-03-31T12:00", "Europe/Berlin");
    ParentingData data;
    add(data.sleeps, {.startTime = at("2025-03-30T23:00"), .endTime = at("2025-03-31T00:00")});
    add(data.sleeps, {.startTime = at("2025-03-30T13:00"), .endTime = at("2025-03-30T14:00")});
    // It reaches over three days: 4 hours on the 28th, all 24 on the 29th, and from midnight to
    // 08:00 on the 30th. That last part is 7 hours, as one is skipped, and the two short sleeps
    // make it 9.
    add(data.sleeps, {.startTime = at("2025-03-28T20:00"), .endTime = at("2025-03-30T08:00")});  // forgotten
    const auto on = [&](int day) {
      const QDate date(2025, 3, day);
      const auto hours = ParentingInsights::sleepDuration(data, date, Instant::now()) / 1h;
      return std::pair(ParentingInsights::countOf(data, date, Instant::now()), int(hours));
    };
    QCOMPARE(on(28), std::pair(1, 4));
    QCOMPARE(on(29), std::pair(1, 24));
    QCOMPARE(on(30), std::pair(3, 9));  // the clocks went forward at two
    // The sleep that ended exactly at midnight does not touch this day.
    QCOMPARE(on(31), std::pair(0, 0));
    // In Shanghai the same sleep lasts from 05:00 to 06:00 on the 31st. Days are those of the
    // current time zone, not of the place where the record was made.
    clock.travelTo("Asia/Shanghai");
    QCOMPARE(on(31), std::pair(1, 1));
  }

  void yearsOfRecordsDoNotSlowADayDown() {
    const TestClock clock("2025-03-02T12:00");
    ParentingData data;
    // A feeding every two hours and a sleep every four, for about four and a half years.
    for (int i = 0; i < 20000; ++i) add(data.feedings, {.feedTime = Instant::now() - i * 2h});
    for (int i = 0; i < 10000; ++i) {
      const Instant start = Instant::now() - i * 4h - 2h;
      add(data.sleeps, {.startTime = start, .endTime = start + 1h});
    }
    QElapsedTimer timer;
    timer.start();
    for (int day = 0; day < 7; ++day)
      QVERIFY(ParentingInsights::countOf(data, QDate(2025, 2, 20).addDays(day), Instant::now()) > 15);
    // Twelve feedings and six sleeps on a full day.
    QCOMPARE(ParentingInsights::forDay(data, QDate(2025, 2, 1), Instant::now()).size(), 18);
    QCOMPARE(ParentingInsights::latest(data, 3).size(), 3);
    QVERIFY2(
        timer.elapsed() < 500,
        qPrintable(QString::number(timer.elapsed())));  // 30 ms at most; the texts of all take seconds here
  }

  void ideasFollowTheAge() {
    const QDate day(2025, 3, 31);
    const auto first = [&](std::optional<QDate> birth) {
      return ParentingInsights::playIdeas(birth, day).first();
    };
    QCOMPARE(first({}), "轻声说话与唱歌");
    // A date of birth still ahead gives an idea of its own and is not treated like a missing one.
    QCOMPARE(first(day.addDays(9)), "面对面说话");
    // Exactly three months old on this day, and the next one exactly six counted from the 30th.
    // After them come one day short of a year, then the full year, which changes the idea.
    QCOMPARE(first(QDate(2024, 12, 31)), "伸手探索安全玩具");
    QCOMPARE(first(QDate(2024, 9, 30)), "地垫上的玩具探索");
    QCOMPARE(first(QDate(2024, 4, 1)), "躲猫猫");
    QCOMPARE(first(QDate(2024, 3, 31)), "亲子阅读");
  }
};

QTEST_GUILESS_MAIN(ParentingInsightsTest)
#include "parenting_insights_test.moc"
