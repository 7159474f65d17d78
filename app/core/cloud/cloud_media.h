#pragma once
#include <vector>

#include "core/cloud/cloud_session.h"

class CloudMap;

// One rendition of a photo or video in the cloud.
struct CloudMediaVariant {
  QString name;  // "photo" and "thumbnail", or "video" and "poster"
  QString mimeType, checksum, provenance;
  qint64 bytes, width, height, durationMs;

  bool isVideo() const { return name == "video"; }

  static CloudMediaVariant fromMap(const Json& map);
  Json toMap() const;

  bool operator==(const CloudMediaVariant&) const = default;
};

// A photo or video that the cloud has processed, as it can be looked at.
struct CloudAttachment {
  QString id, kind, quality;                // "photo" or "video"
  std::vector<CloudMediaVariant> variants;  // the whole one, then a small picture of it

  bool isVideo() const { return kind == "video"; }

  static CloudAttachment fromMap(const Json& map);
  Json toMap() const;

  bool operator==(const CloudAttachment&) const = default;
};

// Until when a right to fetch holds that the service has just given, for three minutes at most: by the clock
// here, which may be `ahead` of the service's.
Instant grantEnd(const CloudMap& from, Instant::Duration ahead);

// The right to fetch one rendition.
struct CloudMediaAccess {
  QString accessToken, mediaId;
  CloudSession session;  // to which it was given
  Instant expiresAt;     // see grantEnd()
  CloudMediaVariant variant;

  static CloudMediaAccess fromMap(const Json& map, const QString& mediaId, const CloudSession& session,
                                  const CloudMediaVariant& variant, Instant::Duration ahead = {});
};
