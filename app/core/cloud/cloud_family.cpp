#include "core/cloud/cloud_family.h"

#include "core/cloud/cloud_map.h"

CloudFamily CloudFamily::fromMap(const Json& map) {
  const CloudMap from(map);
  const CloudFamily family{.id = from.id("id"),
                           .name = from.text("name"),
                           .babyId = from.id("baby_id"),
                           .role = from.oneOf("role", {"owner", "caregiver", "viewer"}),
                           .careAccess = from.truth("care_access")};
  from.require(!family.name.trimmed().isEmpty() && family.name.toUcs4().size() <= 60 &&
               !(family.careAccess && !family.canWrite()));
  return family;
}

Json CloudFamily::toMap() const {
  return {{"id", id}, {"name", name}, {"baby_id", babyId}, {"role", role}, {"care_access", careAccess}};
}
