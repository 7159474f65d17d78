// Selects and menus, with clicks and keys, in both of their forms.
#include <QtGui/qpa/qwindowsysteminterface.h>

#include <QtTest>

#include "core/l10n/app_text.h"
#include "support/test_window.h"

// The two selects and the menu button all report to chosen, which the tests read. Nothing writes
// the choice back to value, so a select opens at the same option again after something else was
// picked. Tab follows the order of the column. Banana and Blueberry share a first letter and
// Cherry between them is disabled, for the tests of typing and skipping.
static const char* const page = R"(
FocusScope {
    id: root
    property var screen
    property var chosen
    property bool usable: true
    property string inForce
    property var fruits: [
        { value: "a", label: qsTr("取消") }, { value: "b", label: "Banana" },
        { value: "c", label: "Cherry", enabled: false }, { value: "d", label: "Blueberry" }
    ]
    Column {
        spacing: 20
        TandriSelect {
            focus: true; width: 280; label: "Fruit"; enabled: root.usable
            options: root.fruits; value: "b"
            onChanged: value => root.chosen = value
        }
        TandriSelect {
            width: 280; value: 7
            options: Array.from({ length: 20 }, (_, i) => ({ value: i + 1, label: "Option " + (i + 1) }))
            onChanged: value => root.chosen = value
        }
        TandriPopupMenuButton {
            tooltip: "More"; inline: true; enabled: root.usable
            current: root.inForce
            child: TandriText { text: "More" }
            options: root.fruits
            onChosen: value => root.chosen = value
        }
        TandriTextField { width: 280; text: "Apple" }
    }
})";

// In the wide window the menu opens without a route of its own; in the narrow and the low one it
// takes a route, which the counts below rely on.
static const QSize wide(800, 600), narrow(400, 600), low(1000, 480);

class MenusTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

  // Lets the event loop run, then returns the last choice and clears it, so that an empty string
  // means nothing was chosen since the previous call.
  static QString chosen(TestWindow& w) {
    QTest::qWait(1);
    const QString value = w.page->property("chosen").toString();
    w.page->setProperty("chosen", {});
    return value;
  }
  static QString keys(TestWindow& w, const QList<Qt::Key>& pressed) {
    for (const auto key : pressed) w.press(key);
    return chosen(w);
  }
  // By a finger. Its events say how long that takes: on a busy machine more time would pass.
  static void pullDown(TestWindow& w, QPoint from, int pause) {
    using Desktop = QWindowSystemInterface;
    static auto* const hand = QTest::createTouchDevice();
    // Kept across calls, since the timestamps have to go on rising for the same device.
    static ulong time = 0;
    const auto send = [&](QEventPoint::State state, int moved) {
      Desktop::TouchPoint finger;
      finger.state = state;
      finger.area.moveCenter(w.view.mapToGlobal(from + QPoint(0, moved)));
      Desktop::handleTouchEvent<Desktop::SynchronousDelivery>(&w.view, time += pause, hand, {finger});
    };
    send(QEventPoint::Pressed, 0);
    // Seven steps of 10 pixels: with a pause of 50 ms the finger moves at 200 pixels a second,
    // with 5 ms at 2000.
    for (int moved = 10; moved <= 70; moved += 10) send(QEventPoint::Updated, moved);
    send(QEventPoint::Released, 70);
    QCoreApplication::processEvents();
  }

 private slots:
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  // Each line goes on with the focus the one before left behind, so the order matters: Tab moves
  // on from the first select to the second and then to the menu button.
  void keysChooseAnOption() {
    for (const QSize size : {wide, narrow}) {
      TestWindow w(page, size);
      QCOMPARE(keys(w, {Qt::Key_Return, Qt::Key_Return}), "b");
      // The first Down opens the list at b, the second skips the disabled c.
      QCOMPARE(keys(w, {Qt::Key_Down, Qt::Key_Down, Qt::Key_Space}), "d");  // not the disabled one
      QCOMPARE(keys(w, {Qt::Key_Space, Qt::Key_Home, Qt::Key_Return}), "a");
      QCOMPARE(keys(w, {Qt::Key_Space, Qt::Key_End, Qt::Key_Up, Qt::Key_Return}), "b");
      QCOMPARE(keys(w, {Qt::Key_Space, Qt::Key_B, Qt::Key_Return}), "d");  // the next that begins so
      QCOMPARE(keys(w, {Qt::Key_Space, Qt::Key_Escape}), "");
      QCOMPARE(keys(w, {Qt::Key_Tab, Qt::Key_Return, Qt::Key_1, Qt::Key_0, Qt::Key_Return}), "10");
      // Typing 2 narrows the 20 options to 2, 12 and 20, of which two Downs reach 12.
      QCOMPARE(keys(w, {Qt::Key_Return, Qt::Key_2, Qt::Key_Down, Qt::Key_Down, Qt::Key_Return}), "12");
      QCOMPARE(keys(w, {Qt::Key_Return, Qt::Key_X}), "");
      // No option has an x in it, so the list is left without rows until Escape closes it.
      QVERIFY(!w.button("Option 1"));
      QCOMPARE(keys(w, {Qt::Key_Escape}), "");
      QCOMPARE(keys(w, {Qt::Key_Return, Qt::Key_3, Qt::Key_Return}), "3");
      QCOMPARE(keys(w, {Qt::Key_Return, Qt::Key_Return}), "7");  // as it was
      QCOMPARE(keys(w, {Qt::Key_Tab, Qt::Key_Return, Qt::Key_Down, Qt::Key_Down, Qt::Key_Return}), "d");
      // Up from the first option reaches the button, Down returns, and two Ups pass over the
      // button to the last option.
      if (size == narrow)  // on to the sheet's own button, and round
        QCOMPARE(keys(w, {Qt::Key_Return, Qt::Key_Up, Qt::Key_Down, Qt::Key_Up, Qt::Key_Up, Qt::Key_Return}),
                 "d");
    }
  }

  void clicksChooseFromAMenu() {
    for (const QSize size : {wide, narrow, low}) {
      TestWindow w(page, size);
      w.doubleClick("More");
      // The second click of the pair must neither close the menu nor choose from it.
      QCOMPARE(w.routes(), size == wide ? 2 : 3);
      w.click("Blueberry");
      QCOMPARE(chosen(w), "d");
      w.click("More");
      QCOMPARE(keys(w, {Qt::Key_Down, Qt::Key_Return}), "b");
      w.click("More");
      w.clickAt({size.width() - 5, 5});
      QVERIFY(!w.button("Blueberry"));
      w.click("More");
      w.back();
      QVERIFY(!w.button("Blueberry"));
      QCOMPARE(w.routes(), 2);
      QCOMPARE(chosen(w), "");
    }
    TestWindow w(page, wide);
    w.page->setProperty("inForce", "Blueberry");
    w.click("More");
    QCOMPARE(keys(w, {Qt::Key_Return}), "d");  // begins where the user is
  }

  void whatADoubleClickOpensIsClosedByAClick() {
    TestWindow w(page, wide);
    for (const bool beside : {true, false}) {
      w.doubleClick("More");
      QVERIFY(w.button("Blueberry"));
      // Waits until a further click can no longer count as part of the double click.
      QTest::qWait(QGuiApplication::styleHints()->mouseDoubleClickInterval());
      if (beside)
        w.clickAt({wide.width() - 5, 5});
      else
        w.click("More");
      QTRY_VERIFY(!w.button("Blueberry"));
    }
  }

  void theWayBackLeadsOutOfTheMenuOfAText() {
    TestWindow w(page, wide);
    const auto* field =
        TestWindow::find(w.page, [](auto* item) { return item->property("text") == "Apple"; });
    QTest::mouseClick(&w.view, Qt::RightButton, {}, field->mapToScene({20, 20}).toPoint());
    QTRY_VERIFY(w.button("全选"));
    w.back();
    QTRY_VERIFY(!w.button("全选"));
    QCOMPARE(w.routes(), 2);
  }

  void aSheetIsThrownDown() {
    TestWindow w(page, narrow);
    w.click("More");
    // The slow pull has to come first, since it leaves the sheet open; the same 70 pixels at speed
    // close it.
    for (const int pause : {50, 5}) {  // slowly, then with a swing
      pullDown(w, w.button("Blueberry")->mapToScene({20, 20}).toPoint(), pause);
      QCOMPARE(w.button("Blueberry") == nullptr, pause == 5);
    }
    QCOMPARE(chosen(w), "");
  }

  void aLongListOpensAtTheChoiceInForce() {
    TestWindow w(page, {800, 400});
    for (int time = 0; time < 2; ++time) {
      w.click("Option 7");
      QTest::qWait(20);
      const auto* const row = w.button("Option 9");
      const auto* const list = TestWindow::find(w.view.contentItem(), [&](QQuickItem* item) {
        return item->inherits("QQuickFlickable") && item->isAncestorOf(row);
      });
      QVERIFY(list && list->contains(list->mapFromItem(row, {0, 0})));
      w.press(Qt::Key_Escape);
    }
  }

  void aListOpensBelowWhereItFits() {
    // At 400 the rows appear below the select, at 500 above it; typing 6 shortens the list to 6
    // and 16, and it must stay on its side.
    for (const int y : {400, 500}) {
      TestWindow w(page, {800, 800});
      w.page->setY(y - 100);
      w.click("Option 7");
      const auto top = [&] { return w.button("Option 6")->mapToScene({}).y(); };
      QTRY_COMPARE(top() > y, y == 400);
      w.press(Qt::Key_6);  // fewer rows
      QTest::qWait(20);
      QCOMPARE(top() > y, y == 400);
    }
  }

  void anOpenListKeepsUp() {
    for (const QSize size : {wide, narrow}) {
      for (const char* name : {"Banana", "More"}) {
        TestWindow w(page, size);
        w.click(name);
        AppText::setLanguage(AppLanguage::english);
        QVERIFY(w.button("Cancel"));
        AppText::setLanguage(AppLanguage::simplified);
        w.page->setProperty("usable", false);
        // The sheet is still there after the control was disabled, so the click shows that it
        // closes without choosing.
        if (size == narrow) w.click("Blueberry");
        QCOMPARE(chosen(w), "");
        QVERIFY(!w.button("Blueberry"));
      }
    }
  }
};

QTEST_MAIN(MenusTest)
#include "menus_test.moc"
