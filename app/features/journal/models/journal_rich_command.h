#pragma once
#include <QQmlEngine>
#include <optional>

// What the buttons above a text do to it: `field.apply(JournalRichCommand.Bold)`.
namespace JournalRichCommand {
Q_NAMESPACE
QML_ELEMENT
enum Name { Heading1, Heading2, Bold, Italic, Highlight, Bullet, Checklist, Quote, Divider };
Q_ENUM_NS(Name)
}  // namespace JournalRichCommand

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

TextChange applyRichCommand(const TypedText& typed, JournalRichCommand::Name command);

// After the Enter key: the next line of a list begins with its mark, an item without a text ends the list,
// and marked words keep their marks. None elsewhere. Not for a line break that comes back with undo.
std::optional<TextChange> continueRichListOnEnter(const QString& before, const TypedText& now);

// Where something of its own may begin at the cursor: behind the marks that end there, which their words
// need.
qsizetype behindMarks(const QString& text, qsizetype caret);

// Out of a mark, whose two signs are one: a word between them would make text of them.
qsizetype besideMark(const QString& text, qsizetype caret);

// How long the marks are on either side of what is selected, or of the cursor while nothing is marked yet:
// who deletes it means them, too. 0 elsewhere.
qsizetype marksAround(const TypedText& typed);

// Where the letter is that Backspace or Delete means beside a mark: without one of its signs the others would
// be read as text.
qsizetype pastMarks(const QString& text, qsizetype caret, bool back);

// Takes away what is selected from the middle of marked words on, or up to there: what is left of them keeps
// its marks. None elsewhere.
std::optional<TextChange> deleteAcrossMarks(const TypedText& typed);

// A line of its own at the cursor, apart from the text around it. A photo that the text has moves there.
TextChange insertOwnLine(const TypedText& typed, const QString& line);
