/*
 * Drives the mother care page in two ways: through its state object alone, for counts, lists and
 * failed reads, and as a page in a real window, for clicks, keys, focus and dialogs. Records go in
 * through the shared records provider or through the page itself, and the tests read them back
 * from that provider. Failing writes are brought about by a database trigger, so the page's own
 * error handling runs. Much of the page's work finishes in the event loop, hence the short waits
 * and the QTRY checks.
 */
#include "features/mother/screens/mother_care_screen_state.h"

#include <QtTest>

#include "core/db/database.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using namespace std::chrono_literals;
using enum MotherCareStage;
using enum MotherCareType;

static void store(const char* time, MotherCareStage stage, MotherCareType type) {
  holderOf(motherCareRecordsProvider)
      .add({.recordTime = *Instant::parse(time), .stage = stage, .type = type, .createdAt = Instant::now()});
}

// The newest record comes first, which is why the tests look at first() after an entry.
static Records<MotherCareRecord> stored() { return *read(motherCareRecordsProvider).value; }

// The trigger makes SQLite abort each statement of the given kind on this table, while reading
// goes on working. Its name is fixed, so acceptWrites() must come before a second call on the same
// database.
static void refuseWrites(const char* kind) {
  AppDatabase::instance().execute(std::string("CREATE TRIGGER broken BEFORE ") + kind +
                                  " ON mother_care_record BEGIN SELECT RAISE(ABORT, 'disk full'); END");
}
static void acceptWrites() { AppDatabase::instance().execute("DROP TRIGGER broken"); }

// Clearing makes sure that the next check sees a new message and not the one already read.
static QString taken(SnackBars* bars) {
  const QString text = bars->text();
  bars->clear();
  return text;
}

// The page in a window, above another one.
struct OpenPage : TestWindow {
  // The short wait lets the pushed page be built before a test looks for its items.
  explicit OpenPage(MotherCareStage stage) : TestWindow("FocusScope { property var screen }", {1100, 1400}) {
    auto screen = std::make_unique<MotherCareScreenState>(stage, true, [this] { recoveryOpened = true; });
    app.navigator.push(std::move(screen));
    QTest::qWait(50);
  }
  bool recoveryOpened = false;

  QQuickItem* note() {
    return find(view.contentItem(), [](QQuickItem* item) { return item->inherits("QQuickTextEdit"); });
  }
  QString typed() { return note()->property("text").toString(); }
  QString said() { return taken(app.navigator.snackBars()); }

  QList<QQuickItem*> bins() {
    QList<QQuickItem*> all;
    // The predicate says no to each item, so the search doesn't stop at the first match and walks
    // through the whole tree.
    find(view.contentItem(), [&](QQuickItem* item) {
      if (item->property("tooltip") == "删除") all += item;
      return false;
    });
    return all;
  }
  // Answers the topmost route with yes, so the question must already be open when this is called.
  void agree() {
    app.navigator.routes().back()->close(true);
    QTest::qWait(20);
  }
};

class MotherCareScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void todaysCountsAreThoseOfTheStageAndTheCalendar() {
    TestClock clock("2025-03-14T23:59:30");
    TestApp app;
    store("2025-03-13T23:59:59", pregnancy, water);
    store("2025-03-14T00:00", pregnancy, water);
    store("2025-03-14T09:00", pregnancy, meal);
    store("2025-03-14T10:00", postpartum, water);
    store("2025-03-15T08:00", pregnancy, rest);  // the clock was once ahead
    MotherCareScreenState page(pregnancy, false);
    // Left out are the water one second before midnight, the one of the other stage and the rest
    // dated tomorrow.
    QVERIFY(page.waterToday() == 1 && page.mealsToday() == 1 && page.restsToday() == 0);
    page.quickAdd(int(water));
    QCOMPARE(page.waterToday(), 2);

    // Created after the quick entry, so that only the change of day can fill it.
    QSignalSpy changes(&page, &ScreenState::changed);
    clock.pass(1min);
    QTRY_VERIFY(!changes.isEmpty());
    // It is now 00:00:30 on the 15th: yesterday's entries no longer count and the rest recorded
    // ahead of time does.
    QVERIFY(page.waterToday() == 0 && page.restsToday() == 1);
  }

  void theStageDecidesWhatIsOfferedAndShown() {
    TestClock clock("2025-03-14T12:00");
    TestApp app;
    for (int minute = 0; minute < 25; ++minute) {
      clock.pass(1min);
      store(qPrintable(Instant::now().toString()), pregnancy, rest);
    }
    store("2025-03-14T12:00", postpartum, lochia);
    MotherCareScreenState page(pregnancy, false);
    const auto row = [&](int place) {
      return page.latest()->data(page.latest()->index(place), Qt::UserRole).toMap();
    };
    // 25 rests were stored from 12:01 to 12:25; the list stops at 20 and begins with the newest.
    QVERIFY(page.latest()->count() == 20 && row(0)["details"] == "03/14 12:25");
    QVERIFY(page.dailyActions().size() == 5 && page.noteTypes().size() == 5);

    // Switching the stage replaces both the list and the choices on offer, and later entries are
    // stored under the new stage.
    page.setPostpartum(true);
    QVERIFY(page.latest()->count() == 1 && row(0)["title"] == "出血观察");
    QVERIFY(page.dailyActions().size() == 6 && page.noteTypes().size() == 10);
    clock.pass(1s);
    page.addMood(page.moods()[2].toMap()["value"].toString());
    QVERIFY(stored().first()->value == "焦虑或易哭" && stored().first()->stage == postpartum);
  }

  void whatCouldNotBeReadIsReadAgain() {
    TestApp app;
    store("2025-03-14T09:00", pregnancy, meal);
    AppDatabase::close();
    // The first container has already loaded the record. A new one has to read the table, which
    // the renaming then makes impossible.
    const Container fresh;
    AppDatabase::instance().execute("ALTER TABLE mother_care_record RENAME TO unreadable");
    MotherCareScreenState page(pregnancy, true);
    QVERIFY(page.failed() && !page.loading());
    AppDatabase::instance().execute("ALTER TABLE unreadable RENAME TO mother_care_record");
    page.retry();
    QVERIFY(!page.failed());
    QTRY_COMPARE(page.latest()->count(), 1);
  }

  void tapsDuringASaveBelongToIt() {
    TestApp app;
    MotherCareScreenState page(pregnancy, true);
    page.quickAdd(int(water));
    // The first save is still under way, as the event loop has not run since, so this tap adds
    // nothing. After the wait a tap counts again.
    page.quickAdd(int(water));
    QCOMPARE(stored().size(), 1);
    QTest::qWait(10);
    page.quickAdd(int(water));
    QCOMPARE(stored().size(), 2);
  }

  void aTapOrAKeyRecords() {
    OpenPage page(postpartum);
    page.click("喝了一杯水");
    QVERIFY(stored().size() == 1 && stored().first()->type == water && stored().first()->value == "一杯水");
    QCOMPARE(page.said(), "已记录妈妈照护");
    // The clicked button has the focus, so one Tab leads to the meal button.
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Return);
    QVERIFY(stored().size() == 2 && stored().first()->type == meal);
    page.click("撑不住了");
    QVERIFY(stored().size() == 3 && stored().first()->value == "撑不住了，需要帮助");
    QTRY_COMPARE(page.bins().size(), 3);

    refuseWrites("INSERT");
    // Throws away the earlier message, so that the next one can only come from the refused entry.
    page.said();
    page.click("记录疼痛");
    QCOMPARE(page.said(), "保存失败，请稍后重试");
    QCOMPARE(stored().size(), 3);

    page.click("产后恢复与随访");
    QVERIFY(page.recoveryOpened);
    page.click("查看产后安全提示");
    // The safety tips open as a fourth route, above this page and the two below it.
    QCOMPARE(page.routes(), 4u);
  }

  void aDoubleClickRecordsOnce() {
    OpenPage page(postpartum);
    page.doubleClick("喝了一杯水");
    page.doubleClick("平稳");
    QCOMPARE(stored().size(), 2);
  }

  void aNoteIsKeptUntilItIsStored() {
    OpenPage page(pregnancy);
    page.note()->forceActiveFocus();
    // A note of blanks alone is not worth storing and only brings up the hint.
    page.press(Qt::Key_Space);
    page.click("保存妈妈记录");
    QVERIFY(page.said() == "先写一点妈妈今天的情况" && stored().isEmpty());

    page.note()->forceActiveFocus();
    for (const auto key : {Qt::Key_A, Qt::Key_Return}) page.press(key);
    // Choosing a type leaves the focus in the note: the B that follows still lands in the text.
    page.click("休息");
    page.press(Qt::Key_B);
    refuseWrites("INSERT");
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Return);
    // After a failed save the text stays as typed, with the leading blank from the first attempt.
    QVERIFY(page.said() == "保存失败，请稍后重试" && page.typed() == " a\nb");
    page.back();
    QVERIFY(page.routes() == 4 && page.button("继续编辑"));
    page.click("继续编辑");

    acceptWrites();
    QTest::qWait(10);
    // The second click finds an empty note and must neither store it again nor replace the message
    // with the hint.
    page.doubleClick("保存妈妈记录");
    QVERIFY(page.typed().isEmpty() && stored().size() == 1 && page.said() == "已记录妈妈照护");
    // The note is trimmed before it is stored: " a\nb" becomes "a\nb".
    QVERIFY(stored().first()->type == rest && stored().first()->note == "a\nb" && !stored().first()->value);
    page.back();
    QCOMPARE(page.routes(), 2u);
  }

  void aNoteIsWrittenOnAfterAQuickEntry() {
    OpenPage page(postpartum);
    page.note()->forceActiveFocus();
    page.press(Qt::Key_A);
    for (const char* entry : {"喝了一杯水", "平稳"}) {
      page.click(entry);
      // Were the focus on the button just clicked, Space would press it again. Instead the blank
      // goes into the note and no third record appears.
      page.press(Qt::Key_Space);
    }
    QVERIFY(page.typed() == "a  " && stored().size() == 2);
  }

  void wordsInTheMakingAreAskedFor() {
    OpenPage page(pregnancy);
    page.note()->forceActiveFocus();
    // The text is still being composed by the input method and not yet part of the note's text,
    // but leaving has to ask all the same.
    QInputMethodEvent composing("ni", {});
    QCoreApplication::sendEvent(page.note(), &composing);
    page.app.navigator.routes().back()->back();
    QTRY_VERIFY(page.button("继续编辑"));
  }

  void deletingByKeyGoesOnWithTheNeighbour() {
    TestClock clock("2025-03-14T12:00");
    OpenPage page(pregnancy);
    for (const char* time : {"2025-03-14T08:00", "2025-03-14T09:00", "2025-03-14T10:00"})
      store(time, pregnancy, rest);
    QTRY_COMPARE(page.bins().size(), 3);
    // The list runs from new to old, so this is the bin of the 09:00 record.
    page.bins()[1]->forceActiveFocus(Qt::TabFocusReason);

    refuseWrites("DELETE");
    page.press(Qt::Key_Space);
    page.agree();
    QTRY_COMPARE(page.app.navigator.snackBars()->text(), "删除失败，请重试");
    // After a refused deletion the focus returns to the same bin, ready for another try.
    QTRY_VERIFY(page.bins().size() == 3 && page.bins()[1]->hasActiveFocus());
    acceptWrites();

    for (int left = 2; left > 0; --left) {
      page.press(Qt::Key_Space);
      page.agree();
      QTRY_COMPARE(page.bins().size(), left);
      // First 08:00 moves up into the gap and gets the focus; once it is gone too, the focus goes
      // back to 10:00.
      QTRY_VERIFY(page.bins().last()->hasActiveFocus());
    }
    QCOMPARE(stored().first()->recordTime, *Instant::parse("2025-03-14T10:00"));
    page.press(Qt::Key_Return);
    page.agree();
    QTRY_VERIFY(page.bins().isEmpty());
    // With no bin left the focus moves to the save button, so the keyboard still has a place to go
    // on from.
    QTRY_VERIFY(page.button("保存妈妈记录")->hasActiveFocus());
  }

  void aDoubleClickDeletesNothing() {
    OpenPage page(pregnancy);
    store("2025-03-14T08:00", pregnancy, rest);
    QTRY_COMPARE(page.bins().size(), 1);
    const QPoint place = page.bins()[0]->mapToScene({22, 22}).toPoint();
    page.clickAt(place);
    // Qt Test moves its timestamps apart after each click to keep clicks from pairing up. Taking
    // that interval back makes the next click the second half of a double click.
    QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
    page.clickAt(place);
    QTest::qWait(20);
    QCOMPARE(page.bins().size(), 1);
    // The question must still be open here: the second click has neither confirmed nor dismissed
    // it.
    page.agree();
    QTRY_VERIFY(page.bins().isEmpty());
  }
};

QTEST_MAIN(MotherCareScreenTest)
#include "mother_care_screen_test.moc"
