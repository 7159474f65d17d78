/*
 * Loads the posts, topics and profile for one choice and applies what the user's actions change.
 * Each load takes a number from `newest`, and one that has been overtaken drops its answers. The
 * counter `actions` is shared by all feeds: raising it makes the others load again.
 */
#include "features/community/providers/community_feed.h"

#include <QScopedValueRollback>

#include "core/l10n/app_text.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/services/cloud_community_api.h"

static std::optional<CloudSession> reader() {
  const auto account = read(cloudAccountProvider).valueOr({});
  return account.locked ? std::nullopt : account.session;
}

static const StateProvider<int> actions;  // how many there were on all pages

CommunityFeed::CommunityFeed() {
  ::listen(this, actions, [this](int, int) {
    // The feed that acted has corrected itself already. One that has not followed anything yet has
    // no `askedBy` and nothing to load; an empty token, for nobody, does count as asked.
    if (!acting && askedBy) load();
  });
}

void CommunityFeed::change(const std::function<void(CommunityFeedState&)>& edit) {
  CommunityFeedState next = current;
  edit(next);
  publish(std::move(next));
}

void CommunityFeed::follow(const CommunityChoice& wanted) {
  const auto session = reader();
  const QString token = session ? session->accessToken : QString();
  // `askedBy` is unset at first, which differs even from the empty token, so the first call always
  // loads.
  if (wanted == choice && token == askedBy) return;
  choice = wanted;
  askedBy = token;
  change([&](auto& feed) {
    feed.posts.clear();
    if (!session) feed.profile.reset();
  });
  load();
}

void CommunityFeed::refresh() { load(); }

template<class T>
Job<T> CommunityFeed::answerTo(Job<T> question, int mine) {
  try {
    co_return co_await std::move(question);
  } catch (const std::exception&) {
    // Only the first failure of the newest load is kept. The caller gets an empty value and can go
    // on to the other answers.
    if (mine == newest && !failure) failure = std::current_exception();
  }
  co_return T();
}

Job<> CommunityFeed::load() {
  const int mine = ++newest;
  failure = nullptr;
  change([](auto& feed) {
    feed.loading = true;
    feed.failure = nullptr;
  });
  const auto api = read(cloudApiProvider);
  const auto session = reader();
  const auto cloud = session ? cloudSignIn() : nullptr;
  if (!api) co_return;  // then there is no page either
  auto posts = answerTo(communityFeed(*api, session, choice.circle, choice.tag), mine);
  // `newest` is at least 1 by now, so a failure under number 0 is never recorded.
  auto topics = answerTo(communityTopics(*api, choice.circle), 0);  // a page without one is as good
  auto profile = cloud ? answerTo(communityProfile(*cloud), mine) : Job<CloudCommunityProfile>();
  CommunityFeedState next{.posts = co_await std::move(posts), .topics = co_await std::move(topics)};
  if (cloud) next.profile = co_await std::move(profile);
  // The newer load has taken over `loading` and `failure`, so nothing may be touched here.
  if (mine != newest) co_return;
  // The exception is copied into the function because the next load resets the member. The posts
  // shown before stay, as `next` is not published.
  if (failure)
    change([why = failure](auto& feed) {
      feed.loading = false;
      feed.failure = [why] {
        try {
          std::rethrow_exception(why);
        } catch (const std::exception& known) {
          return messageOf(known, AppText::translate("圈子暂时无法打开，请稍后重试。"));
        }
      };
    });
  else
    publish(std::move(next));
}

// A load that is under way may have been answered before the action: it would bring back what that changed.
void CommunityFeed::correct(const std::function<void(CommunityFeedState&)>& edit) {
  change(edit);
  // The new load gets a higher number, which makes the one under way void.
  if (current.loading) load();
  // Set only while the counter is raised, so that this feed's own listener does not load. It falls
  // back at the end of the scope.
  const QScopedValueRollback self(acting, true);
  actions.set(::read(actions) + 1);
}

void CommunityFeed::add(CloudCommunityPost post) {
  // A feed of one circle leaves out posts of the others.
  if (choice.circle != "all" && choice.circle != post.circle) return;
  correct([&](auto& feed) {
    // A load may have brought the post already; it must not be shown twice.
    std::erase_if(feed.posts, [&](const auto& other) { return other.id == post.id; });
    feed.posts.insert(feed.posts.begin(), std::move(post));
  });
}
void CommunityFeed::setLiked(const QString& id, bool liked, qint64 likes) {
  correct([&](auto& feed) {
    for (auto& post : feed.posts) {
      if (post.id != id) continue;
      post.likedByMe = liked;
      post.likes = likes;
    }
  });
}
void CommunityFeed::remove(const std::function<bool(const CloudCommunityPost&)>& isGone) {
  correct([&](auto& feed) { std::erase_if(feed.posts, isGone); });
  // `correct()` may have started a load itself, in which case a second one is not needed.
  if (current.posts.empty() && !current.loading) load();  // one page was read: there may be others
}
void CommunityFeed::setProfile(const CloudCommunityProfile& profile) {
  correct([&](auto& feed) { feed.profile = profile; });
}
