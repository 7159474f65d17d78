#pragma once
#include "features/cloud_workspace/models/cloud_sync_page.h"

// All entries that an account may read, as they were at one moment: the service keeps them for some minutes.
struct CloudSnapshot {
  QString snapshotId, accountId;
  QString cursor;  // where the changes after that moment begin
  qint64 total;    // of its entries
  Instant expiresAt;

  static CloudSnapshot fromMap(const Json& map, const QString& accountId, const QString& snapshotId);
  Json toMap() const;

  bool operator==(const CloudSnapshot&) const = default;
};

struct CloudSnapshotPage {
  CloudSnapshot snapshot;
  qint64 after, nextAfter;  // how many of its entries lie before the page, and up to its end
  std::vector<CloudChange> changes;

  static CloudSnapshotPage fromMap(const Json& map, qint64 after, const CloudSnapshot& snapshot);
};
