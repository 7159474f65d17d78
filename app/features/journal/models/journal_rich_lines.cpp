/*
 * Reads the marks of a text: what each line is, which words in it are marked, and what remains
 * without marks for lists, search and titles. parseLines numbers the lines and toggleChecklistLine
 * finds them again by that number, as both cut the text with linesOf. The same four patterns for
 * marked words serve parseJournalInlineSpans, which looks for all in one pass, and withoutMarks,
 * which applies them one by one.
 */
#include <QRegularExpression>

#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/models/journal_text_lines.h"

// Blanks are those of all languages; a dot ends at a line break of any kind.
static QRegularExpression pattern(const QString& text) {
  // PCRE takes this setting only at the very start of a pattern, so it is put before the whole
  // text here and not into the parts.
  return QRegularExpression("(*ANY)" + text, QRegularExpression::UseUnicodePropertiesOption);
}

static bool isDivider(QStringView line) {
  line = line.trimmed();
  return line == u"---" || line == u"***";
}

// The first rule that fits decides, so their order matters. Apart from a divider, a mark counts
// only at the very start of the line.
static JournalParsedLine parseLine(const QString& line) {
  using enum JournalTextBlockKind;
  static const auto checklistItem = pattern("^-\\s*\\[([ xX])\\]\\s*(.*)\\z");
  static const auto numberedItem = pattern("^([0-9]+)\\.\\s+(.*)\\z");

  if (isDivider(line)) return {.kind = divider};
  if (line.startsWith("# ")) return {.kind = heading1, .text = line.mid(2).trimmed()};
  if (line.startsWith("## ")) return {.kind = heading2, .text = line.mid(3).trimmed()};
  if (line.startsWith("### ")) return {.kind = heading2, .text = line.mid(4).trimmed()};
  // Before the bullets, since "- [ ] milk" begins with "- " too.
  if (line.startsWith('-'))
    if (const auto item = checklistItem.match(line); item.hasMatch())
      return {.kind = checklist, .text = item.captured(2), .checked = item.captured(1) != " "};
  if (line.startsWith("- ") || line.startsWith("• ")) return {.kind = bullet, .text = line.mid(2)};
  if (const auto item = numberedItem.match(line); item.hasMatch()) {
    // Too many digits for a qint64 still make a numbered item, only without a number.
    bool fits = false;
    const qint64 number = item.captured(1).toLongLong(&fits);
    return {
        .kind = numbered, .text = item.captured(2), .number = fits ? std::optional(number) : std::nullopt};
  }
  if (line.startsWith("> ")) return {.kind = quote, .text = line.mid(2)};
  return {.text = line};
}

QList<JournalParsedLine> JournalRichDoc::parseLines(const QString& text) {
  QList<JournalParsedLine> lines;
  for (const QString& line : linesOf(text)) {
    auto parsed = parseLine(line);
    // The size before the line is added: the first line is 0.
    parsed.lineIndex = int(lines.size());
    lines += parsed;
  }
  return lines;
}

// Only the box is written anew, what follows it stays with its blanks: "-[X]  milk" becomes "- [ ]
// milk". An index outside the text reads as an empty line, which is no item, so the text comes
// back unchanged.
QString JournalRichDoc::toggleChecklistLine(const QString& text, int lineIndex) {
  static const auto checklist = pattern("^-\\s*\\[([ xX])\\](\\s*.*)\\z");
  auto lines = linesOf(text);
  const auto item = checklist.match(lines.value(lineIndex));
  if (!item.hasMatch()) return text;
  lines[lineIndex] = (item.captured(1) == " " ? "- [x]" : "- [ ]") + item.captured(2);
  return lines.join('\n');
}

// Stars may also say how often: 2*90 ml, 60ml*3, 2 * 90.
static constexpr auto bold = "\\*\\*(.+?)\\*\\*", highlight = "==(.+?)==", strike = "~~(.+?)~~",
                      italic =
                          "(?<!\\*)(?<![0-9A-Za-z](?=\\*[0-9]))(?<!\\s(?=\\*\\s))\\*([^*\\n]+)\\*(?!\\*)";

QList<JournalInlineSpan> parseJournalInlineSpans(const QString& line) {
  // The order gives the groups their numbers, 1 to 4, which are read as kinds below: change both
  // together. Bold comes before italic, as both begin with a star.
  static const auto marks = pattern(QStringList{bold, highlight, strike, italic}.join('|'));
  QList<JournalInlineSpan> spans;
  qsizetype shown = 0;
  const auto plainUntil = [&](qsizetype end) {
    if (end > shown) spans += {.text = line.mid(shown, end - shown)};
  };
  for (auto all = marks.globalMatch(line); all.hasNext();) {
    const auto mark = all.next();
    plainUntil(mark.capturedStart());
    const int kind = mark.lastCapturedIndex();
    // The words within a mark are not searched again: "**a ==b==**" is one bold span with the text
    // "a ==b==".
    spans += {.text = mark.captured(kind),
              .bold = kind == 1,
              .italic = kind == 4,
              .highlight = kind == 2,
              .strike = kind == 3};
    shown = mark.capturedEnd();
  }
  // The rest behind the last mark, or the whole line when there is none.
  plainUntil(line.size());
  return spans;
}

// One kind of mark after the other: here marks within marks go too. Most lines have none, and a search asks
// for those of ten years.
static QString withoutMarks(QString line) {
  static const auto start =
      pattern("^(#{1,3}\\s+)?(-\\s*\\[[ xX]\\]\\s*)?([-•]\\s+)?([0-9]+\\.\\s+)?(>\\s+)?");
  static const struct {
    QString sign;
    QRegularExpression pattern;
  } marks[] = {
      {"**", pattern(bold)}, {"==", pattern(highlight)}, {"~~", pattern(strike)}, {"*", pattern(italic)}};
  // A line that begins with a letter has no mark at its start, which saves the pattern for most
  // lines.
  if (!line.isEmpty() && !line.front().isLetter()) line.remove(start);
  // Bold goes before italic, so that the single stars are looked for only after the pairs are
  // gone.
  for (const auto& mark : marks)
    if (line.contains(mark.sign)) line.replace(mark.pattern, "\\1");
  return line.trimmed();
}

QString JournalRichDoc::plainText(const QString& body, int lines) {
  QStringList texts, captions;
  for (const QString& line : linesOf(body)) {
    if (const auto media = JournalMediaLine::read(line))
      captions += media->caption;
    else if (const QString text = isDivider(line) ? QString() : withoutMarks(line); !text.isEmpty())
      texts += text;
    // With -1 this is never true, and the whole body is read.
    if (texts.size() == lines) break;
  }
  captions.removeAll(QString());
  return (texts.isEmpty() ? captions : texts).join('\n');
}

QString JournalRichDoc::firstLineTitle(const QString& body) {
  // Captions do not count as lines above, so a body of photos alone can give several: only the
  // first is taken.
  return plainText(body, 1).section('\n', 0, 0).trimmed();
}
