/*
 * Checks ids, makes random ones, and derives repeatable ones by hashing a list of names, whose
 * order therefore matters.
 */
#include "core/cloud/cloud_id.h"

#include <QCryptographicHash>
#include <QRegularExpression>
#include <QUuid>

bool cloudID(const QString& text) {
  static const QRegularExpression form(
      QRegularExpression::anchoredPattern("[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}"));
  return form.match(text).hasMatch() && text != "00000000-0000-0000-0000-000000000000";
}

QString newCloudID() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }

QString cloudIDOf(const QStringList& names) {
  QByteArray bytes =
      QCryptographicHash::hash(names.join('\n').toUtf8(), QCryptographicHash::Sha256).first(16);
  // Sets the version to 4, so 0xff becomes 0x4f; the result can't be all zeros and passes
  // cloudID().
  bytes[6] = char((bytes[6] & 0x0f) | 0x40);
  bytes[8] = char((bytes[8] & 0x3f) | 0x80);
  return QUuid::fromRfc4122(bytes).toString(QUuid::WithoutBraces);
}
