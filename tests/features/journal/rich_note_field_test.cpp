// Types and composes into the field where entries are written.
#include <QClipboard>
#include <QImage>
#include <QQuickTextDocument>
#include <QtTest>

#include "support/test_window.h"

class RichNoteFieldTest : public QObject {
  Q_OBJECT

 private slots:
  void onlyWhatTheUserChangesChanges() {
    // Holds a blank that does not break, a Windows line end and two Unicode separators, all of
    // which an editor might quietly replace.
    const QString stored = "a\u00a0b\r\n\u2028\u2029c";
    TestWindow window(page);
    auto* const field = open(window, stored);
    QVERIFY(reports().isEmpty());
    type(window, "x");
    // Once something is typed, the line end and the paragraph separator both come out as a plain
    // line feed, while the special blank and the line separator stay.
    QCOMPARE(reports().last(), "a\u00a0b\n\u2028\ncx");
    press(window, Qt::Key_Z);
    // Undo brings back the stored text itself, with its Windows line end, and losing the focus
    // afterwards must not report another form of it.
    QCOMPARE(reports().last(), stored);
    field->setFocus(false);
    QTest::qWait(1);
    QCOMPARE(reports().last(), stored);
  }

  void aPhotoKeepsItsLine() {
    const QString photo = "![a](media:1)";
    TestWindow window(page);
    // The cursor stands at the end, right behind the photo, so the letter has to open a line of
    // its own.
    open(window, photo);
    type(window, "b");
    QCOMPARE(reports().last(), photo + "\nb");
    input->setProperty("cursorPosition", 0);
    // Composed text follows the same rule as typed text: committed in front of the photo, it
    // pushes the photo to the next line.
    compose("ni", {});
    compose({}, "你");
    type(window, "c");
    QCOMPARE(reports().last(), "你c\n" + photo + "\nb");
    // Place 5 is behind "你c", the line end and "![", just before the caption's letter.
    input->setProperty("cursorPosition", 5);
    type(window, "d");  // its caption
    QCOMPARE(reports().last(), "你c\n![da](media:1)\nb");
    // The photo now takes up places 3 to 17. At its end, empty bold marks go to a new line as a
    // letter would.
    input->setProperty("cursorPosition", 17);
    press(window, Qt::Key_B);
    QCOMPARE(reports().last(), "你c\n![da](media:1)\n****\nb");
  }

  void nothingButACaptionIsWrittenIntoAPhoto() {
    const QString photo = "![a](media:1)";
    TestWindow window(page);
    open(window, photo);
    QGuiApplication::clipboard()->setText("b");
    press(window, Qt::Key_V);
    QCOMPARE(reports().last(), photo + "\nb");
    // Place 8 lies inside "media", which is not the user's to write. The letter goes to a new line
    // below the photo instead.
    input->setProperty("cursorPosition", 8);
    type(window, "c");
    QCOMPARE(reports().last(), photo + "\nc\nb");
    input->setProperty("cursorPosition", 8);
    type(window, "\n");
    QCOMPARE(reports().last(), photo + "\n\nc\nb");
    // Place 3 is behind the caption's letter, the one part of a photo that takes text, so the
    // paste goes in there.
    input->setProperty("cursorPosition", 3);
    press(window, Qt::Key_V);
    QCOMPARE(reports().last(), "![ab](media:1)\n\nc\nb");
  }

  void aPhotoIsDeletedAsAWhole() {
    const QString photo = "![a](media:1)";
    TestWindow window(page);
    open(window, "a\n" + photo + "\nb");
    const auto erase = [&](Qt::Key key, int from) {
      input->setProperty("cursorPosition", from);
      window.press(key);
    };
    // The photo takes up places 2 to 15. Backspace before "b" and Delete behind "a" would join a
    // line to it, so they only move the cursor, and nothing is reported. Delete at the photo
    // itself then removes it.
    erase(Qt::Key_Backspace, 16);
    erase(Qt::Key_Delete, 1);
    QVERIFY(reports().isEmpty());
    QCOMPARE(input->property("cursorPosition").toInt(), 2);
    window.press(Qt::Key_Delete);
    QCOMPARE(reports().last(), "a\n\nb");
    press(window, Qt::Key_Z);
    erase(Qt::Key_Backspace, 15);
    QCOMPARE(reports().last(), "a\n\nb");
    // The photo left an empty line. A second Backspace takes that away, too.
    window.press(Qt::Key_Backspace);
    QCOMPARE(reports().last(), "a\nb");
    for (const auto& [key, from] : {std::pair(Qt::Key_Backspace, 8), std::pair(Qt::Key_Delete, 3)}) {
      // More undo steps than were made, which is harmless and brings back the text with the photo
      // in it.
      for (int step = 0; step < 9; ++step) press(window, Qt::Key_Z);
      erase(key, from);  // a sign in it
      QCOMPARE(reports().last(), "a\n\nb");
    }
    for (int step = 0; step < 9; ++step) press(window, Qt::Key_Z);
    erase(Qt::Key_Backspace, 5);  // its caption
    QCOMPARE(reports().last(), "a\n![](media:1)\nb");
  }

  void aSelectionCutsNoPhotoInTwo() {
    // A selection that reaches into a photo, as from 0 to 5, takes all of it. One that only
    // touches its line end, as from 1 to 2, must leave the photo on a line of its own, so the
    // break stays. Within the caption, from 4 to 5, a letter is replaced as usual.
    const struct {
      int from, to;
      Qt::Key key;
      QString left;
    } cases[] = {{0, 5, Qt::Key_Delete, "\nb"},
                 {0, 2, Qt::Key_Delete, "![a](media:1)\nb"},
                 {0, 2, Qt::Key_C, "c\n![a](media:1)\nb"},
                 {1, 2, Qt::Key_Delete, "a\n![a](media:1)\nb"},
                 {15, 17, Qt::Key_C, "a\n![a](media:1)\nc"},
                 {4, 5, Qt::Key_C, "a\n![c](media:1)\nb"}};
    for (const auto& [from, to, key, left] : cases) {
      TestWindow window(page);
      open(window, "a\n![a](media:1)\nb");
      QMetaObject::invokeMethod(input, "select", Q_ARG(int, from), Q_ARG(int, to));
      window.press(key);
      QCOMPARE(root->property("value"), left);
    }
  }

  void undoNeverContinuesAList() {
    TestWindow window(page);
    open(window, "");
    type(window, "- a\n");
    // Return behind an item starts the next one by itself.
    QCOMPARE(reports().last(), "- a\n- ");
    // Undo and redo pass through the same line end again and again. If they were taken for typing,
    // each round would add another mark.
    for (int i = 0; i < 3; ++i) {
      while (!reports().last().isEmpty()) press(window, Qt::Key_Z);
      for (int step = 0; step < 9; ++step) press(window, Qt::Key_Z, Qt::ShiftModifier);
      QCOMPARE(reports().last(), "- a\n- ");
    }
    // Return on an item without words ends the list and takes its mark away.
    type(window, "\n");
    QCOMPARE(reports().last(), "- a\n");
  }

  void aListThatWasCopiedWhileReadingStaysOne() {
    TestWindow window(page);
    open(window, "");
    // The bullets and tabs with which a list is copied become the marks that are written here. The
    // tab between "swing" and "slide" is no part of a mark and stays.
    QGuiApplication::clipboard()->setText("•\tducks\n•\tdogs\n2.\tswing\tslide");
    press(window, Qt::Key_V);
    QCOMPARE(reports().last(), "- ducks\n- dogs\n2. swing\tslide");
    // The pasted number counts as a real one, so the list goes on with 3.
    type(window, "\n");
    QVERIFY(reports().last().endsWith("\n3. "));
  }

  void aWordAndItsLineKeepTheirLooksWhileItIsComposed() {
    TestWindow window(page);
    auto* const field = open(window, "# Title");
    // The second range is the title behind its mark, with the larger letters of a heading.
    const qreal size = looks().value(1).format.fontPointSize();
    QVERIFY(size > 12);
    QTextCharFormat marked;
    marked.setBackground(Qt::blue);
    // The input method asks for a blue background on its six letters. They must show it and still
    // have the size of the heading.
    compose("ni hao", {}, {{QInputMethodEvent::TextFormat, 0, 6, marked}});
    QVERIFY(reports().isEmpty());
    int end = 0;
    // The ranges must follow each other without gap or overlap. Only the one that starts at 7,
    // behind "# Title", is blue, and the last ends at 7 + 6 = 13.
    for (const auto& look : looks()) {
      QCOMPARE(look.start, end);  // else Qt Quick mixes them up
      end += look.length;
      QCOMPARE(look.format.background().color() == Qt::blue, look.start == 7);
      if (look.start > 0) QCOMPARE(look.format.fontPointSize(), size);
    }
    QCOMPARE(end, 13);
    compose({}, "你好");
    // One report in all: the letters on the way were never part of the text.
    QCOMPARE(reports(), QStringList("# Title你好"));
    QVERIFY(field->hasActiveFocus());
  }

  void aWordBehindAMarkIsNoPartOfIt() {
    for (const QString text : {"**a**", "- "}) {
      TestWindow window(page);
      open(window, text);
      const auto mark = looks().last().format;
      compose("ni", {});
      // The composed letters need a range of their own that starts where the text ends, or they
      // would be drawn in the faint colour of the mark before them.
      QCOMPARE(looks().last().start, text.size());
      QVERIFY(looks().last().format.foreground() != mark.foreground());
      // Composing is given up, and the mark must look as it did before.
      compose({}, {});
      QCOMPARE(looks().last().format, mark);
    }
  }

  void aCommandIsOneStepOfUndo() {
    TestWindow window(page);
    auto* const field = open(window, "one two");
    input->setProperty("cursorPosition", 0);
    for (int i = 0; i < 3; ++i) press(window, Qt::Key_Right, Qt::ShiftModifier, false);
    // Loses the focus as it would to a button. The command must still find the selection.
    field->setFocus(false);
    QMetaObject::invokeMethod(field, "apply", Q_ARG(int, 2));
    QCOMPARE(reports().last(), "**one** two");
    // The selection grows to include the marks.
    QCOMPARE(input->property("selectedText"), "**one**");
    press(window, Qt::Key_Z);
    QCOMPARE(reports().last(), "one two");

    input->setProperty("cursorPosition", 6);
    QMetaObject::invokeMethod(field, "apply", Q_ARG(int, 5));
    QCOMPARE(reports().last(), "- one two");
    press(window, Qt::Key_Z);
    QCOMPARE(input->property("cursorPosition"), 6);  // and not where the mark stood

    input->setProperty("cursorPosition", 7);
    // A command in the middle of composing: the unfinished "san" is not kept, and the marks are
    // set where the cursor was.
    compose("san", {});
    press(window, Qt::Key_I);
    type(window, "x");
    QCOMPARE(reports().last(), "one two*x*");
    press(window, Qt::Key_B);
    type(window, "y");
    // The stars of two marks side by side would run together, so a blank is put between them.
    QCOMPARE(reports().last(), "one two*x* **y**");
  }

  void aDividingLineTakesThePlaceOfMarkedWords() {
    TestWindow window(page);
    auto* const field = open(window, "one *two* three");
    QMetaObject::invokeMethod(input, "select", Q_ARG(int, 5), Q_ARG(int, 8));
    QMetaObject::invokeMethod(field, "apply", Q_ARG(int, 8));
    // The selection is only the word, but its two stars go as well, as they would otherwise stand
    // alone around the line.
    QCOMPARE(reports().last(), "one \n---\n three");
    press(window, Qt::Key_Z);
    QCOMPARE(reports().last(), "one *two* three");
  }

  // Before the blank that is left, a star would be read as that of a sum.
  void aSlantedPhraseMayLoseItsFirstWord() {
    const QString text = "one *two three* four";
    // Three Backspaces leave a blank right behind the star. What becomes of it depends on what
    // comes next: if the cursor goes away, the blank moves out in front of the star; a letter
    // takes the place of the lost word; undo brings back all three letters in one step.
    const std::pair<std::function<void(TestWindow&)>, const char*> ways[]{
        {[&](auto&) { input->setProperty("cursorPosition", 0); }, "one  *three* four"},
        {[&](auto& window) { window.press(Qt::Key_Backspace); }, "one *three* four"},
        {[&](auto& window) { type(window, "x"); }, "one *x three* four"},
        {[&](auto& window) { type(window, " "); }, "one   *three* four"},
        {[&](auto& window) { press(window, Qt::Key_B), type(window, "x"); }, "one **x** *three* four"},
        {[&](auto& window) { press(window, Qt::Key_I), type(window, "x"); }, "one x *three* four"},
        {[&](auto& window) { press(window, Qt::Key_Z); }, "one *two three* four"},
    };
    for (const auto& [goesOn, result] : ways) {
      TestWindow window(page);
      open(window, text);
      input->setProperty("cursorPosition", 8);
      for (int letter = 0; letter < 3; ++letter) window.press(Qt::Key_Backspace);
      // Lets the event loop run once, as the user would between two keys, so that work put off
      // until then is done.
      QTest::qWait(1);
      goesOn(window);
      QTRY_COMPARE(root->property("value"), result);
    }
  }

  void deletedWordsTakeTheirMarksAlong() {
    const QString text = "one **two** three";
    TestWindow window(page);
    open(window, text);
    QMetaObject::invokeMethod(input, "select", Q_ARG(int, 6), Q_ARG(int, 9));  // as a double click does
    QTest::keyClick(&window.view, Qt::Key_Delete);
    QCOMPARE(reports().last(), "one  three");
    press(window, Qt::Key_Z);
    QCOMPARE(reports().last(), text);

    // Letter by letter the marks stay when the word is gone. The next Backspace takes all four
    // stars at once, and the one after it the blank.
    input->setProperty("cursorPosition", 9);
    for (int i = 0; i < 3; ++i) QTest::keyClick(&window.view, Qt::Key_Backspace);
    QCOMPARE(reports().last(), "one **** three");  // another word may be typed in place of this one
    for (int i = 0; i < 2; ++i) QTest::keyClick(&window.view, Qt::Key_Backspace);
    QCOMPARE(reports().last(), "one three");

    compose({}, "今天**洗澡**");
    // Ctrl and Backspace delete the marked word together with its marks, but not the word before
    // it.
    window.press(Qt::Key_Backspace, Qt::ControlModifier);
    QCOMPARE(reports().last(), "one今天 three");
  }

  void aMarkedWordIsCorrectedAfterItsButton() {
    TestWindow window(page);
    open(window, "a ");
    press(window, Qt::Key_B);
    type(window, "lovd");
    press(window, Qt::Key_B);
    // The cursor stands behind the closing marks, yet Backspace takes the "d" and not a star, and
    // the next letter goes back into the bold word.
    window.press(Qt::Key_Backspace);
    type(window, "e");
    QCOMPARE(reports().last(), "a **love**");
    press(window, Qt::Key_B);
    type(window, " you");
    // From the "v" to behind the "y", across the closing marks. Both halves get marks of their
    // own: what stays is "**lo**" and what is cut is "**ve** y".
    QMetaObject::invokeMethod(input, "select", Q_ARG(int, 6), Q_ARG(int, 12));
    press(window, Qt::Key_X);
    QCOMPARE(reports().last(), "a **lo**ou");
    QCOMPARE(QGuiApplication::clipboard()->text(), "**ve** y");
    press(window, Qt::Key_Z);
    QCOMPARE(reports().last(), "a **love** you");
    QMetaObject::invokeMethod(input, "select", Q_ARG(int, 6), Q_ARG(int, 12));
    // A letter typed over the same selection joins the bold word in which the selection began.
    type(window, "t");
    QCOMPARE(reports().last(), "a **lot**ou");
    // The first press takes the plain "ou" and the second the bold word with its marks.
    for (const auto* const left : {"a **lot**", "a "}) {
      input->setProperty("cursorPosition", input->property("length"));
      window.press(Qt::Key_Backspace, Qt::ControlModifier);
      QCOMPARE(reports().last(), left);
    }
  }

  void marksWithoutAWordGoWithTheCursor() {
    TestWindow window(page);
    auto* const field = open(window, "one **two** 2*3*4");
    // Empty marks disappear once the cursor has left them. The stars in 2*3*4 mark nothing and
    // must survive.
    for (const auto key : {Qt::Key_B, Qt::Key_I}) {
      press(window, key);
      input->setProperty("cursorPosition", 0);
      QTRY_COMPARE(reports().last(), "one **two** 2*3*4");
      input->setProperty("cursorPosition", 17);
    }
    press(window, Qt::Key_B);
    field->setEnabled(false);  // while it is saved
    // Compared at once and not after a wait: what is saved must not contain the empty marks.
    QCOMPARE(reports().last(), "one **two** 2*3*4");
    field->setEnabled(true);
    field->forceActiveFocus();
    // Deletes the 3 between two stars of the sum, then the whole word "two". Only the word's marks
    // go once the cursor moves on.
    for (const auto& [end, letters] : {std::pair(15, 1), std::pair(9, 3)}) {
      input->setProperty("cursorPosition", end);
      for (int i = 0; i < letters; ++i) QTest::keyClick(&window.view, Qt::Key_Backspace);
      input->setProperty("cursorPosition", 0);
      QTest::qWait(1);
    }
    QCOMPARE(reports().last(), "one  2**4");
    press(window, Qt::Key_B);
    QGuiApplication::clipboard()->setText("a\nb");
    // Two lines are pasted between empty marks. Marks do not reach across a line end, so they are
    // dropped.
    press(window, Qt::Key_V);
    QCOMPARE(reports().last(), "a\nbone  2**4");
  }

  void aPictureInTheClipboardChangesNothing() {
    TestWindow window(page);
    open(window, "one");
    QGuiApplication::clipboard()->setImage(QImage(2, 2, QImage::Format_RGB32));
    // All is selected first, so a paste that deleted the selection before looking at the clipboard
    // would lose the text.
    press(window, Qt::Key_A);
    press(window, Qt::Key_V);
    QCOMPARE(root->property("value"), "one");
  }

  // Each was met by typing, marking and deleting at random.
  void noSignIsLeftWhereWordsWereMarked() {
    // Each case selects from one place to the other, or sets the cursor if both are the same,
    // presses the keys in turn and compares the whole text. For "**abc**" with 3 to 4 selected,
    // Return replaces the "b", and each half keeps its own marks: "**a**" above "**c**".
    const struct {
      QString text;
      int from, to;
      QList<QKeyCombination> keys;
      QString left;
    } cases[] = {
        {"a **b**", 2, 2, {Qt::CTRL | Qt::Key_I, Qt::Key_C}, "a *c* **b**"},
        {"a ", 2, 2, {Qt::CTRL | Qt::Key_I, Qt::Key_Space, Qt::Key_C}, "a  *c*"},
        {"a *b*", 4, 4, {Qt::Key_Backspace, Qt::Key_Home}, "a "},
        {"a", 1, 1, {Qt::CTRL | Qt::Key_B, Qt::CTRL | Qt::Key_B, Qt::CTRL | Qt::Key_Z, Qt::Key_Home}, "a"},
        {"a", 1, 1, {Qt::CTRL | Qt::Key_B, Qt::CTRL | Qt::Key_I, Qt::CTRL | Qt::Key_Z, Qt::Key_Home}, "a"},
        {"**abc**", 3, 4, {Qt::Key_Return}, "**a**\n**c**"},
        {"**ab**", 3, 3, {Qt::CTRL | Qt::Key_V}, "**a**x\ny**b**"},
        {"a ==bc== d", 0, 5, {Qt::CTRL | Qt::Key_X, Qt::Key_End, Qt::CTRL | Qt::Key_V}, "==c== da ==b=="},
        {"**ab** c", 4, 6, {Qt::Key_Backspace}, "ab c"},
        {"- a\n- b", 3, 3, {Qt::Key_Delete}, "- ab"},
        {"- [ ] a", 6, 6, {Qt::Key_Backspace}, "a"},
        {"- [ ] a", 3, 3, {Qt::Key_B}, "- [ ] ba"},
        {"- a", 0, 0, {Qt::Key_B}, "- ba"},
        {"![a](media:1)", 2, 3, {Qt::Key_Return}, "![a](media:1)\n"},
        {"*a*\n![](media:1)", 2, 2, {Qt::Key_Delete}, "*a*\n![](media:1)"},
        {"*ab*", 2, 2, {Qt::CTRL | Qt::Key_B, Qt::Key_Home}, "*ab*"},
        {"a", 1, 1, {Qt::CTRL | Qt::Key_B, Qt::Key_C, Qt::Key_Backspace, Qt::Key_Home}, "a"},
        {"**a**", 3, 3, {Qt::Key_Backspace, Qt::CTRL | Qt::Key_I, Qt::Key_Home}, ""},
        {"*a*",
         1,
         2,
         {Qt::CTRL | Qt::Key_B, Qt::CTRL | Qt::Key_Z, Qt::CTRL | Qt::Key_Y, Qt::Key_Home},
         "**a**"},
        {"*ab*", 2, 2, {Qt::CTRL | Qt::Key_B, Qt::CTRL | Qt::Key_B, Qt::Key_C}, "*acb*"},
        {"==ab==",
         3,
         3,
         {Qt::CTRL | Qt::Key_I, Qt::CTRL | Qt::Key_Z, Qt::CTRL | Qt::Key_Y, Qt::Key_Home},
         "==ab=="},
        {"2*90", 4, 4, {Qt::CTRL | Qt::Key_I, Qt::Key_Return, Qt::Key_Home}, "2*90\n"},
        {"2*90", 4, 4, {Qt::CTRL | Qt::Key_I, Qt::Key_Space, Qt::Key_B}, "2*90 *b*"},
        {"---", 3, 3, {Qt::Key_B}, "---\nb"},
        {"---", 3, 3, {Qt::Key_Return, Qt::Key_Backspace, Qt::Key_B}, "---\nb"},
        {"a\n---", 2, 2, {Qt::Key_B}, "a\nb\n---"},
        {"> ab\n---", 2, 5, {Qt::Key_B}, "> b\n---"},
        {"---\na", 4, 4, {Qt::Key_Backspace, Qt::Key_B}, "---\nb\na"},
        {"", 0, 0, {Qt::Key_Minus, Qt::Key_Minus, Qt::Key_Minus, Qt::Key_Space, Qt::Key_B}, "--- b"},
        {"**a**", 0, 0, {Qt::Key_2, Qt::Key_Asterisk, Qt::Key_3}, "2*3**a**"},
        {"a\n> b", 0, 2, {Qt::Key_C}, "cb"},
    };
    for (const auto& [text, from, to, keys, left] : cases) {
      TestWindow window(page);
      open(window, text);
      // Set anew for each case, because some of them cut and so change the clipboard.
      QGuiApplication::clipboard()->setText("x\ny");
      QMetaObject::invokeMethod(input, "select", Q_ARG(int, from), Q_ARG(int, to));
      for (const auto key : keys) {
        window.press(key.key(), key.keyboardModifiers());
        // Marks left empty are cleared a moment after the key, so the next key must not come
        // before that.
        QTest::qWait(1);
      }
      QCOMPARE(root->property("value"), left);
    }
  }

  void noWordMovesUnderTheMouse() {
    TestWindow window(page);
    open(window, "one two");
    input->setProperty("cursorPosition", 0);
    press(window, Qt::Key_B);
    const auto placeOf = [&](int letter) {
      QRectF place;
      QMetaObject::invokeMethod(input, "positionToRectangle", Q_RETURN_ARG(QRectF, place),
                                Q_ARG(int, letter));
      return input->mapToScene(place.center()).toPoint();
    };
    // The four stars of the empty marks move everything by four places: "two" now lies from 8 to
    // 11 and is selected from its end to its start.
    const QPoint start = placeOf(11), end = placeOf(8);
    QTest::mousePress(&window.view, Qt::LeftButton, {}, start);
    for (const QPoint place : {start - QPoint(12, 0), end}) QTest::mouseMove(&window.view, place);
    QTest::mouseRelease(&window.view, Qt::LeftButton, {}, end);
    // If the stars went while the button was held, the letters would slide under the mouse and
    // others would be selected. They go afterwards.
    QCOMPARE(input->property("selectedText"), "two");
    QTRY_COMPARE(reports().last(), "one two");
  }

  void aLineIsSelectedFromALittleBeforeIt() {
    TestWindow window(R"(
      Item {
        property var screen
        RichNoteField { x: 40; width: 300; text: "one\ntwo" }
      })");
    input = TestWindow::find(window.page, [](auto* item) { return item->inherits("QQuickTextArea"); });
    // The field starts at 40, so the press at 30 falls beside it and must still begin a selection
    // at the start of the line.
    QTest::mousePress(&window.view, Qt::LeftButton, {}, {30, 12});
    for (const int x : {45, 90, 200}) QTest::mouseMove(&window.view, {x, 12});
    QTest::mouseRelease(&window.view, Qt::LeftButton, {}, {200, 12});
    QCOMPARE(input->property("selectedText"), "one");
  }

  void aClickBetweenTwoLinesMeansTheLettersBesideIt() {
    TestWindow window(page);
    open(window, "one\ntwo");
    for (const auto button : {Qt::LeftButton, Qt::MiddleButton})  // which pastes there
      for (const int y : {2, 30, 31, 57}) {  // each line is 28 pixels high, its letters stand at its end
        QTest::mouseClick(&window.view, button, {}, {200, y});
        // Far to the right of the letters, the cursor goes to the end of the line that was hit: 3
        // behind "one", 7 behind "two". At 30 the mouse is in the second line, although nearer to
        // the letters of the first.
        QCOMPARE(input->property("cursorPosition").toInt(), y < 28 ? 3 : 7);
      }
  }

  // They go once they are left, but not between its two clicks.
  void aDoubleClickChoosesTheWordUnderItAlsoBehindEmptyMarks() {
    TestWindow window(page);
    open(window, "今天最让人忍不住笑");
    input->setProperty("cursorPosition", 0);
    press(window, Qt::Key_B);
    QRectF letter;
    // Behind four stars, place 10 is just before "不". Four pixels further right the click surely
    // falls on that letter and not on the one before.
    QMetaObject::invokeMethod(input, "positionToRectangle", Q_RETURN_ARG(QRectF, letter), Q_ARG(int, 10));
    window.doubleClickAt(input->mapToScene(letter.center() + QPointF(4, 0)).toPoint());
    QCOMPARE(input->property("selectedText"), "忍不住");
    QTRY_COMPARE(root->property("value"), "今天最让人忍不住笑");
  }

  void aSelectionPulledToTheEdgeGoesOn() {
    TestWindow window(R"(
      TandriPage {
        property var screen
        topPadding: 80
        pinnedBar: Item { implicitHeight: 60 }
        RichNoteField { text: "one line\n".repeat(40) }
      })");
    input = TestWindow::find(window.page, [](auto* item) { return item->inherits("QQuickTextArea"); });
    // First down to the end, then up to the start. The mouse stands still after its last move, so
    // the page must scroll and the selection grow by themselves. 40 lines of 9 signs each make
    // 360.
    for (const int way : {1, -1}) {  // the second time the page could be dragged, too
      const QPoint start(40, 300);
      QTest::mousePress(&window.view, Qt::LeftButton, {}, start);
      for (const QPoint pulled : {QPoint(6, 12), QPoint(12, 24), QPoint(20, way > 0 ? 299 : 190)})
        QTest::mouseMove(&window.view, start + QPoint(pulled.x(), way * pulled.y()));
      QTRY_COMPARE(input->property("cursorPosition").toInt(), way > 0 ? 360 : 0);
      QTest::mouseRelease(&window.view, Qt::LeftButton, {}, start);
    }
  }

 private:
  // A page that does what the real one does: it takes each change and gives it back to the field.
  // The first change ends the binding of value to stored, so the text must be set before anything
  // is typed. All reports are kept, to show also when there was none.
  static constexpr auto page = R"(
    FocusScope {
      id: page
      property var screen
      property string stored
      property string value: stored
      property var reports: []
      RichNoteField {
        objectName: "field"
        width: 300
        text: page.value
        onChanged: text => { page.value = text; page.reports = page.reports.concat(text) }
      }
    })";

  // Sets the text, gives the field the focus and puts the cursor at the end. The focus passes on
  // to the text area inside, which is kept as input for the other helpers, so this must come
  // before them.
  QQuickItem* open(TestWindow& window, const QString& text) {
    root = window.page;
    root->setProperty("stored", text);
    auto* const field = root->findChild<QQuickItem*>("field");
    field->forceActiveFocus();
    input = window.view.activeFocusItem();
    input->setProperty("cursorPosition", input->property("length"));
    return field;
  }
  // Every change so far, oldest first. A test may ask for the last one only after something was
  // reported.
  QStringList reports() const { return root->property("reports").toStringList(); }

  // Holds Ctrl unless told otherwise, unlike the press of the window itself, so Key_Z here means
  // undo.
  static void press(TestWindow& window, Qt::Key key, Qt::KeyboardModifiers modifiers = {},
                    bool control = true) {
    window.press(key, modifiers | (control ? Qt::ControlModifier : Qt::NoModifier));
  }
  // Signs are sent as Latin-1 keys, so other letters cannot be typed this way and must go through
  // compose.
  static void type(TestWindow& window, const QString& text) {
    for (const QChar letter : text) {
      if (letter == '\n')
        window.press(Qt::Key_Return);
      else
        QTest::keyClick(&window.view, letter.toLatin1());
    }
  }
  // Looks at the first line only, with the formats that are laid over the text for display and are
  // no part of it.
  QList<QTextLayout::FormatRange> looks() const {
    const auto* const document = input->property("textDocument").value<QQuickTextDocument*>()->textDocument();
    return document->firstBlock().layout()->formats();
  }
  // Acts as an input method: the preedit is shown but not yet text, while the commit is final.
  // Both empty means that composing was given up. The event goes to whatever has the focus.
  static void compose(const QString& preedit, const QString& commit,
                      const QList<QInputMethodEvent::Attribute>& attributes = {}) {
    QInputMethodEvent event(preedit, attributes);
    event.setCommitString(commit);
    QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
  }

  // Both belong to the window of the running test and are worthless once it is gone. Tests that
  // build their own page set input alone.
  QQuickItem *root = nullptr, *input = nullptr;
};

QTEST_MAIN(RichNoteFieldTest)
#include "rich_note_field_test.moc"
