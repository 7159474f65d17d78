#include "features/mother/models/hospital_contact.h"

#include <QRegularExpression>

#include "core/l10n/app_text.h"

QString HospitalContact::displayName() const {
  const QString given = name.trimmed();
  return given.isEmpty() ? AppText::translate("医院 / 产科") : given;
}

QString HospitalContact::normalizedPhone() const {
  // The one in +44 (0)20 is dialled within the country only; in Italy always.
  static const QRegularExpression zero(R"(^[^0-9]*(\+|00)\s*+(?!39)[^(]+\K\(0\))");
  // Dialled along, it would make another number.
  static const QRegularExpression extension(R"((?<=[0-9])\W*(ext[a-z]*|x|转|轉|分机|分機)\W*[0-9]+\W*$)",
                                            QRegularExpression::CaseInsensitiveOption);
  QString digits = phone.normalized(QString::NormalizationForm_KC);  // those of an input method may be wide
  digits.remove(zero).remove(extension);
  digits.removeIf([](QChar c) { return c != '+' && (c < '0' || c > '9'); });
  return digits;
}
