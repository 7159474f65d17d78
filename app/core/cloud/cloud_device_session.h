#pragma once
#include "core/json/json.h"
#include "core/time/instant.h"

// One of the devices that are signed in to the account.
struct CloudDeviceSession {
  QString id, deviceName, platform, appVersion;
  Instant lastSeenAt;
  bool isCurrent;  // this one

  static CloudDeviceSession fromMap(const Json& map);
};
