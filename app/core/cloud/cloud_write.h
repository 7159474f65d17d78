#pragma once
#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"
#include "core/json/json.h"

// A request that changes something in the cloud. It is kept before it is first sent, and sent again
// unchanged, under the same key, until it is known what became of it: the service does it only once.
struct CloudWrite {
  QString method, path;
  QString body;  // JSON text
  QString key;

  static CloudWrite make(const QString& method, const QString& path, const Json& body) {
    return {method, path, writeJson(body), newCloudID()};
  }

  static CloudWrite fromMap(const Json& map);  // as toMap() has kept it
  Json toMap() const;

  QString digest() const;  // what the service is asked about when the outcome is not known

  bool operator==(const CloudWrite&) const = default;
};

// A request that is kept in memory while nobody knows what became of it: the same one again keeps its key.
class PendingWrite {
 public:
  CloudWrite begin(const QString& path, const Json& body) {
    const auto write = CloudWrite::make("POST", path, body);
    if (!kept || kept->path != write.path || kept->body != write.body) kept = write;
    return *kept;
  }
  void fail(const CloudFailure& failure) {
    // A proxy that takes only so many requests has not asked the service: an earlier try may have arrived.
    const bool refused = failure.status && *failure.status < 500 && failure.code != "rate_limited";
    if (refused) kept.reset();  // the next one is a new request
  }
  void reset() { kept.reset(); }
  explicit operator bool() const { return kept.has_value(); }

 private:
  std::optional<CloudWrite> kept;
};
