/*
 * Checks the state behind the home page without drawing it: texts, sums and rows are read straight
 * from HomeScreenState and from the providers beneath it. Where time matters, a TestClock is made
 * before the TestApp, so that what the app reads at its start already has the pretended time.
 * Sessions go directly into the database through store(). Those written before the state is made
 * are simply found, while one stored later is followed by a refresh of sessionsProvider before the
 * state is asked again.
 */
#include "features/pregnancy/screens/home_screen_state.h"

#include <QClipboard>
#include <QtTest>

#include "core/db/database.h"
#include "core/runtime/platform_capabilities.h"
#include "core/runtime/preferences.h"
#include "features/mother/providers/hospital_contact_provider.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/widgets/hospital_contact_card.h"
#include "features/pregnancy/providers/kick_insights_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/profile/providers/due_date_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// A time left out becomes a null column, and a session with no end shows as still running (进行中).
static void store(const char* start, int kicks, const char* end = nullptr, const char* reached = nullptr,
                  std::optional<int> strength = {}) {
  const auto at = [](const char* time) { return time ? Instant::parse(time) : std::nullopt; };
  AppDatabase::insertSession({{"start_time", at(start)},
                              {"kick_count", kicks},
                              {"end_time", at(end)},
                              {"target_reached_at", at(reached)},
                              {"kick_strength", strength}});
}

class HomeScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void theDueDateSaysHowFarItIs_data() {
    QTest::addColumn<QString>("due");
    QTest::addColumn<QString>("title");
    QTest::addColumn<QString>("subtitle");
    const QString none = "听听宝宝的\n小动静";
    QTest::newRow("none") << "" << none << "填写预产期后，会显示当前孕周。";
    // The weeks are counted back from 280 days before the due date. 280 days ahead is therefore
    // week 0, day 0; with 281 the title falls back to the general one while the subtitle still
    // counts.
    QTest::newRow("first day") << "2025-12-06" << "孕 0 周 0 天" << "距离预产期还有 280 天";
    QTest::newRow("too early") << "2025-12-07" << none << "距离预产期还有 281 天";
    QTest::newRow("today") << "2025-03-01" << "孕 40 周 0 天" << "今天是预产期";
    // The upper limit is 42 weeks: 280 + 14 = 294 days still have a title, 295 no longer do.
    QTest::newRow("late") << "2025-02-15" << "孕 42 周 0 天" << "已过预产期 14 天";
    QTest::newRow("too late") << "2025-02-14" << none << "已过预产期 15 天";
  }
  void theDueDateSaysHowFarItIs() {
    QFETCH(const QString, due);
    TestClock clock("2025-03-01T10:00", "Europe/Berlin");  // the clocks change before the due date
    TestApp app;
    if (!due.isEmpty()) QVERIFY(Preferences::instance().set("due_date", due));
    HomeScreenState home;
    QTEST(home.title(), "title");
    QTEST(home.subtitle(), "subtitle");
  }

  void thePageFollowsTheClock() {
    TestClock clock("2025-03-01T17:59");
    TestApp app;
    QVERIFY(Preferences::instance().set("due_date", "2025-03-03"));
    // This end lies later than the clock. The 720 minutes come from the session's own two times,
    // not from the present.
    store("2025-03-01T09:00", 6, "2025-03-01T21:00");
    store("2025-03-01T17:00", 5);
    HomeScreenState home;
    QSignalSpy changes(&home, &ScreenState::changed);
    QCOMPARE(home.eyebrow(), "下午好，3月1日 周六");
    QVERIFY(home.kicks() == 11 && home.sessionCount() == 2 && home.latestSession() == "17:00");
    QCOMPARE(home.sessions()[0].toMap()["details"], "5 次 · 用时 进行中");
    QCOMPARE(home.sessions()[1].toMap()["details"], "6 次 · 用时 720分0秒");
    clock.pass(1min);
    // The minute leads from 17:59 to 18:00, where the greeting turns to evening. The page has to
    // announce that by itself, and just once.
    QCOMPARE(changes.size(), 1);
    QCOMPARE(home.eyebrow(), "晚上好，3月1日 周六");

    changes.clear();
    // Six hours later it is midnight: the kicks of today start again at 0, and March 3 is one day
    // away.
    clock.pass(6h);
    QTRY_VERIFY(changes.size() > 0);
    QCOMPARE(home.eyebrow(), "夜深了，3月2日 周日");
    QVERIFY(home.subtitle() == "距离预产期还有 1 天" && home.kicks() == 0);
  }

  void insightsAreThoseOfFourteenDays() {
    TestClock clock("2025-03-14T12:00");
    TestApp app;
    // One millisecond before the fourteen days, which run from March 1 to March 14. Its three
    // hours to the target would spoil the mean.
    store("2025-02-28T23:59:59.999", 10, {}, "2025-03-01T03:00", 1);
    store("2025-03-01T09:00", 10, {}, "2025-03-01T09:10:29.5", 4);
    store("2025-03-02T21:00", 10, {}, "2025-03-02T21:10:30.5", 5);
    store("2025-03-03T09:30", 10, {}, "2025-03-03T09:30");  // too short to be true
    store("2025-03-04T14:00", 3, {}, {}, 9);
    HomeScreenState home;
    // The mean of 629.5 and 630.5 seconds is 630, or 10分30秒. With the session of no length it
    // would be 420.
    QCOMPARE(home.rhythm(), "到10次约 10分30秒 · 力度 很有力");
    QVERIFY(home.activeHours() == "常见活跃时段：记录满 5 次后生成" && !home.offersReminder());
    // The active hours wait for this fifth session within the fourteen days. 9 and 21 o'clock then
    // have two starts each, 14 o'clock only one.
    store("2025-03-05T21:00", 1);
    holderOf(sessionsProvider).refresh();
    // The session of no length does count as a target reached, though its time is kept out of the
    // mean.
    QCOMPARE(read(kickInsightsProvider).value->targetCount, 3);
    QCOMPARE(home.activeHours(), "常见活跃时段：9:00-10:00、21:00-22:00");
    QVERIFY(home.offersReminder());
    // Where reminders are not available the wish ends in a message, and no preference may stay
    // behind that says the reminder is on.
    home.enablePatternReminder();
    QTRY_COMPARE(home.snackBars()->text(), PlatformCapabilities::reminderUnavailable());
    QVERIFY(!Preferences::instance().contains("pattern_enabled"));
  }

  void theLastSevenDaysAreThoseOfTheCalendar() {
    // Days have to be stepped by date: 48 hours before 00:30 on April 1 it was 23:30 on March 29,
    // so steps of 24 hours would pass over March 30.
    TestClock clock("2025-04-01T00:30", "Europe/Berlin");  // the 30th of March had 23 hours
    TestApp app;
    store("2025-03-25T23:59", 1);
    store("2025-03-26T00:00", 2);
    store("2025-03-29T23:30", 3);
    store("2025-03-30T23:30", 4);
    store("2025-03-30T00:10", 5);
    store("2025-04-01T00:10", 6);
    QList<int> counts;
    for (const auto& day : kickLast7Days(read(sessionsProvider).value.value(), read(todayProvider)))
      counts += day.count;
    // March 26 to April 1, oldest first. The kick of March 25 is out, and March 30 has 4 + 5 = 9.
    QCOMPARE(counts, QList<int>({2, 0, 0, 3, 9, 0, 6}));
  }

  void aCountStartsWithItsMode() {
    TestApp app;
    const auto& routes = app.navigator.routes();
    // A page to return to, so that one route remains when the question is closed.
    app.navigator.push(std::make_unique<ScreenState>());
    HomeScreenState home;
    home.startCounting();
    // Closed without an answer, the question must lead to no counting page. The short wait gives a
    // page opened by mistake time to appear.
    routes.back()->close();
    QTest::qWait(10);
    QCOMPARE(routes.size(), 1u);
    home.startCounting();
    routes.back()->close("twelve");
    QTRY_COMPARE(routes.size(), 2u);
    auto* page = qobject_cast<CountingScreenState*>(routes.back()->screen());
    QVERIFY(page && !page->ten());
    page->addKick();
    routes.back()->close();  // by the program: the list still learns of it
    QCOMPARE(home.kicks(), 1);
  }

  void onlyThePregnantMothersCareOfTodayCounts() {
    TestClock clock("2025-03-14T12:00");
    TestApp app;
    auto& records = holderOf(motherCareRecordsProvider);
    // Two of these are of today. The postpartum record below is of today as well, but of another
    // stage.
    for (const char* time : {"2025-03-13T23:00", "2025-03-14T08:00", "2025-03-14T09:00"})
      records.add({.recordTime = *Instant::parse(time)});
    records.add({.recordTime = Instant::now(), .stage = MotherCareStage::postpartum});
    HomeScreenState home;
    QCOMPARE(home.careCount(), 2);
  }

  void aNumberThatCannotBeDialledIsSaid() {
    TestApp app;
    HospitalContactCard card;
    QVERIFY(card.name() == "医院 / 产科" && card.phone().isEmpty());
    holderOf(hospitalContactProvider).save({"妇产医院", "+86 (21) 555-01"});
    QVERIFY(card.name() == "妇产医院" && card.phone() == "+86 (21) 555-01");
    auto* messages = app.navigator.snackBars();
    card.copy();
    // Spaces, brackets and the hyphen are dropped for the clipboard, and the leading plus is kept.
    QCOMPARE(QGuiApplication::clipboard()->text(), "+862155501");
    // Without this, a message left by copying could be taken for the one of dial().
    messages->clear();
    qputenv("PATH", "/nowhere");  // a desktop without a program for telephone links
    card.dial();
    QTRY_COMPARE(messages->text(), "无法打开拨号页，请复制号码后手动拨打");
  }
};

QTEST_MAIN(HomeScreenTest)
#include "home_screen_test.moc"
