#include "features/mother/models/hospital_contact.h"

#include "core/l10n/app_text.h"

QString HospitalContact::displayName() const {
  const QString given = name.trimmed();
  return given.isEmpty() ? AppText::translate("医院 / 产科") : given;
}

QString HospitalContact::normalizedPhone() const {
  QString digits = phone.normalized(QString::NormalizationForm_KC);  // those of an input method may be wide
  digits.removeIf([](QChar c) { return c != '+' && (c < '0' || c > '9'); });
  return digits;
}
