/*
 * Turns the feed, the account and the selected circle and tag into what the community page shows.
 * The changed() signal drives it: follow() runs first, tells the feed which choice to load and
 * drops galleries that belong to another token, then showPosts() builds the rows from what is
 * left. Selecting something therefore only alters the choice and emits changed(). The galleries
 * are filled elsewhere, when photos are asked for, and reach the page through rowOf().
 */
#include "features/community/screens/community_screen_state.h"

#include "core/theme/theme_controller.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/models/community_circle.h"
#include "features/community/widgets/community_medium.h"
#include "features/community/widgets/community_texts.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/profile/providers/app_navigation_provider.h"

CommunityScreenState::CommunityScreenState() {
  // Takes a wish that was set before this page existed; the listener is for those that come later.
  takeJump(read(communityJumpCircleProvider));
  listen(this, communityJumpCircleProvider, [this](auto&, auto& wanted) { takeJump(wanted); });
  // Qt calls slots in the order they were connected, so follow() has to stay ahead of showPosts(),
  // or rows would be built with galleries about to be cleared. Both are then called once by hand,
  // as no signal has come yet.
  connect(this, &ScreenState::changed, this, &CommunityScreenState::follow);
  connect(this, &ScreenState::changed, this, &CommunityScreenState::showPosts);
  follow();
  showPosts();
}

// Another page has asked for a circle.
void CommunityScreenState::takeJump(const std::optional<QString>& wanted) {
  if (!wanted) return;
  communityJumpCircleProvider.set({});
  if (isCommunityCircle(*wanted)) selectCircle(*wanted);
}

// Whoever signs in or out sees what is there for them.
void CommunityScreenState::follow() {
  const auto account = watch(cloudAccountProvider);
  // Waits until the account is known, so that a member's feed is not first asked for as a guest's.
  if (!connected() || account.loading) return;
  const QString token = signedIn() ? account.value->session->accessToken : QString();
  // The exchange stores the new token and compares the old one: signing in, signing out or a
  // renewed token empties the galleries, the same token leaves them alone. loadMedia() checks its
  // answers against this value.
  if (std::exchange(galleriesFor, token) != token) galleries.clear();
  feed.follow(choice);
}

void CommunityScreenState::selectCircle(const QString& circle) {
  if (circle == choice.circle) return;
  choice.circle = circle;
  // No call to the feed is needed here, since the signal leads to follow(), which passes the
  // choice on.
  emit changed();
}

void CommunityScreenState::selectTag(const QString& tag) {
  choice.tag = tag == choice.tag ? QString() : tag;
  emit changed();
}

void CommunityScreenState::refresh() {
  tryAgain();
  feed.refresh();
}

// --- The head of the page

bool CommunityScreenState::connected() { return watch(cloudEndpointProvider).has_value(); }

// Does not ask whether the session has expired; actions that need a member check that for
// themselves.
bool CommunityScreenState::signedIn() {
  const auto account = watch(cloudAccountProvider).valueOr({});
  return account.session && !account.locked;
}

QVariant CommunityScreenState::nickname() {
  const auto profile = watch(feed).profile;
  if (!signedIn() || !profile) return {};
  return communityName(profile->displayName);
}

// Not shown in the night circle itself. The clock is read at the moment of asking, so the answer
// is renewed with the next changed().
bool CommunityScreenState::nightInvites() {
  return choice.circle != "night_treehole" && isTandriNightCareWindow(Instant::now().time());
}

QVariantList CommunityScreenState::circles() {
  // A stage other than pregnancy counts as parenting. The circle that fits the stage and the
  // baby's day is marked in its label, while its value stays the same.
  const bool expecting = watch(careStageProvider).valueOr({}) == CareStage::pregnancy;
  const QString same =
      communityCircleForStage(expecting ? "pregnancy" : "parenting", watch(stageCoordinateProvider).babyDay);
  QVariantList options;
  for (const QString circle : communityCircles)
    options +=
        QVariantMap{{"value", circle},
                    {"label", communityCircleLabel(circle) + (circle == same ? " · " + tr("同龄") : "")}};
  return options;
}

QVariantList CommunityScreenState::tags() const {
  QVariantList options;
  // The empty tag is left out, because here a tag is taken off by selecting it again; the composer
  // lists it as a choice of its own.
  for (const QString tag : communityTags)
    if (!tag.isEmpty()) options += QVariantMap{{"value", tag}, {"label", communityTagLabel(tag)}};
  return options;
}

QVariant CommunityScreenState::topic() {
  // Only the first topic is shown, the same one that compose() takes when writing on the topic.
  const auto topics = watch(feed).topics;
  if (topics.empty()) return {};
  const auto& first = topics.front();
  return QVariantMap{{"badge", first.pinned ? tr("置顶话题") : tr("今日话题")},
                     {"title", first.title},
                     {"prompt", first.prompt}};
}

QString CommunityScreenState::heading() const {
  const QString all = tr("大家的日常");
  return choice.circle == "all" ? all : communityCircleLabel(choice.circle) + " · " + all;
}

// The keyring may have to ask the user first, and then nothing was read yet.
bool CommunityScreenState::loading() { return watch(feed).loading || watch(cloudAccountProvider).loading; }

QString CommunityScreenState::error() {
  const auto failure = watch(feed).failure;
  return failure ? failure() : QString();
}

// --- The posts

static QVariantList badgesOf(const CloudCommunityPost& post) {
  // The order of the calls is the order on the page. A pinned post in "all" without a tag gets one
  // badge; the circle "all" and an empty tag give none.
  QVariantList badges;
  const auto add = [&](bool applies, const QString& text, bool marked) {
    if (applies) badges += QVariantMap{{"text", text}, {"marked", marked}};
  };
  add(post.pinned, CommunityScreenState::tr("置顶"), true);
  add(post.featured, CommunityScreenState::tr("精华经验"), true);
  add(post.circle != "all", communityCircleLabel(post.circle), false);
  add(!post.tag.isEmpty(), communityTagLabel(post.tag), false);
  return badges;
}

// No gallery means that the photos were not asked for yet, and one without media that they are
// loading or failed; in these cases the list stays empty and mediaFailed tells a failure apart.
// Guests get a mediaCount of 0 even where the post has photos.
QVariantMap CommunityScreenState::rowOf(const CloudCommunityPost& post,
                                        const std::optional<Gallery>& gallery) const {
  QVariantMap row = communityByline(post.authorName, post.createdAt);
  QVariantList media;
  if (gallery && gallery->media)
    for (const auto& attachment : *gallery->media)
      media += QVariant::fromValue(CommunityMedium(post.id, attachment));
  row.insert({{"id", post.id},
              {"badges", badgesOf(post)},
              {"body", communityBody(post.body)},
              {"likes", post.likes},
              {"comments", post.comments},
              {"liked", post.likedByMe},
              {"own", post.ownedByMe},
              {"mediaCount", galleriesFor.isEmpty() ? 0 : post.mediaIds.size()},  // members alone see them
              {"media", media},
              {"mediaFailed", gallery && gallery->failed}});
  return row;
}

// Each row holds copies of its post and gallery, because its function may run after the feed or
// the galleries have changed. New media therefore appear only when changed() has the rows built
// again.
void CommunityScreenState::showPosts() {
  std::vector<ListRows::Row> next;
  for (const auto& post : watch(feed).posts) {
    const auto gallery = galleries.find(post.id);
    next.push_back(
        {post.id,
         [this, post, known = gallery == galleries.end() ? std::nullopt : std::optional(gallery->second)] {
           return rowOf(post, known);
         }});
  }
  rows.show(std::move(next));
}
