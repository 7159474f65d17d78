#pragma once
#include <QQmlEngine>

#include "core/cloud/cloud_media.h"

// A photo or video of a post as views take it. One that is still to be posted is there already; all others
// are fetched for whoever looks at them.
class CommunityMedium {
  Q_GADGET
  QML_VALUE_TYPE(communityMedium)
  Q_PROPERTY(bool isVideo READ isVideo)
  Q_PROPERTY(int seconds READ seconds)  // of a video

 public:
  CommunityMedium() = default;
  CommunityMedium(QString postId, CloudAttachment attachment)
      : postId(std::move(postId)), attachment(std::move(attachment)) {}
  explicit CommunityMedium(QByteArray png) : png(std::move(png)) {}

  bool isVideo() const { return attachment.isVideo(); }
  int seconds() const { return isVideo() ? int((attachment.variants[0].durationMs + 999) / 1000) : 0; }

  bool operator==(const CommunityMedium&) const = default;

  QString postId;
  CloudAttachment attachment;
  QByteArray png;
};
