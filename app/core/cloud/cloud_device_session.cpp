/*
 * Reads one signed-in device from the service's list.
 */
#include "core/cloud/cloud_device_session.h"

#include "core/cloud/cloud_map.h"

CloudDeviceSession CloudDeviceSession::fromMap(const Json& map) {
  const CloudMap from(map);
  // These three are checked but not kept: a device without them does not pass as well formed.
  from.text("device_id");
  from.instant("created_at");
  from.instant("expires_at");
  return {.id = from.id("id"),
          .deviceName = from.text("device_name"),
          .platform = from.text("platform"),
          .appVersion = from.text("app_version"),
          .lastSeenAt = from.instant("last_seen_at"),
          .isCurrent = from.truth("is_current")};
}
