#include <QQuickView>
#include <QtTest>

#include "core/db/database.h"
#include "core/theme/kindova_theme.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/pregnancy/screens/movement_alert_screen_state.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using namespace std::chrono_literals;

// The only session, as the file has it.
static KickSession stored() {
  Statement row(AppDatabase::instance(), "SELECT * FROM session");
  return row.next() ? KickSession::fromMap(row) : KickSession{.kickCount = -1};
}

// From now on nothing can be written, until a fix.
static void breakFile() {
  AppDatabase::instance().execute(
      "CREATE TRIGGER broken_update BEFORE UPDATE ON session "
      "BEGIN SELECT RAISE(ABORT, 'disk full'); END;"
      "CREATE TRIGGER broken_insert BEFORE INSERT ON session "
      "BEGIN SELECT RAISE(ABORT, 'disk full'); END");
}
static void mendFile() {
  AppDatabase::instance().execute("DROP TRIGGER broken_update; DROP TRIGGER broken_insert");
}

class CountingScreenTest : public QObject {
  Q_OBJECT

  static CountingScreenState* open(const TestApp& app, const QString& mode) {
    openCounting(mode);
    return qobject_cast<CountingScreenState*>(app.navigator.routes().back()->screen());
  }
  static void count(TestClock& clock, CountingScreenState& page, int kicks) {
    while (kicks--) {
      page.addKick();
      clock.pass(1s);
    }
  }

 private slots:
  void tenKicksEndTheCountButNotTheSession() {
    TestClock clock("2025-03-01T10:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    auto& page = *open(app, "ten");
    QCOMPARE(stored().kickCount, 0);

    page.addKick();
    QVERIFY(page.kicks() == 1 && stored().kickCount == 1);
    clock.pass(150ms);
    page.addKick();  // the same kick, and again
    clock.pass(150ms);
    page.addKick();
    QCOMPARE(stored().kickCount, 1);
    clock.pass(200ms);

    auto slowDisk = connect(&page, &ScreenState::changed, &page, [&] { clock.pass(150ms); });
    page.addKick();
    disconnect(slowDisk);
    clock.pass(100ms);
    page.addKick();  // a quarter of a second after the last: another kick
    QCOMPARE(stored().kickCount, 3);
    clock.pass(200ms);

    count(clock, page, 12);
    QVERIFY(page.kicks() == 10 && page.complete());
    const auto reached = stored().targetReachedAt;
    page.undoKick();
    QVERIFY(stored().kickCount == 9 && !stored().targetReachedAt && !page.complete());
    count(clock, page, 1);
    QVERIFY(stored().targetReachedAt > reached);
    page.addHiccup();
    QVERIFY(stored().hiccupCount == 1 && stored().kickCount == 10 && !stored().endTime);

    page.setProperty("note", "  ");
    page.setProperty("strength", 4);
    page.save();
    page.leave();
    QCOMPARE(app.navigator.routes().size(), 1u);
    QVERIFY(stored().endTime && !stored().note && stored().kickStrength == 4);
    QCOMPARE(read(sessionsProvider).value->first()->kickCount, 10);
  }

  void twelveHoursEndByThemselves() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    auto& page = *open(app, "twelve");
    count(clock, page, 12);
    const auto reached = stored().targetReachedAt;
    page.undoKick();
    QVERIFY(stored().kickCount == 11 && stored().targetReachedAt == reached);
    clock.pass(2h + 4min);
    QCOMPARE(page.time(), "02:04 / 12:00");
    QVERIFY(!page.asksForCare());
    clock.jumpTo("2025-03-01T19:59:58");
    clock.pass(1s);
    QVERIFY(!stored().endTime);
    clock.pass(1s);
    QCOMPARE(stored().endTime, Instant::parse("2025-03-01T20:00"));
    QCOMPARE(app.navigator.routes().size(), 1u);
  }

  void closingTheProgramEndsTheSession() {
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    open(app, "ten")->setProperty("note", "asleep");
    QMetaObject::invokeMethod(qApp, "aboutToQuit");
    QVERIFY(stored().endTime && stored().note == "asleep");
  }

  void aLongCountAsksForCare() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    CountingScreenState page("ten");
    clock.jumpTo("2025-03-01T09:29:59");
    QVERIFY(!page.asksForCare());
    clock.pass(1s);
    QCOMPARE(page.careTitle(), "已观察一段时间");
    QVERIFY(page.asksForCare() && !page.pastTwoHours());
    clock.jumpTo("2025-03-01T10:05:03");
    QCOMPARE(page.careTitle(), "已观察 02:05，还未到 10 次");
    QCOMPARE(page.time(), "125:03");
    count(clock, page, 10);
    QVERIFY(!page.asksForCare());
  }

  void whatCannotBeStoredIsSaidAndKeepsNobodyHere() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    const auto said = [&] {
      const QString text = app.navigator.snackBars()->text();
      app.navigator.snackBars()->clear();
      return text == "保存失败，请稍后重试";
    };
    breakFile();
    auto& page = *open(app, "twelve");
    QVERIFY(said() && !page.running());
    page.addKick();
    QVERIFY(said() && page.kicks() == 0);
    mendFile();
    page.addKick();  // a kick that was refused is no bounce
    QVERIFY(page.kicks() == 1 && stored().kickCount == 1);

    breakFile();
    clock.pass(1s);
    page.addKick();
    QVERIFY(said() && page.kicks() == 1);
    clock.jumpTo("2025-03-01T21:00");
    clock.pass(1s);
    QVERIFY(said());
    clock.pass(5s);
    QVERIFY(!said());  // the limit tries once
    page.save();
    page.save();
    QVERIFY(said() && app.navigator.routes().size() == 2);
    page.leave();
    QVERIFY(said() && app.navigator.routes().size() == 2);
    page.leave();
    QCOMPARE(app.navigator.routes().size(), 1u);
  }

  void aUserCountsWithMouseAndKeys() {
    TestClock clock("2025-03-01T08:00");
    KindovaTheme::instance().duration = 0;
    TestApp app;
    app.navigator.push(std::make_unique<MovementAlertScreenState>());
    QQuickView view;
    view.engine()->addImportPath("qrc:/");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
    view.resize(1100, 760);
    view.show();
    QVERIFY(QTest::qWaitForWindowActive(&view));
    auto& page = *open(app, "ten");
    QTest::qWait(50);
    const auto* count =
        TestWindow::find(view.contentItem(), [](QQuickItem* item) { return item->property("text") == "0"; });
    QVERIFY2(count && count->mapToScene({0, 0}).y() > 56, "the count must be seen at once");
    QTest::keyClick(&view, Qt::Key_Space);
    clock.pass(300ms);
    QTest::keyClick(&view, Qt::Key_Return);
    clock.pass(300ms);
    QCOMPARE(page.kicks(), 2);

    auto* button = TestWindow::find(view.contentItem(),
                                    [](QQuickItem* item) { return item->property("text") == "记录胎动"; });
    const QPoint middle = button->mapToScene({84, 84}).toPoint();
    for (int kick = 3; kick <= 8; ++kick) {  // also as fast as double clicks
      QTest::mouseClick(&view, Qt::LeftButton, {}, middle, 1);
      QCOMPARE(page.kicks(), kick);
      clock.pass(201ms);
    }
    QTest::mousePress(&view, Qt::LeftButton, {}, middle);  // the hand slips
    for (int way = 4; way <= 40; way += 4) QTest::mouseMove(&view, middle - QPoint(0, way));
    QTest::mouseRelease(&view, Qt::LeftButton, {}, middle - QPoint(0, 40));
    QCOMPARE(page.kicks(), 9);

    auto* note = TestWindow::find(view.contentItem(),
                                  [](QQuickItem* item) { return item->inherits("QQuickTextEdit"); });
    note->forceActiveFocus();
    for (const char letter : {'a', 'b', 'c'}) {
      QTest::keyClick(&view, letter);
      clock.pass(1s);
      QVERIFY(note->hasActiveFocus());
    }
    QTest::keyClick(&view, Qt::Key_Left, Qt::AltModifier);
    QCOMPARE(app.navigator.routes().size(), 1u);
    QVERIFY(stored().note == "abc" && stored().kickCount == 9 && stored().endTime);
  }
};

QTEST_MAIN(CountingScreenTest)
#include "counting_screen_test.moc"
