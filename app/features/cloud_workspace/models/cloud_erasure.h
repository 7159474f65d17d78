#pragma once
#include "core/json/json.h"
#include "core/time/instant.h"

// What erasing an entry for good would take away, and the token that confirms having read it.
struct CloudErasurePreview {
  QString entryId, confirmationToken;
  qint64 baseVersion, revisionCount, mediaDeleteCount, mediaRetainedCount, exportCount, aiTaskCount;
  Instant expiresAt;  // by the clock here

  static CloudErasurePreview fromMap(const Json& map, const QString& entryId);
};

// That an entry was erased, or is being erased: either way it is gone for everybody.
struct CloudErasureStatus {
  QString entryId;

  static CloudErasureStatus fromMap(const Json& map, const QString& accountId, const QString& entryId);
};
