/*
 * Checks how a journal body is read into lines, inline marks and media blocks, and how edits keep
 * the text and the attachments in step. A document is a list of text segments with a media block
 * between each two, so it has one segment more than blocks. Blocks name their attachment by an
 * index from 0, while the written lines count from 1. The operations return new documents, which
 * the tests chain and compare. Tables fix the single rules, and the last test runs random chains
 * of operations against them.
 */
#include "features/journal/models/journal_rich_doc.h"

#include <QRandomGenerator>
#include <QtTest>

using Blocks = QList<JournalNoteMediaBlock>;

static QString linesAs(const QString& text) {
  // Indexed by the line's kind with no check of the range, so the order has to follow the enum,
  // and a new kind needs its name here.
  static const char* const names[] = {"p", "h1", "h2", "bullet", "numbered", "checklist", "quote", "divider"};
  QStringList all;
  for (const auto& line : JournalRichDoc::parseLines(text))
    all += QString(names[int(line.kind)]) + (line.checked ? "x" : "") +
           (line.number ? QString::number(*line.number) : "") + ":" + line.text;
  return all.join('|');
}

static QString spansAs(const QString& text) {
  QString all;
  // The first flag that is set names the span, so one with two flags would show a single letter.
  // Plain text gets none.
  for (const auto& span : parseJournalInlineSpans(text))
    all += (span.bold        ? "B"
            : span.italic    ? "I"
            : span.highlight ? "H"
            : span.strike    ? "S"
                             : "") +
           ("<" + span.text + ">");
  return all;
}

// Made of all that means something in a body; what is typed has no media lines.
static QString randomText(QRandomGenerator& random, bool stored) {
  // The last four pieces are for stored text only, so a piece that can be typed belongs above
  // them. The others have no closing round bracket and cannot add up to a whole media line.
  static const QStringList pieces = {"\n",
                                     "\n",
                                     "\n\n",
                                     "\n\n\n",
                                     " ",
                                     "　",
                                     "a",
                                     "岚岚",
                                     "👶",
                                     "# ",
                                     "- ",
                                     "- [ ] ",
                                     "-[x]",
                                     "• ",
                                     "1. ",
                                     "> ",
                                     "---",
                                     "**",
                                     "==",
                                     "~~",
                                     "*",
                                     "]",
                                     "\\",
                                     "\\]",
                                     "![",
                                     "](media:",
                                     "\r\n",
                                     "\n![](media:1)\n",
                                     "\n![一](media:2)\n",
                                     "\n![](media:9)\n"};
  QString text;
  // The upper end is left out: of 30 pieces, typed text draws from 0 to 25.
  for (int i = random.bounded(25); i > 0; --i)
    text += pieces[random.bounded(int(pieces.size()) - (stored ? 0 : 4))];
  return text;
}

class JournalRichDocTest : public QObject {
  Q_OBJECT

 private slots:
  // A number that does not fit leaves the line numbered but without its value, so the long one
  // prints "numbered:a" where 12 prints "numbered12:item". "\r\n" is a single break, which makes
  // "a\r\n\n- b" three lines.
  void everyLineIsOfOneKind() {
    const QList<QPair<const char*, const char*>> cases = {
        {"  # Title", "p:  # Title"},
        {"#  Title ", "h1:Title"},
        {"## a", "h2:a"},
        {"### a", "h2:a"},
        {"#### a", "p:#### a"},
        {"  ***  ", "divider:"},
        {"1.item", "p:1.item"},
        {"12.  item", "numbered12:item"},
        {"99999999999999999999. a", "numbered:a"},
        {"١. a", "p:١. a"},
        {"-[X]done", "checklistx:done"},
        {"- [ ]　岚", "checklist:岚"},
        {"- []", "bullet:[]"},
        {"• item", "bullet:item"},
        {">  a", "quote: a"},
        {"a\r\n\n- b", "p:a|p:|bullet:b"},
    };
    for (const auto& [text, kinds] : cases) QCOMPARE(linesAs(text), kinds);
  }

  // Spans do not nest: "**a *b* c**" is one bold span that keeps the inner stars. In "***x***" two
  // stars open and the next two close, which leaves one star inside and one behind. The stars of
  // "2*90 ml, 60ml*3" stay text.
  void marksAreFoundFromLeftToRight() {
    const QList<QPair<const char*, const char*>> cases = {
        {"", ""},
        {"**a *b* c**", "B<a *b* c>"},
        {"a*b*c", "<a>I<b><c>"},
        {"2*90 ml, 60ml*3, *4* kg", "<2*90 ml, 60ml*3, >I<4>< kg>"},
        {"2 * 90 + 3 * 60, a* b*", "<2 * 90 + 3 * 60, a>I< b>"},
        {"***x***", "B<*x><*>"},
        {"**", "<**>"},
        {"==a==~~b~~ c", "H<a>S<b>< c>"},
        {"**a\u2028b**", "<**a\u2028b**>"},
    };
    for (const auto& [text, spans] : cases) QCOMPARE(spansAs(text), spans);
  }

  // A caption counts when the lines have no text: the photo is absent from "Hi\nmilk", while "one"
  // stands for a body of two photos. One sign is taken off a line, so "> 1. " keeps its "1. ".
  void listsShowTheTextWithoutMarks() {
    const QList<QPair<const char*, const char*>> cases = {
        {"# Hi\n- [x] **milk**\n---\n![photo](media:1)", "Hi\nmilk"},
        {"![one](media:1)\n![](media:2)", "one"},
        {" \n　", ""},
        {"> 1. **==a==** *b*", "1. a b"},
        {"![a](media:99999999999999999999)", "a"},
    };
    for (const auto& [body, text] : cases) QCOMPARE(JournalRichDoc::plainText(body), text);
    QCOMPARE(JournalRichDoc::firstLineTitle("\n## **第一次** 翻身\n今天"), "第一次 翻身");
  }

  void aTickChangesOnlyItsLine() {
    const auto toggled = &JournalRichDoc::toggleChecklistLine;
    QCOMPARE(toggled("- [X] a", 0), "- [ ] a");
    // A changed body is joined again with "\n", and the sign is written out as "- [x]", while the
    // two spaces behind it stay.
    QCOMPARE(toggled("x\r\n-[ ]  a", 1), "x\n- [x]  a");
    // Indexes -1 and 2 lie outside the two lines and 0 is no checklist line, so the body comes
    // back as it was, "\r\n" included.
    for (const int index : {-1, 0, 2}) QCOMPARE(toggled("x\r\n- [ ] a", index), "x\r\n- [ ] a");
  }

  void aBodyIsCutAtItsMediaLines() {
    // The second argument is the number of attachments. With none the body stays one segment,
    // blank ends included.
    const auto plain = JournalRichDoc::parse("\r\n a \n", 0);
    QCOMPARE(plain.segments, QStringList("\r\n a \n"));
    QCOMPARE(plain.serialize(), "\r\n a \n");

    const auto one = JournalRichDoc::parse("A\n\n![](media:1)\n\nB", 1);
    QVERIFY(one.segments == (QStringList{"A", "B"}) && one.media == (Blocks{{0, ""}}));
    QCOMPARE(one.serialize(), "A\n\n![](media:1)\n\nB");

    // Attachment 1 has no line here, so its block is put at the end with an empty caption, which
    // adds a third segment.
    const auto rest = JournalRichDoc::parse("\n\nA\n![x](media:2)\n", 2);
    QVERIFY(rest.segments == (QStringList{"A", "", ""}) && rest.media == (Blocks{{1, "x"}, {0, ""}}));

    // Each line misses the form in one way: number 0, a number above the count of 2, text behind
    // it, a space before it, a bare ] in the caption. They all stay text.
    const QString strange = "![](media:0)\n![](media:3)\n![](media:1)x\n ![](media:1)\n![a]b](media:1)";
    QCOMPARE(JournalRichDoc::parse(strange, 2).segments.first(), strange);
    // A leading zero and a trailing space are accepted. The second line for the same attachment
    // stays text, so the attachment has one block.
    QCOMPARE(JournalRichDoc::parse("![](media:01) \n![](media:1)", 1).segments,
             (QStringList{"", "![](media:1)"}));
  }

  void captionsComeBackAsTheyWere() {
    // These captions hold what would end a caption early or what the escaping itself uses, so
    // writing and reading have to undo each other exactly.
    const QString hard[] = {"]", "\\", "a\\", "\\]", "](media:2)", "[x]\\\\]", QString(6000, ']')};
    for (const auto& caption : hard) {
      const auto written = JournalRichDoc::parse("a", 1).updateCaption(0, caption).serialize();
      QCOMPARE(JournalRichDoc::parse(written, 1).media, (Blocks{{0, caption}}));
    }
    // A media line cannot hold a break, so the run "\r\n\n" becomes one space and the ends are
    // trimmed.
    QCOMPARE(JournalRichDoc::parse("", 1).updateCaption(0, " a\r\n\nb ").serialize(), "![a b](media:1)");
  }

  void attachmentsComeWhereTheCursorIs() {
    // The arguments are how many to add, the cursor, and its segment. Cursor 3 is on the empty
    // line, so "ab" and "cd" part there. position tells where the new files go in the attachment
    // list.
    const auto [doc, position] = JournalRichDoc::parse("ab\n\ncd", 0).insertMediaAtCursor(2, 3, 0);
    QVERIFY(doc.segments == (QStringList{"ab", "", "cd"}) && doc.media == (Blocks{{0, ""}, {1, ""}}));
    QCOMPARE(position, 0);

    // A cursor past the end counts as the end. The new block takes index 1 and the one captioned b
    // moves on to 2.
    const auto second = doc.updateCaption(1, "b").insertMediaAtCursor(1, 99, 1);
    QCOMPARE(second.position, 1);
    QCOMPARE(second.doc.segments, (QStringList{"ab", "", "", "cd"}));
    QCOMPARE(second.doc.media, (Blocks{{0, ""}, {1, ""}, {2, "b"}}));
    QCOMPARE(doc.insertMediaAtCursor(0, 0, 0).position, 2);
    // Cursors 1 and 5 are inside a mark and 4 is just before the closing one; the cut has to fall
    // outside the pair each time.
    for (const int cursor : {1, 4, 5}) {  // also between two stars
      const auto marked = JournalRichDoc::parse("**ab**", 0).insertMediaAtCursor(1, cursor, 0).doc;
      QVERIFY(marked.segments.contains("**ab**"));
    }
  }

  void blocksMoveByParagraphs() {
    // A block moves over one paragraph at a time, and a line with just a space parts paragraphs as
    // an empty one does. From behind p2, a goes up between p1 and p2, or down between p3 and p4.
    const auto doc = JournalRichDoc::parse("p1\n \np2\n![a](media:1)\np3\n\np4\n![b](media:2)", 2);
    const auto up = doc.moveMediaUp(0);
    QCOMPARE(up.segments, (QStringList{"p1", "p2\n\np3\n\np4", ""}));
    // The second move reaches the top, so a third changes nothing.
    QVERIFY(up.moveMediaUp(0).moveMediaUp(0) == up.moveMediaUp(0));
    const auto down = doc.moveMediaDown(0);
    QCOMPARE(down.segments, (QStringList{"p1\n \np2\n\np3", "p4", ""}));
    // First a passes p4, then its neighbour b. The blocks change places but keep their indexes,
    // which still name the same attachments.
    const auto past = down.moveMediaDown(0).moveMediaDown(0);
    QCOMPARE(past.media, (Blocks{{1, "b"}, {0, "a"}}));
    QVERIFY(doc.moveMediaDown(1) == doc && doc.moveMediaUp(2) == doc && doc.moveMediaUp(-1) == doc);

    // The segments on both sides are joined by an empty line, and b goes from index 1 to 0, as one
    // attachment fewer is left.
    const auto removed = doc.removeMediaBlockAt(0);
    QCOMPARE(removed.segments, (QStringList{"p1\n \np2\n\np3\n\np4", ""}));
    QCOMPARE(removed.media, (Blocks{{0, "b"}}));
  }

  void attachmentsFollowTheirLines() {
    const QStringList photos = {"A", "B", "C"};
    // The lines name 3 and then 1, so the files become C and A, and B, which has no line, comes
    // last. The lines are numbered anew from 1 as they stand.
    const auto doc = JournalRichDoc::parse("x\n![c](media:3)\ny\n![a](media:1)", 3);
    const auto ordered = JournalRichDoc::normalizeMediaOrder(doc, photos);
    QCOMPARE(ordered.attachments, (QStringList{"C", "A", "B"}));
    QCOMPARE(ordered.doc.serialize(), "x\n\n![c](media:1)\n\ny\n\n![a](media:2)\n\n![](media:3)");
    const auto none = JournalRichDoc::normalizeMediaOrder(doc, QStringList());
    QVERIFY(none.attachments.isEmpty() && none.doc.segments == QStringList("x\n\ny"));
  }

  // Whatever is written and done, each attachment keeps its place and caption, and what was written once is
  // written the same again.
  void noBodyLosesItsShape() {
    // A fixed seed gives the same texts on each run, so a failure can be repeated.
    QRandomGenerator random(18);
    for (int round = 0; round < 5000; ++round) {
      const QString any = randomText(random, true);
      QCOMPARE(JournalRichDoc::parse(any, 0).serialize(), any);
      // The result is not compared; the call just has to return for such texts.
      JournalRichDoc::plainText(any);

      QList<int> photos;
      for (int i = random.bounded(4); i > 0; --i) photos += i;
      auto doc = JournalRichDoc::parse(randomText(random, false), int(photos.size()));
      for (int step = 0; step < 6; ++step) {
        // Afterwards a block's index equals its place and the photos stand in the same order. The
        // cases below need this, as they use at both for a block and for its photo.
        auto next = JournalRichDoc::normalizeMediaOrder(doc, photos);
        QCOMPARE(next.attachments.size(), photos.size());
        QCOMPARE(next.doc.segments.size(), next.doc.media.size() + 1);
        for (int i = 0; i < next.doc.media.size(); ++i) QCOMPARE(next.doc.media[i].mediaIndex, i);
        // The found block is read with no test for the end of the list, so it has to exist; the
        // sizes and indexes compared above establish that for next.doc.
        const auto captionOf = [](const auto& blocks, qsizetype photo) {
          return std::ranges::find(blocks, int(photo), &JournalNoteMediaBlock::mediaIndex)->caption;
        };
        for (int i = 0; i < photos.size(); ++i)
          QCOMPARE(captionOf(next.doc.media, next.attachments.indexOf(photos[i])), captionOf(doc.media, i));
        doc = next.doc;
        photos = next.attachments;

        // Runs from -1 to 3, so places outside the document come up too.
        const int at = random.bounded(5) - 1;
        switch (random.bounded(5)) {
          case 0:
            doc = doc.moveMediaUp(at);
            break;
          case 1:
            doc = doc.moveMediaDown(at);
            break;
          case 2:
            doc = doc.removeMediaBlockAt(at);
            // For a place outside, no block is removed, and then the photo has to stay as well.
            if (doc.media.size() < photos.size()) photos.removeAt(at);
            break;
          case 3: {
            const auto inserted = doc.insertMediaAtCursor(1, random.bounded(9), at);
            doc = inserted.doc;
            // Blocks from this position on have moved up by one, and inserting here moves their
            // photos likewise.
            photos.insert(inserted.position, 100 * round + step);
            break;
          }
          default:
            doc = doc.updateCaption(at, any.simplified()).updateSegment(at, randomText(random, false));
        }
      }
      // The first writing may set empty lines around media lines, so the comparison starts from
      // text that was written once.
      const auto text = doc.serialize();
      const auto again = JournalRichDoc::parse(text, int(photos.size()));
      QCOMPARE(again.serialize(), text);
    }
  }
};
QTEST_GUILESS_MAIN(JournalRichDocTest)
#include "journal_rich_doc_test.moc"
