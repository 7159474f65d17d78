// Picks dates and times with the keyboard and the mouse, as a user would.
#include <QtTest>

#include "core/l10n/app_text.h"
#include "support/test_window.h"
#include "ui/dialogs/date_range_picker_state.h"
#include "ui/dialogs/time_picker_state.h"

// Most cases follow one path: a show function opens the dialog and hands back a Job, keys or
// clicks go to the window, and result() waits for the answer. An empty answer means that the
// dialog was cancelled.
class PickersTest : public QObject {
  Q_OBJECT

 private slots:
  // Qt Test runs this before every test function, so the languages set by the first test do not
  // leak into the others, which find their buttons by simplified Chinese text such as 确定.
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void aMonthIsWrittenInTheUsersLanguage() {
    CalendarMonth month({2000, 1, 1}, {2030, 1, 1}, {2026, 5, 14});
    // The properties are read anew at each call, so one and the same month has to follow a change
    // of the language.
    const auto caption = [&] {
      return QStringList{month.property("yearText").toString(), month.property("monthText").toString(),
                         month.property("weekdays").toStringList().join(""), day(month).name};
    };
    // For simplified Chinese the week is expected to begin as the default locale says; for the
    // other two languages Sunday is expected first.
    const QString week = QLocale().firstDayOfWeek() == Qt::Monday ? "一二三四五六日" : "日一二三四五六";
    QCOMPARE(caption(), (QStringList{"2026年", "5月", week, "2026年5月14日星期四"}));
    AppText::setLanguage(AppLanguage::traditional);
    QCOMPARE(caption(), (QStringList{"2026年", "5月", "日一二三四五六", "2026年5月14日 星期四"}));
    AppText::setLanguage(AppLanguage::english);
    QCOMPARE(caption(), (QStringList{"2026", "May", "SMTWTFS", "Thursday, May 14, 2026"}));
  }

  void noDayBeyondTheBoundsIsReached() {
    CalendarMonth month({2026, 4, 10}, {2026, 5, 20}, {2026, 5, 14});
    QVERIFY(month.property("hasPrevious").toBool() && !month.property("hasNext").toBool());
    // entry is the cell of 14 May, so 6 cells later lies 20 May, the last date, and 7 cells later
    // 21 May, which is closed.
    QVERIFY(day(month, 6).open && !day(month, 7).open);
    month.turn(5);
    QCOMPARE(month.property("month"), 5);
    // January lies before the first date, so April is shown. The keyboard then comes in at the
    // 10th, the first day that may be picked, and not at the 1st.
    month.show(2026, 1);
    QCOMPARE(month.property("month"), 4);
    QVERIFY(!month.property("hasPrevious").toBool());
    QCOMPARE(day(month).number, "10");
  }

  void aDateIsPickedWithTheKeyboard() {
    const QDate may(2026, 5, 14);
    // Four steps back from the days lead to the arrow, Space turns May to April, and four steps
    // forward lead to the days again. The 14th is not carried over: the keyboard comes in at 1
    // April.
    const QList<Qt::Key> lastMonth =  // with the arrow beside the caption, and back to the days
        QList<Qt::Key>(4, Qt::Key_Backtab)
        << Qt::Key_Space << QList<Qt::Key>(4, Qt::Key_Tab) << Qt::Key_Return;
    const struct {
      // An initial date outside the bounds is moved to the nearer one: 1999 gives 31 March 2026,
      // 2099 gives 20 June.
      QDate initial;
      // From 14 May, Right, Down, Left, Left goes over 15, 22 and 21 to 20 May. End, Right, Down
      // goes over 31 May and 1 June to 8 June. The second PageUp would reach 14 March, before the
      // first date, and so stops at 31 March, as does the third. PageDown, Home, End goes over 14
      // and 1 June to 30 June, cut to the 20th.
      QList<Qt::Key> keys;
      QDate picked;
    } cases[]{
        {may, {}, may},
        {{1999, 1, 1}, {}, {2026, 3, 31}},
        {{2099, 1, 1}, {}, {2026, 6, 20}},
        {may, {Qt::Key_Right, Qt::Key_Down, Qt::Key_Left, Qt::Key_Left}, {2026, 5, 20}},
        {may, {Qt::Key_End, Qt::Key_Right, Qt::Key_Down}, {2026, 6, 8}},
        {may, {Qt::Key_PageUp, Qt::Key_PageUp, Qt::Key_PageUp}, {2026, 3, 31}},
        {may, {Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End}, {2026, 6, 20}},
        {may, lastMonth, {2026, 4, 1}},
    };
    TestWindow window("Item { property var screen }");
    for (const auto& [initial, keys, picked] : cases) {
      auto answer = showTandriDatePicker({{2026, 3, 31}, initial, {2026, 6, 20}});
      for (const auto key : keys) window.press(key);
      window.press(Qt::Key_Return);
      // The answer is awaited here, so one dialog is through before the next case opens its own in
      // the same window.
      QCOMPARE(result(std::move(answer)), std::optional(picked));
    }
  }

  void aRangeIsPickedWithTheKeyboard() {
    const DateRange initial{{2026, 5, 4}, {2026, 6, 2}};
    const struct {
      // Arrows alone change nothing. Return or Space marks the start, here 5 May after one Right,
      // which is already a range of one day. From then on moving drags the other end along:
      // PageDown gives 5 June, PageUp 5 April, which becomes the start. A second Space fixes the
      // end, so the last Down in the sixth case leaves 11 May. In the seventh, 4 July is cut to 20
      // June.
      QList<Qt::Key> keys;
      DateRange picked;
    } cases[]{
        {{}, initial},
        {{Qt::Key_Right, Qt::Key_Down}, initial},  // only looked around
        {{Qt::Key_Right, Qt::Key_Return}, {{2026, 5, 5}, {2026, 5, 5}}},
        {{Qt::Key_Right, Qt::Key_Return, Qt::Key_PageDown}, {{2026, 5, 5}, {2026, 6, 5}}},
        {{Qt::Key_Right, Qt::Key_Return, Qt::Key_PageUp}, {{2026, 4, 5}, {2026, 5, 5}}},
        {{Qt::Key_Space, Qt::Key_Down, Qt::Key_Space, Qt::Key_Down}, {{2026, 5, 4}, {2026, 5, 11}}},
        {{Qt::Key_Space, Qt::Key_PageDown, Qt::Key_PageDown}, {{2026, 5, 4}, {2026, 6, 20}}},
    };
    TestWindow window("Item { property var screen }");
    for (const auto& [keys, picked] : cases) {
      auto answer =
          showTandriDateRangePicker({.firstDate = {2026, 3, 31}, .lastDate = {2026, 6, 20}}, initial);
      for (const auto key : keys) window.press(key);
      // Return marks a day here, so the range is confirmed with the button.
      window.click("确定");
      QCOMPARE(result(std::move(answer)), std::optional(picked));
    }
  }

  void aRangeIsPickedWithTheMouse() {
    TestWindow window("Item { property var screen }");
    auto answer = showTandriDateRangePicker({.firstDate = {2026, 3, 31}, .lastDate = {2026, 6, 20}},
                                            {{2026, 5, 4}, {2026, 5, 20}});
    // The later day is clicked first, yet the range must come out in order.
    for (const char* day : {"2026年5月14日星期四", "2026年5月8日星期五"}) window.click(day);
    QVERIFY(TestWindow::find(window.view.contentItem(), [](auto* item) {
      return item->property("text") == "2026.05.08 至 2026.05.14";
    }));
    window.click("确定");
    QCOMPARE(result(std::move(answer)), std::optional(DateRange{{2026, 5, 8}, {2026, 5, 14}}));
  }

  void aRangeIsPickedWithDoubleClicks() {
    TestWindow window("Item { property var screen }");
    auto answer = showTandriDateRangePicker({.firstDate = {2026, 3, 31}, .lastDate = {2026, 6, 20}},
                                            {{2026, 5, 4}, {2026, 5, 20}});
    // A double click has to count as one pick. Were both clicks counted, each day would open and
    // close a range of its own, and 14 to 14 May would be left.
    for (const char* day : {"2026年5月8日星期五", "2026年5月14日星期四"}) window.doubleClick(day);
    window.click("确定");
    QCOMPARE(result(std::move(answer)), std::optional(DateRange{{2026, 5, 8}, {2026, 5, 14}}));
  }

  void theHeldKeyThatOpenedAPickerDoesNotAnswerIt() {
    TestWindow window("Item { property var screen }");
    // The last argument marks the press as an auto-repeat, which the system sends while a key
    // stays down.
    const auto hold = [&](Qt::Key key) {
      QKeyEvent event(QEvent::KeyPress, key, {}, {}, true);
      QCoreApplication::sendEvent(&window.view, &event);
    };
    auto date = showTandriDatePicker({{2026, 3, 31}, {2026, 5, 14}, {2026, 6, 20}});
    hold(Qt::Key_Return);
    QVERIFY(!date.done());
    window.press(Qt::Key_Escape);
    // The Escape that closed the dialog may repeat as well and must not take away the page below;
    // the count of routes tells.
    hold(Qt::Key_Escape);
    QCOMPARE(result(std::move(date)), std::nullopt);
    QCOMPARE(window.routes(), 2);

    auto time = showTandriTimePicker({8, 5});
    // Return goes from the hour to the minutes before it answers, so one repeat would prove
    // little. Three would get past both fields.
    for (int i = 0; i < 3; ++i) hold(Qt::Key_Return);
    QVERIFY(!time.done());
    window.press(Qt::Key_Escape);  // also from a field
    QCOMPARE(result(std::move(time)), std::nullopt);
  }

  void monthsAndYearsAreListed() {
    TestWindow window("Item { property var screen }");
    auto answer = showTandriDatePicker({{1900, 1, 1}, {2026, 5, 14}, {2026, 6, 20}});
    window.click("2026年");
    QTest::qWait(50);  // the list has its place
    window.click("2025");
    QTRY_VERIFY(window.button("2025年"));
    window.click("5月");
    QTest::qWait(50);  // the list has its place
    window.click("7月");
    QTRY_VERIFY(window.button("7月"));
    // A new year and month leave no day picked in the month on view, so the button does not answer
    // until one is clicked.
    window.click("确定");
    QVERIFY(!answer.done());  // or the old date would stay, unseen
    window.click("2025年7月8日星期二");
    window.click("确定");
    QCOMPARE(result(std::move(answer)), std::optional(QDate(2025, 7, 8)));
  }

  void aTimeIsWrittenAsTheDesktopDoes() {
    const struct {
      QTime time;
      bool uses24Hours;
      // With 12 hours, midnight and noon are both written as 12, and 20 becomes 08. With 24 hours
      // the hour stays as it is; the am in that row is only added by the comparison below, from
      // the afternoon property.
      QString shown;
    } cases[]{{{0, 30}, false, "12:30 am"},
              {{12, 5}, false, "12:05 pm"},
              {{20, 7}, false, "08:07 pm"},
              {{0, 7}, true, "00:07 am"}};
    TestApp app;
    app.navigator.push(std::make_unique<TestPageState>());
    for (const auto& [time, uses24Hours, shown] : cases) {
      auto state = std::make_unique<TimePickerState>(time, uses24Hours);
      // The navigator takes the state over, so a plain pointer is kept, used only while the dialog
      // is open.
      auto* const picker = state.get();
      auto answer = app.navigator.askDialog<QTime>(std::move(state));
      QCOMPARE(picker->property("hour").toString() + ":" + picker->property("minute").toString() +
                   (picker->property("afternoon").toBool() ? " pm" : " am"),
               shown);
      // Submitted untouched, the written form must lead back to the same time: 12:30 am to 0:30,
      // and 08:07 pm to 20:07.
      picker->submit();
      QCOMPARE(result(std::move(answer)), std::optional(time));
    }
  }

  void aTimeIsTypedAsItIsWritten() {
    TestWindow window("Item { property var screen }");
    for (const QString separator : {"", ":", "：", ".", "+"}) {
      auto answer = showTandriTimePicker({17, 57});
      const auto type = [&](const QString& text) {
        QInputMethodEvent event;
        event.setCommitString(text);
        QCoreApplication::sendEvent(window.view.activeFocusItem(), &event);
        QCoreApplication::processEvents();
      };
      for (const auto key : {Qt::Key_1, Qt::Key_8}) window.press(key);
      // Only the plain colon is sent as a key. The others are committed as an input method does.
      // The empty one commits nothing, so there the two digits alone must lead on to the minutes.
      separator == ":" ? window.press(Qt::Key_Colon) : type(separator);
      for (const auto key : {Qt::Key_0, Qt::Key_5, Qt::Key_Return}) window.press(key);
      QCOMPARE(result(std::move(answer)), std::optional(QTime(18, 5)));
    }
  }

  void aClickedNumberIsTypedAnew() {
    TestWindow window("Item { property var screen }");
    auto answer = showTandriTimePicker({8, 5});
    // y is counted upwards from the lower edge of the field: 24 hits the number, 4 the space below
    // it.
    const auto placeIn = [&](const char* name, int y) {
      auto* const field = TestWindow::find(window.view.contentItem(),
                                           [&](QQuickItem* item) { return item->objectName() == name; });
      return field->mapToScene({60, field->height() - y}).toPoint();
    };
    window.clickAt(placeIn("picker-hour", 24));  // it has the focus already
    // The click must not leave a caret inside 08: the digits replace it and give 09.
    for (const auto key : {Qt::Key_0, Qt::Key_9}) window.press(key);
    QCOMPARE(window.app.navigator.routes().back()->screen()->property("hour"), "09");
    const QPoint minute = placeIn("picker-minute", 24);
    window.clickAt(minute);
    for (const auto key : {Qt::Key_3, Qt::Key_0}) window.press(key);
    window.clickAt(placeIn("picker-hour", 4));  // below its text
    for (const auto key : {Qt::Key_1, Qt::Key_0}) window.press(key);
    window.touch().press(0, minute);  // a finger sets the caret when it is lifted
    window.touch().release(0, minute);
    // These digits replace the 30 typed before, and Return in the minutes answers with 10:45.
    for (const auto key : {Qt::Key_4, Qt::Key_5, Qt::Key_Return}) window.press(key);
    QCOMPARE(result(std::move(answer)), std::optional(QTime(10, 45)));
  }

  void aWrongTimeKeepsTheDialogOpen() {
    TestWindow window("Item { property var screen }");
    auto state = std::make_unique<TimePickerState>(QTime(8, 5), true);
    auto* const picker = state.get();
    auto answer = window.app.navigator.askDialog<QTime>(std::move(state));
    // 24 and 60 are each one past the last value. Whatever becomes of the X and the extra 1,
    // neither part may turn valid, and both errors must show at once.
    for (const auto key : {Qt::Key_X, Qt::Key_2, Qt::Key_4, Qt::Key_Return, Qt::Key_6, Qt::Key_0, Qt::Key_1})
      window.press(key);
    window.press(Qt::Key_Return);
    QCOMPARE(picker->property("hourError"), "0–23");
    QCOMPARE(picker->property("minuteError"), "0–59");
    QVERIFY(!answer.done());
    picker->setProperty("hour", "23");
    // One digit is enough: 9 is read as 09.
    picker->setProperty("minute", "9");
    picker->submit();
    QCOMPARE(result(std::move(answer)), std::optional(QTime(23, 9)));
  }

 private:
  static CalendarDay day(const CalendarMonth& month, int later = 0) {  // than where the keyboard comes in
    // entry is a cell of the grid and not a day of the month, so later counts cells.
    const int cell = month.property("entry").toInt() + later;
    return month.data(month.index(cell), Qt::UserRole).value<CalendarDay>();
  }

  template<class T>
  Job<> store(Job<std::optional<T>> answer, std::shared_ptr<std::optional<std::optional<T>>> place) {
    *place = co_await std::move(answer);
  }
  // The outer optional is empty until there is an answer, the inner one when the dialog was
  // cancelled. qWaitFor keeps the events running meanwhile. QVERIFY cannot be used in a function
  // that returns a value, so a dialog that stays open ends the whole program.
  template<class T>
  std::optional<T> result(Job<std::optional<T>> answer) {
    const auto place = std::make_shared<std::optional<std::optional<T>>>();
    store(std::move(answer), place);
    if (!QTest::qWaitFor([&] { return place->has_value(); }, 1000)) qFatal("the dialog stays open");
    return **place;
  }
};

QTEST_MAIN(PickersTest)
#include "pickers_test.moc"
