#pragma once
#include <vector>

#include "core/json/json.h"
#include "core/time/instant.h"

// What an export covers: the user's own entries of one baby, from one day to another.
struct CloudExportScope {
  QString babyId, fromDate, toDate;  // "2025-03-01"
  bool includeMedia = false, includeMother = false, includeTrash = false;

  static CloudExportScope fromMap(const Json& map);  // whatever else it holds
  Json toMap() const;
  bool valid() const;

  bool operator==(const CloudExportScope&) const = default;
};

// An export that the service packs into one or more ZIP volumes, as it was when the service last told.
struct CloudExportJob {
  Json values;  // as they came
  QString id;
  CloudExportScope selection;
  QString state;  // "queued", "processing", "ready", "failed", "cancelled", "expired" or "invalidated"
  qint64 entries, volumes, missing;  // attachments that are missing
  qint64 bytes;                      // of all volumes
  QString checksum;
  Instant createdAt, updatedAt, expiresAt;
  Instant::Duration ahead{};  // how far the clock here is ahead of the service's

  static CloudExportJob fromMap(const Json& map, Instant::Duration ahead = {});

  bool packing() const { return state == "queued" || state == "processing"; }
  bool active() const { return packing() || state == "ready"; }
  bool ready() const { return state == "ready" && expiresAt + ahead > Instant::now(); }  // to be downloaded
  bool sameFile(const CloudExportJob& other) const;                                      // and ready, both
  CloudExportJob expired() const;                                                        // once it is
};

// What the service offers.
struct CloudExportOptions {
  bool configured = false;  // else there are no exports at all
  bool allowNewRequests = false, mediaConfigured = false;
  qint64 maxEntries = 0, maxJobBytes = 0, retentionHours = 0;  // of one export, in all its volumes

  static constexpr qint64 chunkBytes = 4 * 1024 * 1024;  // the most that is sent at once

  static CloudExportOptions fromMap(const Json& map);
};

struct CloudExportPage {
  std::vector<CloudExportJob> jobs;  // newest first
  std::optional<QString> nextCursor;

  static CloudExportPage fromMap(const Json& map);
};

struct CloudExportVolume {
  qint64 seq;  // from 1
  qint64 bytes;
  QString checksum;

  static CloudExportVolume fromMap(const Json& map);
};
struct CloudExportVolumes {
  std::vector<CloudExportVolume> volumes;

  static CloudExportVolumes fromMap(const Json& map, const CloudExportJob& expected);
};

// The right to fetch a volume, for two or three minutes.
struct CloudExportAccess {
  QString accessToken;
  Instant expiresAt;  // see grantEnd()

  // Fails with "export_not_ready" when the export is no longer the expected one.
  static CloudExportAccess fromMap(const Json& map, const CloudExportJob& expected);
};
