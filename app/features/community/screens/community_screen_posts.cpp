// What is done with a post, and with the page's own name.
#include "core/navigation/navigator.h"
#include "core/runtime/platform_capabilities.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_mode/screens/open_cloud_mode_setup.h"
#include "features/community/screens/community_comments_sheet_state.h"
#include "features/community/screens/community_composer_state.h"
#include "features/community/screens/community_media_screen_state.h"
#include "features/community/screens/community_nickname_dialog_state.h"
#include "features/community/screens/community_screen_state.h"
#include "ui/dialogs/choice_dialog_state.h"

void CommunityScreenState::fail(const std::exception& failure) {
  snackBars()->showAtOnce(messageOf(failure, tr("操作未完成，请重试。")));
}

// Gives a copy, which callers can hold across a co_await while the feed is replaced. Nothing is
// returned when the post is no longer in the feed.
std::optional<CloudCommunityPost> CommunityScreenState::post(const QString& id) {
  const auto posts = feed.value().posts;
  const auto found = std::ranges::find(posts, id, &CloudCommunityPost::id);
  return found == posts.end() ? std::nullopt : std::optional(*found);
}

// --- Signing in

// Also while the account is being checked, which takes long on a bad line.
static bool isMember() {
  // Stricter than signedIn(), which does not look at expiry: with an expired session the page
  // still shows somebody signed in, but an action that needs a member asks to sign in again.
  const auto account = read(cloudAccountProvider).valueOr({});
  return account.session && !account.session->expired() && !account.locked;
}

// It brings all records of the family into the cloud: nobody does that by the way, to like a post.
Job<> CommunityScreenState::signIn() {
  const bool agreed = co_await confirm([] {
    return Question{.title = tr("登录同步"),
                    .text = PlatformCapabilities::withMediaNotice(
                        tr("登录后，所有日常照护、成长回忆与照片视频都会自动备份到云端，换手机不丢记录。")),
                    .agree = tr("登录账号"),
                    .variant = ButtonVariant::Ghost};
  });
  if (agreed) co_await openCloudModeSetup(*this);
}

// Asks at most once and then looks at the account afresh, so declining and a sign-in that came to
// nothing both give null. Callers have to test for it before they go on.
Job<std::shared_ptr<CloudSignIn>> CommunityScreenState::member() {
  if (!isMember()) co_await signIn();
  co_return isMember() ? cloudSignIn() : nullptr;
}

Job<> CommunityScreenState::editNickname() {
  const auto profile = feed.value().profile;
  if (!profile) co_return;
  const auto name = co_await Navigator::instance().askDialog<QString>(
      std::make_unique<CommunityNicknameDialogState>(profile->displayName));
  // Taken after the dialog has closed, so the name is saved with the sign-in that holds then. A
  // dialog closed without a name ends here.
  const auto cloud = name ? cloudSignIn() : nullptr;
  if (!cloud) co_return;
  try {
    feed.setProfile(co_await saveCommunityProfile(*cloud, *profile, *name));
  } catch (const std::exception& failure) {
    fail(failure);
  }
  feed.refresh();  // posts bear the name too, and after a failure it may have been saved all the same
}

// --- Writing

Job<> CommunityScreenState::compose(bool onTopic) {
  // The topic is copied before member(), because signing in may load another feed. It brings its
  // own circle and tag; without a topic the post starts with those selected on the page.
  const auto topics = feed.value().topics;
  const auto topic = onTopic && !topics.empty() ? std::optional(topics.front()) : std::nullopt;
  const auto cloud = co_await member();
  if (!cloud) co_return;
  auto composer = std::make_unique<CommunityComposerState>(
      cloud, topic ? CommunityChoice{topic->circle, topic->tag} : choice, topic ? topic->title : "");
  const QVariant published =
      co_await Navigator::instance().showSheet(std::move(composer), {.dismissible = false});
  // The composer closes without a value when it was left or its draft discarded. If the account
  // has changed meanwhile, the post is not added to a feed that now belongs to somebody else.
  if (!published.isValid() || !cloud->isCurrent()) co_return;
  feed.add(published.value<CloudCommunityPost>());
  snackBars()->show(tr("已发布到社区"));
}

// Guests may read the comments too: the sheet then gets no sign-in, and closes with true when the
// reader wants one. After member() succeeds it is shown a second time, now with the account. The
// id comes by value, as in the other coroutines here, because a reference might not outlive the
// first co_await.
Job<> CommunityScreenState::openComments(QString id) {
  const auto shown = post(id);
  if (!shown) co_return;
  const auto showTo = [&](std::shared_ptr<CloudSignIn> reader) {
    return Navigator::instance().showSheet(std::make_unique<CommunityCommentsSheetState>(*shown, reader));
  };
  auto cloud = signedIn() ? cloudSignIn() : nullptr;
  const QVariant wantsIn = co_await showTo(cloud);
  if (wantsIn.toBool() && (cloud = co_await member())) co_await showTo(cloud);
  if (cloud && cloud->isCurrent()) feed.refresh();  // how many there are now
}

// --- One tap

Job<> CommunityScreenState::like(QString id) {
  const auto tapped = post(id);  // whoever signs in gets others in its place
  const auto cloud = co_await member();
  if (!cloud || !tapped) co_return;
  // Sends the state that is wanted, not a request to flip it, so the same message arriving twice
  // does no harm to the meaning: a post not yet liked sends true.
  const bool liked = !tapped->likedByMe;
  // Numbers run over all posts but are compared for each post. If taps 4 and 5 hit the same post
  // and 5 is answered first, answeredTap holds 5 and the answer to 4 is dropped. A post without an
  // entry counts as 0, so its first answer passes.
  const int mine = ++taps;
  try {
    const qint64 likes = co_await likeCommunityPost(*cloud, id, liked);
    if (mine < answeredTap[id]) co_return;  // answers may overtake each other
    answeredTap[id] = mine;
    feed.setLiked(id, liked, likes);
  } catch (const std::exception& failure) {
    fail(failure);
  }
}

Job<> CommunityScreenState::report(QString id) {
  const auto cloud = co_await member();
  if (!cloud) co_return;
  // The answers pair a translated label with a fixed code, and only the code is sent. Closing the
  // choice without an answer reports nothing.
  const auto reason = co_await choose<QString>("flag", [] {
    return Message{.title = tr("选择举报原因"),
                   .answers = {{tr("安全风险"), "safety"},
                               {tr("隐私暴露"), "privacy"},
                               {tr("广告或刷屏"), "spam"},
                               {tr("其他原因"), "other"}}};
  });
  if (!reason) co_return;
  try {
    co_await reportCommunityPost(*cloud, id, *reason);
    snackBars()->show(tr("感谢反馈，我们会核查这条内容"));
  } catch (const std::exception& failure) {
    fail(failure);
  }
}

Job<> CommunityScreenState::block(QString id) {
  // Looked up before member(), since the feed may be another one after signing in. The author is
  // needed below: the call names one post, but everything by its author leaves the feed.
  const auto blocked = post(id);
  const auto cloud = co_await member();
  if (!cloud || !blocked) co_return;
  try {
    co_await blockCommunityAuthor(*cloud, id);
    feed.remove([author = blocked->authorId](const auto& post) { return post.authorId == author; });
    snackBars()->show(tr("已屏蔽这位用户"));
  } catch (const std::exception& failure) {
    fail(failure);
  }
}

Job<> CommunityScreenState::remove(QString id) {
  const auto cloud = co_await member();
  // Without an account the question is not asked at all.
  const bool agreed = cloud && co_await confirm([] {
                        return Question{.title = tr("删除这条社区内容？"),
                                        .text = tr("删除后不会再出现在社区列表中，私密成长记录不受影响。"),
                                        .agree = tr("确认删除")};
                      });
  if (!agreed) co_return;
  try {
    // The inner try lets not_found run on to the removal below like a success; other failures pass
    // to the outer catch and leave the post in the feed.
    try {
      co_await deleteCommunityPost(*cloud, id);
    } catch (const CloudFailure& failure) {
      if (failure.code != "not_found") throw;  // an earlier try was done, and only its answer lost
    }
    feed.remove([&](const auto& post) { return post.id == id; });
    snackBars()->show(tr("已删除这条内容"));
  } catch (const std::exception& failure) {
    fail(failure);
  }
}

// --- Photos and videos

Job<> CommunityScreenState::loadMedia(QString id) {
  const auto shown = post(id);
  const auto cloud = cloudSignIn();
  // An entry of whatever kind stops a second reading, also one that failed, until tryAgain() takes
  // it out.
  if (!shown || shown->mediaIds.isEmpty() || !cloud || galleries.contains(id)) co_return;
  // Entered before the first co_await, so that a call arriving during the download finds it.
  // Without media and not failed, it stands for still loading.
  galleries[id] = {};
  emit changed();
  Gallery next;
  try {
    next.media = co_await communityMedia(*cloud, *shown);
  } catch (const CloudFailure&) {
    next.failed = true;
  }
  // While this was suspended, follow() may have cleared the galleries for another token. An answer
  // meant for the earlier one must not be put among the new ones.
  if (cloud->session.accessToken != galleriesFor) co_return;
  galleries[id] = next;
  emit changed();
}

void CommunityScreenState::tryAgain() {
  // Galleries that are loading or complete stay; with the failed entries gone, loadMedia() will
  // read those posts again.
  std::erase_if(galleries, [](const auto& one) { return one.second.failed; });
  ++tries;
  emit changed();
}

void CommunityScreenState::openMedia(const QString& id, int index) {
  const auto gallery = galleries.find(id);
  // Nothing opens while the media are loading or after they failed. The new screen gets a list of
  // its own and does not depend on the galleries any more.
  if (gallery == galleries.end() || !gallery->second.media) return;
  QList<CommunityMedium> media;
  for (const auto& attachment : *gallery->second.media) media += CommunityMedium(id, attachment);
  Navigator::instance().push(std::make_unique<CommunityMediaScreenState>(media, index),
                             {.name = "/cloud/community/media"});
}
