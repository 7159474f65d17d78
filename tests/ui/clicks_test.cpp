// What a click leaves behind it: the text that is typed on, and the button that has come to its place.
#include <QtGui/private/qinputmethod_p.h>
#include <qpa/qplatforminputcontext.h>
#include <QtTest>

#include "core/theme/kindova_theme.h"
#include "support/test_window.h"

// Composes a word of all that it is asked about.
class ChineseInput : public QPlatformInputContext {
 public:
  // Qt asks this context in the place of the platform's for as long as it is set, so the
  // destructor has to take it back.
  ChineseInput() { QInputMethodPrivate::get(qApp->inputMethod())->testContext = this; }
  ~ChineseInput() { QInputMethodPrivate::get(qApp->inputMethod())->testContext = nullptr; }
  bool filterEvent(const QEvent* event) override {
    // Takes the event for a key without a look at its type, so only keys may be sent while this
    // lives.
    word += static_cast<const QKeyEvent*>(event)->text().toLower();
    // The key counts as used up and reaches no item.
    return true;
  }

  QString word;
};

class ClicksTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

 private slots:
  // Runs after each test. The list is emptied only when the object is made, so a warning in one
  // test also fails those after it.
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void typingGoesOnWhateverWasClicked() {
    TestWindow w(R"(
      FocusScope {
        id: root
        property var screen
        property string typed
        property int presses
        Timer { id: saving; interval: 50 }
        Timer { id: later; interval: 10; onTriggered: root.typed = "newer" }
        TandriTextField { width: 300; enabled: !saving.running; text: root.typed; onChanged: text => root.typed = text }
        Column {
          y: 100
          TandriTextButton { text: "counts"; onClicked: ++root.presses }
          TandriTextButton { text: "goes"; onClicked: visible = false }
          TandriTextButton { text: "rests"; onClicked: enabled = false }
          TandriTextButton { text: "saves"; onClicked: saving.start() }
          TandriTextButton { text: "asks"; onClicked: Navigator.openDialog(question, root) }
          TandriTextButton { text: "writes"; onClicked: root.typed = "new" }
          TandriTextButton { text: "writes late"; onClicked: Qt.callLater(() => later.start()) }
          TandriSelect { value: 1; options: [{ value: 1, label: "one" }, { value: 2, label: "two" }] }
        }
        ScreenView { x: 400; y: 100; TandriTextButton { text: "beside" } }
        Component { id: question; TandriTextButton { text: "no"; onClicked: ScreenView.route.close() } }
      })");
    const auto typed = [&] { return w.page->property("typed").toString(); };
    // True when Space adds exactly one space at the end of the text. That needs the focus in the
    // field and the cursor behind the last letter; with the focus on a button, Space would press
    // the button instead.
    const auto typesOn = [&] {
      const QString before = typed();
      QTest::qWait(20);
      w.press(Qt::Key_Space);
      return typed() == before + " ";
    };
    w.clickAt({100, 20});
    QVERIFY(typesOn());
    // A button that stays, one that vanishes, one that turns itself off, and one that replaces the
    // text: none may keep the focus from the field.
    for (const char* button : {"counts", "goes", "rests", "writes"}) {
      w.click(button);
      QVERIFY2(typesOn(), button);
    }
    // "counts" was pressed by its click and by no Space after it. The text is "new" with one
    // space, as the spaces before it were replaced.
    QVERIFY(w.page->property("presses") == 1 && typed() == "new ");
    // A dialog and a list take the focus while they are open. It has to come back to the field
    // once they are answered.
    for (const auto& [opens, answer] : {std::pair("asks", "no"), std::pair("one", "two")}) {
      w.click(opens);
      QTest::qWait(20);
      w.click(answer);
      QVERIFY2(typesOn(), opens);
    }
    // All is selected when the new text arrives a little later. If the selection outlived that,
    // Space would replace the text and leave " " instead of "newer ".
    w.press(Qt::Key_A, Qt::ControlModifier);
    w.click("writes late");  // such as a date from which it follows
    QTest::qWait(50);
    QVERIFY(typesOn() && typed() == "newer ");
    // The letter replaces the whole text, and undoing it must bring back "newer ", not an older
    // text.
    w.press(Qt::Key_A, Qt::ControlModifier);
    w.press(Qt::Key_X);
    w.press(Qt::Key_Z, Qt::ControlModifier);
    QVERIFY(typed() == "newer ");
    // The field is disabled for 50 ms and loses the focus by that. After 100 ms it must have it
    // again.
    w.click("saves");
    QTest::qWait(100);
    QVERIFY(typesOn());
    // This button lies in a ScreenView of its own, so the click leaves the field for good.
    w.click("beside");  // such as in a memory that was found
    QVERIFY(!typesOn());
    w.clickAt({100, 20});

    // Tab leads from the field to "counts", and the Space within typesOn presses it, which makes
    // two.
    w.press(Qt::Key_Tab);  // but whoever uses the keys presses what they lead to
    QVERIFY(!typesOn() && w.page->property("presses") == 2);
    w.clickAt({100, 20});
    // An empty place, where a click takes the focus from the field. A button clicked after that
    // has no text to give the focus back to.
    w.clickAt({700, 500});  // is done with the text
    QVERIFY(!typesOn());
    w.click("counts");
    QVERIFY(!typesOn());
    // Read after the click has counted, so only a press by one of the following keys could change
    // it.
    const QVariant presses = w.page->property("presses");
    for (const auto key : {Qt::Key_A, Qt::Key_Space, Qt::Key_B}) w.press(key);
    QCOMPARE(w.page->property("presses"), presses);
  }

  void aNoteGoesOnAfterTabAndAfterAClickBesideIt() {
    TestWindow w(R"(
      Column {
        id: root
        property var screen
        property string typed
        property int presses
        TandriTextField { width: 300; maxLines: 4; text: root.typed; onChanged: text => root.typed = text }
        TandriTextButton { text: "save"; onClicked: ++root.presses }
      })");
    w.clickAt({100, 20});
    // Tab moves to the button, yet the letter B goes on in the note, and so does the Space behind
    // it: "ab c" without a press.
    for (const auto key : {Qt::Key_A, Qt::Key_Tab, Qt::Key_B, Qt::Key_Space, Qt::Key_C}) w.press(key);
    QCOMPARE(w.page->property("typed").toString().toLower(), "ab c");
    // After clicks beside the note even a Space that comes first belongs to the text.
    for (int clicks = 0; clicks < 2; ++clicks) w.clickAt({700, 500});
    for (const auto key : {Qt::Key_Space, Qt::Key_D, Qt::Key_E}) w.press(key);
    QCOMPARE(w.page->property("typed").toString().toLower(), "ab c de");
    w.clickAt({700, 500});
    {
      // A letter that takes the typing back to the note must pass through the input method like
      // the others. It is gathered there, and the text stays "ab c de".
      ChineseInput input;
      w.press(Qt::Key_N);
      QCOMPARE(input.word, "n");  // else this letter stays before the word
    }
    QCOMPARE(w.page->property("typed").toString().toLower(), "ab c de");
    // Right after Tab a Space is meant for the button, unlike one that follows a letter.
    for (const auto key : {Qt::Key_Tab, Qt::Key_Space}) w.press(key);
    QCOMPARE(w.page->property("presses"), 1);
  }

  void aTextThatIsReadHearsOfEachDoubleClick() {
    TestWindow w(R"(
      Column {
        id: root
        property var screen
        property int opened
        SelectableText { width: 300; text: "one two"; TapHandler { onDoubleTapped: ++root.opened } }
      })");
    auto* const text = TestWindow::find(w.page, [](auto* item) { return item->inherits("QQuickTextArea"); });
    // Several in a row, because the text also uses double clicks itself, to select a word, and
    // must not keep any of them from the handler.
    for (int times = 1; times <= 3; ++times) {
      w.doubleClickAt({20, 10});
      QCOMPARE(w.page->property("opened"), times);
    }
    // A single click must still clear the selection that the last double click has left.
    w.clickAt({20, 10});
    QTRY_COMPARE(text->property("selectedText"), "");
  }

  void wordsPressNoButtonAfterTheWindowWasLeft() {
    TestWindow w(R"(
      Column {
        property var screen
        property int presses
        Timer { id: saving; interval: 10 }
        TandriTextButton {
          text: "counts"; enabled: !saving.running; onClicked: { ++parent.presses; saving.start() }
        }
      })");
    w.click("counts");
    // The button turns itself off for 10 ms on the click. Only when it is on again can it wrongly
    // take the focus.
    QTest::qWait(50);
    QWindow other;
    other.show();
    other.requestActivate();
    // The window has to lose its activity and get it back, as Qt then restores the focus that it
    // had.
    QTRY_VERIFY(!w.view.isActive());
    w.view.requestActivate();
    QTRY_VERIFY(w.view.isActive());
    // Space stands between letters, as in typed words. If the button had the focus again, it would
    // count a second press.
    for (const auto key : {Qt::Key_A, Qt::Key_Space, Qt::Key_B}) w.press(key);
    QCOMPARE(w.page->property("presses"), 1);
  }

  void aButtonIsPressedWhileItsTooltipIsShown() {
    TestWindow w(R"(
      FocusScope {
        property var screen
        property int presses
        TandriTextField { width: 300 }
        TandriTextButton {
          id: button
          y: 100; text: "counts"; hoverEnabled: true; onClicked: ++parent.presses
          TandriTooltip { control: button; text: "hint" }
        }
      })");
    // The field has the focus first, as when somebody was typing before.
    w.clickAt({100, 20});
    const QPoint place = w.button("counts")->mapToScene({9, 9}).toPoint();
    QTest::mouseMove(&w.view, place);
    // The tooltip must be on the screen before the button is pressed, or the test would show
    // nothing.
    QTRY_VERIFY(TestWindow::find(w.view.contentItem(), [](auto* item) {
      return item->inherits("QQuickText") && item->property("text") == "hint";
    }));
    // Press and release are apart, so that whatever the press changes, such as the tooltip
    // closing, happens before the release. The click must still count.
    QTest::mousePress(&w.view, Qt::LeftButton, {}, place);
    QTest::qWait(20);
    QTest::mouseRelease(&w.view, Qt::LeftButton, {}, place);
    QCOMPARE(w.page->property("presses"), 1);
  }

  void aSlowDoubleClickPressesNothingThatHasComeToItsPlace() {
    // Both kinds of button are tried. The string is the beginning of their QML and ends where the
    // text or the icon's name follows.
    for (const QByteArray button : {"TandriTextButton { text: ", "TandriIconButton { icon.name: "}) {
      TestWindow w(R"(
        Item {
          id: root
          property var screen
          property int step: 1
          )" + button +
                   R"("pause"; visible: root.step === 1; onClicked: root.step = 2 }
          )" + button +
                   R"("delete"; visible: root.step === 2; onClicked: root.step = 3 }
        })");
      // Set after the window is made, whose constructor sets it to 0. Here the time that
      // animations take matters.
      KindovaTheme::instance().duration = 200;
      // Keeps the first click well apart from the last one of the round before.
      QTest::lastMouseTimestamp += 1000;
      // The first click puts "delete" in the place of "pause". The second one lands on it and must
      // do nothing, so the step stays 2.
      for (int click = 0; click < 2; ++click) w.clickAt({20, 20});  // half a second later
      QCOMPARE(w.page->property("step"), 2);
      QTest::lastMouseTimestamp += 200;
      w.clickAt({20, 20});  // who goes on clicking means it
      QCOMPARE(w.page->property("step"), 3);
      KindovaTheme::instance().duration = 0;
    }
  }
};

QTEST_MAIN(ClicksTest)
#include "clicks_test.moc"
