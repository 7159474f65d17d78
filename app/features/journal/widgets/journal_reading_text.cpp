/*
 * Writes the lines of an entry into the text document of a view, formats them and works out where
 * each figure belongs. A change of the entry parses it anew, replaces the text if it differs,
 * rebuilds the figure rows and restyles; a change of theme only restyles. Styling ends by fitting
 * the attachment lines to their heights, and that ends by placing the figures, which also happens
 * when the width or the document size changes. Line i must be block i for this to work.
 */
#include "features/journal/widgets/journal_reading_text.h"

#include <QAbstractTextDocumentLayout>
#include <QQuickTextDocument>
#include <QTextBlock>
#include <QTextDocument>
#include <cmath>

#include "core/theme/kindova_theme.h"
#include "features/journal/widgets/journal_span_style.h"

static const TandriPalette& palette() { return *KindovaTheme::instance().palette(); }
static qreal scaled(qreal size) { return size * KindovaTheme::instance().textFactor(); }

static QTextCursor selection(const QTextBlock& block, int from, int to) {
  QTextCursor cursor(block);
  cursor.setPosition(block.position() + from);
  cursor.setPosition(block.position() + to, QTextCursor::KeepAnchor);
  return cursor;
}

void JournalReadingText::setView(QQuickItem* item) {
  view = item;
  document().setUndoRedoEnabled(false);
  connect(this, &JournalReadingText::changed, this, &JournalReadingText::show);
  connect(&KindovaTheme::instance(), &KindovaTheme::changed, this, &JournalReadingText::style);
  connect(view, &QQuickItem::widthChanged, this, &JournalReadingText::place);
  connect(document().documentLayout(), &QAbstractTextDocumentLayout::documentSizeChanged, this,
          &JournalReadingText::place);
  // Until now nothing here listened to changed, so this shows what was set before the view.
  emit changed();
}

QTextDocument& JournalReadingText::document() const {
  return *view->property("textDocument").value<QQuickTextDocument*>()->textDocument();
}

void JournalReadingText::show() {
  const QString before = shown.text();
  shown = JournalReadingLines::of(milestone, body, int(media.size()));
  // The same text with other ticks keeps its selection and its place on the page.
  if (const QString text = shown.text(); text != before) view->setProperty("text", text);
  showFigures();
  style();
}

// --- Looks

static QTextCharFormat styleOf(const JournalReadingLines::Look& look, bool done) {
  QTextCharFormat style;
  style.setFontPointSize(KindovaTheme::points(scaled(look.size)));
  style.setFontWeight(look.weight + 10);  // as in every text, see TandriText
  style.setFontItalic(look.italic);
  style.setFontStrikeOut(done);
  // What is copied as a styled text must not be written in the light ink of the night.
  if (done || look.ink != &TandriPalette::text)
    style.setForeground(done ? palette().textMuted : palette().*look.ink);
  return style;
}

static QTextBlockFormat blockOf(const JournalReadingLines::Line& line) {
  QTextBlockFormat format;
  const qreal indent = scaled(line.indent);
  // A plain line at text factor 1 gets round(16.5 × 1.82) = 30. A line without text brings its own
  // height, taken as it is.
  format.setLineHeight(line.height.value_or(std::round(scaled(line.look->size) * line.look->lineFactor)),
                       QTextBlockFormat::FixedHeight);
  format.setLeftMargin(indent);
  format.setTopMargin(line.above);
  format.setBottomMargin(line.below);
  if (line.centred) format.setAlignment(Qt::AlignHCenter);
  if (!line.mark.isEmpty()) {
    // Pulls the mark out to the left of the margin; the tab behind it leads back, so wrapped lines
    // begin under the text.
    format.setTextIndent(-indent);
    format.setTabPositions({{indent, QTextOption::LeftTab}, {2 * indent, QTextOption::LeftTab}});
  }
  return format;
}

void JournalReadingText::styleLine(const QTextBlock& block, const JournalReadingLines::Line& line) const {
  QTextCursor(block).setBlockFormat(blockOf(line));
  const auto style = styleOf(*line.look, line.done);
  // An empty line has no characters to paint, so its look has to be set on the block.
  QTextCursor(block).setBlockCharFormat(style);
  int place = 0;
  const auto paint = [&](const QString& text, const QTextCharFormat& with) {
    selection(block, place, place + int(text.size())).setCharFormat(with);
    place += int(text.size());
  };
  auto mark = style;
  mark.setForeground(palette().primary);
  mark.setFontWeight(710);
  // Mark and spans are painted in the order in which Line::text() joins them, or the positions
  // would drift.
  paint(line.mark, mark);
  for (const auto& span : line.spans) paint(span.text, journalSpanStyle(span, style));
}

void JournalReadingText::style() {
  QTextCursor all(&document());
  all.beginEditBlock();
  auto block = document().begin();
  for (const auto& line : shown.lines) {
    styleLine(block, line);
    block = block.next();
  }
  for (const auto& figure : shown.figures) {
    if (figure.kind != JournalFigure::Link) continue;
    QTextCharFormat link;
    link.setAnchor(true);
    link.setAnchorHref(figure.details["text"].toString());
    link.setForeground(palette().primary);
    link.setFontUnderline(true);
    // Merging keeps the size and weight of the words; it comes after the lines, whose formats
    // would wipe it out.
    selection(document().findBlockByNumber(figure.line), figure.from, figure.to).mergeCharFormat(link);
  }
  all.endEditBlock();
  // The lines of attachments have just been set back to height 0.
  fitMedia();
}

// --- Figures

// The document reports its new size also while it takes in another text.
bool JournalReadingText::isWritten() const { return document().blockCount() >= int(shown.lines.size()); }

void JournalReadingText::showFigures() {
  std::vector<ListRows::Row> next;
  std::map<JournalFigure::Kind, int> count;
  for (const auto& figure : shown.figures) {
    auto content = figure.details;
    content["kind"] = figure.kind;
    // The index has to lie below the number of attachments, which show() has handed to the parser.
    if (figure.kind == JournalFigure::Media) content["attachment"] = media[content["media"].toInt()];
    // The key counts within a kind: the second attachment is "4/1", also when a link is added
    // before it.
    next.push_back(
        {QString("%1/%2").arg(figure.kind).arg(count[figure.kind]++), [content] { return content; }});
  }
  rows.show(std::move(next));
}

void JournalReadingText::setMediaHeight(int index, qreal height) {
  // Rounded up, so that going from 200.2 to 200.8 stays 201 and lays nothing out again.
  const qreal whole = std::ceil(height);
  if (std::exchange(heights[index], whole) != whole) fitMedia();
}

void JournalReadingText::fitMedia() {
  if (!isWritten()) return;
  for (const auto& figure : shown.figures) {
    if (figure.kind != JournalFigure::Media) continue;
    const QTextBlock block = document().findBlockByNumber(figure.line);
    auto format = block.blockFormat();
    format.setLineHeight(heights.value(figure.details["media"].toInt()), QTextBlockFormat::FixedHeight);
    if (format != block.blockFormat()) QTextCursor(block).setBlockFormat(format);
  }
  place();
}

void JournalReadingText::place() {
  if (!isWritten()) return;
  places.clear();
  // In the order of the rows, so that place i belongs to figure i.
  for (const auto& figure : shown.figures) places += placeOf(figure);
  emit placed();
}

QRectF JournalReadingText::placeOf(const JournalReadingLines::Figure& figure) const {
  const QTextBlock block = document().findBlockByNumber(figure.line);
  const auto& line = shown.lines[size_t(figure.line)];
  const QTextLayout& text = *block.layout();
  if (text.lineCount() == 0) return {};  // before the view has a width
  const qreal width = view->width(), lineHeight = block.blockFormat().lineHeight();
  const QRectF place(0, text.position().y(), width, text.lineCount() * lineHeight);
  switch (figure.kind) {
    case JournalFigure::Divider:
    case JournalFigure::Media:
      return place;
    case JournalFigure::Link: {
      const auto first = text.lineForTextPosition(figure.from);
      // A wrapped link is placed by its first line alone: from 20 to 60 in a line that ends at 45
      // gives 20 to 45.
      const int end = std::min(figure.to, first.textStart() + first.textLength());
      const qreal x = first.cursorToX(figure.from);
      return QRectF(x, first.y(), first.cursorToX(end) - x, first.height()).translated(text.position());
    }
    default:  // Qt puts the baseline at four fifths of the line; letters reach up 0.74 of their size
      // Moves from the middle of the line to the middle of the letters: 0.8 L − 0.37 S − 0.5 L.
      // With a height of 30 and a size of 16.5 that is 2.895, so 3 down.
      return place.translated(0, std::round(0.3 * lineHeight - 0.37 * scaled(line.look->size)));
  }
}
