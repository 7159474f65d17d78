#pragma once
#include <QStringList>

#include "core/json/json.h"
#include "core/time/instant.h"

// What the service answers about the community. All texts are those of strangers.

struct CloudCommunityPost {
  static constexpr qsizetype mostCharacters = 2000, mostPhotos = 9, mostVideos = 1;

  QString id, authorId, authorName;  // the name may be empty
  QString body;
  QString circle, tag;
  bool pinned, featured;
  Instant createdAt;
  qint64 likes, comments;
  bool likedByMe, ownedByMe;
  QStringList mediaIds;

  static CloudCommunityPost fromMap(const Json& map);
};

struct CloudCommunityComment {
  static constexpr qsizetype mostCharacters = 1000;

  QString id, postId, authorId, authorName;
  QString body;
  Instant createdAt;
  bool ownedByMe;

  static CloudCommunityComment fromMap(const Json& map);
};

// Something to talk about, shown above the posts.
struct CloudCommunityTopic {
  QString title, prompt, circle, tag;
  bool pinned;

  static CloudCommunityTopic fromMap(const Json& map);
};

// Under which name the account writes there.
struct CloudCommunityProfile {
  static constexpr qsizetype mostCharacters = 40;

  QString accountId, displayName;  // the name may be empty
  qint64 version;

  static CloudCommunityProfile fromMap(const Json& map);
};

// The first page of the posts, in their order.
std::vector<CloudCommunityPost> communityPostsIn(const Json& page);
