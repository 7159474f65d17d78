#pragma once
#include <set>

#include "core/cloud/cloud_baby.h"
#include "core/cloud/cloud_deletion.h"
#include "core/cloud/cloud_upload.h"
#include "features/care_sync/models/cloud_care_record.h"
#include "features/cloud_exports/models/cloud_export.h"
#include "features/cloud_family/models/cloud_family_member.h"
#include "features/cloud_family/models/cloud_invite.h"
#include "features/cloud_workspace/models/cloud_snapshot.h"
#include "features/writing_help/models/cloud_ai_model.h"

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
  QByteArray reply;
};

// Tests may also put one in: `families[id] = {babyId, {owner, other}}`.
struct ServiceFamily {
  struct Member : CloudFamilyMember {
    Member(const QString& accountId, const QString& role = "caregiver")
        : CloudFamilyMember{.accountId = accountId, .role = role} {}
  };

  QString babyId;
  std::vector<Member> members;  // the first one owns it
  QString name = "Home";

  QString roleOf(const QString& accountId) const {  // empty: does not belong to it
    const auto found = std::ranges::find(members, accountId, &Member::accountId);
    return found == members.end() ? "" : found == members.begin() ? "owner" : found->role;
  }
};

struct ServiceInvite : CloudInviteInfo {
  QString familyId, token;
};

struct ServiceEntry {
  std::vector<CloudJournal> versions;

  const CloudJournal& now() const { return versions.back(); }
};

// What has changed for one account. An entry appears once, at its latest change.
struct ServiceFeed {
  std::map<qint64, QString> entries;  // by the number of the change
  std::map<QString, qint64> numbers;  // the same by entry
  qint64 first = 0, last = 0;         // the cursors that are good
};

struct ServiceSnapshot {
  CloudSnapshot manifest;
  std::vector<CloudJournal> entries;
};

struct ServiceErasureToken {
  QString entryId;
  qint64 version;
  Instant expiresAt;
};

struct ServiceErasure {
  QString authorId;
  qint64 version, revisions;
  Instant requestedAt;
};

// A photo or video, from its first piece on.
struct ServiceMedia {
  QString ownerId;
  CloudUploadInput input;
  QByteArray token;
  std::map<qint64, QByteArray> chunks;
  QString state = "uploading", failureCode;
  Instant expiresAt;
  QString processing;  // the state of the asset; empty before it was asked for
  qint64 attempts = 0;
  std::optional<CloudAttachment> attachment;
  std::map<QString, QByteArray> files;  // its renditions, by name
};

struct ServiceMediaGrant {
  QByteArray session;
  QString mediaId, variant;
  Instant expiresAt;
};

struct ServiceExport {
  struct Volume {
    qint64 entries, media = 0, missing = 0;
    QByteArray zip;
    QString checksum;
  };
  QString ownerId;
  CloudExportScope selection;
  std::vector<CloudJournal> entries;  // as they are packed
  qint64 volumeCount = 0;
  QString state = "queued";
  Instant createdAt, updatedAt;
  std::vector<Volume> volumes;  // while it is ready

  bool active() const { return state == "queued" || state == "processing" || state == "ready"; }
};

struct ServiceExportGrant {
  QByteArray session;
  QString exportId, volume;
  Instant expiresAt;
};

// A text that is to be worded better.
struct ServiceWriting {
  QString ownerId, sourceId, babyId;
  QString inputHash, body, style;
  qint64 sourceVersion = 0;
  CloudAIModel model;
  Instant createdAt;
  QString state = "queued";
  QString candidate;  // once it has succeeded

  bool active() const { return state == "queued" || state == "running"; }
  void end(const char* how) {
    state = how;
    body.clear();
    candidate.clear();
  }
};

struct ServiceComment {
  QString id, authorId, body;
  Instant createdAt;
};

struct ServicePost {
  QString id, authorId, body;
  QString circle = "all", tag;
  QStringList mediaIds;
  Instant createdAt;
  bool pinned = false, featured = false;
  qint64 likes = 0;  // of people whom nobody needs to know
  std::set<QString> likedBy, reportedBy;
  std::vector<ServiceComment> comments;
};

struct ServiceNickname {
  QString displayName;
  qint64 version = 0;
  Instant updatedAt;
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

  qint64 restoreGeneration = 1;
  std::map<QString, ServiceFamily> families;
  std::map<QString, ServiceInvite> invites;
  std::map<QString, CloudBaby> babies;
  std::map<QString, ServiceEntry> entries;
  std::map<QString, ServiceFeed> feeds;  // by account
  std::map<QString, ServiceSnapshot> snapshots;
  std::map<QString, ServiceErasureToken> erasureTokens;
  std::map<QString, ServiceErasure> erasures;               // by entry
  std::map<QString, std::map<QString, QString>> reactions;  // of an entry, by account

  std::map<QString, ServiceMedia> media;
  std::map<QByteArray, ServiceMediaGrant> mediaGrants;  // by token

  bool hasExports = true, exportsPaused = false;
  qint64 exportVolumeEntries = 500;
  std::map<QString, ServiceExport> exports;
  std::map<QByteArray, ServiceExportGrant> exportGrants;  // by token
  std::vector<ServicePost> posts;
  std::vector<Json> topics;
  std::map<QString, ServiceNickname> nicknames;  // by account
  std::map<QString, std::set<QString>> blocks;   // whom each account does not want to read

  std::vector<CloudAIModel> writingModels{{.id = "qwen-plus",
                                           .provider = "qwen",
                                           .model = "qwen-plus",
                                           .processingRegion = "cn-shanghai",
                                           .privacyNotice = "Nothing is kept after a day.",
                                           .consentVersion = QString(64, 'a')}};
  std::map<QString, ServiceWriting> writings;

  std::map<QString, CloudCareRecord> careRecords;
  std::set<QString> forgottenCareRecords;  // nothing but their deletion is known any more
};
