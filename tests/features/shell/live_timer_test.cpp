/*
 * Plays the nursing and sleep timers, and the messages about them, through the whole program.
 * Records and timers are set up in the providers, start() opens the shell on a tab, and clicks,
 * touches and keys are then judged by the texts on screen and by the records saved. Where a test
 * depends on time, it makes a TestClock before the Program and moves it by hand, so that hours
 * pass at once.
 */
#include <QtTest>

#include "core/runtime/preferences.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/shell/screens/tandri_shell_state.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using namespace std::chrono_literals;
using enum FeedingType;

static ParentingData data() { return read(parentingDataProvider).value.value(); }

// No end time is given, so the record counts as the active sleep. The returned id later tells a
// resumed record from a new one.
static qint64 fallAsleep(const char* start) {
  const BabySleepRecord sleep{.startTime = Instant::parse(start).value(), .note = "小睡"};
  return holderOf(parentingDataProvider).save(ParentingKind::sleep, sleep.toMap());
}

// The clock moves first, and the event loop then runs for 20 real milliseconds; without that the
// texts would still show the old time.
static void pass(TestClock& clock, std::chrono::milliseconds time) {
  clock.pass(time);
  QTest::qWait(20);  // the page learns of it
}

// The whole program in the parenting stage, at ten in the morning.
struct Program : TestWindow {
  Program() : TestWindow("Item { required property var screen }") {}

  // Mode and stage are saved before the gate is made, because without them it would lead to the
  // first choices and not to the tabs. The tab is asked for last, when there is a shell to take
  // the request.
  void start(int tab) {
    holderOf(appModeProvider).save(AppMode{});
    holderOf(careStageProvider).save(CareStage::parenting);
    auto gate = std::make_unique<AppModeGateState>();
    gate->inner();  // the shell listens from now on
    app.navigator.push(std::move(gate));
    shellTabProvider.set(tab);
    QTest::qWait(20);
  }

  bool shows(const QString& text) {
    QTest::qWait(20);
    return find(view.contentItem(), [&](QQuickItem* item) { return item->property("text") == text; });
  }
};

class LiveTimerTest : public QObject {
  Q_OBJECT

 private slots:
  void aNursingFromYesterdayIsFinishedOnceAndTakenBack() {
    TestClock clock("2025-03-01T10:00");
    Program program;
    // The left side has run from 22:00 to 10:00, which is 43200 s; with the 63 s of the right side
    // that makes 43263 s, or 721:03.
    QVERIFY(Preferences::instance().set(
        "tandri_nursing_timer_v1",
        R"({"active_side":"breast_left","segment_started_at":"2025-02-28T22:00:00.000",)"
        R"("session_started_at":"2025-02-28T21:50:00.000","left_sec":0,"right_sec":63,"last_side":"breast_left"})"));
    program.start(0);
    QVERIFY(program.shows("亲喂左侧") && program.shows("· 721:03"));
    pass(clock, 1s);
    QVERIFY(program.shows("亲喂左侧") && program.shows("· 721:04"));

    const BabyFeedingRecord later{.feedTime = Instant::now(), .createdAt = Instant::now()};
    const qint64 other = holderOf(parentingDataProvider).save(ParentingKind::feeding, later.toMap());
    // One feeding from the timer and the other one above make 2; a second click that counted would
    // make 3.
    program.doubleClick("完成");
    QCOMPARE(data().feedings.size(), 2);
    QVERIFY(program.shows("已保存亲喂左侧 · 721 分钟"));
    QVERIFY(!program.button("完成"));

    // The undone timer goes on as if it had never stopped: 43263 s and twice 1 s give 721:05.
    pass(clock, 1s);
    program.doubleClick("撤销");
    QCOMPARE(data().feedings.size(), 1);
    QCOMPARE(data().feedings[0]->id, other);
    QVERIFY(program.shows("亲喂左侧") && program.shows("· 721:05"));
  }

  void aDoubleClickCountsOnce() {
    TestClock clock("2025-03-01T10:00");
    Program program;
    holderOf(nursingTimerProvider).toggleSide(breastLeft);
    program.start(3);
    // Two switches would end on the left side again, so the right side proves that there was one.
    program.doubleClick("换侧");
    QVERIFY(program.shows("亲喂右侧") && program.shows("· 00:00"));
    pass(clock, 59s);
    // Toggling the side that is running pauses the timer, so the hour after it adds nothing to the
    // 59 s.
    holderOf(nursingTimerProvider).toggleSide(breastRight);
    pass(clock, 1h);
    QVERIFY(program.shows("亲喂已暂停") && program.shows("· 00:59"));
    program.click("换侧");
    QVERIFY(program.shows("亲喂左侧") && program.shows("· 00:59"));

    pass(clock, 1s);
    const size_t before = program.routes();
    program.doubleClick("亲喂左侧");
    QCOMPARE(program.routes(), before + 1);  // the sheet stays open
  }

  void aDoubleTapDoesNotReachThePageBelow() {
    TestClock clock("2025-03-01T10:00");
    Program program;
    program.start(0);
    showQuickFeedingSheet();
    pass(clock, 1s);
    auto* const button = program.button("一键记下 120 ml");
    // Taken once, before the first tap: the sheet may be gone by the second, which then falls on
    // whatever lies at this point.
    const QPoint place = button->mapToScene({button->width() / 2, button->height() / 2}).toPoint();
    for (int tap = 0; tap < 2; ++tap) {
      program.touch().press(0, place);
      program.touch().release(0, place);
      QTest::qWait(20);
    }
    QCOMPARE(data().feedings.size(), 1);
    QVERIFY(program.shows("已记录瓶喂母乳 120 ml"));
    QVERIFY(program.button("今天")->property("selected").toBool());  // not the tab under the sheet
  }

  void aSleepIsEndedOnItsOwnAndResumed() {
    TestClock clock("2025-03-01T10:00");
    Program program;
    const qint64 id = fallAsleep("2025-03-01T07:55");
    holderOf(nursingTimerProvider).toggleSide(breastLeft);
    program.start(1);
    QVERIFY(!program.button("醒了"));
    program.doubleClick("完成");  // the sleep takes its place
    QVERIFY(program.button("醒了") && data().activeSleep());

    pass(clock, 1min);
    // From 07:55 to 10:01 is 2 hours 6 minutes. The undo has to reopen the same record with its id
    // and note, so that at 10:02:01 it reads 2 hours 7 minutes.
    program.doubleClick("醒了");
    QVERIFY(!data().activeSleep() && program.shows("已记录醒来 · 睡了 2 小时 6 分钟"));
    pass(clock, 1s);
    program.press(Qt::Key_Z, Qt::ControlModifier);
    QCOMPARE(data().activeSleep()->id, id);
    QCOMPARE(data().activeSleep()->note, "小睡");

    pass(clock, 1min);
    program.click("正在睡 · 2 小时 7 分钟");
    QTRY_VERIFY(program.shows("入睡 03/01 07:55"));  // the first tab has a card for it
  }

  void ofTwoMessagesTheNewerIsSeen() {
    Program program;
    program.start(0);
    auto* gate = qobject_cast<AppModeGateState*>(program.app.navigator.routes().back()->screen());
    auto* ofTab = qobject_cast<TandriShellState*>(gate->inner())->page(0)->snackBars();
    auto* ofAll = program.app.navigator.snackBars();
    // Gives the texts that can really be seen. A covered message may still be in the item tree, so
    // the opacities up to the root are multiplied, and one transparent parent makes the result 0.
    const auto seen = [&] {
      QStringList texts;
      for (const QString text : {"one", "two", "three", "four", "five"}) {
        const auto* item = TestWindow::find(
            program.view.contentItem(), [&](QQuickItem* shown) { return shown->property("text") == text; });
        qreal opacity = item ? 1 : 0;
        for (; item; item = item->parentItem()) opacity *= item->opacity();
        if (opacity > 0) texts += text;
      }
      return texts;
    };
    ofTab->show("one");
    QTRY_COMPARE(seen(), QStringList("one"));
    ofAll->show("two");
    QTRY_COMPARE(seen(), QStringList("two"));
    ofTab->showAtOnce("three");
    QTRY_COMPARE(seen(), QStringList("three"));

    ofTab->show("four");  // has to wait
    // While this bar has a message, the waiting "four" must not come up, even when the tab's own
    // bar is hidden; it is seen only after the last hide().
    ofAll->showWithPill("two", "undo", [] {});
    QTRY_COMPARE(seen(), QStringList("two"));
    ofTab->hide();  // the time of "three" is over
    QVERIFY(ofAll->shown());
    ofAll->showWithPill("five", "undo", [] {});
    QTRY_COMPARE(seen(), QStringList("five"));
    ofAll->hide();
    QTRY_COMPARE(seen(), QStringList("four"));
  }

  void whatCannotBeSavedIsSaid() {
    TestClock clock("2025-03-01T10:00");
    Program program;
    fallAsleep("2025-03-01T09:00");
    program.start(4);
    // Waking at 08:00 would end the sleep before its start at 09:00, so it is refused with a
    // message and the sleep stays open.
    clock.jumpTo("2025-03-01T08:00");
    program.click("醒了");
    QVERIFY(program.shows("请核对入睡和醒来时间") && data().activeSleep());
  }

  void inPregnancyNothingIsShown() {
    TestClock clock("2025-03-01T10:00");
    Program program;
    holderOf(nursingTimerProvider).toggleSide(breastLeft);
    program.start(1);
    // Checked first, as its absence after the change of stage would otherwise prove nothing.
    QVERIFY(program.button("完成"));
    holderOf(careStageProvider).save(CareStage::pregnancy);
    QTRY_VERIFY(!program.button("完成"));
  }
};

// The Q_OBJECT class is declared in a source file, so its .moc file has to be included after it,
// or the meta-object code would be missing.
QTEST_MAIN(LiveTimerTest)
#include "live_timer_test.moc"
