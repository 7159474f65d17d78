/*
 * Turns the service's JSON about the community into plain structs, checking each value while it is
 * read. A value that breaks a rule fails the whole `fromMap()`, and since `communityPostsIn()`
 * calls that for each post, one bad post fails the page.
 */
#include "features/community/models/cloud_community.h"

#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"
#include "features/community/models/community_circle.h"

static QString textIn(const CloudMap& from, const char* key, qsizetype most, bool mayBeBlank = false) {
  const QString text = from.text(key);
  // Counts code points, not the UTF-16 units of `QString::size()`: an emoji stored as two units
  // counts as one character. The blank test trims a copy; the text itself is returned with its
  // spaces.
  from.require(text.toUcs4().size() <= most && (mayBeBlank || !text.trimmed().isEmpty()));
  return text;
}

static QString authorIn(const CloudMap& from, const char* key = "author_name") {
  return textIn(from, key, CloudCommunityProfile::mostCharacters, true);
}

// An absent flag means no. One that is present still has to pass `truth()`.
static bool truthOrNo(const CloudMap& from, const char* key) { return from.find(key) && from.truth(key); }

static QStringList mediaIn(const CloudMap& from) {
  QStringList ids;
  if (!from.find("media_ids")) return ids;
  // The bound is 9 + 1 = 10 for photos and videos together, as an id does not tell which of the
  // two it is.
  for (const Json& id :
       from.list("media_ids", CloudCommunityPost::mostPhotos + CloudCommunityPost::mostVideos)) {
    // An id that occurs twice fails the answer instead of being skipped.
    from.require(id.is_string() && cloudID(id.get<QString>()) && !ids.contains(id.get<QString>()));
    ids += id.get<QString>();
  }
  return ids;
}

CloudCommunityPost CloudCommunityPost::fromMap(const Json& map) {
  const CloudMap from(map);
  // Some of these keys may be absent: `circle`, `tag`, both flags and `media_ids` have defaults
  // below.
  from.allowKeys({"id", "author_id", "author_name", "body", "circle", "tag", "is_pinned", "is_featured",
                  "created_at", "like_count", "comment_count", "liked_by_me", "owned_by_me", "media_ids"});
  // Read before the body, because a post may have a blank body only if it has media.
  const QStringList media = mediaIn(from);
  CloudCommunityPost post{.id = from.id("id"),
                          .authorId = from.id("author_id"),
                          .authorName = authorIn(from),
                          .body = textIn(from, "body", mostCharacters, !media.isEmpty()),
                          .circle = from.textOrNone("circle").value_or("all"),
                          .tag = from.textOrNone("tag").value_or(""),
                          .pinned = truthOrNo(from, "is_pinned"),
                          .featured = truthOrNo(from, "is_featured"),
                          .createdAt = from.instant("created_at"),
                          .likes = from.integer("like_count", 0),
                          .comments = from.integer("comment_count", 0),
                          .likedByMe = from.truth("liked_by_me"),
                          .ownedByMe = from.truth("owned_by_me"),
                          .mediaIds = media};
  // The defaults "all" and "" are in the lists themselves, so a post without circle or tag passes,
  // while an unknown word fails.
  from.require(isCommunityCircle(post.circle) && isCommunityTag(post.tag));
  return post;
}

CloudCommunityComment CloudCommunityComment::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys({"id", "post_id", "author_id", "author_name", "body", "created_at", "owned_by_me"});
  return {.id = from.id("id"),
          .postId = from.id("post_id"),
          .authorId = from.id("author_id"),
          .authorName = authorIn(from),
          .body = textIn(from, "body", mostCharacters),
          .createdAt = from.instant("created_at"),
          .ownedByMe = from.truth("owned_by_me")};
}

CloudCommunityTopic CloudCommunityTopic::fromMap(const Json& map) {
  const CloudMap from(map);
  // The next four values are read only to check their form; the topic does not keep them.
  from.id("id");
  from.text("slug");
  from.textOrNone("status");
  if (from.find("sort_order")) from.integer("sort_order");
  return {.title = from.text("title"),
          .prompt = from.text("prompt"),
          .circle = from.textOrNone("circle").value_or("all"),
          .tag = from.textOrNone("tag").value_or(""),
          .pinned = truthOrNo(from, "is_pinned")};
}

CloudCommunityProfile CloudCommunityProfile::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys({"account_id", "display_name", "version", "updated_at"});
  // Checked, but not kept.
  from.instant("updated_at");
  return {.accountId = from.id("account_id"),
          .displayName = authorIn(from, "display_name"),
          .version = from.integer("version", 0)};
}

std::vector<CloudCommunityPost> communityPostsIn(const Json& page) {
  const CloudMap from(page);
  from.allowKeys({"posts", "next_cursor"});
  // The cursor must be well formed if there is one, but it is dropped: the caller gets this one
  // page.
  from.idOrNone("next_cursor");
  std::vector<CloudCommunityPost> posts;
  for (const Json& post : from.list("posts", 30)) posts.push_back(CloudCommunityPost::fromMap(post));
  return posts;
}
