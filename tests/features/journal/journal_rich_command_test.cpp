/*
 * Checks the text edits of a rich text editor as plain functions on strings, with no window. The
 * tests walk tables of before and after texts: typed turns a marked string into text, anchor and
 * caret, the function under test answers with a change or a new caret place, and shown writes the
 * outcome back as a marked string. A change holds a range, its replacement and the new selection,
 * and does nothing until applyTo is given the text it was worked out for.
 */
#include "features/journal/models/journal_rich_command.h"

#include <QtTest>

// "a[b]c" is a text with its b selected, "a|b" one with the cursor between its letters.
static TypedText typed(QString text) {
  const auto take = [&](QChar mark) {
    const auto place = text.indexOf(mark);
    if (place >= 0) text.remove(place, 1);
    return place;
  };
  // The cursor mark is tried first and ends the search, so a text in the tables cannot hold a '|'
  // of its own. An absent mark gives -1, which leads on to the brackets.
  if (const auto caret = take('|'); caret >= 0) return {text, caret, caret};
  // The order matters: the caret is counted after the anchor's mark has gone. In "a ⟦b⟧" the marks
  // are at 2 and 4, and the caret becomes 3, its place in "a b".
  const auto anchor = take(u'⟦'), caret = take(u'⟧');
  return {text, anchor, caret};
}

static QString shown(TypedText typed) {
  if (typed.anchor == typed.caret) return typed.text.insert(typed.caret, '|');
  // The caret's mark goes in first so that the anchor's index still holds, which needs an anchor
  // that lies before the caret.
  return typed.text.insert(typed.caret, u'⟧').insert(typed.anchor, u'⟦');
}

class JournalRichCommandTest : public QObject {
  Q_OBJECT

 private slots:
  // A selection that starts inside a line's sign is widened to take in all of it: from "- [ ⟦]
  // milk⟧" it goes back to the line's start, and the stars are set behind "- [ ] ". Media lines
  // and dividers get no marks. A line command on two lines changes the first and leaves a cursor,
  // as "t⟦wo\nth⟧ree" becomes "- t|wo".
  void aCommandChangesTheSelectionOrItsLine() {
    using enum JournalRichCommand::Name;
    const struct {
      const char* before;
      JournalRichCommand::Name command;
      const char* after;
    } cases[] = {
        {"a|b", Bold, "a**|**b"},
        {"a ⟦word⟧", Bold, "a ⟦**word**⟧"},
        {"⟦**word**⟧ b", Bold, "⟦word⟧ b"},
        {"⟦**word**⟧", Italic, "⟦*word*⟧"},
        {"⟦===⟧", Highlight, "⟦=======⟧"},
        {"a **word|** b", Bold, "a **word**| b"},
        {"**a** *word|*", Italic, "**a** *word*|"},
        {"**a**b|**c**", Bold, "**a**b**|****c**"},
        {"a **|** b", Bold, "a | b"},
        {"a **⟦word⟧** b", Bold, "a ⟦word⟧ b"},
        {"a ⟦**⟧word** b", Bold, "a ⟦word⟧ b"},
        {"a *word⟦*⟧ b", Bold, "a ⟦**word**⟧ b"},
        {"**a ⟦word⟧**", Bold, "**a** ⟦word⟧"},
        {"**a ⟦word⟧ b**", Italic, "**a** ⟦*word*⟧ **b**"},
        {"**⟦word⟧**", Highlight, "⟦==word==⟧"},
        {"⟦*word*⟧", Bold, "⟦**word**⟧"},
        {"⟦a **word**⟧", Bold, "⟦**a word**⟧"},
        {"⟦2*90 ml, 3*60 ml⟧", Bold, "⟦**2*90 ml, 3*60 ml**⟧"},
        {"a **|**", Italic, "a *|*"},
        {"**a |**", Italic, "**a** *|*"},
        {"⟦a **word**\n*b*⟧", Bold, "⟦**a word**\n**b**⟧"},
        {"⟦a\n![b](media:1)\nc⟧", Bold, "⟦**a**\n![b](media:1)\n**c**⟧"},
        {"a\n⟦![](media:1)⟧", Bold, "a\n⟦![](media:1)⟧"},
        {"**⟦Anna** and⟧ Ben", Bold, "⟦**Anna and**⟧ Ben"},
        {"⟦**a** and **b**⟧", Bold, "⟦**a and b**⟧"},
        {"⟦*a* and *b*\nc⟧", Italic, "⟦*a and b*\n*c*⟧"},
        {"a\n⟦# Title⟧", Bold, "a\n⟦# **Title**⟧"},
        {"a\n⟦word\n⟧b", Bold, "a\n⟦**word**\n⟧b"},
        {"⟦- one\n\n---\n- [ ] two\nth⟧ree", Highlight, "⟦- ==one==\n\n---\n- [ ] ==two==\n==th==⟧ree"},
        {"**a**⟦b\nc⟧", Italic, "**a**⟦ *b*\n*c*⟧"},
        {"⟦# **one**\n**two**⟧", Bold, "⟦# one\ntwo⟧"},
        {"⟦a\n-⟧ milk", Bold, "⟦**a**\n- ⟧milk"},
        {"a\n- [ ⟦] milk⟧", Bold, "a\n⟦- [ ] **milk**⟧"},
        {"![b](me⟦dia:1)\na\n![](me⟧dia:2)", Bold, "⟦![b](media:1)\n**a**\n![](media:2)⟧"},
        {"a\n![b](m⟦edi⟧a:1)", Bold, "a\n⟦![b](media:1)⟧"},
        {"- [ ] buy m|ilk", Bullet, "[ ] buy m|ilk"},
        {"- [ ] buy| milk", Checklist, "buy| milk"},
        {"- [ ] buy| milk", Heading1, "# buy| milk"},
        {"- [x] done|", Checklist, "- [ ] done|"},
        {"# Title|", Heading2, "## Title|"},
        {"#| Title", Heading1, "|Title"},
        {"### Title|", Heading1, "# Title|"},
        {"one\n|two\nthree", Quote, "one\n> |two\nthree"},
        {"one\nt⟦wo\nth⟧ree", Bullet, "one\n- t|wo\nthree"},
        {"|\ntwo", Bullet, "- |\ntwo"},
        {"⟦![](media:1)\na⟧", Bullet, "|![](media:1)\na"},
        {"abc|", Divider, "abc\n---\n|"},
        {"abc\n|", Divider, "abc\n---\n|"},
        {"⟦abc⟧", Divider, "---\n|"},
        {"**abc|**", Divider, "**abc**\n---\n|"},
    };
    // The change is applied to the bare text, the same that it was computed from, and not to the
    // string with the cursor marks.
    for (const auto& [before, command, after] : cases)
      QCOMPARE(shown(applyRichCommand(typed(before), command).applyTo(typed(before).text)), after);
  }

  // The function is called when the newline is already in the text. It gives a further change, or
  // nothing if the plain newline may stand, as after "text". A number too long to count on from is
  // followed by 2. A break inside a pair closes it and opens it again, while one at the edge of a
  // pair moves outside it.
  void enterContinuesAListOrEndsIt() {
    const QList<QPair<const char*, const char*>> cases = {
        {"3. milk|", "3. milk\n4. |"},
        {"99999999999999999999. milk|", "99999999999999999999. milk\n2. |"},
        {"- [x] done|", "- [x] done\n- [ ] |"},
        {"- a|b\nc", "- a\n- |b\nc"},
        {"• a|", "• a\n|"},
        {"text|", "text\n|"},
        {"a\n- |\nb", "a\n|\nb"},
        {"- [ ] |", "|"},
        {"•|", "|"},
        {"2.|", "|"},
        {"|", "\n|"},
        {"a **word|** b", "a **word**\n| b"},
        {"*two |words*", "*two *\n*|words*"},
        {"==|word==", "\n==|word=="},
        {"- **milk|**\n- b", "- **milk**\n- |\n- b"},
        {"**a** b|**c**", "**a** b\n|**c**"},
        {"**a**|**c**", "**a**\n|**c**"},
        {"a **|**", "a \n**|**"},
        {"2*90 ml|, 3*60 ml", "2*90 ml\n|, 3*60 ml"},
    };
    for (const auto& [before, after] : cases) {
      const TypedText old = typed(before);
      // Plays the Enter key: an empty range at the caret becomes one newline and the cursor lands
      // behind it. For "- a|b" the caret goes from 3 to 4.
      const TypedText now =
          TextChange{old.caret, old.caret, "\n", old.caret + 1, old.caret + 1}.applyTo(old.text);
      const auto change = continueRichListOnEnter(old.text, now);
      QCOMPARE(shown(change ? change->applyTo(now.text) : now), after);
    }
    QVERIFY(!continueRichListOnEnter("- a", typed("- a\n\n|")));  // pasted
  }

  void aLetterBesideAMarkIsDeletedAndNotTheMark() {
    // With back the caret steps left over marks, otherwise right, so that a letter is next in line
    // for deletion. In "a **b**| c" it goes from 7 to 5, just behind b. Stars that make no pair,
    // and marks in a caption, are not stepped over.
    const struct {
      const char* before;
      bool back;
      const char* after;
    } cases[] = {
        {"a **b**| c", true, "a **b|** c"},
        {"a **|b** c", true, "a |**b** c"},
        {"a |**b** c", false, "a **|b** c"},
        {"a **b|** c", false, "a **b**| c"},
        {"a\n*b*| c", true, "a\n*b|* c"},
        {"**a**|**b**", true, "**a|****b**"},
        {"**a****|b**", true, "**a|****b**"},
        {"3*60 ml, 2*|90", true, "3*60 ml, 2*|90"},
        {"![*a*|](media:1)", true, "![*a*|](media:1)"},
    };
    for (const auto& [before, back, after] : cases) {
      const auto [text, anchor, caret] = typed(before);
      const auto place = pastMarks(text, caret, back);
      QCOMPARE(shown({text, place, place}), after);
    }
  }

  void whatIsLeftOfMarkedWordsKeepsItsMarks() {
    // A selection that cuts through a pair leaves a half without its partner, so the missing mark
    // is written anew: "==a⟦b== c **d⟧e**" closes the left rest with == and opens the right one
    // with **. A pair with nothing left in it goes too. Null stands for no change, where a plain
    // deletion leaves the marks in order.
    const QList<QPair<const char*, const char*>> cases = {
        {"a **b ⟦c** d⟧ e", "a **b |** e"},
        {"a ⟦b **c⟧ d** e", "a |** d** e"},
        {"a **⟦b** c⟧", "a |"},
        {"⟦a **b⟧**", "|"},
        {"==a⟦b== c **d⟧e**", "==a|==**e**"},
        {"**a⟦b** c *d⟧e*", "**a|** *e*"},
        {"a **b⟦** c⟧", "a **b|**"},
        {"**lo⟦ve*⟧*", "**lo|**"},
        {"a *⟦*b*⟧* c", "a | c"},
        {"a **b⟦**⟧ c", "a b| c"},  // only a sign was chosen
        {"a **⟦b⟧** c", "a | c"},
        {"**a**⟦ ⟧*b*", "**a**| *b*"},
        {"**a⟦b** ⟧*c*", "**a|** *c*"},
        {"- [⟦ ] a⟧b", "- [ ] |b"},  // pulled a little too far
        {"a⟦b\n-⟧ c", "a|c"},
        {"- a⟦\n⟧- [ ] b", "- a|b"},
        {"⟦- a\n-⟧ b", "|- b"},
        {"a ⟦**b** c⟧", nullptr},
        {"**a⟦b⟧c**", nullptr},
    };
    for (const auto& [before, after] : cases) {
      const auto change = deleteSelected(typed(before), false);
      QCOMPARE(change.has_value(), after != nullptr);
      if (change) QCOMPARE(shown(change->applyTo(typed(before).text)), after);
    }
    QVERIFY(!deleteSelected(typed("a **⟦b⟧** c"), true));  // another word is marked in its place
  }

  void aLineOfItsOwnStandsApart() {
    // Empty lines are added only towards text on the cursor's own line: "a|b" gets one on each
    // side, a cursor on an empty line none. From inside "*==a|==*" the new line goes behind both
    // closing marks, so no pair is split.
    const QList<QPair<const char*, const char*>> cases = {{"|", "> x\n|"},
                                                          {"ab|", "ab\n\n> x\n|"},
                                                          {"a|b", "a\n\n> x\n\n|b"},
                                                          {"a\n|\nb", "a\n> x\n|\nb"},
                                                          {"*==a|==*", "*==a==*\n\n> x\n|"}};
    for (const auto& [before, after] : cases)
      QCOMPARE(shown(insertOwnLine(typed(before), "> x").applyTo(typed(before).text)), after);
  }

  void wordsAreTypedBesideAMark() {
    // A letter typed between the two characters of a mark would break it. The cursor moves
    // outward, before an opening mark or behind a closing one, so in "a =|=b==" it goes from 3 to
    // 2. Between two whole marks it stays.
    const QList<QPair<const char*, const char*>> cases = {
        {"a **b*|* c", "a **b**| c"}, {"a =|=b==", "a |==b=="},   {"**|**", "**|**"},
        {"**b|** c", "**b|** c"},     {"**bo|ok**", "**bo|ok**"}, {"2*|*3", "2*|*3"}};
    for (const auto& [before, after] : cases) {
      const TypedText now = typed(before);
      const auto place = besideMark(now.text, now.caret);
      QCOMPARE(shown({now.text, place, place}), after);
    }
  }

  void aPhotoMovesWithItsCaption() {
    // If the text already has a line with the number that is inserted, that line is moved and not
    // doubled. The duck keeps its caption although the inserted line has none, and the line of
    // media:1 stays where it is.
    const QList<QPair<const char*, const char*>> cases = {
        {"a|", "a\n\n![](media:2)\n|"},
        {"![duck](media:2)\na\nb|", "a\nb\n\n![duck](media:2)\n|"},
        {"a\n\n![duck](media:2)\n\nb\n\n|", "a\n\nb\n\n![duck](media:2)\n|"},
        {"a **b|** c\n![](media:2)", "a **b**\n\n![](media:2)\n\n| c\n"},
        {"a\n\n![](media:2)|\n\nb", "a\n\n![](media:2)\n\n|b"},
        {"![](media:2)|", "![](media:2)\n|"},
        {"![](media:1)\n|", "![](media:1)\n![](media:2)\n|"}};
    for (const auto& [before, after] : cases)
      QCOMPARE(shown(insertOwnLine(typed(before), "![](media:2)").applyTo(typed(before).text)), after);
  }
};

// The class is declared in a .cpp file, so the moc output has to be included below it; without
// that its meta-object is not defined and the program does not link.
QTEST_GUILESS_MAIN(JournalRichCommandTest)
#include "journal_rich_command_test.moc"
