#pragma once
#include "core/json/json.h"
#include "features/account_sync/models/cloud_id.h"

// A request that changes something in the cloud. It is kept before it is first sent, and sent again
// unchanged, under the same key, until it is known what became of it: the service does it only once.
struct CloudWrite {
  QString method, path;
  QString body;  // JSON text
  QString key;

  static CloudWrite make(const QString& method, const QString& path, const Json& body) {
    return {method, path, writeJson(body), newCloudID()};
  }

  QString digest() const;  // what the service is asked about when the outcome is not known

  bool operator==(const CloudWrite&) const = default;
};
