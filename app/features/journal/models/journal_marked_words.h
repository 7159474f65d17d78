#pragma once
#include <QStringList>
#include <optional>

// Where the marks of a text stand while it is written, and how they stay whole.

// A text under the hands of the user, and where the cursor stands. What is selected lies between the two.
struct TypedText {
  QString text;
  qsizetype anchor = 0, caret = 0;
};

// Puts a text in place of the characters between two positions, and then selects.
struct TextChange {
  qsizetype from, to;
  QString text;
  qsizetype anchor, caret;

  TypedText applyTo(QString typed) const { return {typed.replace(from, to - from, text), anchor, caret}; }
};

qsizetype lineStart(const QString& text, qsizetype place);
qsizetype lineEnd(const QString& text, qsizetype place);

inline const QStringList wordMarks{"**", "==", "*"};  // a longer one before the one that begins it
extern const QString lineMark;  // a pattern of those at the start of a heading, an item or a quote

// Marked words; their marks stand right before `first` and right behind `last`.
struct MarkedWords {
  QString mark;
  qsizetype first = 0, last = 0;
  qsizetype begin() const { return first - mark.size(); }
  qsizetype end() const { return last + mark.size(); }
};

std::optional<MarkedWords> markedWordsAround(const QString& text, qsizetype start, qsizetype end);

// The button was pressed, and nothing typed yet.
bool isBetweenMarks(const QString& text, qsizetype caret, const QString& mark);

// Who has typed the last marked word uses the button once more, to go on without the mark.
bool isAtEndOfMarked(const QString& text, qsizetype caret, const QString& mark);

// What must stand between two texts. Stars that meet are read as one mark, but for those of bold words.
QString apart(const QString& before, const QString& after);

// Where something of its own may begin at the cursor: behind the marks that end there, which their words
// need.
qsizetype behindMarks(const QString& text, qsizetype caret);

// Out of a mark, whose two signs are one: a word between them would make text of them.
qsizetype besideMark(const QString& text, qsizetype caret);

// Before the mark whose words begin at the cursor.
qsizetype beforeMark(const QString& text, qsizetype caret);

// Where the words of a line begin.
qsizetype behindLineMark(const QString& text, qsizetype place);

// How long the marks are on either side of what is selected, or of the cursor while nothing is marked yet:
// who deletes it means them, too. 0 elsewhere.
qsizetype marksAround(const TypedText& typed);

// How long marks are that stand there around nothing. 0 where there are none.
qsizetype emptyMarksAt(const QString& text, qsizetype place);

// How many blanks stand between a star and its words, the first of which was deleted: with them it is read as
// that of a sum. 0 where that is no mark.
qsizetype blanksBehindStar(const QString& text, qsizetype place);

// Where the letter is that Backspace or Delete means beside a mark: without one of its signs the others would
// be read as text.
qsizetype pastMarks(const QString& text, qsizetype caret, bool back);

// What is selected, to be put elsewhere: words from several marks keep them, whole.
QString selectedText(const TypedText& typed);

// Takes away what is selected, to put a word there or not. A mark is whole or not there: what is left of
// marked words keeps its own, and who selects only a sign of them deletes the other one, too. None where
// nothing but the selection goes.
std::optional<TextChange> deleteSelected(const TypedText& typed, bool isReplaced);
