/*
 * Keeps the community of the service: feed, topics, names, posts, comments and their media. The
 * handlers work on the shared ServiceState, throw a Refusal when a rule is broken, and otherwise
 * return JSON. Posts, comments, profiles and topics pass through proven() together with the
 * program's own fromMap. communityRoutes() ties handlers to paths and callers, while post() and
 * openCommunity() fill the same state without a request.
 */
#include <QBuffer>
#include <QFile>

#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"
#include "features/community/models/community_circle.h"
#include "features/community/services/cloud_community_api.h"
#include "support/test_app.h"
#include "support/test_journal.h"

using namespace std::chrono_literals;

// Posts that everybody can read, and what members do with them.

static constexpr size_t pageSize = 30, mostComments = 100;

// Gives a reference into the state's posts, so callers can change the post in place. Don't hold it
// while posts are added or removed. An unknown id ends the request with 404.
static ServicePost& postOf(ServiceState& state, const QString& id) {
  const auto found = std::ranges::find(state.posts, id, &ServicePost::id);
  if (found == state.posts.end()) throw Refusal{404, "not_found"};
  return *found;
}

static QString nameOf(const ServiceState& state, const QString& accountId) {
  const auto found = state.nicknames.find(accountId);
  // An account that has never chosen a name is shown with an empty one.
  return found == state.nicknames.end() ? QString() : found->second.displayName;
}

static bool hides(const ServiceState& state, const ServiceCall& call, const QString& authorId) {
  // Only the reader's own list is asked, so blocking works one way: the blocked author still sees
  // the reader's posts. For a guest nothing is hidden.
  const auto blocked = call.session ? state.blocks.find(call.accountId()) : state.blocks.end();
  return blocked != state.blocks.end() && blocked->second.contains(authorId);
}

static Json shown(const ServiceState& state, const ServiceCall& call, const ServicePost& post) {
  const QString reader = call.session ? call.accountId() : QString();
  // The like count adds a fixed starting number to the members who liked the post here: 12 and two
  // members give 14. The comment count includes comments that readComments() hides from this
  // reader.
  return proven({{"id", post.id},
                 {"author_id", post.authorId},
                 {"author_name", nameOf(state, post.authorId)},
                 {"body", post.body},
                 {"circle", post.circle},
                 {"tag", post.tag},
                 {"is_pinned", post.pinned},
                 {"is_featured", post.featured},
                 {"created_at", asText(post.createdAt)},
                 {"like_count", post.likes + qint64(post.likedBy.size())},
                 {"comment_count", post.comments.size()},
                 {"liked_by_me", post.likedBy.contains(reader)},
                 {"owned_by_me", post.authorId == reader},
                 {"media_ids", post.mediaIds}},
                CloudCommunityPost::fromMap);
}

static Json readFeed(ServiceState& state, const ServiceCall& call) {
  // A query item that is missing comes back empty and then doesn't filter.
  const QString circle = call.request.query.queryItemValue("circle"),
                tag = call.request.query.queryItemValue("tag");
  // Pointers are enough, as nothing here changes the posts while they are sorted and shown.
  std::vector<const ServicePost*> found;
  for (const auto& post : state.posts)
    if ((circle.isEmpty() || post.circle == circle) && (tag.isEmpty() || post.tag == tag) &&
        !hides(state, call, post.authorId))
      found.push_back(&post);
  // Pairs are compared from the greatest down: pinned posts come first, because true is above
  // false, and within each group the newest leads.
  std::ranges::sort(found, std::greater(),
                    [](const auto* post) { return std::pair(post->pinned, post->createdAt); });
  Json posts = Json::array();
  for (const auto* post : found)
    if (posts.size() < pageSize) posts.push_back(shown(state, call, *post));
  // Thirty posts found fill the page and give a null cursor; with 31, the cursor is the id of the
  // thirtieth, the last one shown.
  const Json next = found.size() > pageSize ? posts.back().at("id") : Json();
  return {{"posts", posts}, {"next_cursor", next}};
}

static Json readTopics(ServiceState& state, const ServiceCall& call) {
  const QString circle = call.request.query.queryItemValue("circle");
  Json topics = Json::array();
  // A topic for "all" is shown in every circle.
  for (const Json& topic : state.topics)
    if (circle.isEmpty() || topic.at("circle") == "all" || topic.at("circle").get<QString>() == circle)
      topics.push_back(topic);
  return {{"topics", topics}};
}

// --- Names

static Json profileOf(const ServiceState& state, const QString& accountId) {
  const auto found = state.nicknames.find(accountId);
  // Without a stored name a default one is described. Its version is what the first saveProfile()
  // must send as base_version.
  const ServiceNickname name = found == state.nicknames.end() ? ServiceNickname() : found->second;
  return proven({{"account_id", accountId},
                 {"display_name", name.displayName},
                 {"version", name.version},
                 {"updated_at", asText(name.updatedAt)}},
                CloudCommunityProfile::fromMap);
}

static Json readProfile(ServiceState& state, const ServiceCall& call) {
  return profileOf(state, call.accountId());
}

static Json saveProfile(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_community_profile");
  from.requireKeys({"display_name", "base_version"});
  const QString name = from.text("display_name");
  // Counted in code points: an emoji that takes two UTF-16 units counts as one character.
  from.require(name.toUcs4().size() <= CloudCommunityProfile::mostCharacters);
  auto& known = state.nicknames[call.accountId()];
  // Keeps one device from overwriting another's change. If version 3 is stored, a save based on 3
  // makes it 4, and a second save still based on 3 gets 409.
  if (from.integer("base_version") != known.version) throw Refusal{409, "version_conflict"};
  known = {name, known.version + 1, Instant::now()};
  return profileOf(state, call.accountId());
}

// --- Posts

// A photo belongs to one post, and only its author can put it there.
static void takeMedia(ServiceState& state, const ServiceCall& call, const QStringList& ids) {
  int photos = 0;
  for (const auto& id : ids) {
    // An id must be known, owned by the caller, not tied to a baby, already processed into an
    // attachment, and in no post yet. One that fails refuses the whole post.
    const auto media = state.media.find(id);
    const bool usable =
        media != state.media.end() && media->second.ownerId == call.accountId() &&
        media->second.input.babyId.isEmpty() && media->second.attachment &&
        std::ranges::none_of(state.posts, [&](auto& post) { return post.mediaIds.contains(id); });
    if (!usable) throw Refusal{400, "community_media_invalid"};
    photos += media->second.input.isPhoto();
  }
  // What isn't a photo counts as a video, so four ids with three photos make one video.
  if (photos > CloudCommunityPost::mostPhotos || ids.size() - photos > CloudCommunityPost::mostVideos)
    throw Refusal{400, "community_media_limit"};
}

static Json publish(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.allowKeys({"body", "circle", "tag", "media_ids"});
  // The post is built apart from the state and added only after every check, so a refusal leaves
  // nothing behind. A missing circle means "all", a missing tag none.
  ServicePost post{.id = newCloudID(),
                   .authorId = call.accountId(),
                   .body = from.text("body"),
                   .circle = from.has("circle") ? from.text("circle") : "all",
                   .tag = from.has("tag") ? from.text("tag") : "",
                   .createdAt = Instant::now()};
  if (from.has("media_ids"))
    for (const Json& id : from.list("media_ids")) post.mediaIds += id.get<QString>();
  // Blanks around the text are refused, not cut off: the program has to trim before it sends.
  from.require(isCommunityCircle(post.circle) && isCommunityTag(post.tag) &&
               post.body == post.body.trimmed());
  // Either text or media is enough.
  if (post.body.isEmpty() && post.mediaIds.isEmpty()) throw Refusal{400, "community_empty_post"};
  if (post.body.toUcs4().size() > CloudCommunityPost::mostCharacters)
    throw Refusal{400, "community_post_too_long"};
  // Must come before the post is stored, or its own media would be found in use and refused.
  takeMedia(state, call, post.mediaIds);
  state.posts.push_back(post);
  return shown(state, call, post);
}

static Json deletePost(ServiceState& state, const ServiceCall& call) {
  // Somebody else's post gets the same answer as one that doesn't exist.
  if (postOf(state, call.id()).authorId != call.accountId()) throw Refusal{404, "not_found"};
  std::erase_if(state.posts, [&](const auto& post) { return post.id == call.id(); });
  return {{"post_id", call.id()}, {"deleted", true}};
}

static Json likePost(ServiceState& state, const ServiceCall& call) {
  ServicePost& post = postOf(state, call.id());
  // The request names the wanted state and doesn't toggle it. As each account is in the set at
  // most once, sending the same like again changes nothing.
  const bool liked = CloudMap(call.body, "invalid_request").truth("liked");
  if (liked)
    post.likedBy.insert(call.accountId());
  else
    post.likedBy.erase(call.accountId());
  return {{"post_id", post.id}, {"liked", liked}, {"like_count", post.likes + qint64(post.likedBy.size())}};
}

static Json reportPost(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"reason", "detail"});
  from.oneOf("reason", {"safety", "privacy", "spam", "other"});
  // The insert fails when this account has reported the post before. The post is looked up first,
  // so an unknown one gives 404, not 409.
  if (!postOf(state, call.id()).reportedBy.insert(call.accountId()).second)
    throw Refusal{409, "community_report_exists"};
  return {{"post_id", call.id()}, {"reported", true}};
}

static Json blockAuthor(ServiceState& state, const ServiceCall& call) {
  // The program names a post, and its author is the one blocked. From then on hides() leaves out
  // all of that author's posts and comments for this reader.
  const QString author = postOf(state, call.id()).authorId;
  if (author == call.accountId()) throw Refusal{400, "community_cannot_block_self"};
  state.blocks[call.accountId()].insert(author);
  return {{"blocked", true}, {"blocked_account_id", author}};
}

// --- Comments

static Json shown(const ServiceState& state, const ServiceCall& call, const ServicePost& post,
                  const ServiceComment& comment) {
  // A guest owns no comment, so ownership is compared only when there is a session.
  return proven({{"id", comment.id},
                 {"post_id", post.id},
                 {"author_id", comment.authorId},
                 {"author_name", nameOf(state, comment.authorId)},
                 {"body", comment.body},
                 {"created_at", asText(comment.createdAt)},
                 {"owned_by_me", call.session && comment.authorId == call.accountId()}},
                CloudCommunityComment::fromMap);
}

static Json readComments(ServiceState& state, const ServiceCall& call) {
  const ServicePost& post = postOf(state, call.id());
  Json comments = Json::array();
  // Hidden comments don't use up the limit. Of 103 comments with two hidden, the first 100 of the
  // other 101 are given, in the order they were written.
  for (const auto& comment : post.comments)
    if (comments.size() < mostComments && !hides(state, call, comment.authorId))
      comments.push_back(shown(state, call, post, comment));
  return {{"post_id", post.id}, {"comments", comments}};
}

static Json writeComment(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"body"});
  const QString body = from.text("body");
  // Blanks alone count as empty, but other text is kept just as it was sent, with the blanks
  // around it.
  if (body.trimmed().isEmpty()) throw Refusal{400, "community_empty_comment"};
  if (body.toUcs4().size() > CloudCommunityComment::mostCharacters)
    throw Refusal{400, "community_comment_too_long"};
  ServicePost& post = postOf(state, call.id());
  post.comments.push_back({newCloudID(), call.accountId(), body, Instant::now()});
  // Shows the stored comment, so the reply has the id and time that later reads will give.
  return shown(state, call, post, post.comments.back());
}

// --- Photos and videos

static Json readMedia(ServiceState& state, const ServiceCall& call) {
  const ServicePost& post = postOf(state, call.id());
  Json attachments = Json::array();
  // Relies on posts holding only ids of processed media, which takeMedia() checks for published
  // ones; at() would throw for an unknown id.
  for (const auto& id : post.mediaIds) attachments.push_back(state.media.at(id).attachment->toMap());
  return {{"post_id", post.id}, {"attachments", attachments}};
}

static Json mediaOptions(ServiceState&, const ServiceCall&) {
  return {{"configured", true},
          {"video", true},
          {"max_photos", 9},
          {"max_videos", 1},
          {"max_video_seconds", 180}};
}

// --- What people have written there before

static QString memberNamed(ServiceState& state, const QString& name) {
  // The hex of the name serves as the account's address, which works for any script: "AB" becomes
  // 4142. The same name always leads to the same account.
  const QString id = accountOf(state, name.toUtf8().toHex() + "@parents.example").id;
  // An empty name gets an account but no nickname, so its posts are shown without a name.
  if (!name.isEmpty()) state.nicknames[id] = {name, 1, Instant::now()};
  return id;
}

QString CloudService::post(const QString& author, const QString& body, int photos) {
  const QString id = newCloudID();
  // Adds the post directly, without the checks of publish(). Circle and tag keep their defaults
  // until the caller sets them.
  ServicePost post{
      .id = id, .authorId = memberNamed(state, author), .body = body, .createdAt = Instant::now()};
  for (int i = 0; i < photos; ++i) {
    QBuffer png;
    // The count of media grows with each photo added, so every picture is painted from another
    // number.
    paintHills(int(state.media.size()), {960, 720}).save(&png, "PNG", 80);
    post.mediaIds += addMedia(state.accounts.at(post.authorId).email, png.data());
  }
  state.posts.push_back(post);
  return id;
}

void CloudService::openCommunity() {
  QFile file(testsFolder() + "/cloud/community.json");
  if (!file.open(QFile::ReadOnly)) qFatal("no posts in %s", qPrintable(file.fileName()));
  const Json community = parseJson(file.readAll());
  for (const Json& topic : community.at("topics")) {
    // The file has only what differs between topics; id and slug are filled in here, as the
    // program's model is to read a whole topic.
    const Json whole{{"id", newCloudID()},
                     {"slug", "topic"},
                     {"title", topic.at("title")},
                     {"prompt", topic.at("prompt")},
                     {"circle", topic.at("circle")},
                     {"tag", topic.at("tag")},
                     {"is_pinned", topic.at("pinned")}};
    state.topics.push_back(proven(whole, CloudCommunityTopic::fromMap));
  }
  for (const Json& written : community.at("posts")) {
    // post() takes only author, text and photos, so the new post is fetched by its id and
    // completed here. The reference stays good through the comments below, since memberNamed()
    // touches accounts and names but no posts.
    ServicePost& made = postOf(state, post(written.at("author").get<QString>(),
                                           written.at("body").get<QString>(), written.value("photos", 0)));
    made.circle = written.at("circle").get<QString>();
    made.tag = written.at("tag").get<QString>();
    made.pinned = written.value("pinned", false);
    made.featured = written.value("featured", false);
    made.likes = written.at("likes").get<int>();
    // Ages are given in hours before now, so the posts keep their distances whatever time the
    // clock shows.
    made.createdAt = Instant::now() - std::chrono::hours(written.at("hours").get<int>());
    for (const Json& comment : written.at("comments")) {
      // Each comment comes twenty minutes after the one before: the first 20 minutes after the
      // post, the third a full hour after it.
      made.comments.push_back({newCloudID(), memberNamed(state, comment.at(0).get<QString>()),
                               comment.at(1).get<QString>(),
                               made.createdAt + 20min * int(made.comments.size() + 1)});
    }
  }
}

// Guests can read the feed and the comments, and topics are asked for without any session. Routes
// that name no caller take the default of ServiceRoute. The "*" in a path is the post's id, which
// handlers get from call.id().
std::vector<ServiceRoute> communityRoutes() {
  return {
      {"GET /v1/community/feed", readFeed, For::anyone},
      {"GET /v1/community/topics", readTopics, For::nobody},
      {"GET /v1/community/profile", readProfile},
      {"PUT /v1/community/profile", saveProfile},
      {"GET /v1/community/media-options", mediaOptions},
      {"POST /v1/community/posts", publish},
      {"GET /v1/community/posts/*/comments", readComments, For::anyone},
      {"POST /v1/community/posts/*/comments", writeComment},
      {"GET /v1/community/posts/*/media", readMedia},
      {"POST /v1/community/posts/*/like", likePost},
      {"POST /v1/community/posts/*/report", reportPost},
      {"POST /v1/community/posts/*/block", blockAuthor},
      {"POST /v1/community/posts/*/delete", deletePost},
  };
}
