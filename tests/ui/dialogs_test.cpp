// Questions asked from C++, and pages that hold unsaved input.
#include <QtTest>

#include "core/l10n/app_text.h"
#include "support/test_window.h"
#include "ui/dialogs/choice_dialog_state.h"
#include "ui/dialogs/message_dialog_state.h"

// Asks questions the way app code does: each job suspends at co_await while its dialog is open and
// stores the answer when it resumes, so a test can start it, act on the window and wait for the
// field to be filled.
class Records : public QObject {
  Q_OBJECT

 public:
  std::optional<bool> agreed;
  Job<> remove() {
    // The texts come from a function, not as finished strings, so that an open question can be
    // worded anew when the language changes.
    agreed =
        co_await confirm([] { return Question{tr("删除这条记录？"), tr("删除后无法恢复。"), tr("删除")}; });
  }

  // The outer optional tells whether the dialog has been answered, the inner one what was chosen:
  // after Escape the outer holds an empty inner one, which differs from holding nothing yet.
  std::optional<std::optional<int>> chosen;
  Job<> pick() {
    // The values differ from the positions 0 and 1, so handing back an index would be noticed.
    chosen = co_await choose<int>(
        "face", [] { return Message{.title = tr("宝宝档案"), .answers = {{"豆豆", 4}, {"小满", 7}}}; });
  }
};

static const char* const editor = R"(
  FocusScope {
    property var screen
    property string typed
    property alias dirty: guard.dirty
    property alias busy: guard.busy
    UnsavedChangesGuard { id: guard }
    UnsavedChangesGuard { dirty: guard.dirty; busy: guard.busy } // as of another page
    TandriTextButton { text: qsTr("继续编辑") }
    TandriTextField { y: 60; width: 200; text: parent.typed; onChanged: text => parent.typed = text }
  })";

class DialogsTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

 private slots:
  // Runs after each test function, so a warning collected meanwhile fails the test that caused it.
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void aQuestionIsAnsweredByKeysAndClicks() {
    TestWindow w(editor);
    Records records;
    const std::pair<std::function<void()>, bool> answers[]{
        {[&] { w.press(Qt::Key_Return); }, true},
        {[&] { w.press(Qt::Key_Left), w.press(Qt::Key_Space); }, false},
        {[&] { w.press(Qt::Key_Escape); }, false},
        {[&] { w.back(); }, false},
        {[&] { w.click("删除"); }, true},
        {[&] { w.click("取消"); }, false},
        {[&] { w.clickAt({10, 10}); }, false},
    };
    for (const auto& [act, agreed] : answers) {
      // Without this the wait below would be satisfied by the answer of the round before.
      records.agreed.reset();
      records.remove();
      act();
      QTRY_VERIFY(records.agreed);
      QCOMPARE(*records.agreed, agreed);
      // The page and the route beneath it remain; a dialog left open would make three.
      QCOMPARE(w.routes(), 2);
    }
  }

  void oneOfSeveralIsChosenByKeysAndClicks() {
    TestWindow w(editor);
    Records records;
    const std::pair<std::function<void()>, std::optional<int>> answers[]{
        {[&] { w.click("小满"); }, 7},
        {[&] { w.press(Qt::Key_Return); }, 4},
        {[&] { w.press(Qt::Key_Down), w.press(Qt::Key_Space); }, 7},
        {[&] { w.press(Qt::Key_Escape); }, std::nullopt},
    };
    for (const auto& [act, chosen] : answers) {
      records.chosen.reset();
      records.pick();
      act();
      QTRY_VERIFY(records.chosen);
      QCOMPARE(*records.chosen, chosen);
    }
  }

  void whoComesByKeyboardSeesWhatEnterPresses() {
    TestWindow w(editor);
    Records records;
    // Opens the question, notes whether its button shows the focus ring, and closes it again so
    // that the next call starts alike.
    const auto shown = [&] {
      records.remove();
      const bool ring = w.button("删除")->property("visualFocus").toBool();
      w.press(Qt::Key_Escape);
      return ring;
    };
    w.click("继续编辑");
    QVERIFY(!shown());
    w.press(Qt::Key_Tab);
    QVERIFY(shown());
  }

  void anOpenQuestionFollowsTheLanguage() {
    TestWindow w(editor);
    Records records;
    records.remove();
    AppText::setLanguage(AppLanguage::english);
    QVERIFY(w.button("Delete") && w.button("Keep editing"));
    // The language is shared by the whole process, and later tests look for the Chinese labels.
    AppText::setLanguage(AppLanguage::simplified);
    QVERIFY(w.button("删除"));
  }

  void arrowsMoveBetweenChoices() {
    TestWindow w(R"(
      FocusScope {
        id: root
        property var screen
        property string chosen
        function ask() { Navigator.openDialog(question, root).closed.connect(name => chosen = name) }
        Component {
          id: question
          TandriSimpleDialog {
            Repeater {
              model: ["Anna", "Ben", "Carla"]
              TandriSimpleDialogOption { text: modelData; onClicked: ScreenView.route.close(text) }
            }
          }
        }
      })");
    QMetaObject::invokeMethod(w.page, "ask");
    // Anna has the focus at first: Down to Ben, Down to Carla, Up to Ben, and Return closes the
    // dialog with that name.
    for (const auto key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Up, Qt::Key_Return}) w.press(key);
    QCOMPARE(w.page->property("chosen"), "Ben");
  }

  void backAsksOnceBeforeInputIsLost() {
    TestWindow w(editor);
    w.page->setProperty("dirty", true);
    w.back();
    // Both guards on the page are dirty, yet one question is opened: three routes, not four.
    QCOMPARE(w.routes(), 3);
    w.back();  // closes the question
    QTRY_COMPARE(w.routes(), 2);
    QTest::qWait(1);
    w.back();
    w.click("继续编辑");
    QTest::qWait(1);
    QCOMPARE(w.routes(), 2);
    w.page->setProperty("busy", true);
    // While busy the page neither leaves nor asks, although it is still dirty.
    w.back();
    QCOMPARE(w.routes(), 2);
    w.page->setProperty("busy", false);
    w.back();
    w.click("放弃并离开");
    QTRY_COMPARE(w.routes(), 1);
  }

  void typingGoesOnAfterTheQuestion() {
    TestWindow w(editor);
    w.page->setProperty("dirty", true);
    for (const auto key : {Qt::Key_Tab, Qt::Key_Tab, Qt::Key_A, Qt::Key_B}) w.press(key);
    w.back();
    QCOMPARE(w.routes(), 3);
    // Return presses the answer that has the focus, which here is the one that stays on the page.
    w.press(Qt::Key_Return);
    QTRY_COMPARE(w.routes(), 2);
    w.press(Qt::Key_C);
    QCOMPARE(w.page->property("typed"), "abc");

    w.clickAt({400, 400});  // takes the focus from the field
    w.back();
    w.click("继续编辑");
    QTRY_COMPARE(w.routes(), 2);
    QTRY_VERIFY(w.view.activeFocusItem()->inherits("QQuickTextField"));
    w.press(Qt::Key_D);
    QCOMPARE(w.page->property("typed"), "abcd");
  }

  void theWindowAsksToo() {
    TestWindow w(editor);
    w.page->setProperty("dirty", true);
    QVERIFY(!w.view.close());
    QVERIFY(!w.view.close());
    QCOMPARE(w.routes(), 3);
    w.press(Qt::Key_Escape);
    QTest::qWait(1);
    QVERIFY(w.view.isVisible());
    QVERIFY(!w.view.close());
    w.click("放弃并离开");
    QTRY_VERIFY(!w.view.isVisible());
  }

  void theWindowClosesOnceAllIsSaved() {
    TestWindow w(editor);
    w.page->setProperty("busy", true);
    QVERIFY(!w.view.close());
    QTest::qWait(1);
    QVERIFY(w.view.isVisible());
    // Nobody calls close() again: the end of the work completes the earlier attempt.
    w.page->setProperty("busy", false);
    QTRY_VERIFY(!w.view.isVisible());
  }

  void aCleanPageClosesAtOnce() {
    TestWindow w(editor);
    w.back();
    QCOMPARE(w.routes(), 1);
  }

  void theWindowClosesUnderAnOpenDialog() {
    TestWindow w(editor);
    Records records;
    records.remove();
    // A plain question from C++ does not hold the window, unlike unsaved input on a page.
    QVERIFY(w.view.close());
  }
};

QTEST_MAIN(DialogsTest)
#include "dialogs_test.moc"
