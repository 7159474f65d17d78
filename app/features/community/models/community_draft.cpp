/*
 * Makes the request that publishes a post, and checks that a stored draft still agrees with the
 * request kept beside it. Both build the body with `content()`, so trimming and omitted keys
 * cannot make them differ.
 */
#include "features/community/models/community_draft.h"

#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_upload.h"
#include "features/community/models/cloud_community.h"

static constexpr auto path = "/v1/community/posts";

static Json content(const QString& body, const std::optional<QString>& circle,
                    const std::optional<QString>& tag, const QStringList& mediaIds) {
  Json content{{"body", body.trimmed()}};
  if (circle) content["circle"] = *circle;
  if (tag) content["tag"] = *tag;
  if (!mediaIds.isEmpty()) content["media_ids"] = mediaIds;
  return content;
}

CloudWrite communityPublication(const QString& body, const QString& circle, const QString& tag,
                                const QStringList& mediaIds) {
  // "all" and "" are left out of the request; `CloudCommunityPost::fromMap()` reads absent keys as
  // just these.
  const auto unless = [](const QString& word, const char* none) {
    return word == none ? std::nullopt : std::optional(word);
  };
  return CloudWrite::make("POST", path, content(body, unless(circle, "all"), unless(tag, ""), mediaIds));
}

static bool saysTheSame(const CloudWrite& publication, const QString& body, const QStringList& mediaIds) {
  try {
    const Json sent = parseJson(publication.body);
    const CloudMap from(sent);
    // The draft has no circle or tag of its own, so both are taken from the request. Body, media
    // ids and any extra key are what can differ.
    const Json expected = content(body, from.textOrNone("circle"), from.textOrNone("tag"), mediaIds);
    return publication.method == "POST" && publication.path == path && cloudID(publication.key) &&
           writeJson(sent) == writeJson(expected);
  } catch (const std::exception&) {  // no JSON, or another one
    return false;
  }
}

void CommunityDraft::validate() const {
  require(body.toUcs4().size() <= CloudCommunityPost::mostCharacters &&
          qsizetype(photos.size()) <= CloudCommunityPost::mostPhotos);
  QStringList ids;
  for (const auto& photo : photos) {
    require(!ids.contains(photo.id));
    ids += photo.id;
    // The limit is 64 << 20 = 67108864 bytes, which is itself still allowed.
    const bool sound =
        cloudID(photo.id) && photo.bytes > 0 && photo.bytes <= 64 << 20 && isSha256(photo.checksum);
    const bool arrived = photo.attachment && photo.attachment->id == photo.id && !photo.attachment->isVideo();
    // A photo either has its attachment under its own id, or has none, and then there may be no
    // publication yet, because that names the ids of all photos.
    require(sound && (arrived || (!photo.attachment && !publication)), "community_draft_corrupt");
  }
  require(!publication || saysTheSame(*publication, body, ids), "community_draft_corrupt");
}
