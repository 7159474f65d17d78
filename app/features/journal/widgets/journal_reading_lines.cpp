/*
 * Parses an entry into lines of text with their looks and distances, and into figures that point
 * at those lines by index. The milestone comes first, then a divider, then the segments of the
 * body with the attachments between them. A figure belongs to the line added last, so the line has
 * to be pushed before its figure. The joined text has one paragraph for each line, which lets a
 * line index serve as a block number in the document.
 */
#include "features/journal/widgets/journal_reading_lines.h"

#include <QRegularExpression>

using Look = JournalReadingLines::Look;
// Lines keep pointers to these constants, and the ink names a member of the palette, so a change
// of theme needs new styling but no new parsing.
static constexpr Look plain{16.5, 1.82, 400, &TandriPalette::text},
    heading1{22, 1.4, 800, &TandriPalette::text}, heading2{18, 1.45, 700, &TandriPalette::text},
    quoted{15.5, 1.82, 400, &TandriPalette::textMuted, true},
    caption{13, 1.5, 400, &TandriPalette::textMuted, true},
    milestoneName{14.5, 1.5, 700, &TandriPalette::tertiary};

// A document would begin a new line at some of these characters, and take others for its own.
static QString withoutSigns(QString text) {
  static const QRegularExpression signs("[\\n\\r\\x{2028}\\x{2029}\\x{FDD0}\\x{FDD1}\\x{FFFC}]");
  // A break left inside would split a line in two paragraphs and shift the line numbers behind it.
  return text.replace(signs, " ");
}

static QList<JournalInlineSpan> spansOf(const QString& text) {
  return parseJournalInlineSpans(withoutSigns(text));
}

QString JournalReadingLines::Line::text() const {
  QString all = mark;
  for (const auto& span : spans) all += span.text;
  return all;
}

QString JournalReadingLines::text() const {
  QStringList texts;
  for (const auto& line : lines) texts += line.text();
  return texts.join('\n');
}

JournalReadingLines JournalReadingLines::of(const QString& milestone, const QString& body, int attachments) {
  JournalReadingLines read;
  if (const QString name = milestone.trimmed(); !name.isEmpty()) {
    read.lines.push_back(
        {.look = &milestoneName, .spans = {{withoutSigns(name)}}, .indent = 40, .above = 11, .below = 31});
    read.addFigure(JournalFigure::Milestone);
  }
  const auto doc = JournalRichDoc::parse(body, attachments);
  // A blank body without attachments adds nothing, so an entry that has no milestone either ends
  // up with no lines at all.
  if (!doc.media.isEmpty() || !body.trimmed().isEmpty()) {
    read.lines.push_back({.look = &plain, .above = 20, .below = 20, .height = 1});
    read.addFigure(JournalFigure::Divider);
  }
  // Segment i stands before attachment i. Blank segments are skipped but still counted, since
  // check boxes carry the index.
  for (int i = 0; i < doc.segments.size(); ++i) {
    if (!doc.segments[i].trimmed().isEmpty()) read.addSegment(doc.segments[i], i);
    if (i < doc.media.size()) read.addMedia(doc.media[i]);
  }
  return read;
}

void JournalReadingLines::addSegment(const QString& text, int segment) {
  const auto parsed = JournalRichDoc::parseLines(text);
  const auto isQuote = [&](qsizetype i) {
    return i >= 0 && i < parsed.size() && parsed[i].kind == JournalTextBlockKind::quote;
  };
  for (qsizetype i = 0; i < parsed.size(); ++i) {
    addLine(parsed[i], segment);
    if (!isQuote(i)) continue;
    const bool goesOn = isQuote(i + 1), began = isQuote(i - 1);  // quotes that follow each other are one
    // Of three quotes in a row the first is joined below, the second on both sides and the third
    // above, with 16 only at the outer ends.
    lines.back().above = began ? 0 : 16;
    lines.back().below = goesOn ? 0 : 16;
    addFigure(JournalFigure::Quote, {{"joined", (began ? Qt::TopEdge : 0) | (goesOn ? Qt::BottomEdge : 0)}});
  }
}

void JournalReadingLines::addLine(const JournalParsedLine& line, int segment) {
  using enum JournalTextBlockKind;
  Line next{.look = &plain, .spans = spansOf(line.text)};
  switch (line.kind) {
    case paragraph:
      if (line.text.trimmed().isEmpty()) next = {.look = &plain, .height = 10};
      break;
    case heading1:
    case heading2:
      // The leading colons pick the looks; the bare names are the block kinds here.
      next.look = line.kind == heading1 ? &::heading1 : &::heading2;
      next.above = 10;
      next.below = 4;
      break;
    case bullet:
      next.mark = "•\t";
      next.indent = 20;
      break;
    case numbered:
      next.mark = QString::number(line.number.value_or(1)) + ".\t";
      next.indent = 30;
      break;
    case checklist:
      next.done = line.checked;
      next.indent = 34;
      next.above = next.below = 4;
      break;
    case quote:
      next.look = &quoted;
      next.indent = 18;
      break;
    case divider:
      next = {.look = &plain, .above = 16, .below = 16, .height = 1};
  }
  lines.push_back(next);
  if (line.kind == divider) addFigure(JournalFigure::Divider);
  if (line.kind == checklist)
    addFigure(
        JournalFigure::CheckBox,
        {{"text", next.text()}, {"ticked", line.checked}, {"segment", segment}, {"line", line.lineIndex}});
  addLinks();
}

void JournalReadingLines::addMedia(const JournalNoteMediaBlock& block) {
  const QString text = withoutSigns(block.caption.trimmed());
  // The height is 0 until the view of the attachment reports its own.
  lines.push_back({.look = &plain, .above = 14, .below = text.isEmpty() ? 14. : 6., .height = 0});
  // Added before the caption, or it would point at the caption's line.
  addFigure(JournalFigure::Media, {{"media", block.mediaIndex}, {"caption", text}});
  if (!text.isEmpty())
    lines.push_back({.look = &::caption, .spans = {{text}}, .centred = true, .above = 6, .below = 14});
}

void JournalReadingLines::addFigure(JournalFigure::Kind kind, const QVariantMap& details) {
  figures.push_back({.kind = kind, .line = int(lines.size()) - 1, .details = details});
}

// In Chinese the text goes on without a blank after an address: a name in Chinese only belongs to the address
// between two of its separators. The dot in "3.5" is none.
void JournalReadingLines::addLinks() {
  static const QString signs = "[^\\s<>\"\\x{2014}-\\x{2026}\\x{2E80}-\\x{10FFFF}]*",
                       chinese = "\\x{3040}-\\x{D7FF}",
                       name = "(?<=[/.=])[" + chinese + "][" + chinese +
                              "\\w()+%-]*(?=[/?#&.])(?!(?<=\\d)\\.\\d)";
  // The last character has to be a letter, digit, underscore or one of / # = & -, so a full stop
  // or bracket that ends the sentence stays out of the link.
  static const QRegularExpression address("\\bhttps?://" + signs + "(?:" + name + signs + ")*[\\w/#=&-]",
                                          QRegularExpression::CaseInsensitiveOption);
  for (auto all = address.globalMatch(lines.back().text()); all.hasNext();) {
    const auto link = all.next();
    addFigure(JournalFigure::Link, {{"text", link.captured()}});
    // Positions count the mark: right behind "•\t" a link begins at 2.
    figures.back().from = int(link.capturedStart());
    figures.back().to = int(link.capturedEnd());
  }
}
