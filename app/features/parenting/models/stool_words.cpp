/*
 * Translates a stored stool word found in one of the three lists and returns other text unchanged.
 */
#include "features/parenting/models/stool_words.h"

#include <algorithm>

QString stoolLabel(const QString& stored) {
  const auto isOurs = [&](const auto& words) { return std::ranges::find(words, stored) != words.end(); };
  const bool known = isOurs(stoolColors) || isOurs(stoolTextures) || isOurs(stoolAmounts);
  return known ? AppText::translate(stored.toUtf8()) : stored;
}
