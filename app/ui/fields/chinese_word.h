#pragma once
#include <QQuickItem>
#include <optional>

// Qt takes a whole Chinese paragraph for one word, as it has no blanks: who corrects a word after a double
// click would replace it all. Of such a selection only the word stays to which a letter belongs.
void leaveChineseWord(QQuickItem* text, int letter);

// Where a step by a word leads from there. None in a text without anything Chinese, where Qt knows.
std::optional<int> stepOverChineseWord(const QString& text, int from, bool forward);
