/*
 * Finds words in Chinese text with ICU, to narrow a selection or to step by a word. Without a Han
 * character both functions leave the matter to Qt.
 */
#include "ui/fields/chinese_word.h"

#include <unicode/ubrk.h>

static bool isChinese(QChar letter) { return letter.script() == QChar::Script_Han; }

// Where the word begins and ends to which a letter belongs.
static std::pair<int, int> wordAt(const QString& text, int letter) {
  UErrorCode failure = U_ZERO_ERROR;
  auto* const words =
      ubrk_open(UBRK_WORD, "zh", reinterpret_cast<const UChar*>(text.utf16()), int(text.size()), &failure);
  // Without ICU's rules the whole text counts as one word.
  if (U_FAILURE(failure)) return {0, int(text.size())};
  // The end must come first, as ubrk_previous() steps back from it: with bounds at 0, 2 and 4,
  // letter 2 gives 4 and then 2.
  const int end = ubrk_following(words, letter), begin = ubrk_previous(words);
  ubrk_close(words);
  return {begin, end};
}

void leaveChineseWord(QQuickItem* text, int letter) {
  const QString chosen = text->property("selectedText").toString();
  if (std::ranges::none_of(chosen, isChinese)) return;
  const int start = text->property("selectionStart").toInt(), last = int(chosen.size()) - 1;
  // Counted from the selection's start; a letter outside it means its nearest end.
  const auto [begin, end] = wordAt(chosen, std::clamp(letter - start, 0, last));
  QMetaObject::invokeMethod(text, "select", Q_ARG(int, start + begin), Q_ARG(int, start + end));
}

std::optional<int> stepOverChineseWord(const QString& text, int from, bool forward) {
  if (std::ranges::none_of(text, isChinese)) return {};
  int letter = forward ? from : from - 1;
  while (letter >= 0 && letter < text.size() && text[letter] == ' ') letter += forward ? 1 : -1;
  if (letter < 0 || letter >= text.size()) return {};
  const auto [begin, end] = wordAt(text, letter);
  return forward ? end : begin;
}
