/*
 * Turns requests to the community service into coroutines that wait for the reply, check it and
 * hand on typed models. The feed, topics and comments are read through CloudApi; what needs a
 * member goes through CloudSignIn, with changes sent as a CloudWrite. Replies to a like, a report
 * or a deletion must repeat the post's id and confirm what was asked, so an answer about something
 * else is a failure and not a result.
 */
#include "features/community/services/cloud_community_api.h"

#include "core/cloud/cloud_map.h"

// The id is checked before it becomes part of a path. With "like" as the part, the path ends in
// the post's id and "/like".
static QString pathOf(const QString& postId, const char* part) {
  require(cloudID(postId));
  return "/v1/community/posts/" + postId + '/' + part;
}

static CloudQuery queryFor(const QString& circle) {
  // No circle and "all" mean the same: the query stays empty, and nothing is filtered by circle.
  return circle.isEmpty() || circle == "all" ? CloudQuery() : CloudQuery{{"circle", circle}};
}

// --- Reading

Job<std::vector<CloudCommunityPost>> communityFeed(CloudApi& api, std::optional<CloudSession> session,
                                                   QString circle, QString tag) {
  CloudCall call{
      .method = "GET", .path = "/v1/community/feed", .session = session, .query = queryFor(circle)};
  call.query["include_media"] = "true";
  if (!tag.isEmpty()) call.query["tag"] = tag;
  bool isOlder = false;  // a service that knows no choice
  try {
    co_return communityPostsIn(co_await api.request(call));
  } catch (const CloudFailure& failure) {
    // A handler cannot co_await, so it only notes the refusal, and the second request follows
    // after it. Any other failure goes to the caller at once.
    isOlder = failure.code == "unexpected_query";
    if (!isOlder) throw;
  }
  // The second request carries no query at all. If it fails too, the caller gets that failure.
  call.query.clear();
  co_return communityPostsIn(co_await api.request(call));
}

Job<std::vector<CloudCommunityTopic>> communityTopics(CloudApi& api, QString circle) {
  const Json reply =
      co_await api.request({.method = "GET", .path = "/v1/community/topics", .query = queryFor(circle)});
  std::vector<CloudCommunityTopic> topics;
  // An entry that is not an object is passed over and does not spoil the rest of the list.
  for (const Json& topic : CloudMap(reply).list("topics"))
    if (topic.is_object()) topics.push_back(CloudCommunityTopic::fromMap(topic));
  co_return topics;
}

Job<std::vector<CloudCommunityComment>> communityComments(CloudApi& api, std::optional<CloudSession> session,
                                                          QString postId) {
  const Json reply =
      co_await api.request({.method = "GET", .path = pathOf(postId, "comments"), .session = session});
  const CloudMap from(reply);
  from.require(from.text("post_id") == postId);
  std::vector<CloudCommunityComment> comments;
  for (const Json& comment : from.list("comments", 100))
    comments.push_back(CloudCommunityComment::fromMap(comment));
  co_return comments;
}

// --- The account's name there

Job<CloudCommunityProfile> communityProfile(CloudSignIn& cloud) {
  co_return CloudCommunityProfile::fromMap(co_await cloud.get("/v1/community/profile"));
}

Job<CloudCommunityProfile> saveCommunityProfile(CloudSignIn& cloud, CloudCommunityProfile profile,
                                                QString name) {
  // Checked before anything is sent. The length counts code points, so an emoji that takes two
  // QChars counts as one character.
  require(profile.accountId == cloud.session.accountId &&
          name.toUcs4().size() <= CloudCommunityProfile::mostCharacters);
  const Json body{{"display_name", name}, {"base_version", profile.version}};
  const auto saved = CloudCommunityProfile::fromMap(
      co_await cloud.write(CloudWrite::make("PUT", "/v1/community/profile", body)));
  // A save raises the version by exactly one: a profile at version 3 must come back as 4. Anything
  // else is not taken for this save.
  require(saved.accountId == profile.accountId && saved.version == profile.version + 1, "invalid_response");
  co_return saved;
}

// --- What is done with a post

Job<qint64> likeCommunityPost(CloudSignIn& cloud, QString postId, bool liked) {
  // The wanted state is sent, not a toggle, so sending it twice asks for the same thing.
  const Json reply =
      co_await cloud.write(CloudWrite::make("POST", pathOf(postId, "like"), {{"liked", liked}}));
  const CloudMap from(reply);
  from.require(from.text("post_id") == postId && from.truth("liked") == liked);
  co_return from.integer("like_count", 0);
}

Job<> reportCommunityPost(CloudSignIn& cloud, QString postId, QString reason) {
  const Json reply = co_await cloud.write(
      CloudWrite::make("POST", pathOf(postId, "report"), {{"reason", reason}, {"detail", ""}}));
  const CloudMap from(reply);
  from.require(from.text("post_id") == postId && from.truth("reported"));
}

Job<> blockCommunityAuthor(CloudSignIn& cloud, QString postId) {
  const Json reply = co_await cloud.write(CloudWrite::make("POST", pathOf(postId, "block"), Json::object()));
  const CloudMap from(reply);
  // The result is dropped: the call is here for its check. This reply is about an account, so no
  // post id is compared.
  from.id("blocked_account_id");
  from.require(from.truth("blocked"));
}

Job<> deleteCommunityPost(CloudSignIn& cloud, QString postId) {
  const Json reply = co_await cloud.write(CloudWrite::make("POST", pathOf(postId, "delete"), Json::object()));
  const CloudMap from(reply);
  from.require(from.text("post_id") == postId && from.truth("deleted"));
}

bool isFinalRefusal(const CloudFailure& answer) {
  static constexpr int open[]{408, 409, 425, 429};
  // An answer without a status compares as less than 400 and is not final, so the status is only
  // dereferenced when there is one. A 404 is final; a 409, a 429, a 500 or a rejected session
  // leaves the write open.
  return answer.status >= 400 && answer.status < 500 && !answer.rejectsSession() &&
         std::ranges::find(open, *answer.status) == std::end(open);
}

// --- Photos and videos

Job<std::vector<CloudAttachment>> communityMedia(CloudSignIn& cloud, CloudCommunityPost post) {
  const Json reply = co_await cloud.get(pathOf(post.id, "media"));
  const CloudMap from(reply);
  std::vector<CloudAttachment> media;
  QStringList ids;
  for (const Json& attachment : from.list("attachments", post.mediaIds.size())) {
    media.push_back(CloudAttachment::fromMap(attachment));
    ids += media.back().id;
  }
  const auto videos = std::ranges::count_if(media, &CloudAttachment::isVideo);
  // The ids must agree in order as well as in number: for a post with a and b, a reply with b and
  // a fails. What is not a video counts as a photo.
  from.require(from.text("post_id") == post.id && ids == post.mediaIds &&
               videos <= CloudCommunityPost::mostVideos &&
               ids.size() - videos <= CloudCommunityPost::mostPhotos);
  co_return media;
}

Job<bool> communityTakesPhotos(CloudSignIn& cloud) {
  try {
    const Json reply = co_await cloud.get("/v1/community/media-options");
    const CloudMap from(reply);
    // These four results are dropped; the calls only check that the service's limits are the ones
    // expected here. The answer itself is in "configured".
    from.truth("video");
    from.integer("max_photos", 9, 9);
    from.integer("max_videos", 1, 1);
    from.integer("max_video_seconds", 180, 180);
    co_return from.truth("configured");
  } catch (const CloudFailure& failure) {
    // Only a 404 becomes a plain no. Other failures are passed on, so that a broken line is not
    // mistaken for a service without photos.
    if (failure.status != 404) throw;
    co_return false;
  }
}
