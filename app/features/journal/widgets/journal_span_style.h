#pragma once
#include <QTextCharFormat>

#include "features/journal/models/journal_rich_doc.h"

// How marked words look in a line of the given style, while an entry is written as well as when it is read.
QTextCharFormat journalSpanStyle(const JournalInlineSpan& span, QTextCharFormat line);
