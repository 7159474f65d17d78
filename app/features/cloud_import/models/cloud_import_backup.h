#pragma once
#include "core/db/column_map.h"

// What was written down before entries went into the cloud: a document, and beside it a folder of the same
// name with their photos and videos.
struct CloudImportBackup {
  QString id;
  QString path, sha256;  // of the document
  int entryCount = 0;    // that went
  Instant createdAt;

  static CloudImportBackup fromRow(const Columns& row);
  QString mediaPath(const QString& entryId, int position) const;  // of an entry's photo or video, from 0

  bool operator==(const CloudImportBackup&) const = default;
};
