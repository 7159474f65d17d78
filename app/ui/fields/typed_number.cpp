#include "ui/fields/typed_number.h"

#include <cmath>

std::optional<double> typedNumber(const QString& text) {
  QString plain;
  for (const QChar sign : text.trimmed()) {
    if (sign.isDigit())
      plain += QChar('0' + sign.digitValue());
    else
      plain += sign == u'．' || sign == u'。' ? u'.' : sign;
  }
  bool isNumber = false;
  const double value = plain.toDouble(&isNumber);
  return isNumber && std::isfinite(value) ? std::optional(value) : std::nullopt;
}
