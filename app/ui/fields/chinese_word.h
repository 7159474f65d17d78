#pragma once
#include <QQuickItem>

// Qt takes a whole Chinese paragraph for one word, as it has no blanks: who corrects a word after a double
// click would replace it all. Of such a selection only the word stays to which a letter belongs.
void leaveChineseWord(QQuickItem* text, int letter);
