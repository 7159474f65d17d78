#pragma once
#include "core/cloud/cloud_media.h"
#include "core/cloud/cloud_write.h"

// A photo of the draft, as the database has it. Its bytes are kept apart.
struct CommunityDraftPhoto {
  QString id;
  qint64 bytes;
  QString checksum;
  std::optional<CloudAttachment> attachment;  // once it is in the cloud
};

// The one post of an account that is still being written on this machine.
struct CommunityDraft {
  qint64 revision = 0;  // of the stored one that it was read from
  QString body;         // as it was typed
  std::vector<CommunityDraftPhoto> photos;
  std::optional<CloudWrite> publication;    // sent, or about to be: nobody knows yet what became of it
  std::optional<qint64> restoreGeneration;  // of the service, when it was first to be sent

  // Fails unless a post can look like this, and its publication says the same.
  void validate() const;
};

// The request that publishes a post.
CloudWrite communityPublication(const QString& body, const QString& circle, const QString& tag,
                                const QStringList& mediaIds);
