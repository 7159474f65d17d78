#pragma once
#include <QQmlEngine>

#include "features/journal/models/journal_marked_words.h"

// What the buttons above a text do to it: `field.apply(JournalRichCommand.Bold)`.
namespace JournalRichCommand {
Q_NAMESPACE
QML_ELEMENT
enum Name { Heading1, Heading2, Bold, Italic, Highlight, Bullet, Checklist, Quote, Divider };
Q_ENUM_NS(Name)
}  // namespace JournalRichCommand

TextChange applyRichCommand(const TypedText& typed, JournalRichCommand::Name command);

// After the Enter key: the next line of a list begins with its mark, an item without a text ends the list,
// and marked words keep their marks. None elsewhere. Not for a line break that comes back with undo.
std::optional<TextChange> continueRichListOnEnter(const QString& before, const TypedText& now);

// Puts line breaks into a text. A mark ends with its line: words that are parted are marked on both sides.
TextChange insertLines(const QString& text, qsizetype place, const QString& lines);

// A line of its own at the cursor, apart from the text around it. A photo that the text has moves there.
TextChange insertOwnLine(const TypedText& typed, const QString& line);
