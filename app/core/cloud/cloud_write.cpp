/*
 * Keeps a write as JSON, reads it back, and makes the digest by which its outcome can be asked
 * for.
 */
#include "core/cloud/cloud_write.h"

#include <QCryptographicHash>

#include "core/cloud/cloud_map.h"

CloudWrite CloudWrite::fromMap(const Json& map) {
  const CloudMap from(map);
  return {from.text("method"), from.text("path"), from.text("body"), from.text("key")};
}

Json CloudWrite::toMap() const { return {{"method", method}, {"path", path}, {"body", body}, {"key", key}}; }

QString CloudWrite::digest() const {
  // The key is not part of it, and the body goes in exactly as kept.
  const QByteArray request = (method + '\n' + path + '\n' + body).toUtf8();
  return QCryptographicHash::hash(request, QCryptographicHash::Sha256).toHex();
}
