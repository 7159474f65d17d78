/*
 * Finds where marked words lie in a text, and from that where a caret goes and what a copy or
 * deletion has to take along so that marks stay in pairs. Most of it rests on markedWordsInLine(),
 * which parses the line around a place and gives ranges in the whole text: `first` and `last`
 * enclose the words, begin() and end() their marks as well. Nothing here keeps state or changes
 * the caller's text; the results are places, strings or a TextChange to be applied.
 */
#include "features/journal/models/journal_marked_words.h"

#include <QRegularExpression>

#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/models/journal_text_lines.h"

// The box of a task comes before the plain dash, since the first alternative that fits wins: of "-
// [x] " the dash alone would leave the box to the text.
const QString lineMark = "#{1,3} |- \\[[ xX]\\] |[-•>] |[0-9]+\\. ";

qsizetype lineStart(const QString& text, qsizetype place) {
  // At 0 the search would start from -1, which Qt takes for the last character of the text.
  return place == 0 ? 0 : text.lastIndexOf('\n', place - 1) + 1;
}

qsizetype lineEnd(const QString& text, qsizetype place) {
  const auto end = text.indexOf('\n', place);
  return end < 0 ? text.size() : end;
}

static QList<MarkedWords> markedWordsInLine(const QString& text, qsizetype caret) {
  const auto from = lineStart(text, caret);
  const QString line = text.sliced(from, lineEnd(text, caret) - from);
  QList<MarkedWords> all;
  // The line of an attachment is not parsed for marks.
  if (JournalMediaLine::read(line)) return all;
  // Walks along the spans: in "a **b** c" the first one moves `place` to 2, then the mark is "**",
  // `first` 4 and `last` 5, and `place` goes on to 7.
  qsizetype place = from;
  for (const auto& span : parseJournalInlineSpans(line)) {
    const QString mark = text.sliced(place, span.markSize());
    const auto first = place + mark.size(), last = first + span.text.size();
    if (!mark.isEmpty()) all += {mark, first, last};
    place = last + mark.size();
  }
  return all;
}

// Both edges count as inside, so a caret right behind the last letter still belongs to the words.
// Only the line of `start` is looked at; a selection that runs into the next line finds nothing.
std::optional<MarkedWords> markedWordsAround(const QString& text, qsizetype start, qsizetype end) {
  for (const auto& words : markedWordsInLine(text, start))
    if (start >= words.first && end <= words.last) return words;
  return {};
}

// Right before the mark that ends marked words, be there any yet or not. The star of a sum is no mark.
static bool isBeforeEnd(const QString& text, qsizetype caret, const QString& mark) {
  static const QRegularExpression sum("(?<=[0-9A-Za-z])\\*(?=[0-9])|(?<=\\s)\\*(?=\\s)");
  const auto from = lineStart(text, caret);
  // An even number of parts means an odd number of marks before the caret, so one is still open:
  // "a **b" splits into two.
  return text.sliced(caret).startsWith(mark) &&
         text.sliced(from, caret - from).remove(sum).split(mark).size() % 2 == 0;
}

bool isBetweenMarks(const QString& text, qsizetype caret, const QString& mark) {
  return isBeforeEnd(text, caret, mark) && text.first(caret).endsWith(mark);
}

bool isAtEndOfMarked(const QString& text, qsizetype caret, const QString& mark) {
  return isBeforeEnd(text, caret, mark) && !text.first(caret).endsWith(mark);
}

// Goes on from behind each mark it passes, so several that end at the same place are all left
// behind.
qsizetype behindMarks(const QString& text, qsizetype caret) {
  for (const QString& mark : wordMarks)
    if (isAtEndOfMarked(text, caret, mark)) return behindMarks(text, caret + mark.size());
  return caret;
}

// A caret between the two signs of one mark goes to its outer side. In "**b**" a caret at 1 goes
// to 0, and one at 4 goes to 5.
qsizetype besideMark(const QString& text, qsizetype caret) {
  if (caret == 0 || caret == text.size() || text[caret] != text[caret - 1]) return caret;
  const auto behind = markedWordsAround(text, caret + 1, caret + 1),
             before = markedWordsAround(text, caret - 1, caret - 1);
  if (behind && behind->first == caret + 1) return caret - 1;
  return before && before->last == caret - 1 ? caret + 1 : caret;
}

qsizetype marksAround(const TypedText& typed) {
  const auto start = std::min(typed.anchor, typed.caret), end = std::max(typed.anchor, typed.caret);
  const QString before = typed.text.first(start), after = typed.text.sliced(end);
  // Without a selection it is an empty pair that counts. A single star on each side may be half of
  // a "**", and then gives 0.
  if (start == end)
    for (const QString& mark : wordMarks)
      if (before.endsWith(mark) && after.startsWith(mark))
        return mark == "*" && (before.endsWith("**") || after.startsWith("**")) ? 0 : mark.size();
  const auto words = markedWordsAround(typed.text, start, end);
  // Otherwise the selection has to cover the words exactly, without their marks.
  return words && start == words->first && end == words->last ? words->mark.size() : 0;
}

// Of a line, those that are read as text.
static qsizetype signsIn(const QString& text, qsizetype place) {
  const auto from = lineStart(text, place);
  qsizetype count = 0;
  for (const auto& span : parseJournalInlineSpans(text.sliced(from, lineEnd(text, place) - from)))
    count += span.text.count('*') + span.text.count('=');
  return count;
}

qsizetype emptyMarksAt(const QString& text, qsizetype place) {
  const bool isMark = place > 0 && place < text.size() && QStringView(u"*=").contains(text[place]);
  if (!isMark || text[place - 1] != text[place]) return 0;
  // A letter is put in on trial to see whether the signs around it would be read as marks: "****"
  // at 2 becomes "**a**", whose words are just that letter.
  const auto word = markedWordsAround(QString(text).insert(place, 'a'), place, place + 1);
  if (!word || word->first != place || word->last != place + 1) return 0;
  const auto size = word->mark.size(), from = place - size;
  // Taking the pair out must not turn other marks of the line into plain signs, so the signs read
  // as text may not become more.
  return signsIn(QString(text).remove(from, 2 * size), from) <= signsIn(text, place) ? size : 0;
}

qsizetype beforeMark(const QString& text, qsizetype caret) {
  // An empty pair is looked for by its signs, before the parser is asked for words.
  for (const QString& mark : wordMarks)
    if (isBetweenMarks(text, caret, mark)) return caret - mark.size();
  const auto words = markedWordsAround(text, caret, caret);
  return words && words->first == caret ? words->begin() : caret;
}

qsizetype blanksBehindStar(const QString& text, qsizetype place) {
  if (place == 0 || text[place - 1] != '*') return 0;
  auto first = place;
  while (first < text.size() && text[first] == ' ') ++first;
  // Tries the line without the blanks: "*  b*" at 1 becomes "*b*", whose words begin right there,
  // so the two blanks are what keeps the star from being a mark.
  const auto words = markedWordsAround(text.first(place) + text.sliced(first), place, place);
  return words && words->mark == "*" && words->first == place ? first - place : 0;
}

qsizetype pastMarks(const QString& text, qsizetype caret, bool back) {
  auto all = markedWordsInLine(text, caret);
  if (back) std::ranges::reverse(all);
  // Runs in the direction of the caret and takes each result into the next step, so marks that
  // touch are passed in one go: in "**b**==c==" a caret at 3 goes to 5 and on to 7.
  for (const auto& [mark, first, last] : all) {
    const auto begin = first - mark.size(), end = last + mark.size();
    if (back) {
      if (caret > last && caret <= end) caret = last;
      if (caret > begin && caret <= first) caret = begin;
    } else {
      if (caret >= begin && caret < first) caret = first;
      if (caret >= last && caret < end) caret = end;
    }
  }
  return caret;
}

// Stars of two neighbours would run together and be read differently, as with "*a*" and "*b*"; a
// blank keeps them apart. Two "**" need none.
QString apart(const QString& before, const QString& after) {
  const bool areBold = before.endsWith("**") && after.startsWith("**");
  return before.endsWith('*') && after.startsWith('*') && !areBold ? " " : "";
}

// Whose signs or letters lie on both sides of a place.
static std::optional<MarkedWords> markedWordsAcross(const QString& text, qsizetype place) {
  // Unlike markedWordsAround(), this takes in the marks but not the outer edges, where a cut would
  // split nothing.
  for (const auto& words : markedWordsInLine(text, place))
    if (place > words.begin() && place < words.end()) return words;
  return {};
}

qsizetype behindLineMark(const QString& text, qsizetype place) {
  static const QRegularExpression mark("^(?:" + lineMark + ")");
  const auto start = lineStart(text, place);
  // Without a match the length is 0, which leaves the beginning of the line.
  return start + mark.match(text.sliced(start, lineEnd(text, place) - start)).capturedLength();
}

// Pulled a little too far, or not far enough, a selection takes the mark of a line whole or not at all. A
// line that joins the one before loses its own.
static TypedText withWholeLineMarks(const TypedText& typed, bool isReplaced) {
  auto start = std::min(typed.anchor, typed.caret), end = std::max(typed.anchor, typed.caret);
  const auto first = lineStart(typed.text, start), last = lineStart(typed.text, end);
  const auto firstWord = behindLineMark(typed.text, start), lastWord = behindLineMark(typed.text, end);
  // In "- abc" a selection from 1 to 2 grows to the whole mark, while one from 1 to 4 begins at 2
  // and spares it.
  if (start > first && start < firstWord) start = end <= firstWord ? first : firstWord;
  if (start >= last && end > last && end < lastWord) end = lastWord;
  // If the first line goes from its very beginning and nothing replaces it, the last line stays a
  // line of its own and keeps its mark.
  if (start < last && end < lastWord) end = start > first || isReplaced ? lastWord : last;
  return {typed.text, start, end};
}

QString selectedText(const TypedText& typed) {
  auto start = std::min(typed.anchor, typed.caret), end = std::max(typed.anchor, typed.caret);
  const auto first = markedWordsAcross(typed.text, start), last = markedWordsAcross(typed.text, end);
  // From within the same words their text alone is taken, without marks.
  if (first && last && first->first == last->first) {
    start = std::clamp(start, first->first, first->last), end = std::clamp(end, first->first, first->last);
    return typed.text.sliced(start, end - start);
  }
  QString before, after;
  // Words cut in two get their missing mark back: from "**bold** x", 4 to 10 gives "**ld** x". If
  // only signs of a mark were caught, they are left out.
  if (first) start = start < first->last ? std::max(start, first->first) : first->end();
  if (last) end = end > last->first ? std::min(end, last->last) : last->begin();
  if (first && start < first->last) before = first->mark;
  if (last && end > last->first) after = last->mark;
  return before + typed.text.sliced(start, std::max(qsizetype(0), end - start)) + after;
}

// Only a sign was selected: the words are marked no more.
static std::optional<TextChange> deleteMark(const QString& text, qsizetype start, qsizetype end,
                                            const std::optional<MarkedWords>& words) {
  if (!words || start < words->begin() || end > words->end()) return {};
  // No letter may be selected: either all lies in the opening mark or all in the closing one. Of
  // "**ab**" a sign in front leaves "ab" with the caret at 0, one behind leaves it at 2.
  const bool isBefore = end <= words->first;
  if (!isBefore && start < words->last) return {};
  const QString bare = text.sliced(words->first, words->last - words->first);
  const auto caret = words->begin() + (isBefore ? 0 : bare.size());
  return TextChange{words->begin(), words->end(), bare, caret, caret};
}

std::optional<TextChange> deleteSelected(const TypedText& typed, bool isReplaced) {
  if (typed.anchor == typed.caret) return {};
  const auto [text, start, end] = withWholeLineMarks(typed, isReplaced);
  const auto first = markedWordsAcross(text, start), last = markedWordsAcross(text, end);
  for (const auto& words : {first, last})
    if (const auto bare = deleteMark(text, start, end, words)) return bare;
  auto from = start, to = end;
  QString before, after;  // marks of what is left
  if (first && last && first->first == last->first) {
    // Inside the same words only letters go. If all of them do, the marks go along, unless
    // something typed takes their place.
    from = std::max(start, first->first), to = std::min(end, first->last);
    if (from == first->first && to == first->last && !isReplaced) from = first->begin(), to = first->end();
  } else {
    // Words cut in two keep the letters outside the selection and get a mark to close or open
    // them: "**bold** x" without 4 to 10 becomes "**bo**".
    if (first) from = start > first->first ? std::min(start, first->last) : first->begin();
    if (last) to = end < last->last ? std::max(end, last->first) : last->end();
    if (first && start > first->first) before = first->mark;
    if (last && end < last->last) after = last->mark;
  }
  const auto ends = [&](const MarkedWords& words) { return words.end() == from; };
  const auto begins = [&](const MarkedWords& words) { return words.begin() == to; };
  const bool isBehindMark =
      !before.isEmpty() || (!isReplaced && std::ranges::any_of(markedWordsInLine(text, from), ends));
  // Where a mark would now meet another one, apart() decides whether a blank has to come between.
  if (isBehindMark && (!after.isEmpty() || std::ranges::any_of(markedWordsInLine(text, to), begins)))
    before += apart(text.first(from) + before, after + text.sliced(to));
  const QString kept = before + after;
  // No result means that plainly deleting the selection is enough.
  if (from == std::min(typed.anchor, typed.caret) && to == std::max(typed.anchor, typed.caret) &&
      kept.isEmpty())
    return {};
  return TextChange{from, to, kept, from, from};
}
