/*
 * Drives the quick sheets for feedings and diapers, in some tests as bare state objects and in the
 * others with clicks and keys in a real window. A test sets the clock first, then builds the app
 * or window, acts, and reads the result back through the providers, the snack bar and the stack of
 * routes. The clock moves only when a test moves it, so stored times can be compared exactly. The
 * real waits have another purpose: they let the event loop build what has just been opened.
 */
#include <QtTest>

#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using namespace std::chrono_literals;
using enum FeedingType;

static ParentingNotifier& records() { return holderOf(parentingDataProvider); }
static ParentingData data() { return read(parentingDataProvider).value.value(); }
static NursingTimerNotifier& timer() { return holderOf(nursingTimerProvider); }

// Stores an earlier feeding through the same notifier that the tests read. The default time lies
// before the three o'clock at which the tests begin, so a feeding that a sheet stores afterwards
// is found at index 0.
static void feed(FeedingType type, std::optional<double> amount, const char* time = "2025-03-01T00:15") {
  const BabyFeedingRecord feeding{.feedTime = Instant::parse(time).value(), .type = type, .amountMl = amount};
  records().save(ParentingKind::feeding, feeding.toMap());
}

// Three in the morning, in a window as wide as a hand.
struct Night : TestWindow {
  explicit Night(TestClock& c)
      : TestWindow("TandriPage { required property var screen }", {360, 640}), clock(c) {}

  // Shows a sheet and returns its screen, or null if the top route holds another type. The second
  // on the clock must pass because a sheet ignores Return right after it has opened, as
  // theKeyboardAloneDoes shows.
  template<class Sheet>
  Sheet* open(const std::function<void()>& show) {
    show();
    clock.pass(1s);
    QTest::qWait(20);
    return qobject_cast<Sheet*>(app.navigator.routes().back()->screen());
  }
  QuickFeedingSheetState* feeding(bool breast = false) {
    return open<QuickFeedingSheetState>([=] { showQuickFeedingSheet(breast); });
  }
  QuickDiaperSheetState* diaper() { return open<QuickDiaperSheetState>(showQuickDiaperSheet); }
  QString message() { return app.navigator.snackBars()->text(); }

  // A reference, so the clock must be declared before the window and outlive it.
  TestClock& clock;
};

class QuickSheetsTest : public QObject {
  Q_OBJECT

 private slots:
  void itOpensWithWhatIsLikely_data() {
    QTest::addColumn<int>("last");  // -1: none yet
    QTest::addColumn<double>("amount");
    QTest::addColumn<int>("tab");
    QTest::addColumn<int>("type");
    QTest::addColumn<int>("proposed");
    QTest::newRow("nothing yet") << -1 << 0. << 0 << int(expressedMilk) << 120;
    // A breast feeding moves the sheet to tab 1, while the bottle side still proposes what it does
    // without a record.
    QTest::newRow("at the breast") << int(breastRight) << 0. << 1 << int(expressedMilk) << 120;
    // This row and the next two show that the proposal is a whole number kept within limits: 450
    // becomes 400, 4.5 becomes 10, and 62.5 is rounded up to 63.
    QTest::newRow("a lot of formula") << int(formula) << 450. << 0 << int(formula) << 400;
    QTest::newRow("a sip") << int(bottle) << 4.5 << 0 << int(bottle) << 10;
    QTest::newRow("half a millilitre") << int(water) << 62.5 << 0 << int(water) << 63;
  }
  void itOpensWithWhatIsLikely() {
    QFETCH(const int, last);
    QFETCH(const double, amount);
    const TestClock clock("2025-03-01T03:00");
    const TestApp app;
    if (last >= 0) feed(FeedingType(last), amount);
    const QuickFeedingSheetState sheet;
    QTEST(sheet.tab(), "tab");
    QTEST(sheet.property("type").toInt(), "type");
    QTEST(sheet.property("amount").toInt(), "proposed");
    // Asking for the breast wins over the last record, also in the rows where that was a bottle.
    QCOMPARE(QuickFeedingSheetState(true).tab(), 1);
  }

  void twoTapsStoreAFeedingOnce() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    feed(formula, 90);
    const size_t before = night.routes();
    night.feeding();
    night.doubleClick("一键记下 90 ml");
    // The sheet has closed itself, and the second click has neither closed the page below nor
    // opened anything.
    QCOMPARE(night.routes(), before);
    QCOMPARE(data().feedings.size(), 2);
    // The clock moved on by a second after the sheet was shown, so this is the moment of the tap
    // and not that of opening.
    QCOMPARE(data().feedings[0]->feedTime, Instant::now());
    QCOMPARE(data().feedings[0]->amountMl, 90);
    QCOMPARE(night.message(), "已记录配方奶 90 ml");
    clock.pass(1s);
    night.click("撤销");
    QCOMPARE(data().feedings.size(), 1);
  }

  void theKeyboardAloneDoes() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    // Not through night.feeding(), which would let the second pass in which Return must still be
    // ignored.
    showQuickFeedingSheet();
    QTest::qWait(20);
    night.press(Qt::Key_Return);  // a second one, from whoever has opened it with Enter
    QVERIFY(data().feedings.isEmpty());
    clock.pass(1s);
    night.press(Qt::Key_Return);
    QCOMPARE(data().feedings.size(), 1);

    clock.pass(1s);
    night.diaper();
    // Right, right and left again end one step from the start, on the stool. Return does not store
    // it yet but leaves the sheet open with its button, and Escape then drops it.
    for (const auto key : {Qt::Key_Right, Qt::Key_Right, Qt::Key_Left, Qt::Key_Return}) night.press(key);
    QVERIFY(night.button("一键记下大便"));
    night.press(Qt::Key_Escape);
    clock.pass(1s);
    night.diaper();
    night.press(Qt::Key_Return);
    QCOMPARE(data().diapers.size(), 1);
    QCOMPARE(data().diapers[0]->type, DiaperType::pee);

    clock.pass(1s);
    night.feeding(true);
    // The left side is chosen at first, so one step makes Return start the timer on the right.
    night.press(Qt::Key_Right);
    night.press(Qt::Key_Return);
    QCOMPARE(timer().value().activeSide, breastRight);
  }

  void aStoolIsDescribedFirst() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    night.diaper();
    night.click("15分钟前");
    // Tapping a stool, even twice, stores nothing, because its color and texture may still be
    // chosen. A pee needs no more and is stored by the first tap, as the end of this test shows.
    night.doubleClick("大便");
    QVERIFY(data().diapers.isEmpty());
    clock.pass(1s);
    night.click("大小便");
    clock.pass(1s);
    night.click("绿色");
    night.doubleClick("一键记下大小便");
    const auto saved = data().diapers;
    QCOMPARE(saved.size(), 1);
    QCOMPARE(saved[0]->type, DiaperType::both);
    // The clock has moved on by two seconds since the chip was clicked, so the 15 minutes are
    // counted back from the moment of storing.
    QCOMPARE(saved[0]->recordTime, Instant::now() - 15min);
    QCOMPARE(saved[0]->stoolColor, "绿色");
    // No texture was clicked, so this is the one the sheet starts with.
    QCOMPARE(saved[0]->stoolTexture, "软便");
    QCOMPARE(night.message(), "已记录大小便 · 02:45");

    clock.pass(1s);
    night.diaper();
    night.doubleClick("小便");
    QCOMPARE(data().diapers.size(), 2);
    QVERIFY(!data().diapers[0]->stoolColor);
  }

  void aTimeChosenForABottleIsSeenBeforeABreastFeedingIsNotedWithIt() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    night.feeding();
    night.click("15分钟前");
    night.click("亲喂左右计时");
    // The time can still be changed on the breast tab, and the later choice replaces the 15
    // minutes.
    night.click("30分钟前");
    clock.pass(1s);
    QTest::qWait(20);
    night.click("10 分钟");
    QCOMPARE(data().feedings[0]->feedTime.toString("HH:mm"), "02:30");
  }

  void theEditorKnowsTheChosenTimeAndSaysWhatItStored() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    night.diaper();
    night.click("15分钟前");
    night.click("更多选项");
    QTRY_VERIFY(night.button("保存记录"));
    night.click("保存记录");
    QTRY_COMPARE(night.message(), "已保存大小便记录");
    QCOMPARE(data().diapers[0]->recordTime.toString("HH:mm"), "02:45");
  }

  void theEditorGoesOnWithWhatWasChosen() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    // Waits for the editor to appear and then to go, so that the next sheet is not opened while
    // the editor still covers the page.
    const auto goOn = [&] {
      night.click("更多选项");
      QTRY_VERIFY(night.button("保存记录"));
      night.click("保存记录");
      QTRY_VERIFY(!night.button("保存记录"));
    };
    night.feeding();
    night.click("配方奶");
    night.click("180 ml");
    goOn();
    QVERIFY(data().feedings[0]->type == formula && data().feedings[0]->amountMl == 180);
    night.diaper();
    night.click("大便");
    night.click("绿色");
    goOn();
    QVERIFY(data().diapers[0]->type == DiaperType::poop && data().diapers[0]->stoolColor == "绿色");
  }

  void aDiscardedTimerComesBackInTheOpenSheet() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    night.feeding(true);
    // The second click must not pause or end the timer that the first has started.
    night.doubleClick("左侧亲喂");
    clock.pass(10min);
    night.click("放弃计时");
    QVERIFY(!timer().value().hasSession());
    clock.pass(1s);
    QTest::qWait(20);
    night.click("撤销");
    QVERIFY(timer().value().running());
    clock.pass(1s);
    QTest::qWait(20);
    night.click("完成并保存亲喂");
    // The timer kept its start while it was discarded, and the two seconds spent on the undo do
    // not make another minute.
    QCOMPARE(data().feedings[0]->durationMinutes, 10);
    QCOMPARE(night.message(), "已保存亲喂左侧 · 10 分钟");
  }

  void whatIsNotStoredStaysInTheSheet() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    QVERIFY(data().feedings.isEmpty());
    auto* const sheet = night.feeding();
    // Without a record the sheet proposes 120, hence the 130 on the button below.
    night.click("+10");
    // With its table renamed the insert must fail, while the database stays open.
    AppDatabase::instance().execute("ALTER TABLE baby_feeding_record RENAME TO away");
    night.click("一键记下 130 ml");
    QCOMPARE(sheet->property("refusal"), "保存失败，请稍后重试");
    QVERIFY(night.message().isEmpty());
    AppDatabase::instance().execute("ALTER TABLE away RENAME TO baby_feeding_record");
    clock.pass(1s);
    QTest::qWait(20);
    // The button still says 130 ml, so the refusal has lost nothing. The single record shows that
    // the failed try left none behind.
    night.click("一键记下 130 ml");
    QCOMPARE(data().feedings.size(), 1);
  }

  void itStaysWhenTheDialogAboveItIsPulled() {
    TestClock clock("2025-03-01T03:00");
    Night night(clock);
    auto* const sheet = night.feeding();
    // With -1 the sheet asks for a time of day in a dialog, which becomes the top route.
    sheet->chooseTime(-1);
    QTest::qWait(20);
    const size_t before = night.routes();
    night.swipe({180, 260}, {0, 250});  // by its title
    QTest::qWait(20);
    QCOMPARE(night.routes(), before);
  }

  void theTimeIsThatOfTheClock_data() {
    QTest::addColumn<QTime>("picked");
    QTest::addColumn<QString>("time");
    QTest::newRow("today") << QTime(7, 50) << "2025-03-30T07:50:00.000";
    QTest::newRow("now") << QTime(8, 0) << "2025-03-30T08:00:00.000";
    // 23:50 is later than 08:00, so it means the day before. That day still has winter time: going
    // back 24 hours from 23:50 summer time would give 22:50.
    QTest::newRow("yesterday") << QTime(23, 50) << "2025-03-29T23:50:00.000";
  }
  void theTimeIsThatOfTheClock() {
    QFETCH(const QTime, picked);
    const TestClock clock("2025-03-30T08:00", "Europe/Berlin");  // the day has 23 hours
    const TestApp app;
    QuickFeedingSheetState sheet;
    sheet.chooseTime(-1);
    // Stands in for the user: the dialog is closed with the picked time as its result, which
    // reaches the sheet through the event loop.
    Navigator::instance().routes().back()->close(picked);
    QTRY_COMPARE(sheet.time(), -1);
    QCOMPARE(sheet.times().back().toMap()["label"], picked.toString("HH:mm"));
    sheet.saveBottle();
    QTEST(data().feedings[0]->feedTime.toString(), "time");
  }
};

QTEST_MAIN(QuickSheetsTest)
#include "quick_sheets_test.moc"
