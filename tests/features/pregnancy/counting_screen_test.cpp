/*
 * Tests the counting of kicks from the bare page state up to real key, mouse and touch events in a
 * window. What the page claims is compared with stored(), which reads the row straight from the
 * database, so a count held only in memory would be noticed. Two kinds of time are at work: the
 * test clock drives the length of a session and its limits, while input events carry their own
 * timestamps, by which bounces are told from kicks. The clock has to be set before the page opens,
 * because opening already stores a session with its start.
 */
#include <QtTest>

#include "core/db/database.h"
#include "core/runtime/system_looks.h"
#include "core/time/zone_history.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using namespace std::chrono_literals;

// The only session, as the file has it.
static KickSession stored() {
  Statement row(AppDatabase::instance(), "SELECT * FROM session");
  // A new session has the count 0, so -1 marks that there is no row at all.
  return row.next() ? KickSession::fromMap(row) : KickSession{.kickCount = -1};
}

// From now on nothing can be written, until a fix.
static void breakFile() {
  // Triggers refuse inserts and updates but let reads through, so stored() goes on working while
  // the file is broken.
  AppDatabase::instance().execute(
      "CREATE TRIGGER broken_update BEFORE UPDATE ON session "
      "BEGIN SELECT RAISE(ABORT, 'disk full'); END;"
      "CREATE TRIGGER broken_insert BEFORE INSERT ON session "
      "BEGIN SELECT RAISE(ABORT, 'disk full'); END");
}
static void mendFile() {
  AppDatabase::instance().execute("DROP TRIGGER broken_update; DROP TRIGGER broken_insert");
}

// The counting page in the program's window. The time of an input is the window system's, in milliseconds.
struct CountingWindow : TestWindow {
  explicit CountingWindow(QSize size = {1100, 760}) : TestWindow("TandriPage { property var screen }", size) {
    openCounting("ten");
    counting = qobject_cast<CountingScreenState*>(app.navigator.routes().back()->screen());
    QTest::qWait(50);
  }
  // Taken from the top route, so use it only while the page is open; afterwards ask stored().
  CountingScreenState* counting;

  // QQuickTextEdit is a private class of Qt, so it is recognized by its name. inherits() also
  // accepts the types derived from it.
  QQuickItem* note() const {
    return find(view.contentItem(), [](QQuickItem* item) { return item->inherits("QQuickTextEdit"); });
  }
  static QPoint middleOf(const QQuickItem* item) {
    return item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
  }
  // Sent straight to the window and handled before this returns. The timestamp is set by hand so
  // that a test can place inputs a single millisecond apart, however slow the machine is.
  void send(QEvent::Type type, Qt::Key key, ulong time, bool again = false) {
    QKeyEvent event(type, key, {}, {}, again);
    event.setTimestamp(time);
    QCoreApplication::sendEvent(&view, &event);
  }
  void key(Qt::Key key, ulong time) {
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) send(type, key, time);
  }
  void clickAt(QPoint place, ulong time) {
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
      // As Qt defines it, the buttons of an event are those held after it, so a release names
      // none.
      const auto held = type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton;
      QTest::qWait(5);  // a finger takes its time
      QMouseEvent event(type, place, view.mapToGlobal(place), Qt::LeftButton, held, {});
      event.setTimestamp(time);
      QCoreApplication::sendEvent(&view, &event);
    }
    // Lets queued work run, so that the caller sees the result of the click.
    QCoreApplication::processEvents();
  }
};

class CountingScreenTest : public QObject {
  Q_OBJECT

  static CountingScreenState* open(const TestApp& app, const QString& mode) {
    openCounting(mode);
    return qobject_cast<CountingScreenState*>(app.navigator.routes().back()->screen());
  }
  // The clock also moves on after the last kick. Ten kicks from the start put the tenth at 9
  // seconds and leave the clock at 10.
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
    // A page below, so that the counting page has somewhere to go back to when it closes.
    app.navigator.push(std::make_unique<ScreenState>());
    auto& page = *open(app, "ten");
    QCOMPARE(stored().kickCount, 0);

    count(clock, page, 3);
    QVERIFY(page.kicks() == 3 && stored().kickCount == 3);
    // Of these twelve only seven count: in this mode the count stops at ten.
    count(clock, page, 12);
    QVERIFY(page.kicks() == 10 && page.complete());
    const auto reached = stored().targetReachedAt;
    page.undoKick();
    QVERIFY(stored().kickCount == 9 && !stored().targetReachedAt && !page.complete());
    count(clock, page, 1);
    // The tenth kick came at 10:00:09 and was undone, which cleared the time. After 15 calls the
    // clock stands at 10:00:15, and that is the new time.
    QVERIFY(stored().targetReachedAt > reached);
    page.addHiccup();
    QVERIFY(stored().hiccupCount == 1 && stored().kickCount == 10 && !stored().endTime);

    page.setProperty("note", "  ");
    page.setProperty("strength", 4);
    page.save();
    // Saving has already closed the page, so leaving must not take away the one below.
    page.leave();
    QCOMPARE(app.navigator.routes().size(), 1u);
    // A note of blanks only is stored as none.
    QVERIFY(stored().endTime && !stored().note && stored().kickStrength == 4);
    QCOMPARE(read(sessionsProvider).value->first()->kickCount, 10);
  }

  void aCountThatAnotherWindowDeletesGoesOn() {
    TestClock clock("2025-03-01T10:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    auto& page = *open(app, "ten");
    count(clock, page, 2);
    page.addHiccup();
    AppDatabase::instance().execute("DELETE FROM session");
    // The row is gone, so an update would find nothing. The kick has to bring the whole session
    // back, with its first start, the earlier kicks and the hiccup.
    count(clock, page, 1);
    QVERIFY(page.kicks() == 3 && stored().kickCount == 3 && stored().hiccupCount == 1);
    QCOMPARE(stored().startTime, Instant::parse("2025-03-01T10:00"));
    page.save();
    QVERIFY(stored().endTime && app.navigator.routes().size() == 1);
  }

  void twelveHoursEndByThemselves() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    auto& page = *open(app, "twelve");
    // This mode does not stop at ten.
    count(clock, page, 12);
    const auto reached = stored().targetReachedAt;
    page.undoKick();
    // Eleven kicks are still enough for the target, so the time at which it was reached stays,
    // unlike in the other mode, where an undo falls below ten.
    QVERIFY(stored().kickCount == 11 && stored().targetReachedAt == reached);
    clock.pass(2h + 4min);
    QCOMPARE(page.time(), "02:04 / 12:00");
    QVERIFY(!page.asksForCare());
    clock.jumpTo("2025-03-01T19:59:58");
    // 19:59:59, one second short of twelve hours; the next second ends the session and closes the
    // page.
    clock.pass(1s);
    QVERIFY(!stored().endTime);
    clock.pass(1s);
    QCOMPARE(stored().endTime, Instant::parse("2025-03-01T20:00"));
    QCOMPARE(app.navigator.routes().size(), 1u);

    // stored() reads the first row it gets, so the finished session has to go before another
    // begins.
    AppDatabase::instance().execute("DELETE FROM session");
    open(app, "twelve");
    clock.jumpTo("2025-03-03T07:00");  // the machine slept
    clock.pass(1s);
    // The second session began at 20:00 on the first of March. It ends twelve hours after that,
    // not at the time when the machine woke up.
    QCOMPARE(stored().endTime, Instant::parse("2025-03-02T08:00"));
  }

  void aJourneyTakesNoTime() {
    TestClock clock("2025-03-01T10:00");
    TestApp app;
    ZoneHistory::ofThisMachine();
    CountingScreenState page("ten");
    count(clock, page, 5);
    clock.travelTo("Europe/Berlin");
    count(clock, page, 5);
    page.save();
    // Ten seconds passed on the clock, five on each side of the journey, and the tenth kick came
    // after nine. The shift between the zones must appear in neither.
    QVERIFY(stored().elapsed() == 10s && stored().targetDuration() == 9s);
  }

  void closingTheProgramEndsTheSession() {
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    open(app, "ten")->setProperty("note", "asleep");
    // Only Qt itself can emit this signal, so it is invoked by name. The program goes on running,
    // and the row can be read afterwards.
    QMetaObject::invokeMethod(qApp, "aboutToQuit");
    QVERIFY(stored().endTime && stored().note == "asleep");
  }

  // All input methods hand over their word when the field loses the focus, and some not before.
  void theWordThatIsBeingComposedIsStored() {
    const CountingWindow window;
    auto* note = window.note();
    note->forceActiveFocus();
    QInputMethodEvent composing("ni", {}), composed;
    composed.setCommitString("你");
    QCoreApplication::sendEvent(note, &composing);
    // Plays the input method: the word is handed over only when the note loses the focus. The page
    // must therefore take the focus away before it reads the note to store it.
    connect(note, &QQuickItem::activeFocusChanged, this, [&](bool focused) {
      if (!focused) QCoreApplication::sendEvent(note, &composed);
    });
    QMetaObject::invokeMethod(qApp, "aboutToQuit");
    QCOMPARE(stored().note, "你");
  }

  void aLongCountAsksForCare() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    CountingScreenState page("ten");
    // One second short of an hour and a half, from which on the page asks for care until ten kicks
    // are reached.
    clock.jumpTo("2025-03-01T09:29:59");
    QVERIFY(!page.asksForCare());
    clock.pass(1s);
    QVERIFY(page.asksForCare() && !page.pastTwoHours());
    clock.jumpTo("2025-03-01T10:05:03");
    QCOMPARE(page.careTitle(), "已观察 02:05，还未到 10 次");
    // The title shows hours and minutes, this one minutes and seconds: 2 × 60 + 5 = 125.
    QCOMPARE(page.time(), "125:03");
    count(clock, page, 10);
    QVERIFY(!page.asksForCare());
  }

  void whatCannotBeStoredIsSaidAndKeepsNobodyHere() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    // Clears the message once it is read, so that each failure has to be reported anew to be seen.
    const auto said = [&] {
      const QString text = app.navigator.snackBars()->text();
      app.navigator.snackBars()->clear();
      return text == "保存失败，请稍后重试";
    };
    breakFile();
    auto& page = *open(app, "twelve");
    // The very first insert fails, so the page is open but no session runs.
    QVERIFY(said() && !page.running());
    page.addKick();
    // The count rises only once the kick is stored.
    QVERIFY(said() && page.kicks() == 0);
    mendFile();
    page.addKick();  // a kick that was refused is no bounce
    QVERIFY(page.kicks() == 1 && stored().kickCount == 1);

    breakFile();
    clock.pass(1s);
    page.addKick();
    QVERIFY(said() && page.kicks() == 1);
    // The session began at 08:00, so its twelve hours are over, but its end cannot be written.
    clock.jumpTo("2025-03-01T21:00");
    clock.pass(1s);
    QVERIFY(said());
    clock.pass(5s);
    QVERIFY(!said());  // the limit tries once
    page.save();
    page.save();
    QVERIFY(said() && app.navigator.routes().size() == 2);
    // The first attempt to leave tries to store, reports the failure and stays; the second goes
    // without storing. The two calls of save() before do not count as attempts to leave.
    page.leave();
    QVERIFY(said() && app.navigator.routes().size() == 2);
    page.leave();
    QCOMPARE(app.navigator.routes().size(), 1u);
  }

  void nothingIsStoredBeforeTheStart() {
    TestClock clock("2025-03-01T08:00");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    auto& page = *open(app, "ten");
    // The clock is set back to before the start. The times of the kicks and of the end are then
    // raised to the start, so the duration is zero and not negative.
    clock.jumpTo("2025-03-01T07:00");
    for (int kick = 0; kick < 10; ++kick) page.addKick();
    QCOMPARE(page.status(), "本次计数完成，用时 00:00");
    page.save();
    QVERIFY(stored().targetReachedAt == stored().startTime && stored().endTime == stored().startTime);
  }

  void aUserCountsWithMouseAndKeys() {
    CountingWindow window;
    const auto& page = *window.counting;
    const auto* count = window.find(window.view.contentItem(),
                                    [](QQuickItem* item) { return item->property("text") == "0"; });
    QVERIFY2(count && count->mapToScene({0, 0}).y() > 56, "the count must be seen at once");
    window.key(Qt::Key_Space, 1000);
    window.key(Qt::Key_Return, 1300);
    const QPoint middle = window.middleOf(window.button("记录胎动"));
    for (int tap = 1; tap <= 5; ++tap)
      window.clickAt(middle, 1300 + tap * 201);  // a slow disk made them wait
    // Two keys and five taps. Each input comes at least 201 ms after the one before, by its
    // timestamp, and that is enough.
    QCOMPARE(page.kicks(), 7);
    for (int tap = 1; tap <= 3; ++tap) window.clickAt(middle, 2400 + tap * 199);  // a hand that trembles
    // The first of the three comes at 2599, 294 ms after the last tap at 2305, and counts. The
    // others follow after 199 ms each. The third is 398 ms from the one that counted but still
    // refused, so the gap is measured from the previous input, whether that counted or not.
    QCOMPARE(page.kicks(), 8);

    QTest::mousePress(&window.view, Qt::LeftButton, {}, middle);  // the hand slips
    // Small steps, as a real drag would make them, going well beyond the distance at which Qt
    // takes a press for a drag.
    for (int way = 4; way <= 40; way += 4) QTest::mouseMove(&window.view, middle - QPoint(0, way));
    QTest::mouseRelease(&window.view, Qt::LeftButton, {}, middle - QPoint(0, 40));
    QCOMPARE(page.kicks(), 9);
  }

  void eachQuickTapOfAFingerCounts() {
    CountingWindow window;
    const QPoint middle = window.middleOf(window.button("记录胎动"));
    const auto tap = [&](int way) {  // on which it slips
      window.touch().press(0, middle);
      for (int y = 4; y <= way; y += 4) window.touch().move(0, middle - QPoint(0, y));
      // No timestamps are given here, so the waits are real: 40 ms down and 200 ms up keep the
      // taps more than 200 ms apart.
      QTest::qWait(40);
      window.touch().release(0, middle - QPoint(0, way));
      QTest::qWait(200);
    };
    for (const int way : {0, 0, 0, 40}) tap(way);
    QCOMPARE(window.counting->kicks(), 4);
  }

  void eachKeyCountsBesideAScreenReader() {
    TestClock clock("2025-03-01T08:00");
    CountingWindow window;
    const auto key = [&](auto later) {
      clock.pass(later);
      // The timestamp is always 0, so the page can tell the keys apart only by the clock.
      window.key(Qt::Key_Space, 0);
    };
    for (int kick = 1; kick <= 3; ++kick) key(300ms);
    // These last 800 ms in all. If the gap were measured from the last kick that counted, some of
    // them would count too.
    for (int again = 1; again <= 20; ++again) key(40ms);  // the third one is held
    QCOMPARE(window.counting->kicks(), 3);
  }

  // Under Wayland, what is said again and again has the time at which the key was pressed.
  void aHeldKeyIsOneKick() {
    CountingWindow window;
    window.send(QEvent::KeyPress, Qt::Key_Space, 1000);
    // Each repetition is a release and a press, both marked as repeated, so neither may count as a
    // new stroke.
    for (int again = 1; again <= 5; ++again)
      for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress})
        window.send(type, Qt::Key_Space, 1000, true);
    window.send(QEvent::KeyRelease, Qt::Key_Space, 1900);
    QCOMPARE(window.counting->kicks(), 1);
  }

  void aDoubleClickIsOneToo() {
    CountingWindow window({1100, 1000});
    for (const ulong time : {1000, 2000, 3000}) window.key(Qt::Key_Space, time);
    window.doubleClick("撤销上一次");
    window.doubleClick("打嗝");
    // Three kicks less one: the second click of each pair did nothing.
    QVERIFY(window.counting->kicks() == 2 && window.counting->hiccups() == 1);
  }

  void spaceCountsWhateverWasClicked() {
    TestClock clock("2025-03-01T08:00");
    CountingWindow window({1100, 1000});
    const auto& page = *window.counting;
    ulong time = 0;
    // Tells whether a blank raised the count by exactly one. The time moves on by a second with
    // each input, so that none is taken for a bounce.
    const auto spaceCounts = [&] {
      const int kicks = page.kicks();
      window.key(Qt::Key_Space, time += 1000);
      return page.kicks() == kicks + 1;
    };
    const auto click = [&](QPoint place) { window.clickAt(place, time += 1000); };
    for (const char* control : {"4", "打嗝"}) {
      click(window.middleOf(window.button(control)));
      QVERIFY2(spaceCounts(), control);
    }
    // The blank did not press the clicked button again, or there would be two hiccups.
    QVERIFY(page.property("strength") == 4 && page.hiccups() == 1);
    auto* note = window.note();
    // Half the height of the note and 24 pixels above its middle, which is just over its upper
    // edge.
    click(window.middleOf(note) - QPoint(0, int(note->height() / 2) + 24));
    QTRY_VERIFY2(note->hasActiveFocus(), "who clicks on its title wants to write");
    for (const QPoint ground : {QPoint(20, 500), QPoint(900, 28)}) {
      click(window.middleOf(note));
      click(ground);
      QVERIFY(spaceCounts());
    }
    QTest::keyClick(&window.view, 'c');  // but who types on means the note, and for a while with each blank
    QVERIFY(note->hasActiveFocus());
    click({20, 500});
    QVERIFY(!spaceCounts());
    QTest::mouseClick(&window.view, Qt::RightButton, {}, window.middleOf(note));
    QTest::qWait(50);
    window.click("全选");
    QTRY_VERIFY2(note->hasActiveFocus(), "the menu belongs to the note");
    click(window.middleOf(window.button("打嗝 ×1")));
    QVERIFY(page.hiccups() == 2);
    QTRY_VERIFY2(note->hasActiveFocus(), "the note is still being written");
    // An hour and a half after the start the page asks for care, and the button clicked below
    // appears.
    clock.jumpTo("2025-03-01T09:31");
    clock.pass(1s);
    click(window.middleOf(window.button("已观察一段时间")));
    QCOMPARE(window.routes(), 4u);
    window.back();
    QTest::qWait(20);
    QVERIFY(spaceCounts() && window.routes() == 3);
    // One after each of the two controls, one after each click on the ground, and one after the
    // dialog was closed. Typing the c took none of them back.
    QCOMPARE(page.kicks(), 5);
    QCOMPARE(page.property("note"), "c");

    // With Tab the user has chosen a control on purpose, so the blank now presses it.
    window.press(Qt::Key_Tab);
    QVERIFY(!spaceCounts() && page.kicks() == 4);  // it undoes one
    click({20, 500});
    QVERIFY(spaceCounts());
    while (!note->hasActiveFocus()) window.press(Qt::Key_Tab);
    click({20, 500});
    QVERIFY(spaceCounts());
    // The blank before had raised the count from 5 to 6. The letter after it shows that it was
    // meant for the note, so the kick is taken back and the blank is put before the d.
    QTest::keyClick(&window.view, 'd');  // so it was a blank of the note
    window.back();
    QVERIFY(stored().endTime && stored().note == "c d" && stored().kickCount == 5);
  }

  void aNoteGoesOnAfterAKick() {
    CountingWindow window({1100, 1000});
    window.clickAt(window.middleOf(window.note()), 1000);
    QTest::keyClick(&window.view, 'a');
    window.clickAt(window.middleOf(window.button("记录胎动")), 3000);
    // The button gives the focus back to the note that was being written, so the next blank
    // belongs to the text and is no second kick.
    QTRY_VERIFY(window.note()->hasActiveFocus());
    window.key(Qt::Key_Space, 5000);
    QCOMPARE(window.counting->kicks(), 1);
  }

  void aKickReplacesNoWordsThatAreSelected() {
    CountingWindow window({1100, 1000});
    window.clickAt(window.middleOf(window.note()), 1000);
    QTest::keyClick(&window.view, 'a');
    QTest::keyClick(&window.view, Qt::Key_A, Qt::ControlModifier);
    window.clickAt(window.middleOf(window.button("记录胎动")), 3000);
    QTRY_VERIFY(window.note()->hasActiveFocus());
    QTest::keyClick(&window.view, ' ');
    // The selection is gone when the focus returns. Otherwise the blank would have replaced the a.
    QCOMPARE(window.note()->property("text"), "a ");
  }

  void theButtonStaysUnderTheFinger_data() {
    QTest::addColumn<QSize>("size");
    QTest::addColumn<double>("texts");
    QTest::newRow("high") << QSize(1100, 1200) << 1.;
    QTest::newRow("usual") << QSize(1100, 760) << 1.;
    QTest::newRow("low") << QSize(800, 500) << 1.;
    QTest::newRow("narrow") << QSize(400, 700) << 1.3;
  }
  void theButtonStaysUnderTheFinger() {
    QFETCH(const double, texts);
    QFETCH(const QSize, size);
    // Runs even if a check below fails and returns early. The factor is shared by the whole
    // program and would otherwise change the tests that follow. It is declared before the window,
    // so it runs after the window is gone.
    const auto normal = qScopeGuard([] { SystemLooks::instance().setTextFactor(1); });
    SystemLooks::instance().setTextFactor(texts);
    TestClock clock("2025-03-01T08:00");
    CountingWindow window(size);
    // Returns the middle of the button once two looks 20 ms apart agree. A button that never came
    // to rest would keep this loop going.
    const auto place = [&](const char* text) {  // once nothing moves any more
      for (QPoint last;;) {
        QTest::qWait(20);
        const QPoint now = window.middleOf(window.button(text));
        if (std::exchange(last, now) == now) return now;
      }
    };
    const QPoint before = place("记录胎动");
    window.counting->addHiccup();
    QCOMPARE(place("记录胎动"), before);
    // The times at which the request for care appears and at which two hours are over; neither may
    // push the button away.
    for (const char* time : {"2025-03-01T09:30", "2025-03-01T10:00"}) {
      clock.jumpTo(time);
      clock.pass(1s);
      QVERIFY(window.counting->asksForCare());
      QCOMPARE(place("记录胎动"), before);
    }
    count(clock, *window.counting, 10);
    // The button has a new text after the tenth kick but must keep its place.
    QCOMPARE(place("已完成"), before);
  }
};

QTEST_MAIN(CountingScreenTest)
#include "counting_screen_test.moc"
