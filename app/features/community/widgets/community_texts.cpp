/*
 * Makes names, times and texts that accounts have written fit for display. A byline builds on
 * communityName(), which falls back to a stock name, so that there is a first character to take as
 * the initial.
 */
#include "features/community/widgets/community_texts.h"

#include <QRegularExpression>

#include "core/l10n/app_text.h"

// Signs that nobody sees: of the format, or the blanks of Braille and Hangul.
static constexpr auto unseen = R"([\s\p{Cc}\p{Cf}\x{2800}\x{3164}])";

static QRegularExpression expression(const QString& pattern) {
  return QRegularExpression(pattern, QRegularExpression::UseUnicodePropertiesOption);
}

QString communityName(QString chosen) {
  static const auto beginning = expression('^' + QString(unseen) + '+');
  // simplified() takes away plain blanks only; what else is unseen at the beginning has to go
  // first.
  const QString seen = chosen.remove(beginning).simplified();
  return seen.isEmpty() ? AppText::translate("岚栖用户") : seen;
}

QVariantMap communityByline(const QString& authorName, Instant time) {
  const QString name = communityName(authorName);
  // An emoji beyond the 16-bit range takes two units, and half of it would be no character.
  const int units = name.front().isHighSurrogate() ? 2 : 1;  // of the first character
  const QDate day = time.date();
  return {{"author", name},
          {"initial", name.left(units)},
          {"date", AppText::translate("{0}月{1}日", {day.month(), day.day()})}};
}

QString communityBody(QString text) {
  constexpr int mostLines = 60;
  static const QRegularExpression lineEnd(R"(\R)");
  static const auto emptyLines = expression("\\n(" + QString(unseen) + "*\\n){3,}");
  // Line ends become \n first, as the second pattern knows no other. Four or more with nothing
  // visible between them shrink to three.
  text.replace(lineEnd, "\n").replace(emptyLines, "\n\n\n");
  const qsizetype end = text.section('\n', 0, mostLines - 1).size();
  return text.first(end) + text.sliced(end).replace('\n', ' ');  // what follows goes on in the last line
}
