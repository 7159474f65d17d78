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
  static const QRegularExpression emptyLines("\\n(\\s*\\n){3,}");
  return text.replace(emptyLines, "\n\n\n");
}
