/*
 * Colours the source text of a note while it is written. For each block the start of the line
 * decides between attachment, divider, heading, checklist, bullet, number, quote and plain text;
 * the leading mark gets a look of its own and the rest goes through the inline spans, whose marks
 * stay visible but small and grey. After an edit a second pass splits the formats of blocks in
 * which a word is being composed, so that none overlap.
 */
#include "features/journal/widgets/rich_note_highlighter.h"

#include <QRegularExpression>
#include <set>

#include "core/theme/kindova_theme.h"
#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/models/journal_text_lines.h"
#include "features/journal/widgets/journal_span_style.h"

static const TandriPalette& palette() { return *KindovaTheme::instance().palette(); }

static void setSize(QTextCharFormat& style, qreal pixels) {
  const auto& theme = KindovaTheme::instance();
  style.setFontPointSize(theme.points(pixels * theme.textFactor()));
}

static QTextCharFormat inked(const QColor& colour, int weight = 400) {
  QTextCharFormat style;
  style.setForeground(colour);
  style.setFontWeight(weight + 10);  // as in every text, see TandriText
  return style;
}

// Set on leading marks and inline marks, so that besideMarks() can tell their ranges from those of
// words.
static constexpr int isMark = QTextFormat::UserProperty;

static QTextCharFormat markStyle() {
  QColor colour = palette().textMuted;
  colour.setAlpha(115);
  auto style = inked(colour, 500);
  setSize(style, 12);
  style.setProperty(isMark, true);
  return style;
}

RichNoteHighlighter::RichNoteHighlighter(QTextDocument* document) : QSyntaxHighlighter(document) {
  connect(&KindovaTheme::instance(), &KindovaTheme::changed, this, &QSyntaxHighlighter::rehighlight);
  // The base class has connected its own slot in its constructor, and slots run in order of
  // connection, so the formats are set by then.
  connect(document, &QTextDocument::contentsChange, this, &RichNoteHighlighter::partFormats);
}

// Ranges that overlap, the first on top, as ones that follow each other.
static QList<QTextLayout::FormatRange> sideBySide(const QList<QTextLayout::FormatRange>& ranges) {
  // Ranges from 0 to 6 and from 2 to 4 give the cuts 0, 2, 4 and 6, so three parts.
  std::set<int> cuts;
  for (const auto& range : ranges) cuts.insert({range.start, range.start + range.length});
  QList<QTextLayout::FormatRange> result;
  // Needs at least one range, which partFormats() makes sure of.
  for (auto start = cuts.begin(), end = std::next(start); end != cuts.end(); start = end++) {
    QTextLayout::FormatRange part{*start, *end - *start, {}};
    // Merged from the last to the first, so that the first overrides the others.
    for (auto range = ranges.rbegin(); range != ranges.rend(); ++range)
      if (range->start <= *start && range->start + range->length >= *end) part.format.merge(range->format);
    result += part;
  }
  return result;
}

// Qt takes a word that is being composed behind a mark for a part of it: small and grey.
static QList<QTextLayout::FormatRange> besideMarks(QList<QTextLayout::FormatRange> ranges, int word) {
  for (auto& range : ranges) {
    // A mark from 0 to 5 with the word at 2 leaves a rest of 3: the mark keeps 0 to 2, and 2 to 5
    // gets the ink of plain text.
    const int rest = range.start + range.length - word;
    if (!range.format.hasProperty(isMark) || range.start >= word || rest <= 0) continue;
    range.length -= rest;
    // At the end the new range has the lowest rank in sideBySide(), so the word's own look stays
    // on top. The loop must stop here, as appending can move the ranges.
    ranges.append({word, rest, inked(palette().text)});
    break;
  }
  return ranges;
}

// A word that is being composed has a look of its own. Qt Quick shows it in a wrong place when it overlaps
// with others. Called after each highlighting.
void RichNoteHighlighter::partFormats(int from, int, int added) {
  for (auto block = document()->findBlock(from); block.isValid() && block.position() <= from + added;
       block = block.next()) {
    auto* const layout = block.layout();
    if (!layout->preeditAreaText().isEmpty() && !layout->formats().isEmpty())
      layout->setFormats(sideBySide(besideMarks(layout->formats(), layout->preeditAreaPosition())));
  }
}

void RichNoteHighlighter::highlightBlock(const QString& line) {
  static const struct {
    QString mark;
    qreal size;
    int weight;
  } headings[] = {{"# ", 21, 800}, {"## ", 17.5, 700}, {"### ", 16.5, 700}};
  static const QRegularExpression checklistItem("^-\\s*\\[([ xX])\\]\\s*"), numberedItem("^[0-9]+\\.\\s+");

  const int length = int(line.size());
  const auto plain = inked(palette().text);
  const auto mark = [&](qsizetype size, QTextCharFormat style) {
    style.setProperty(isMark, true);
    setFormat(0, int(size), style);
  };

  if (line.startsWith("![") && JournalMediaLine::read(line)) {
    auto style = inked(palette().secondary, 600);
    style.setBackground(palette().secondarySoft);
    setSize(style, 13.5);
    return setFormat(0, length, style);
  }
  if (const auto text = line.trimmed(); text == "---" || text == "***") {
    auto style = inked(palette().borderStrong, 700);
    style.setFontLetterSpacingType(QFont::AbsoluteSpacing);
    style.setFontLetterSpacing(3);
    return setFormat(0, length, style);
  }
  // The blank belongs to the mark, so "## " does not pass for "# " and the order is free.
  for (const auto& heading : headings) {
    if (!line.startsWith(heading.mark)) continue;
    auto style = inked(palette().text, heading.weight);
    setSize(style, heading.size);
    mark(heading.mark.size(), markStyle());
    return styleInline(line, heading.mark.size(), style);
  }
  // Has to come before the bullets, as "- [ ] " begins with "- " too.
  if (const auto item = checklistItem.match(line); item.hasMatch()) {
    const bool ticked = item.captured(1) != " ";
    auto style = ticked ? inked(palette().textMuted) : plain;
    style.setFontStrikeOut(ticked);
    mark(item.capturedLength(), inked(ticked ? palette().secondary : palette().primary, 700));
    return styleInline(line, item.capturedLength(), style);
  }
  if (line.startsWith("- ") || line.startsWith("• ")) {
    mark(2, inked(palette().primary, 800));
    return styleInline(line, 2, plain);
  }
  if (const auto item = numberedItem.match(line); item.hasMatch()) {
    mark(item.capturedLength(), inked(palette().primary, 700));
    return styleInline(line, item.capturedLength(), plain);
  }
  if (line.startsWith("> ")) {
    auto style = inked(palette().textMuted);
    style.setFontItalic(true);
    mark(2, inked(palette().secondary, 800));
    return styleInline(line, 2, style);
  }
  styleInline(line, 0, plain);
}

void RichNoteHighlighter::styleInline(const QString& line, qsizetype from, const QTextCharFormat& style) {
  int place = int(from);
  const auto paint = [&](qsizetype length, const QTextCharFormat& with) {
    setFormat(place, int(length), with);
    place += int(length);
  };
  // The line is walked along with the spans, so mark, text and mark must add up to the source: a
  // mark size of 2 around 5 letters takes 9 places.
  for (const auto& span : parseJournalInlineSpans(line.sliced(from))) {
    auto inside = journalSpanStyle(span, style);
    // By day the ink comes back to full strength, also where the line or a strike had muted it.
    if (span.highlight && !palette().isNight) inside.setForeground(palette().text);
    paint(span.markSize(), markStyle());
    paint(span.text.size(), inside);
    paint(span.markSize(), markStyle());
  }
}
