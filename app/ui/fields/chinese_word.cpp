#include "ui/fields/chinese_word.h"

#include <unicode/ubrk.h>

static bool isChinese(QChar letter) { return letter.script() == QChar::Script_Han; }

void leaveChineseWord(QQuickItem* text, int letter) {
  const QString chosen = text->property("selectedText").toString();
  if (std::ranges::none_of(chosen, isChinese)) return;
  const int start = text->property("selectionStart").toInt(), size = int(chosen.size());
  UErrorCode failure = U_ZERO_ERROR;
  auto* const words =
      ubrk_open(UBRK_WORD, "zh", reinterpret_cast<const UChar*>(chosen.utf16()), size, &failure);
  if (U_FAILURE(failure)) return;
  const int end = ubrk_following(words, std::clamp(letter - start, 0, size - 1));
  const int begin = ubrk_previous(words);
  ubrk_close(words);
  QMetaObject::invokeMethod(text, "select", Q_ARG(int, start + begin), Q_ARG(int, start + end));
}
