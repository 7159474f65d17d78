/*
 * Checks what the first parenting page tells for given records, preferences and clock readings:
 * age and milestones, the last feeding, the sleep card and the strips of today and yesterday. Much
 * is read from the state object alone; one test taps through a drawn window, and others follow the
 * page to dialogs, the journal and the cloud drafts. Records are saved through
 * parentingDataProvider, and the page follows them. Taps need time between them, as one that comes
 * right after another is dropped.
 */
#include "features/parenting/screens/parenting_today_screen_state.h"

#include <QtTest>

#include "cloud/cloud_program.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/mother/screens/postpartum_screen_state.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_growth_screen_state.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/parenting/widgets/sleep_timer.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using namespace std::chrono_literals;

static Instant at(const char* time) { return *Instant::parse(time); }

static qint64 feed(const char* time, FeedingType type = FeedingType::bottle,
                   std::optional<double> amount = {}) {
  const BabyFeedingRecord record{
      .feedTime = at(time), .type = type, .amountMl = amount, .createdAt = at(time)};
  return holderOf(parentingDataProvider).save(ParentingKind::feeding, record.toMap());
}
static void sleepFrom(const char* start, const char* end = nullptr) {
  BabySleepRecord record{.startTime = at(start)};
  if (end) record.endTime = at(end);
  holderOf(parentingDataProvider).save(ParentingKind::sleep, record.toMap());
}

static QStringList textsOf(const QVariantList& items, const char* key) {
  // A missing key gives an empty text and keeps its place, so positions still match the items.
  QStringList texts;
  for (const auto& item : items) texts += item.toMap()[key].toString();
  return texts;
}
// Minutes of the day: "1320-1440".
static QStringList minutesOf(const QVariant& spans) {
  QStringList texts;
  for (const auto& span : spans.toList()) {
    const auto minute = [&](const char* key) {
      // Spans hold parts of a day: 22:00 is about 0.9167, and times 1440 that is 1320. Rounding
      // takes off the error of the fraction.
      return QString::number(qRound(span.toMap()[key].toDouble() * 1440));
    };
    texts += minute("start") + "-" + minute("end");
  }
  return texts;
}

class ParentingTodayScreenTest : public QObject {
  Q_OBJECT

 private slots:
  // The day of birth is day 1, so for a birth on 2 March the 31st is the thirtieth day and is
  // celebrated, while the 31st day of life is not. The subtitle gives the date of birth until the
  // first month is complete, then the months.
  void theHeroSaysHowOldTheBabyIs_data() {
    QTest::addColumn<QString>("birth");
    QTest::addColumn<QString>("title");
    QTest::addColumn<QString>("subtitle");
    QTest::addColumn<QString>("celebration");
    QTest::newRow("unknown") << "" << "记下出生日期" << "设置后会按月龄显示互动建议。" << "";
    QTest::newRow("to come") << "2025-04-01" << "请核对出生日期" << "2025/04/01 出生" << "";
    QTest::newRow("first day") << "2025-03-31" << "出生第 1 天" << "2025/03/31 出生" << "";
    QTest::newRow("30th day") << "2025-03-02" << "出生第 30 天" << "2025/03/02 出生"
                              << "满月纪念 · 豆豆满月啦";
    QTest::newRow("31st day") << "2025-03-01" << "出生第 31 天" << "2025/03/01 出生" << "";
    QTest::newRow("a month") << "2025-02-28" << "出生第 32 天" << "1 月龄" << "";
    QTest::newRow("365th day") << "2024-04-01" << "出生第 365 天" << "11 月龄" << "";
    QTest::newRow("a year") << "2024-03-31" << "出生第 366 天" << "12 月龄" << "周岁纪念 · 豆豆一周岁快乐";
  }
  void theHeroSaysHowOldTheBabyIs() {
    QFETCH(const QString, birth);
    // Days have to be counted by the calendar here: hours divided by 24 would come out one day
    // short.
    TestClock clock("2025-03-31T10:00", "Europe/Berlin");  // the 30th had 23 hours
    TestApp app;
    Preferences::instance().save("baby_name", "豆豆");
    if (!birth.isEmpty()) Preferences::instance().save("baby_birth_date", birth);
    ParentingTodayScreenState today;
    QTEST(today.title(), "title");
    QTEST(today.subtitle(), "subtitle");
    QTEST(today.celebration()["title"].toString(), "celebration");
    QCOMPARE(today.hasBirthDate(), !birth.isEmpty());
  }

  void aBabyThatCameEarlyHasACorrectedAgeToo() {
    const TestClock clock("2025-03-31T10:00");
    TestApp app;
    ParentingTodayScreenState page;
    // Saved after the page was made, which has to follow the preferences. From the due date on 3
    // March 28 days have passed, so the corrected age is the 29th day, shown once the setting is
    // on.
    Preferences::instance().save({{"baby_birth_date", "2025-02-01"}, {"due_date", "2025-03-03"}});
    QCOMPARE(page.subtitle(), "1 月龄");
    Preferences::instance().save("tandri_use_corrected_age", true);
    QCOMPARE(page.subtitle(), "1 月龄 · 矫正月龄 出生第 29 天");
    QCOMPARE(ParentingGrowthScreenState().age(), "1 月龄 · 出生 58 天 · 矫正月龄 出生第 29 天");
    Preferences::instance().save("due_date", "2025-02-10");
    QCOMPARE(page.subtitle(), "1 月龄 · 矫正月龄 1 月龄");
    Preferences::instance().save({{"baby_birth_date", "2024-04-01"}, {"due_date", "2024-04-03"}});
    QCOMPARE(page.subtitle(), "11 月龄 · 矫正月龄 11 月龄");
  }

  void theMothersCareLeadsToHerRecovery() {
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    ParentingTodayScreenState page;
    // Looked up anew at each call, as each step puts another route on top.
    const auto top = [&] { return app.navigator.routes().back()->screen(); };
    page.openMotherCare();
    auto* care = qobject_cast<MotherCareScreenState*>(top());
    QVERIFY(care && care->opensRecovery());
    care->openRecovery();
    QVERIFY(qobject_cast<PostpartumScreenState*>(top()));
  }

  void theLastFeedingIsSeenAtAGlance() {
    TestClock clock("2025-03-01T23:58");
    TestApp app;
    ParentingTodayScreenState today;
    QVERIFY(today.feedingNote().isEmpty() && today.lastFeeding().isEmpty());
    QCOMPARE(textsOf(today.quickActions(), "subtitle")[0], "");

    // After a breast feeding the shortcut suggests the other side; after formula it tells the time
    // gone by.
    feed("2025-03-01T21:40", FeedingType::breastLeft);
    QCOMPARE(today.feedingNote(), "上次左侧 · 2小时18分前");
    QCOMPARE(textsOf(today.quickActions(), "subtitle")[0], "建议亲喂右侧");
    // From 23:28 to 23:58 are 30 minutes, and 119.5 ml are told as 120.
    feed("2025-03-01T23:28", FeedingType::formula, 119.5);
    QCOMPARE(today.feedingNote(), "距上次 30 分钟前");
    QCOMPARE(textsOf(today.quickActions(), "subtitle")[0], "30 分钟前");
    QVERIFY(today.feedings() == 2 && today.lastFeeding() == "配方奶 · 120 ml");

    QSignalSpy changes(&today, &ScreenState::changed);
    clock.pass(1min);
    QCOMPARE(changes.size(), 1);
    QCOMPARE(today.feedingNote(), "距上次 31 分钟前");
    // This passes midnight: today's count starts again at nothing, and both feedings move to
    // yesterday's strip.
    clock.pass(2min);
    QTRY_COMPARE(today.feedings(), 0);
    QCOMPARE(today.rhythm()["feeds"].toList().size(), 0);
    QCOMPARE(today.yesterdaysRhythm()["feeds"].toList().size(), 2);
  }

  void theSleepCardCountsFullMinutes() {
    TestClock clock("2025-03-01T12:00:20");
    TestApp app;
    SleepTimer card;
    QCOMPARE(card.card()["title"], "宝宝醒着");
    showQuickDiaperSheet();
    QVERIFY(!card.busy());  // nothing is being saved yet
    // Awake since 11:00:50, so at 12:00:20 just 59 minutes are full; the hour is reached at
    // 12:00:50.
    sleepFrom("2025-03-01T09:00", "2025-03-01T11:00:50");
    QTRY_COMPARE(card.card()["title"], "已清醒 · 59 分钟");
    QCOMPARE(card.card()["caption"], "醒于 11:00");
    QTest::qWait(1);
    clock.pass(30s);  // the sixtieth minute is full, wherever the page is in its own
    QCOMPARE(card.card()["title"], "已清醒 · 1 小时 0 分钟");

    clock.pass(7s);
    // Tapped at 12:00:57, the sleep counts from the full minute 12:00. One minute is therefore
    // shown at 12:01:00, and a millisecond earlier still none.
    card.toggle();
    card.toggle();  // a double tap is one
    QVERIFY(card.asleep() && card.busy());
    QTest::qWait(1);
    QSignalSpy changes(&card, &SleepTimer::changed);
    clock.pass(2s + 999ms);
    const auto early = card.card()["title"];
    clock.pass(1ms);
    QVERIFY(early == "正在睡 · 0 分钟" && !changes.isEmpty());
    QCOMPARE(card.card()["title"], "正在睡 · 1 分钟");
    card.toggle();
    QVERIFY(!card.asleep());
    QCOMPARE(card.card()["title"], "已清醒 · 0 分钟");

    // One minute short of 18 hours the time is still told in full; at 18 hours the caption speaks
    // of a nap.
    clock.pass(18h - 1min);
    QCOMPARE(card.card()["title"], "已清醒 · 17 小时 59 分钟");
    clock.pass(1min);
    QCOMPARE(card.card()["caption"], "准备小睡");
  }

  void theDayStripGoesByTheClocksReading() {
    TestClock clock("2025-03-31T07:30", "Europe/Berlin");  // on the 30th, 02:00 was 03:00
    TestApp app;
    ParentingTodayScreenState today;
    // On the 30th this reaches from 00:00 to 04:00 by the clock, 240 minutes of the strip, though
    // an hour was skipped. The strip goes by readings, while the label tells the 3 hours that
    // passed.
    sleepFrom("2025-03-29T23:00", "2025-03-30T04:00");
    // Still running, so it fills yesterday from 22:00 on and today up to 07:30, which is minute
    // 450.
    sleepFrom("2025-03-30T22:00");
    QCOMPARE(minutesOf(today.yesterdaysRhythm()["spans"]), QStringList({"1320-1440", "0-240"}));
    QCOMPARE(minutesOf(today.rhythm()["spans"]), QStringList({"0-450"}));
    QCOMPARE(textsOf(today.rhythm()["events"].toList(), "label"), QStringList({"00:00 → 正在睡眠"}));
    QCOMPARE(textsOf(today.yesterdaysRhythm()["events"].toList(), "label")[1], "00:00–04:00 · 睡眠 3 小时");
    QCOMPARE(today.sleep(), "7.5 小时");

    // Ends the running sleep first, or it would reach over all the months up to October.
    holderOf(careTapsProvider).toggleSleep();
    clock.jumpTo("2025-10-26T12:00");  // 03:00 was 02:00 again
    clock.pass(1min);
    // By the clock this goes from 02:50 to 02:10, as the hour is repeated. A span may not end
    // before it starts, so it shrinks to a point at minute 170.
    sleepFrom("2025-10-26T00:50:00Z", "2025-10-26T01:10:00Z");
    QCOMPARE(minutesOf(today.rhythm()["spans"]).last(), "170-170");
  }

  void oneTapIsOneRecord() {
    TestClock clock("2025-03-02T10:00");
    TestWindow window("TandriPage { property var screen }", {1300, 900});
    feed("2025-03-01T21:40", FeedingType::formula, 120);
    auto state = std::make_unique<ParentingTodayScreenState>();
    auto& today = *state;
    window.app.navigator.push(std::move(state));
    // Lets the time run out in which a second tap is ignored, and lets the window take up the
    // change.
    const auto nextTap = [&] {
      clock.pass(1s);
      QTest::qWait(20);
    };
    // Repeats the feeding of the day before as one of today, which can then be taken back.
    window.doubleClick("再记一次上次喂养 一键记下");
    QCOMPARE(today.feedings(), 1);
    nextTap();
    window.click("撤销");
    QCOMPARE(today.feedings(), 0);

    nextTap();
    window.click("睡着了");
    QVERIFY(read(parentingDataProvider).value->activeSleep());
    nextTap();
    QVERIFY(window.button("醒了"));
    window.click("正在睡 · 0 分钟");  // the card itself
    QCOMPARE(window.routes(), 4u);
    window.back();
    // Each of these opens one route over the three below. The loop waits until the last one is
    // gone before it clicks again.
    for (const char* way : {"今日喂养 0 次", "大小便", "日常护理", "正在睡眠"}) {
      QTRY_COMPARE(window.routes(), 3u);
      nextTap();
      window.click(way);
      QCOMPARE(window.routes(), 4u);
      window.app.navigator.back();
    }
  }

  void whatIsGoneIsSaid() {
    TestApp app;
    ParentingTodayScreenState today;
    const auto& routes = app.navigator.routes();
    app.navigator.push(std::make_unique<ScreenState>());
    const qint64 id = feed("2025-03-01T21:40");
    today.openRecord(int(ParentingKind::feeding), id);
    QCOMPARE(routes.size(), 2u);
    // Gives the answer of an editor without a change to the record; the message follows from the
    // answer alone.
    routes.back()->close(
        QVariant::fromValue(ParentingEditorResult{.kind = ParentingKind::feeding, .time = Instant::now()}));
    QTRY_COMPARE(app.navigator.snackBars()->text(), "已保存喂养记录");
    holderOf(parentingDataProvider).remove(ParentingKind::feeding, id);
    // For a removed record a message is shown and no editor opened.
    today.openRecord(int(ParentingKind::feeding), id);
    QCOMPARE(app.navigator.snackBars()->text(), "记录已变化，请刷新后重试。");
    QCOMPARE(routes.size(), 1u);
  }

  void theBirthDateIsAskedFor() {
    TestApp app;
    ParentingTodayScreenState today;
    app.navigator.push(std::make_unique<ScreenState>());
    // The dialog's answer is the date it is closed with, stored as midnight of that day without a
    // zone.
    today.askBirthDate();
    app.navigator.routes().back()->close(QDate(2024, 2, 29));
    QTRY_VERIFY(today.hasBirthDate());
    QCOMPARE(Preferences::instance().string("baby_birth_date"), "2024-02-29T00:00:00.000");
  }

  void aMilestoneGoesToTheMemoriesOnceTheAccountWasChecked() {
    CloudService service;
    CloudProgram program(service);
    Preferences::instance().save("baby_birth_date", "2024-11-22");  // a hundred days ago
    program.settle();
    ParentingTodayScreenState today;
    // Holds back the answer about the account, so the first attempt falls in the time of checking.
    // It is met with a message and the tab stays; the same call makes a draft once the answer is
    // there.
    service.next("GET /v1/me").delay(10s);
    holderOf(cloudAccountProvider).verify();
    today.keepCelebration();
    QCOMPARE(program.app.navigator.snackBars()->text(), "暂时无法打开草稿，请重试");
    QVERIFY(!read(shellTabProvider));
    program.clock.pass(10s);
    program.settle();
    today.keepCelebration();
    QCOMPARE(read(cloudWorkspaceProvider)->drafts().size(), 1);
    holderOf(cloudAccountProvider).logout();
    program.settle();
    today.keepCelebration();
    QCOMPARE(read(shellTabProvider), 2);
  }

  void aLongMilestoneBeginsTheTextOfItsMemory() {
    TestApp app;
    ParentingTodayScreenState today;
    app.navigator.push(std::make_unique<ScreenState>());
    // A title of 60 characters fits the milestone field and leaves the note's 5 as text. One of 61
    // goes into the text whole: 61, one character between and 5 make 67.
    for (const auto& [length, milestone, text] : {std::tuple(60, 60, 5), {61, 0, 67}}) {
      const BabyDailyRecord moment{.recordTime = at("2025-03-01T21:40"),
                                   .kind = ParentingKind::milestone,
                                   .title = QString(length, 'm'),
                                   .note = "smile"};
      today.writeMilestoneToJournal(
          holderOf(parentingDataProvider).save(ParentingKind::milestone, moment.toMap()));
      QTRY_COMPARE(app.navigator.routes().size(), 2u);
      auto* const editor = app.navigator.routes().back()->screen();
      QCOMPARE(editor->property("milestone").toString().size(), milestone);
      QCOMPARE(editor->property("length"), QString("%1/5000").arg(text));
      app.navigator.routes().back()->close();
      QTRY_COMPARE(app.navigator.routes().size(), 1u);
    }
  }

  void aPageThatNothingOpensIsSaid() {
    TestApp app;
    ParentingTodayScreenState today;
    // With no program to be found the source cannot be opened. PATH is put back at the end because
    // it belongs to the whole process and so to later tests.
    const QByteArray path = qgetenv("PATH");
    qputenv("PATH", "/nowhere");
    today.openPlaySource();
    QTRY_COMPARE(app.navigator.snackBars()->text(), "暂时无法打开参考资料");
    qputenv("PATH", path);
  }
};

QTEST_MAIN(ParentingTodayScreenTest)
#include "parenting_today_screen_test.moc"
