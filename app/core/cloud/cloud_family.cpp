/*
 * Reads a family strictly from JSON through CloudMap and writes it back under the same keys; the
 * name is cleaned on the way in, so toMap() gives the cleaned one.
 */
#include "core/cloud/cloud_family.h"

#include <QRegularExpression>

#include "core/cloud/cloud_map.h"

QString plainName(const QString& name) {
  static const QRegularExpression signs(R"([\p{Cc}\p{Zl}\p{Zp}\x{202A}-\x{202E}\x{2066}-\x{2069}])");
  return QString(name).replace(signs, " ");
}

CloudFamily CloudFamily::fromMap(const Json& map) {
  const CloudMap from(map);
  CloudFamily family{.id = from.id("id"),
                     .name = from.text("name"),
                     .babyId = from.id("baby_id"),
                     .role = from.oneOf("role", {"owner", "caregiver", "viewer"}),
                     .careAccess = from.truth("care_access")};
  // The length counts code points, so an emoji held in two UTF-16 units counts once. A viewer
  // marked with care access is refused.
  from.require(!family.name.trimmed().isEmpty() && family.name.toUcs4().size() <= 60 &&
               !(family.careAccess && !family.canWrite()));
  family.name = plainName(family.name);
  return family;
}

Json CloudFamily::toMap() const {
  return {{"id", id}, {"name", name}, {"baby_id", babyId}, {"role", role}, {"care_access", careAccess}};
}
