#include "features/community/widgets/community_texts.h"

#include <QRegularExpression>

#include "core/l10n/app_text.h"

QVariantMap communityByline(const QString& authorName, Instant time) {
  const bool isNamed = !authorName.isEmpty();
  const int units = isNamed && authorName.front().isHighSurrogate() ? 2 : 1;  // of the first character
  const QDate day = time.date();
  return {{"author", isNamed ? authorName : AppText::translate("岚栖用户")},
          {"initial", isNamed ? authorName.left(units) : AppText::translate("岚")},
          {"date", AppText::translate("{0}月{1}日", {day.month(), day.day()})}};
}

QString communityBody(QString text) {
  static const QRegularExpression lineEnd(R"(\R)");
  // Also lines of signs that nobody sees: of the format, or the blanks of Braille and Hangul.
  static const QRegularExpression emptyLines(R"(\n([\s\p{Cc}\p{Cf}\x{2800}\x{3164}]*\n){3,})",
                                             QRegularExpression::UseUnicodePropertiesOption);
  return text.replace(lineEnd, "\n").replace(emptyLines, "\n\n\n");
}
