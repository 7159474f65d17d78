// Types, composes and pastes into the text field as a user would.
#include <QClipboard>
#include <QQuickView>
#include <QStyleHints>
#include <QtTest>

#include "core/theme/kindova_theme.h"
#include "support/test_window.h"

// open() builds a new window for each case, with the field under test and a second one, "next", to
// take the focus. text() is what the field shows, while value and reports on the root are what the
// page was told. Many tests compare the two, as they may differ while a word is being composed or
// the page tidies the text. Cases often run with maxLines 0 as well, since a field of many lines
// must behave like one of a single line.
class TextFieldTest : public QObject {
  Q_OBJECT

 private slots:
  void initTestCase() { KindovaTheme::instance().duration = 0; }

  // Each row holds the properties as QML source for open(), the text and caret to begin with, what
  // is typed, and what must be left.
  void whatDoesNotFitNeverArrives_data() {
    QTest::addColumn<QString>("properties");
    QTest::addColumn<QString>("before");
    QTest::addColumn<int>("caret");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("after");
    QTest::newRow("no limit") << ""
                              << "ab" << 2 << "cd"
                              << "abcd";
    // One of three places is taken, so b and c fit and d is dropped.
    QTest::newRow("the start of it") << "maxLength: 3"
                                     << "a" << 1 << "bcd"
                                     << "abc";
    // There is room for one more: x goes in at the caret and y is dropped, while bc keeps its
    // place.
    QTest::newRow("in the middle, nothing falls off the end") << "maxLength: 4"
                                                              << "abc" << 1 << "xy"
                                                              << "axbc";
    // Each emoji is a sequence of joined code points but counts once, so the two fill the limit
    // and c is dropped.
    QTest::newRow("an emoji is one character") << "maxLength: 2"
                                               << "" << 0 << "👨‍👩‍👧👩🏽‍🍼c"
                                               << "👨‍👩‍👧👩🏽‍🍼";
    // The letter takes one code point and the family five, which makes six of four. An emoji is
    // not cut in two, and b does not slip in behind the one that was left out.
    QTest::newRow("code points") << "maxLength: 4; countsCodePoints: true"
                                 << "" << 0 << "a👨‍👩‍👧b"
                                 << "a";
    // The combining accent makes one character with the e, so the count stays at 1 though the
    // field was full.
    QTest::newRow("a mark joins the last one") << "maxLength: 1"
                                               << "e" << 1 << "\u0301"
                                               << "e\u0301";
    // Text that the page sets beyond the limit is not cut; it only cannot grow.
    QTest::newRow("too long already") << "maxLength: 2"
                                      << "abcd" << 4 << "x"
                                      << "abcd";
    // The full-width ２ becomes a plain 2, the letter and the dash are dropped, and 4 exceeds the
    // limit.
    QTest::newRow("digits") << "digitsOnly: true; maxLength: 3"
                            << "1" << 1 << "a２-34"
                            << "123";
    // In a field of one line \r\n becomes a single space, and the break at the end leaves nothing.
    QTest::newRow("one line") << ""
                              << "" << 0 << "a\r\nb\n"
                              << "a b";
    QTest::newRow("many lines") << "maxLines: 0"
                                << "" << 0 << "a\nb"
                                << "a\nb";
    // A line break counts as a character: a, the break and b make three.
    QTest::newRow("many lines, limited") << "maxLines: 0; maxLength: 3"
                                         << "a" << 1 << "\nbcd"
                                         << "a\nb";
  }
  void whatDoesNotFitNeverArrives() {
    QFETCH(const QString, properties);
    QFETCH(const QString, before);
    QFETCH(const QString, typed);
    QFETCH(const QString, after);
    QFETCH(const int, caret);
    // Text from an input method and text from the clipboard must meet the same limits.
    for (const bool pasted : {false, true}) {
      open(properties);
      // The value is set before the field gets the focus, because a focused field does not take
      // text from the page.
      root->setProperty("value", before);
      field->forceActiveFocus();
      input()->setProperty("cursorPosition", caret);
      if (pasted) {
        QGuiApplication::clipboard()->setText(typed);
        press(Qt::Key_V, Qt::ControlModifier);
      } else {
        compose({}, typed);
      }
      QCOMPARE(text(), after);
      // The page must be told just what the field shows, without the part that was dropped.
      QCOMPARE(root->property("value"), after);
    }
  }

  void keysObeyTheLimitAndUndoSurvivesIt() {
    open("maxLength: 2");
    field->forceActiveFocus();
    for (const auto key : {Qt::Key_A, Qt::Key_B, Qt::Key_C}) press(key);
    QCOMPARE(text(), "ab");
    press(Qt::Key_Backspace);
    press(Qt::Key_D);
    QCOMPARE(text(), "ad");
    // The refused c must not upset the history: undo has to lead back to the empty text.
    for (int i = 0; i < 3; ++i) press(Qt::Key_Z, Qt::ControlModifier);
    QCOMPARE(text(), "");
  }

  void oneStepOfUndoIsAWordAndNotThePage() {
    open("maxLines: 0");
    field->forceActiveFocus();
    // Qt's key codes for capital letters and the space equal their character codes, so the string
    // can serve as a list of keys. Without Shift they type small letters.
    for (const QChar key : QString("ONE TWO THREE")) press(Qt::Key(key.unicode()));
    QCOMPARE(text(), "one two three");
    press(Qt::Key_Z, Qt::ControlModifier);
    QCOMPARE(text(), "one two ");
    press(Qt::Key_Z, Qt::ControlModifier);
    QCOMPARE(text(), "one ");
    // Ctrl+Shift+Z and Ctrl+Y both redo one word.
    press(Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
    QCOMPARE(text(), "one two ");
    press(Qt::Key_Y, Qt::ControlModifier);
    QCOMPARE(text(), "one two three");

    open("");
    field->forceActiveFocus();
    press(Qt::Key_A);
    // A paste is a step of its own, kept apart from the letters typed before and after it: abcd
    // goes back to abc, then to a, then to nothing.
    QGuiApplication::clipboard()->setText("bc");
    press(Qt::Key_V, Qt::ControlModifier);
    press(Qt::Key_D);
    for (const char* const before : {"abc", "a", ""}) {
      press(Qt::Key_Z, Qt::ControlModifier);
      QCOMPARE(text(), before);
    }
  }

  void anInputMethodIsLeftAlone() {
    for (const QString properties : {"maxLength: 2", "maxLength: 2; maxLines: 3"}) {
      open(properties);
      field->forceActiveFocus();
      // The limit does not apply to text still being composed: nine characters stand in a field
      // for two, and the page hears nothing of them.
      compose("ni hao ma", {});
      QCOMPARE(input()->property("preeditText"), "ni hao ma");
      QCOMPARE(reports(), QStringList());
      compose("hao ma", "你");
      QCOMPARE(input()->property("preeditText"), "hao ma");
      // With 你 in the field one place is left, so only 好 of the two characters goes in.
      compose({}, "好吗");
      QCOMPARE(reports(), (QStringList{"你", "你好"}));

      press(Qt::Key_A, Qt::ControlModifier);
      compose("men", {});
      QVERIFY(text().isEmpty() && reports().size() == 2);  // what was selected is gone from the view only
      compose({}, "们");
      press(Qt::Key_A, Qt::ControlModifier);
      compose("x", {});
      // The composition ends with nothing in place of the selected text, so only now is the page
      // told that the field is empty.
      compose({}, {});
      QTRY_COMPARE(reports(), (QStringList{"你", "你好", "们", ""}));
    }
  }

  // It is handed over when the field loses the focus, and stays in the input method otherwise.
  void aWordStaysWhereItIsComposed() {
    for (const QString way : {"mouse", "paste", "keys"}) {
      open("maxLines: 0");
      field->forceActiveFocus();
      for (const auto key : {Qt::Key_A, Qt::Key_B}) press(key);
      compose("ni", "");
      // Plays an input method that commits its word when the focus goes. Nothing else commits it
      // here, so 你 can arrive only if the field lets go of the focus for a moment.
      connect(qobject_cast<QQuickItem*>(input()), &QQuickItem::activeFocusChanged, this, [&](bool focused) {
        if (!focused) compose(input(), "", "你");
      });
      if (way == "paste") {
        QGuiApplication::clipboard()->setText("x");
        QTest::keySequence(view.get(), QKeySequence::Paste);
      } else {
        if (way == "mouse")
          QTest::mouseClick(view.get(), Qt::LeftButton, {}, field->mapToScene({14, 20}).toPoint());
        else
          press(Qt::Key_Home, Qt::ControlModifier);
        press(Qt::Key_X);
      }
      // A paste goes in at the caret, behind the finished word. After a click at the left edge or
      // Ctrl+Home, x goes to the start, while the word stays behind ab, where it was composed.
      QCOMPARE(text(), way == "paste" ? "ab你x" : "xab你");

      compose("ni", "");
      // One Escape leaves the field even with a word in progress, and the caret must not go on
      // showing.
      press(Qt::Key_Escape);
      QVERIFY(!field->hasActiveFocus());
      QTRY_VERIFY(!input()->property("cursorVisible").toBool());
    }
  }

  // Qt commits it once more when the field is left, as ibus had not said that it was deleted.
  void aWordThatWasDeletedStaysSo() {
    for (const QString lines : {"maxLines: 1", "maxLines: 0"}) {
      open(lines);
      field->forceActiveFocus();
      press(Qt::Key_A);
      // The word is composed, taken away, and then committed with no turn of the event loop
      // between, as happens when the field is being left.
      const auto composeAndDelete = [&] {
        compose("你", {});
        compose({}, {});
        compose({}, "你");
      };
      composeAndDelete();
      // The focus goes in the same turn, so the late commit is discarded and only a remains.
      root->findChild<QQuickItem*>("next")->forceActiveFocus();
      QCOMPARE(root->property("value"), "a");
      field->forceActiveFocus();
      composeAndDelete();
      QCoreApplication::processEvents();  // it was no word of Qt's
      root->findChild<QQuickItem*>("next")->forceActiveFocus();
      // Here the events were processed before the focus went, so the commit counts as the user's
      // own and a character joins the a.
      QCOMPARE(text().size(), 2);
    }
  }

  // With ibus, Qt 6.8 takes it away at that moment.
  void aWordStaysWhenTheFieldIsLeft() {
    for (const QString lines : {"maxLines: 1", "maxLines: 0"}) {
      open(lines);
      auto* const next = root->findChild<QQuickItem*>("next");
      field->forceActiveFocus();
      compose("你", {});
      compose({}, {});
      // The focus goes in the same turn as the word was taken away, so the word is kept. Going
      // back and leaving once more must not add it a second time.
      for (auto* item : {next, field, next}) item->forceActiveFocus();
      QCOMPARE(root->property("value"), "你");
      field->forceActiveFocus();
      compose("好", {});
      compose({}, {});
      QCoreApplication::processEvents();  // the user has deleted it
      compose({}, {});                    // some say so again when the field is left
      next->forceActiveFocus();
      // 好 was gone for a whole turn of the event loop before the field was left, so it counts as
      // deleted and only 你 stays.
      QCOMPARE(text().size(), 1);
    }
  }

  // ibus and fcitx5 take it away at once, Qt says 0.1 s later that the window is left.
  void aWordStaysWhenAnotherWindowIsUsed() {
    for (const QString lines : {"maxLines: 1", "maxLines: 0"}) {
      open(lines);
      field->forceActiveFocus();
      // Sends the field the event it gets when its window is no longer the active one, with no
      // need for a second window.
      const auto leaveWindow = [&] {
        QFocusEvent away(QEvent::FocusOut, Qt::ActiveWindowFocusReason);
        QCoreApplication::sendEvent(QGuiApplication::focusObject(), &away);
      };
      compose("你", {});
      compose({}, {});
      compose({}, {});
      // 100 ms after the word vanished, leaving the window still counts as the cause, so 你 is
      // kept.
      QTest::qWait(100);
      leaveWindow();
      QCOMPARE(root->property("value"), "你");
      compose("好", {});
      compose({}, {});
      // Cleared and then committed is how a chosen word arrives. It must be there once, and
      // leaving the window must not add it again.
      compose({}, "好");
      QCoreApplication::processEvents();  // the user has chosen it
      leaveWindow();
      QCOMPARE(root->property("value"), "你好");
      compose("吗", {});
      compose({}, {});
      // 350 ms is too long for the window to be the cause, so 吗 stays deleted.
      QTest::qWait(350);  // the user has deleted it
      leaveWindow();
      QCOMPARE(text(), "你好");
    }
  }

  // Some input methods hand their word over before the focus goes, others after it.
  void aClickFindsWhatIsSearchedAsItWas() {
    for (const bool early : {false, true}) {
      open("searches: true");
      // Commits only if a word is still being composed. In the early case the line after the press
      // has already done so, and it must not arrive twice.
      connect(qobject_cast<QQuickItem*>(input()), &QQuickItem::activeFocusChanged, this, [&](bool focused) {
        if (!focused && !input()->property("preeditText").toString().isEmpty()) compose(input(), "", "ni");
      });
      field->forceActiveFocus();
      press(Qt::Key_A);
      compose("ni", "");
      // The press lies outside the field. Until the button is let go, nothing new may be reported:
      // fresh results could move what the user is clicking from under the pointer.
      QTest::mousePress(view.get(), Qt::LeftButton, {}, {350, 300});
      if (early) compose("", "ni");
      root->findChild<QQuickItem*>("next")->forceActiveFocus();
      QTest::qWait(60);
      QCOMPARE(reports(), QStringList("a"));
      QTest::mouseRelease(view.get(), Qt::LeftButton, {}, {350, 300});
      QTRY_COMPARE(reports(), (QStringList{"a", "ani"}));
      QCOMPARE(text(), "ani");
    }
  }

  void theTextIsTheUsersWhileTheFieldHasTheFocus() {
    open("");
    // The page now stores the text trimmed, so "a " comes back as "a". The field must keep the
    // space, or the next word would be joined to the last.
    root->setProperty("tidies", true);
    field->forceActiveFocus();
    press(Qt::Key_A);
    press(Qt::Key_Space);
    root->setProperty("value", "late echo");
    QCOMPARE(text(), "a ");
    press(Qt::Key_B);
    press(Qt::Key_Space);
    QCOMPARE(text(), "a b ");
    press(Qt::Key_Escape);
    QVERIFY(!field->hasActiveFocus());
    QTest::qWait(20);
    field->forceActiveFocus();  // as after a click on a button
    // The focus was away for a moment only, so the text still ends with its space: with the
    // trimmed one this would give "a bc".
    press(Qt::Key_C);
    QCOMPARE(text(), "a b c");
    root->setProperty("value", "late echo");
    press(Qt::Key_Escape);
    // Once the field has been left for longer, it takes the value that the page set in the
    // meantime.
    QTRY_COMPARE(text(), "late echo");

    field->forceActiveFocus();
    root->setProperty("value", "");
    // takeText is the way for a page to replace the text under the user's hands, for example to
    // empty the field.
    QMetaObject::invokeMethod(field, "takeText");
    QCOMPARE(text(), "");
    QCOMPARE(root->property("value"), "");
  }

  void aFieldThatGrowsShowsAllThatFits() {
    KindovaTheme::instance().duration = 50;
    open("maxLines: 3");
    KindovaTheme::instance().duration = 0;
    field->forceActiveFocus();
    for (const int lines : {2, 3}) {
      press(Qt::Key_Return);
      QTRY_COMPARE(input()->property("lineCount").toInt(), lines);
      QTest::qWait(100);  // it may scroll meanwhile
      // The first line stays 12 below the upper edge, so the text has not been scrolled although
      // the field grew with it.
      QCOMPARE(qobject_cast<QQuickItem*>(input())->mapToItem(field, QPointF()).y(), 12);
    }
  }

  void aTouchpadScrollsThePageByAShortText() {
    TestWindow w("TandriPage { property var screen; TandriTextField { minLines: 40; maxLines: 0 } }");
    const auto* const page = w.page->property("columnView").value<QQuickItem*>();
    ulong time = 0;
    // Builds the wheel events of a touchpad: with phases, a distance in pixels, and a timestamp 10
    // ms after the last.
    const auto turn = [&](Qt::ScrollPhase phase, int way) {
      const QPointF at(400, 300);
      QWheelEvent event(at, at, {0, way}, {0, way}, {}, {}, phase, false, Qt::MouseEventSynthesizedBySystem);
      event.setTimestamp(time += 10);
      QCoreApplication::sendEvent(&w.view, &event);
    };
    turn(Qt::ScrollBegin, 0);
    for (int i = 0; i < 9; ++i) turn(Qt::ScrollUpdate, -20);
    turn(Qt::ScrollEnd, 0);
    // The pointer is over the field, which shows all of its text and has nothing to scroll, so the
    // page has to move.
    QVERIFY(page->property("contentY").toReal() > 0);
    QTRY_VERIFY(!page->property("moving").toBool());  // it has heard of the end
  }

  void aPressOfTheMouseCountsWhereverItGoesAndHoweverLongItLasts() {
    // Makes the wait of 100 ms below count as a long press, which must not end the selection.
    QGuiApplication::styleHints()->setMousePressAndHoldInterval(60);
    for (const QString lines : {"one\none", "one one"})
      for (const bool waits : {false, true}) {
        open(lines.contains('\n') ? "maxLines: 0" : "");
        root->setProperty("value", lines);
        QTest::mousePress(view.get(), Qt::LeftButton, {}, letter(1));
        if (waits) QTest::qWait(100);
        QTest::mouseMove(view.get(), letter(5));  // in the next line it is straight below
        QTest::mouseRelease(view.get(), Qt::LeftButton, {}, letter(5));
        // From the left edge of letter 1 to that of letter 5 are four characters; with two lines
        // the break is one of them.
        QCOMPARE(input()->property("selectedText"), lines.mid(1, 4));
      }
    // A negative value brings back the platform's own interval.
    QGuiApplication::styleHints()->setMousePressAndHoldInterval(-1);
  }

  void aSteepPullSelectsWordsAndMovesNoPage() {
    for (const QByteArray lines : {"", "maxLines: 0"}) {
      TestWindow w("TandriPage { property var screen; TandriTextField { text: 'one two'; " + lines +
                   " } Item { implicitHeight: 900 } }");
      // An item without this property gives an invalid variant, which does not equal an empty
      // string, so this finds the inner text item.
      auto* const text = TestWindow::find(w.page, [](auto* i) { return i->property("selectedText") == ""; });
      const QPoint start = text->mapToScene({2, 12}).toPoint();
      QTest::mousePress(&w.view, Qt::LeftButton, {}, start);
      // Six times as far down as across is what a page would take for a pull of its own. The field
      // has to keep the mouse, and the last move beyond the end of the text then selects both
      // words.
      for (int i = 1; i <= 20; ++i) QTest::mouseMove(&w.view, start + QPoint(i, 6 * i));
      QTest::mouseMove(&w.view, start + QPoint(300, 120));
      QTest::mouseRelease(&w.view, Qt::LeftButton, {}, start + QPoint(300, 120));
      QCOMPARE(text->property("selectedText"), "one two");
    }
  }

  void aClickThatSlipsSelectsNoLetter() {
    for (const char* const lines : {"", "maxLines: 0"}) {
      open(lines);
      root->setProperty("value", "mmm");
      QTest::mousePress(view.get(), Qt::LeftButton, {}, letter(1));
      // The slip of 8 stays within a wide letter. If it selected that letter, 7 would replace it
      // and give m7m instead of m7mm.
      QTest::mouseMove(view.get(), letter(1) + QPoint(8, 0));
      QTest::mouseRelease(view.get(), Qt::LeftButton, {}, letter(1) + QPoint(8, 0));
      press(Qt::Key_7);
      QCOMPARE(text(), "m7mm");
    }
  }

  void aPressBesideTheTextIsMeantForIt() {
    for (const QString properties : {"", "maxLines: 0", "digitsOnly: true; maxLength: 2"}) {
      open(properties);
      root->setProperty("value", "20");
      const auto at = [this](int x, int y) { return field->mapToScene(QPoint(x, y)).toPoint(); };
      // The press falls in the margin left of the text, and the pull goes steeply down past the
      // field. It must still select from the first digit to the last.
      QTest::mousePress(view.get(), Qt::LeftButton, {}, at(5, 20));
      for (const int y : {30, 90}) QTest::mouseMove(view.get(), at(y, y));  // steeply
      QTest::mouseRelease(view.get(), Qt::LeftButton, {}, at(90, 90));
      QCOMPARE(input()->property("selectedText"), "20");
      press(Qt::Key_7);
      QCOMPARE(text(), "7");
      // A click in the same margin puts the caret before the 7, so 1 goes in front of it.
      QTest::mouseClick(view.get(), Qt::LeftButton, {}, at(5, 20));
      press(Qt::Key_1);
      QCOMPARE(text(), "17");
    }
  }

  void aClickAtTheEdgeOfANoteMeansTheLineNextToIt() {
    open("maxLines: 2");
    // Goes to the start or end of the text, so that a field of two lines shows that part, clicks
    // near an edge and types a 7 to mark the line that was hit. A negative y counts from the lower
    // edge.
    const auto type = [this](Qt::Key from, int y) {
      press(from, Qt::ControlModifier);
      QSignalSpy(view.get(), &QQuickWindow::frameSwapped).wait();  // it has its size
      const int inside = y < 0 ? int(field->height()) + y : y;
      QTest::mouseClick(view.get(), Qt::LeftButton, {}, field->mapToScene(QPoint(200, inside)).toPoint());
      press(Qt::Key_7);
    };
    root->setProperty("value", "1");
    type(Qt::Key_End, 5);
    QCOMPARE(text(), "17");
    input()->setProperty("text", "1\n2\n3\n4");
    type(Qt::Key_End, 5);
    QCOMPARE(text(), "1\n2\n37\n4");
    type(Qt::Key_Home, -5);
    QCOMPARE(text(), "1\n27\n37\n4");
  }

  void aClickWhereAWordWasDoubleClickedSelectsNoLine() {
    open("maxLines: 0");
    root->setProperty("value", "one two");
    const auto* const text = qobject_cast<QQuickItem*>(input());
    QTest::mouseClick(view.get(), Qt::LeftButton, {}, text->mapToScene({3, 3}).toPoint());  // in a new text
    QCOMPARE(input()->property("selectedText"), "");
    const QPoint place = text->mapToScene({12, 12}).toPoint();
    QTest::mouseDClick(view.get(), Qt::LeftButton, {}, place);
    QCOMPARE(input()->property("selectedText"), "one");
    for (int i = 0; i < 2; ++i) {
      // The delay of 2000 ms makes each a click of its own rather than the third of a row, so it
      // only sets the caret.
      QTest::mouseClick(view.get(), Qt::LeftButton, {}, place, 2000);
      QCOMPARE(input()->property("selectedText"), "");
    }
  }

  void threeClicksSelectALineAndNotItsBreak() {
    const int usual = QGuiApplication::styleHints()->mouseDoubleClickInterval();
    QGuiApplication::styleHints()->setMouseDoubleClickInterval(2000);  // tests click half a second apart
    open("maxLines: 0");
    root->setProperty("value", "one two\nthree");
    QSignalSpy(view.get(), &QQuickWindow::frameSwapped).wait();  // the field has its size
    const QPoint place = qobject_cast<QQuickItem*>(input())->mapToScene({12, 12}).toPoint();
    // The first delay is longer than the interval and starts a new count; the other two clicks
    // follow within it and make three.
    for (const int after : {3000, 1, 1}) QTest::mouseClick(view.get(), Qt::LeftButton, {}, place, after);
    QTRY_COMPARE(input()->property("selectedText"), "one two");
    QGuiApplication::styleHints()->setMouseDoubleClickInterval(usual);
    // Typing over the selection must leave the line break, or three would be joined to the 7.
    press(Qt::Key_7);
    QCOMPARE(text(), "7\nthree");
  }

  void aDoubleClickOnANumberSelectsItWithItsDecimals() {
    for (const QPoint place : {QPoint(5, 12), {60, 12}, {5, -8}, {60, 30}}) {  // also above and below it
      open("inputMethodHints: Qt.ImhFormattedNumbersOnly");
      root->setProperty("value", "90.0");
      auto* const shown = qobject_cast<QQuickItem*>(input());
      QTest::mouseDClick(view.get(), Qt::LeftButton, {}, shown->mapToScene(place).toPoint());
      // The point must not end the word, or only 90 would be selected and the rest would stay
      // behind the typed 7.
      QTRY_COMPARE(input()->property("selectedText"), "90.0");
      press(Qt::Key_7);
      QCOMPARE(text(), "7");
    }
  }

  void aDoubleClickOnAChineseWordSelectsNoSentence() {
    for (const char* const lines : {"", "maxLines: 0"})
      for (const auto& [edge, side] : {std::pair(2, 3), {4, -3}}) {
        open(lines);
        root->setProperty("value", "今天洗澡很开心，水温正好。");
        QTest::mouseDClick(view.get(), Qt::LeftButton, {}, letter(edge) + QPoint(side, 0));
        QTRY_COMPARE(input()->property("selectedText"), "洗澡");
      }
  }

  void aKeyForWordsTakesOneChineseWord() {
    for (const char* const lines : {"", "maxLines: 0"}) {
      open(lines);
      root->setProperty("value", "BB 今天洗澡很开心。 ");
      field->forceActiveFocus();
      press(Qt::Key_End);
      // The full stop goes together with the space behind it, and no word with them.
      press(Qt::Key_Backspace, Qt::ControlModifier);
      QCOMPARE(text(), "BB 今天洗澡很开心");
      press(Qt::Key_Left, Qt::ControlModifier);
      // The caret has stepped over 开心, so this takes 很 alone.
      press(Qt::Key_Backspace, Qt::ControlModifier);
      QCOMPARE(text(), "BB 今天洗澡开心");
      // Two steps to the left take in 洗澡 and then 今天, and stop at the space after BB.
      for (int i = 0; i < 2; ++i) press(Qt::Key_Left, Qt::ControlModifier | Qt::ShiftModifier);
      QCOMPARE(input()->property("selectedText"), "今天洗澡");
      press(Qt::Key_Delete);
      // Without the selected words the caret stands before 开心, which this removes.
      press(Qt::Key_Delete, Qt::ControlModifier);
      QCOMPARE(text(), "BB ");
      press(Qt::Key_Backspace, Qt::ControlModifier);
      QCOMPARE(text(), "");
    }
  }

  void nothingMovesWhenTheWindowIsLeftAndComesBack() {
    TestWindow w(R"(
TandriPage {
    property var screen
    TandriTextField { objectName: "name" }
    Item { implicitHeight: 900 }
})");
    auto* const page = w.page->property("columnView").value<QQuickItem*>();
    auto* const field = w.page->findChild<QQuickItem*>("name");
    field->forceActiveFocus();
    // Scrolls the focused field out of sight.
    page->setProperty("contentY", 300);
    QWindow other;
    other.show();
    other.requestActivate();
    QTRY_VERIFY(!field->hasActiveFocus());
    w.view.requestActivate();
    QTRY_VERIFY(field->hasActiveFocus());
    QTest::qWait(50);
    // The focus is back in the field, but the page must not jump to it just because the window
    // became active.
    QCOMPARE(page->property("contentY"), 300);
    w.press(Qt::Key_A);
    // Typing is a reason to show the field again, so now the page scrolls back to it.
    QTRY_VERIFY(page->property("contentY").toReal() < 100);
  }

  void aNoteIsSeenOnlyInItsPage() {
    open("maxLines: 3");
    QQuickItem page(root);
    page.setPosition({0, 200});
    page.setSize({400, 200});
    page.setClip(true);
    field->setParentItem(&page);
    field->forceActiveFocus();
    compose({}, "Slept");
    const QRect above(0, 0, 400, 200);
    const QImage before = view->grabWindow().copy(above);
    // The field now lies above the upper edge of its page, which clips. Only the upper half of the
    // window is compared: letters typed now must not be drawn there.
    field->setY(-100);  // scrolled away
    view->grabWindow();
    compose({}, " well");
    QCOMPARE(view->grabWindow().copy(above), before);
  }

  void enterAndTabGoWhereTheyShould() {
    open("maxLines: 3");
    field->forceActiveFocus();
    press(Qt::Key_Return);
    QCOMPARE(text(), "\n");
    press(Qt::Key_Tab);
    QVERIFY(!field->hasActiveFocus());

    // With this key Return sends, so Shift+Return is left for a line break; one of each gives one
    // break and one submission.
    open("maxLines: 3; enterKey: Qt.EnterKeySend");
    field->forceActiveFocus();
    press(Qt::Key_Return, Qt::ShiftModifier);
    press(Qt::Key_Return);
    QCOMPARE(text(), "\n");
    QCOMPARE(root->property("submitted"), 1);

    open("enterKey: Qt.EnterKeyNext");
    field->forceActiveFocus();
    press(Qt::Key_Enter);
    QVERIFY(root->findChild<QQuickItem*>("next")->hasActiveFocus());
  }

  void tabReplacesANumberAlsoAfterAClickOnTheFieldBefore() {
    TestWindow w(R"(
Item {
    property var screen
    property alias size: second.text
    TandriTextField { id: first; objectName: "first"; width: 100; text: "1" }
    TandriTextField { id: second; objectName: "second"; y: 100; width: 100; text: "5"; onChanged: text => second.text = text }
})");
    // The second field is clicked first, so it has had a caret from the mouse before Tab reaches
    // it. Tab must still select its 5, or the 7 would be added to it.
    for (const auto* const name : {"second", "first"}) {
      auto* const field = w.page->findChild<QQuickItem*>(name);
      QTest::mouseClick(&w.view, Qt::LeftButton, {}, field->mapToScene({30, 20}).toPoint());
      QVERIFY(field->hasActiveFocus());
    }
    for (const auto key : {Qt::Key_Tab, Qt::Key_7}) w.press(key);
    QCOMPARE(w.page->property("size"), "7");
  }

  void aDoubleClickLeavesTheFocusInTheFieldThatItOpens() {
    TestWindow w(R"(
Item {
    property var screen
    property alias name: field.text
    TandriTextButton { id: first; text: "Next"; onClicked: { visible = false; field.forceActiveFocus() } }
    TandriTextButton { objectName: "again"; text: "Again"; visible: false; onClicked: { visible = false; field.forceActiveFocus() } }
    TandriTextButton { text: "Save"; visible: !first.visible }
    TandriTextField { id: field; y: 100; text: "old"; onChanged: text => field.text = text }
})");
    // The first click hides the button and moves the focus to the field, so the second one meets
    // Save, which has appeared in the same place. It must not take the focus away. The old name is
    // replaced by what is typed.
    w.doubleClick("Next");
    for (const auto key : {Qt::Key_X, Qt::Key_Y}) w.press(key);
    QCOMPARE(w.page->property("name"), "xy");
    w.button("Save")->setVisible(false);
    w.page->findChild<QQuickItem*>("again")->setVisible(true);
    // This time nothing appears in place of the button. The z is added behind xy.
    w.doubleClick("Again");
    w.press(Qt::Key_Z);
    QCOMPARE(w.page->property("name"), "xyz");
  }

  void theMenuCutsCopiesAndPastesButNeverASecret() {
    QGuiApplication::clipboard()->setText("text");
    open("");
    root->setProperty("value", "secret");
    // With nothing selected there is nothing to cut or copy. Paste is offered because the
    // clipboard was filled above.
    QCOMPARE(choices(), (QStringList{"粘贴", "全选"}));
    choose("全选");
    QCOMPARE(choices(), (QStringList{"剪切", "复制", "粘贴", "全选"}));
    choose("剪切");
    QCOMPARE(text(), "");
    QCOMPARE(root->property("value"), "");
    choices();
    // The menu had the focus, so after the paste the input method has to be told of the text item
    // again, or it would not know where to compose.
    const QSignalSpy toldInputMethod(view.get(), &QWindow::focusObjectChanged);
    choose("粘贴");
    QCOMPARE(text(), "secret");
    QVERIFY(field->hasActiveFocus());
    QCOMPARE(toldInputMethod.last().first().value<QObject*>(), input());

    open("masked: true");
    root->setProperty("value", "secret");
    field->forceActiveFocus();
    press(Qt::Key_A, Qt::ControlModifier);
    // All is selected, yet a masked field offers neither cut nor copy.
    QCOMPARE(choices(), (QStringList{"粘贴", "全选"}));
    press(Qt::Key_C, Qt::ControlModifier);
    QCOMPARE(QGuiApplication::clipboard()->text(), "secret");
  }

 private:
  // Replaces the window of the case before, so root, field and whatever was taken from them
  // earlier must not be used after this call.
  void open(const QString& properties) {
    view = std::make_unique<QQuickView>();
    view->engine()->addImportPath("qrc:/");
    QQmlComponent component(view->engine());
    // The properties go in at %1 as QML source, separated by semicolons. reports keeps each text
    // as the field told it, value the last one, trimmed if tidies is set.
    component.setData(QString(R"(
      import QtQuick
      import Tandri
      Item {
        id: root
        property string value
        property var reports: []
        property bool tidies: false
        property int submitted: 0
        TextPresses {}
        TandriTextField {
          objectName: "field"
          width: 300
          text: root.value
          onChanged: text => { root.value = root.tidies ? text.trim() : text; root.reports = root.reports.concat(text) }
          onSubmitted: root.submitted++
          %1
        }
        TandriTextField { objectName: "next"; y: 100; width: 300 }
      })")
                          .arg(properties)
                          .toUtf8(),
                      {});
    root = qobject_cast<QQuickItem*>(component.create());
    QVERIFY2(root, qPrintable(component.errorString()));
    view->setContent({}, nullptr, root);
    view->resize(400, 400);
    view->show();
    QVERIFY(QTest::qWaitForWindowActive(view.get()));
    field = root->findChild<QQuickItem*>("field");
  }

  QObject* input() const { return field->property("input").value<QObject*>(); }
  QString text() const { return input()->property("text").toString(); }
  QPoint letter(int position) const {  // its left edge
    QRectF place;
    QMetaObject::invokeMethod(input(), "positionToRectangle", Q_RETURN_ARG(QRectF, place),
                              Q_ARG(int, position));
    // The rectangle is that of the caret, so its centre lies on the edge before the letter, at
    // half the height of the line.
    return qobject_cast<QQuickItem*>(input())->mapToScene(place.center()).toPoint();
  }
  QStringList reports() const { return root->property("reports").toStringList(); }
  void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
    QTest::keyClick(view.get(), key, modifiers);
  }
  void compose(const QString& preedit, const QString& commit) {
    // The event goes to whichever object has the focus, as from the platform. While the focus is
    // just going, callers name the object themselves.
    compose(QGuiApplication::focusObject(), preedit, commit);
  }
  static void compose(QObject* input, const QString& preedit, const QString& commit) {
    QInputMethodEvent event(preedit, {});
    event.setCommitString(commit);
    QCoreApplication::sendEvent(input, &event);
  }

  // Opens the context menu and leaves it open, so that choose() can click in it.
  QStringList choices() {
    QTest::mouseClick(view.get(), Qt::RightButton, {}, field->mapToScene({60, 20}).toPoint());
    QSignalSpy(view.get(), &QQuickWindow::frameSwapped).wait();  // it has its size
    QStringList texts;
    for (auto* item : menuItems()) texts += item->property("text").toString();
    return texts;
  }
  // Needs the menu that choices() has opened.
  void choose(const QString& text) {
    const auto items = menuItems();
    const auto item = std::ranges::find_if(items, [&](auto* i) { return i->property("text") == text; });
    QVERIFY(item != items.end());
    QTest::mouseClick(view.get(), Qt::LeftButton, {}, (*item)->mapToScene({20, 20}).toPoint());
    QTest::qWait(1);  // the menu closes
  }
  // Hidden and disabled entries are left out, so the lists hold only what the user can choose.
  QList<QQuickItem*> menuItems() const {
    QList<QQuickItem*> items;
    for (auto* item : view->contentItem()->findChildren<QQuickItem*>())
      if (item->inherits("QQuickMenuItem") && item->isVisible() && item->isEnabled()) items += item;
    return items;
  }

  std::unique_ptr<QQuickView> view;
  QQuickItem *root = nullptr, *field = nullptr;
};

QTEST_MAIN(TextFieldTest)
#include "text_field_test.moc"
