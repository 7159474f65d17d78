#include "features/journal/models/journal_rich_command.h"

#include <QRegularExpression>
#include <limits>

#include "features/journal/models/journal_rich_doc.h"

static QRegularExpression pattern(const QString& text) {
  return QRegularExpression(text, QRegularExpression::UseUnicodePropertiesOption);
}

static qsizetype lineStart(const QString& text, qsizetype place) {
  return place == 0 ? 0 : text.lastIndexOf('\n', place - 1) + 1;
}

static qsizetype lineEnd(const QString& text, qsizetype place) {
  const auto end = text.indexOf('\n', place);
  return end < 0 ? text.size() : end;
}

// A line has one mark at its start: another one takes its place, the same one takes it away.
static TextChange toggleLinePrefix(const QString& text, qsizetype start, const QString& prefix) {
  static const QStringList others = {"# ", "## ", "### ", "- [ ] ", "- [x] ", "- ", "> "};
  const auto from = lineStart(text, start), end = lineEnd(text, start);
  const QStringView line = QStringView(text).sliced(from, end - from);

  QString added = prefix;
  qsizetype removed = 0;
  if (line.startsWith(prefix)) {
    removed = prefix.size();
    added.clear();
  } else {
    const auto other =
        std::ranges::find_if(others, [&](const QString& mark) { return line.startsWith(mark); });
    if (other != others.end()) removed = other->size();
  }
  const auto shift = added.size() - removed;
  const auto caret = std::clamp(start + shift, from, end + shift);
  return {from, from + removed, added, caret, caret};
}

// A mark ends with its line, so each of several lines gets its own, behind that of a heading or an item.
static QString markLines(const QString& lines, const QString& mark) {
  const QString sign = QRegularExpression::escape(mark),
                start = "(?m)^((?:#{1,3} |- \\[[ xX]\\] |[-•>] |[0-9]+\\. )?+)";
  const auto bare = pattern(start + "(?!---$|" + sign + ".*" + sign + "$)(.*\\S.*)$"),
             marked = pattern(start + sign + "(.*)" + sign + "$");
  const QString all = QString(lines).replace(bare, "\\1" + mark + "\\2" + mark);
  return all == lines ? QString(lines).replace(marked, "\\1\\2") : all;
}

// Who has typed the last marked word uses the button once more, to go on without the mark.
static bool isAtEndOfMarked(const QString& text, qsizetype caret, const QString& mark) {
  const auto from = lineStart(text, caret);
  const QString before = text.sliced(from, caret - from);
  return text.sliced(caret).startsWith(mark) && !before.endsWith(mark) && before.split(mark).size() % 2 == 0;
}

qsizetype behindMarks(const QString& text, qsizetype caret) {
  for (const QString mark : {"**", "==", "*"})
    if (isAtEndOfMarked(text, caret, mark)) return behindMarks(text, caret + mark.size());
  return caret;
}

static TextChange wrapInline(const QString& text, qsizetype start, qsizetype end, const QString& mark) {
  const QString selected = text.sliced(start, end - start);
  if (selected.contains('\n')) {
    const QString lines = markLines(selected, mark);
    return {start, end, lines, start, start + lines.size()};
  }
  if (selected.isEmpty() && isAtEndOfMarked(text, start, mark))
    return {start, end, {}, start + mark.size(), start + mark.size()};
  if (selected.size() >= 2 * mark.size() && selected.startsWith(mark) && selected.endsWith(mark)) {
    const QString inside = selected.sliced(mark.size()).chopped(mark.size());
    return {start, end, inside, start, start + inside.size()};
  }
  const QString wrapped = mark + selected + mark;
  if (selected.isEmpty()) return {start, end, wrapped, start + mark.size(), start + mark.size()};
  return {start, end, wrapped, start, start + wrapped.size()};
}

TextChange applyRichCommand(const TypedText& typed, JournalRichCommand::Name command) {
  auto start = std::min(typed.anchor, typed.caret), end = std::max(typed.anchor, typed.caret);
  switch (command) {
    using enum JournalRichCommand::Name;
    case Heading1:
      return toggleLinePrefix(typed.text, start, "# ");
    case Heading2:
      return toggleLinePrefix(typed.text, start, "## ");
    case Bullet:
      return toggleLinePrefix(typed.text, start, "- ");
    case Checklist:
      return toggleLinePrefix(typed.text, start, "- [ ] ");
    case Quote:
      return toggleLinePrefix(typed.text, start, "> ");
    case Bold:
      return wrapInline(typed.text, start, end, "**");
    case Italic:
      return wrapInline(typed.text, start, end, "*");
    case Highlight:
      return wrapInline(typed.text, start, end, "==");
    case Divider:
      break;
  }
  if (start == end) start = end = behindMarks(typed.text, end);
  const QString line = start > 0 && typed.text[start - 1] != '\n' ? "\n---\n" : "---\n";
  return {start, end, line, start + line.size(), start + line.size()};
}

static bool matches(const QRegularExpression& pattern, const QString& line, QString* part = nullptr) {
  const auto match = pattern.match(line);
  if (part) *part = match.captured(1);
  return match.hasMatch();
}

static bool isEmptyItem(const QString& line) {
  static const QStringList marks = {"- [ ] ", "- [x] ", "- ", "• ", "- [ ]", "- [x]", "-", "•"};
  static const auto number = pattern("^[0-9]+\\.\\s*\\z");
  return marks.contains(line) || matches(number, line);
}

// The mark of the item that follows; none when the line is no item.
static QString nextMark(const QString& line) {
  static const auto checklist = pattern("^-\\s*\\[[ xX]\\]\\s+."), numbered = pattern("^([0-9]+)\\.\\s+.");
  if (matches(checklist, line)) return "- [ ] ";
  if (line.startsWith("- ") && line.size() > 2) return "- ";
  QString digits;
  if (!matches(numbered, line, &digits)) return {};
  bool fits = false;
  const qint64 number = digits.toLongLong(&fits);
  return QString::number(fits && number < std::numeric_limits<qint64>::max() ? number + 1 : 2) + ". ";
}

// A mark ends with its line: marked words that were parted are marked on both lines. `lineBreak` is what the
// user has typed, and the mark of the item that follows.
static std::optional<TextChange> partMarkedWords(const QString& before, qsizetype place,
                                                 const QString& lineBreak) {
  const auto from = lineStart(before, place);
  const QString line = before.sliced(from, place - from);
  for (const QString mark : {"**", "==", "*"}) {  // the button was pressed, and nothing typed yet
    const bool empty = line.endsWith(mark) && before.sliced(place).startsWith(mark);
    if (!empty || line.split(mark).size() % 2 != 0) continue;
    const auto begin = place - mark.size(), caret = begin + lineBreak.size() + mark.size();
    return TextChange{begin, place + 1, lineBreak + mark, caret, caret};
  }
  qsizetype start = from;
  for (const auto& span : parseJournalInlineSpans(before.sliced(from, lineEnd(before, place) - from))) {
    const QString mark = before.sliced(start, span.markSize());
    const auto first = start + mark.size(), last = first + span.text.size();
    const bool isSum = mark == "*" && start > from && before[start - 1].isDigit();  // 2*90 ml, 3*60 ml
    if (!mark.isEmpty() && !isSum && place >= first && place <= last) {
      const QString parted = (place > first ? mark : "") + lineBreak + (place < last ? mark : "");
      const auto begin = place > first ? place : start, caret = begin + parted.size();
      return TextChange{begin, (place < last ? place : last + mark.size()) + 1, parted, caret, caret};
    }
    start = last + mark.size();
  }
  return {};
}

std::optional<TextChange> continueRichListOnEnter(const QString& before, const TypedText& now) {
  const auto caret = now.caret;
  const bool lineBroken =
      now.text.size() == before.size() + 1 && now.anchor == caret && caret > 0 && now.text[caret - 1] == '\n';
  if (!lineBroken) return {};
  const auto start = lineStart(now.text, caret - 1);
  const QString line = now.text.sliced(start, caret - 1 - start);
  if (isEmptyItem(line)) return TextChange{start, caret, {}, start, start};
  const QString mark = nextMark(line);
  if (const auto parted = partMarkedWords(before, caret - 1, '\n' + mark)) return parted;
  if (mark.isEmpty()) return {};
  return TextChange{caret, caret, mark, caret + mark.size(), caret + mark.size()};
}

TextChange insertOwnLine(const TypedText& typed, const QString& line) {
  const auto caret = behindMarks(typed.text, typed.caret);
  const bool begins = caret == 0 || typed.text[caret - 1] == '\n';
  const bool ends = caret == typed.text.size() || typed.text[caret] == '\n';
  const QString inserted = (begins ? "" : "\n\n") + line + (ends ? "\n" : "\n\n");
  return {caret, caret, inserted, caret + inserted.size(), caret + inserted.size()};
}
