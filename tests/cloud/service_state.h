#pragma once
#include "features/account_sync/models/cloud_deletion.h"

struct ServiceAccount {
  QString id, email;
  QByteArray salt, passwordHash;
  std::optional<CloudDeletionStatus> deletion;
};

struct ServiceSession {
  QString id, accountId;
  QString deviceId, deviceName, platform, appVersion;
  Instant createdAt, lastSeenAt, expiresAt;
};

struct ServiceEmailCode {
  QString email, purpose;
  Instant expiresAt;
};

struct ServiceDeletionToken {
  QString accountId;
  Instant expiresAt;
};

// What became of a write that was done, or that must never be done any more.
struct ServiceAnswer {
  QString accountId;  // empty: nobody was signed in
  QString digest;     // CloudWrite::digest()
  int status;
  Json reply;
};

// What the service keeps, in memory.
struct ServiceState {
  qint64 catalogRevision = 1;
  std::map<QString, Json> guides;  // by language, as they are sent

  std::map<QString, ServiceAccount> accounts;     // by id
  std::map<QByteArray, ServiceSession> sessions;  // by token; one that was ended is gone
  std::map<QString, ServiceEmailCode> emailCodes;
  std::map<QString, ServiceDeletionToken> deletionTokens;
  std::map<QString, ServiceAnswer> answers;  // by idempotency key
};
