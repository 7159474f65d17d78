#include "features/journal/models/journal_rich_command.h"

#include <QRegularExpression>
#include <limits>

#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/models/journal_text_lines.h"

static QRegularExpression pattern(const QString& text) {
  return QRegularExpression(text, QRegularExpression::UseUnicodePropertiesOption);
}

// A line has one mark at its start: another one takes its place, the same one takes it away. That of a photo
// has none, and neither has a dividing one.
static TextChange toggleLinePrefix(const QString& text, qsizetype start, const QString& prefix) {
  static const QStringList others = {"# ", "## ", "### ", "- [ ] ", "- [x] ", "- ", "> "};
  const auto from = lineStart(text, start), end = lineEnd(text, start);
  const QStringView line = QStringView(text).sliced(from, end - from);
  const bool isDivider =
      JournalRichDoc::parseLines(line.toString()).first().kind == JournalTextBlockKind::divider;
  if (isDivider || JournalMediaLine::read(line)) return {start, start, {}, start, start};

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

// No mark holds another one: words that get a mark lose those that they have. Stars of a sum are none.
static QString withoutMarks(QString words) {
  static const auto marked = pattern("(\\*\\*|==|(?<![0-9*])\\*(?![\\s*]))(.+?)\\1(?!\\*)");
  return words.replace(marked, "\\2");
}

static const QString ownLine = "(?:---|!\\[.*\\]\\(media:[0-9]+\\))$";  // a dividing one, or a photo

// A mark ends with its line, so each of several lines gets its own, behind that of a heading or an item.
static QString markLines(const QString& lines, const QString& mark) {
  const QString sign = QRegularExpression::escape(mark), words = "(?:(?!" + sign + ").)+",
                start = "(?m)^((?:" + lineMark + ")?+)";
  const auto marked = pattern(start + sign + "(" + words + ")" + sign + "$"),
             bare = pattern(start + "(?!" + ownLine + "|" + sign + words + sign + "$)(.*\\S.*)$");
  if (lines.contains(bare)) return withoutMarks(lines).replace(bare, "\\1" + mark + "\\2" + mark);
  return QString(lines).replace(marked, "\\1\\2");
}

// Of marked words, the chosen ones lose the same mark, as after a double click on them, or get another one
// instead. Without chosen words the cursor stands where they will be typed.
static TextChange markWords(const QString& text, qsizetype start, qsizetype end, const QString& mark,
                            const MarkedWords& words) {
  static const auto letters = pattern("(\\w(?:.*\\w)?)");
  const auto rest = [&](qsizetype from, qsizetype to) {
    return text.sliced(from, to - from).replace(letters, words.mark + "\\1" + words.mark);
  };
  const auto from = words.first - words.mark.size(), to = words.last + words.mark.size();
  QString before = rest(words.first, start), chosen = text.sliced(start, end - start),
          after = rest(end, words.last);
  const bool isBegun = chosen.isEmpty();
  if (words.mark != mark) {
    before += apart(text.first(from) + before, mark);
    after.prepend(apart(mark, after + text.sliced(to)));
    chosen = mark + withoutMarks(chosen) + mark;
  }
  const auto first = from + before.size() + (isBegun ? mark.size() : 0);
  return {from, to, before + chosen + after, first, isBegun ? first : first + chosen.size()};
}

static TextChange beginMark(const QString& text, qsizetype caret, const QString& mark) {
  const auto behind = caret + mark.size();
  if (isAtEndOfMarked(text, caret, mark)) return {caret, caret, {}, behind, behind};
  const auto before = caret - mark.size();
  const auto words = markedWordsAround(text, caret, caret);
  if (words && words->mark == mark && words->first == caret) return {before, before, {}, before, before};
  if (isBetweenMarks(text, caret, mark)) return {before, behind, {}, before, before};  // pressed by mistake
  for (const QString& other : wordMarks)
    if (isBetweenMarks(text, caret, other)) return markWords(text, caret, caret, mark, {other, caret, caret});
  const bool isOther = words && words->mark != mark;
  return markWords(text, caret, caret, mark, isOther ? *words : MarkedWords{{}, caret, caret});
}

// Whoever selects more than the marked words at an end of the selection means all of them.
static void takeInMarkedWords(const QString& text, qsizetype& start, qsizetype& end) {
  const auto first = markedWordsAround(text, start, start), last = markedWordsAround(text, end, end);
  if (first && last && first->first == last->first) return;
  if (first) start = start == first->last ? start + first->mark.size() : first->first - first->mark.size();
  if (last) end = end == last->first ? end - last->mark.size() : last->last + last->mark.size();
}

// A selection pulled a little too far, or not far enough, cuts no mark of an item or a photo in two.
static void takeInLineMarks(const QString& text, qsizetype& start, qsizetype& end) {
  static const auto mark = pattern("^(?:" + lineMark + "|" + ownLine + ")");
  const auto behindMark = [&](qsizetype from) {
    return from + mark.match(text.sliced(from, lineEnd(text, from) - from)).capturedLength();
  };
  const auto first = lineStart(text, start), last = lineStart(text, end);
  if (start < behindMark(first)) start = first;
  if (end > last) end = std::max(end, behindMark(last));
}

// Beside a blank a star is read as that of a sum.
static void leaveOutBlanks(const QString& text, qsizetype& start, qsizetype& end) {
  const auto isBlank = [&](qsizetype place) { return text[place].isSpace() && text[place] != '\n'; };
  while (start < end && isBlank(start)) ++start;
  while (start < end && isBlank(end - 1)) --end;
}

// Whoever selects only a sign of marked words, as by a double click at the edge of a short one, means them.
static void goToMarkedWords(const QString& text, qsizetype& start, qsizetype& end) {
  const QString selected = text.sliced(start, end - start);
  for (const auto& words : {markedWordsAround(text, start, start), markedWordsAround(text, end, end)})
    if (words && selected == words->mark) start = words->first, end = words->last;
}

static TextChange wrapInline(const QString& text, qsizetype start, qsizetype end, const QString& mark) {
  leaveOutBlanks(text, start, end);
  goToMarkedWords(text, start, end);
  takeInMarkedWords(text, start, end);
  leaveOutBlanks(text, start, end);
  if (start >= end) return beginMark(text, start, mark);  // only marks were selected
  takeInLineMarks(text, start, end);
  const QString selected = text.sliced(start, end - start);
  const bool isLine =
      start == lineStart(text, start) && selected.contains(pattern("^(" + lineMark + "|---|!\\[)"));
  if (isLine || selected.contains('\n')) {
    QString lines = markLines(selected, mark);
    lines = apart(text.first(start), lines) + lines + apart(lines, text.sliced(end));
    return {start, end, lines, start, start + lines.size()};
  }
  const auto size = mark.size();
  const auto inner =
      selected.size() > 2 * size ? markedWordsAround(text, start + size, end - size) : std::nullopt;
  if (inner && inner->mark == mark && inner->first == start + size && inner->last == end - size)
    return markWords(text, inner->first, inner->last, mark, *inner);  // chosen with their marks
  return markWords(text, start, end, mark,
                   markedWordsAround(text, start, end).value_or(MarkedWords{{}, start, end}));
}

TextChange insertLines(const QString& text, qsizetype place, const QString& lines) {
  const auto words = markedWordsAround(text, place, place);
  QString added = lines;
  if (words && place == words->first) {
    const auto caret = place + lines.size();  // in the words
    return {words->begin(), words->begin(), lines, caret, caret};
  }
  if (words && place == words->last)
    place = words->end();
  else if (words)
    added = words->mark + lines + words->mark;
  const auto caret = place + added.size();
  return {place, place, added, caret, caret};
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
  if (start == end) return insertLines(typed.text, start, line);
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

// What was typed at `place` ends the marks there; `added` is that, and the mark of the item that follows.
static std::optional<TextChange> partMarkedWords(const QString& before, qsizetype place, qsizetype typed,
                                                 const QString& added) {
  for (const QString& mark : wordMarks) {
    if (!isBetweenMarks(before, place, mark)) continue;
    const auto begin = place - mark.size(), caret = begin + added.size() + mark.size();
    return TextChange{begin, place + typed, added + mark, caret, caret};
  }
  if (!markedWordsAround(before, place, place)) return {};
  const auto parted = insertLines(before, place, added);
  const auto from = std::min(place, parted.from), to = std::max(place, parted.from);
  const QString text =
      before.sliced(from, parted.from - from) + parted.text + before.sliced(parted.from, to - parted.from);
  return TextChange{from, to + typed, text, parted.anchor, parted.caret};
}

std::optional<TextChange> continueRichListOnEnter(const QString& before, const TypedText& now) {
  const auto caret = now.caret, typed = now.text.size() - before.size(), place = caret - typed;
  if (typed < 1 || place < 0 || now.anchor != caret) return {};
  const QString added = now.text.sliced(place, typed);
  if (added != "\n")
    return added.contains('\n') ? partMarkedWords(before, place, typed, added) : std::nullopt;
  const auto start = lineStart(now.text, caret - 1);
  const QString line = now.text.sliced(start, caret - 1 - start);
  if (isEmptyItem(line)) return TextChange{start, caret, {}, start, start};
  const QString mark = nextMark(line);
  if (const auto parted = partMarkedWords(before, place, typed, '\n' + mark)) return parted;
  if (mark.isEmpty()) return {};
  return TextChange{caret, caret, mark, caret + mark.size(), caret + mark.size()};
}

static TextChange insertAtCursor(const TypedText& typed, const QString& line) {
  const auto caret = behindMarks(typed.text, typed.caret);
  const bool begins = caret == 0 || typed.text[caret - 1] == '\n';
  const bool ends = caret == typed.text.size() || typed.text[caret] == '\n';
  const QString inserted = (begins ? "" : "\n\n") + line + (ends ? "\n" : "\n\n");
  return insertLines(typed.text, caret, inserted);
}

// Where the photo of a line stands already, with its line break and one of the blank lines around it. Empty
// when it does not.
static std::pair<qsizetype, qsizetype> standingPhoto(const QString& text, const QString& line) {
  const auto photo = JournalMediaLine::read(line);
  for (qsizetype from = 0; photo && from < text.size(); from = lineEnd(text, from) + 1) {
    const auto end = lineEnd(text, from);
    const auto other = JournalMediaLine::read(QStringView(text).sliced(from, end - from));
    if (!other || other->number != photo->number) continue;
    const bool isApart = from == 0 || QStringView(text).first(from).endsWith(u"\n\n");
    const bool isBeforeBlank = QStringView(text).sliced(end).startsWith(u"\n\n");
    return {from, std::min(end + (isApart && isBeforeBlank ? 2 : 1), text.size())};
  }
  return {};
}

TextChange insertOwnLine(const TypedText& typed, const QString& line) {
  const QString& text = typed.text;
  const auto [from, to] = standingPhoto(text, line);
  if (from == to) return insertAtCursor(typed, line);
  // A second line of the same photo would be read as text: it moves, with its caption.
  const auto place = behindMarks(text, typed.caret),
             caret = place - std::clamp(place - from, qsizetype(0), to - from);
  const auto rest = QString(text).remove(from, to - from);
  const auto next =
      insertAtCursor({rest, caret, caret}, text.sliced(from, lineEnd(text, from) - from)).applyTo(rest);
  const auto first = std::min(from, place), last = std::max(to, place);
  const auto size = next.text.size() - (text.size() - last) - first;
  return {first, last, next.text.sliced(first, size), next.caret, next.caret};
}
