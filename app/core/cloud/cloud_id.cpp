#include "core/cloud/cloud_id.h"

#include <QRegularExpression>
#include <QUuid>

bool cloudID(const QString& text) {
  static const QRegularExpression form(
      QRegularExpression::anchoredPattern("[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}"));
  return form.match(text).hasMatch() && text != "00000000-0000-0000-0000-000000000000";
}

QString newCloudID() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }
