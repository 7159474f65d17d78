#pragma once
#include "core/cloud/cloud_endpoint.h"
#include "core/json/json.h"
#include "core/time/instant.h"

// One sign-in to the cloud. Its token goes into requests and the system's keyring, and nowhere else.
struct CloudSession {
  QString accountId, accessToken, dataRegion, origin;
  Instant expiresAt;

  static CloudSession fromMap(const Json& map);
  Json toMap() const;

  bool expired() const { return expiresAt <= Instant::now(); }
  bool belongsTo(const CloudEndpoint& endpoint) const;
  bool sameCredential(const CloudSession& other) const;  // the same sign-in, whenever it may end

  bool operator==(const CloudSession&) const = default;
};
