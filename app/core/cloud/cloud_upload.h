#pragma once
#include "core/cloud/cloud_media.h"

// The file of an upload as it is declared to the cloud, which sends it back with all that it says about it.
struct CloudUploadInput {
  static constexpr qint64 chunkSize = 4 * 1024 * 1024;

  QString id;      // of the upload, and later of the photo or video
  QString babyId;  // for the journal; empty for the community
  QString mimeType;
  qint64 bytes;
  QString checksum;

  static CloudUploadInput fromMap(const Json& map);
  Json toMap() const;

  qint64 chunks() const { return (bytes + chunkSize - 1) / chunkSize; }
  qint64 chunkBytes(qint64 index) const;
  bool isPhoto() const { return mimeType == "image/png"; }

  bool operator==(const CloudUploadInput&) const = default;
};

// A piece of it that the cloud has.
struct CloudUploadChunk {
  qint64 index, bytes;
  QString checksum;

  static CloudUploadChunk fromMap(const Json& map, const CloudUploadInput& input);
  Json toMap() const;

  bool operator==(const CloudUploadChunk&) const = default;
};

// How far an upload is, as the cloud says.
struct CloudUploadStatus {
  QString state;  // "uploading", "queued", "verifying", "quarantined", "failed", "cancelled" or "expired"
  QString failureCode;
  Instant expiresAt;
  bool retained;  // whatever expiresAt says
  std::vector<CloudUploadChunk> received;

  static CloudUploadStatus fromMap(const Json& map, const CloudUploadInput& input, const QString& accountId);

  bool ended() const;
  qint64 receivedBytes() const;
  const CloudUploadChunk* find(qint64 index) const;  // none: the cloud does not have it
};

// What has become of an uploaded file.
struct CloudUploadAsset {
  QString state;  // "queued", "processing", "ready", "failed", "cancelled" or "expired"
  QString failureCode;
  qint64 attempts;
  std::optional<CloudAttachment> attachment;  // when it is ready

  static CloudUploadAsset fromMap(const Json& map, const CloudUploadInput& input);
};

bool isSha256(const QString& text);  // as the cloud writes one
