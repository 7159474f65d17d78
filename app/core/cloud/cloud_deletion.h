#pragma once
#include "core/cloud/cloud_write.h"
#include "core/json/json.h"
#include "core/time/instant.h"

using CloudImpact = std::vector<std::pair<QString, qint64>>;  // how much of what, in the order received

// How far the service has come with deleting an account.
struct CloudDeletionStatus {
  QString accountId;
  QString state;  // "pending", "processing", "failed" or "completed"
  Instant requestedAt, purgeAfter;
  std::optional<Instant> completedAt, liveDataCleanedAt;
  bool providerRevocationVerified = false;
  QString cleanupError;
  CloudImpact impact;
  bool backupCleanupVerified, deviceCleanupVerified, externalCopiesRecallable;

  static CloudDeletionStatus fromMap(const Json& map, const QString& accountId);
  Json toMap() const;
  bool completed() const { return state == "completed"; }
};

// What deleting the account would do, and the token that confirms having read it.
struct CloudDeletionPreview {
  QString accountId, confirmationToken;
  Instant expiresAt;  // by the clock here
  CloudImpact impact;

  static CloudDeletionPreview fromMap(const Json& map, const QString& accountId);
};

// Fails with the code unless this is a confirmed request to delete the account.
void validateDeletionWrite(const CloudWrite& write, const char* code = "deletion_receipt_invalid");
