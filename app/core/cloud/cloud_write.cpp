#include "core/cloud/cloud_write.h"

#include <QCryptographicHash>

QString CloudWrite::digest() const {
  const QByteArray request = (method + '\n' + path + '\n' + body).toUtf8();
  return QCryptographicHash::hash(request, QCryptographicHash::Sha256).toHex();
}
