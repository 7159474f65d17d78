/*
 * Trims the end of a text, and reads and writes the lines that stand for attachments. read undoes
 * what toString does to a caption, so the two must change together.
 */
#include "features/journal/models/journal_text_lines.h"

#include <QRegularExpression>
#include <algorithm>

#include "features/journal/models/journal_marked_words.h"

QStringView withTidyEnd(QStringView text) {
  static const QRegularExpression emptyItem("^(?:" + lineMark + ")$");
  // Without a line break lastIndexOf gives -1, and the line starts at 0.
  const auto end = withoutBlanksAtEnd(text).size(), start = text.first(end).lastIndexOf(u'\n') + 1;
  const bool isItem =
      end < text.size() && emptyItem.match(text.sliced(start, end + 1 - start).toString()).hasMatch();
  // Adds one blank for an empty item, else none.
  return text.first(end + isItem);
}

static const QString opening = "![", middle = "](media:", closing = ")";

// By hand: a pattern would give up on long captions.
std::optional<JournalMediaLine> JournalMediaLine::read(QStringView line) {
  line = withoutBlanksAtEnd(line);
  const auto end = line.lastIndexOf(middle);
  if (!line.startsWith(opening) || !line.endsWith(closing) || end < opening.size()) return {};
  const auto number = line.sliced(end + middle.size()).chopped(closing.size());
  const auto isDigit = [](QChar c) { return c >= u'0' && c <= u'9'; };
  if (number.isEmpty() || !std::ranges::all_of(number, isDigit)) return {};

  const auto caption = line.sliced(0, end).sliced(opening.size());
  // A bracket without a backslash before it ends the caption too early: such a line is text.
  for (auto at = caption.indexOf(u']'); at >= 0; at = caption.indexOf(u']', at + 1))
    if (at == 0 || caption[at - 1] != u'\\') return {};
  return JournalMediaLine{caption.toString().replace("\\]", "]").replace("\\\\", "\\").trimmed(),
                          number.toInt()};
}

QString JournalMediaLine::toString() const {
  static const QRegularExpression breaks("[\r\n]+");
  // A line break in the caption would tear the media line apart.
  auto text = QString(caption).replace(breaks, " ").trimmed();
  // Backslashes first, else those put before the brackets would be doubled too.
  text.replace("\\", "\\\\").replace("]", "\\]");
  return opening + text + middle + QString::number(number) + closing;
}
