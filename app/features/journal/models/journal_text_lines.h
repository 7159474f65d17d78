#pragma once
#include <QStringList>
#include <optional>

// How the body of an entry is made of lines.

inline QStringList linesOf(QString text) { return text.replace("\r\n", "\n").split('\n'); }

inline QStringView withoutBlanksAtStart(QStringView text) {
  while (!text.isEmpty() && text.front().isSpace()) text = text.sliced(1);
  return text;
}
inline QStringView withoutBlanksAtEnd(QStringView text) {
  while (!text.isEmpty() && text.back().isSpace()) text.chop(1);
  return text;
}

// The same of a whole text. An item without words keeps the one behind its sign: else that is read as text.
QStringView withTidyEnd(QStringView text);
inline QString tidied(QStringView text) { return withoutBlanksAtStart(withTidyEnd(text)).toString(); }

// "![caption](media:2)"
struct JournalMediaLine {
  QString caption;
  int number;  // counted from 1; 0 when it is too long for a number

  static std::optional<JournalMediaLine> read(QStringView line);
  QString toString() const;
};
