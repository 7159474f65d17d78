/*
 * Builds the pictures of the community: feed, comments, composer, nickname dialog and media
 * viewer. Most go through begin(), which starts a new service, opens the community on it and signs
 * in if asked. Helpers that need real content then read the feed through the same API provider as
 * the program, and the composer gets its content from a draft that was saved beforehand. The
 * service is static because screens go on using it after their builder returns.
 */
#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "features/community/screens/community_comments_sheet_state.h"
#include "features/community/screens/community_composer_state.h"
#include "features/community/screens/community_media_screen_state.h"
#include "features/community/screens/community_nickname_dialog_state.h"
#include "features/community/screens/community_screen_state.h"
#include "pictures/screens.h"
#include "support/job_result.h"
#include "support/test_journal.h"

static std::optional<CloudService> service;  // of the picture that is taken

// Returns null when signed out, which comments() passes on to its sheet as it is. Emplacing the
// service first drops the one of the previous picture.
static std::shared_ptr<CloudSignIn> begin(bool signedIn = true) {
  service.emplace();
  service->openCommunity();
  goOnline(*service);
  settledAccount();
  if (!signedIn) return {};
  signIn(*service);
  return cloudSignIn();
}

// Needs begin() first, because it asks the API of the current service. Without an account the
// session is empty and the feed is read as a guest.
static std::vector<CloudCommunityPost> posts() {
  const auto session = read(cloudAccountProvider).valueOr({}).session;
  return resultOf(communityFeed(*read(cloudApiProvider), session, "all", ""));
}

static std::unique_ptr<ScreenState> community(bool signedIn, const QString& circle = "all",
                                              const QString& tag = "") {
  begin(signedIn);
  auto page = std::make_unique<CommunityScreenState>();
  // The filters are set after construction, as a user would pick them. The defaults, "all" and no
  // tag, show the whole feed.
  page->selectCircle(circle);
  page->selectTag(tag);
  return page;
}

static std::unique_ptr<ScreenState> comments(bool signedIn) {
  const auto cloud = begin(signedIn);
  return std::make_unique<CommunityCommentsSheetState>(posts().at(0), cloud);
}

static std::unique_ptr<ScreenState> composer(int photos, const QString& text, const QString& topic = {}) {
  const auto cloud = begin();
  // Only valid because begin() signs in here; signed out, cloud would be null.
  const QString& scope = cloud->scope.scope;
  auto& store = holderOf(communityDraftStoreProvider);
  CommunityDraft draft{.body = text};
  for (int i = 0; i < photos; ++i) {
    // The folder and its file vanish at the end of each round. That is fine because resultOf() has
    // waited for the photo's bytes by then.
    QTemporaryDir folder;
    paintHills(i, {1200, 900}).save(folder.filePath("photo.png"), "PNG", 80);
    const auto photo = resultOf(CloudMediaTransfer::photo(folder.filePath("photo.png")));
    // A photo is stored in two parts: its bytes under the scope and id, and the entry with size
    // and checksum in the draft. The draft must be saved before the composer is constructed, or it
    // would find nothing.
    resultOf(store.keepPhoto(scope, photo.id, photo.bytes));
    draft.photos.push_back({photo.id, photo.bytes.size(), photo.checksum, {}});
  }
  store.save(scope, draft);
  return std::make_unique<CommunityComposerState>(cloud, CommunityChoice{"newborn", "treehole"}, topic);
}

static std::unique_ptr<ScreenState> media() {
  const auto cloud = begin();
  const auto all = posts();
  // Takes the first post with exactly three media. The feed has to contain one, since the iterator
  // is used without a check.
  const auto post = std::ranges::find(all, 3, [](const auto& one) { return one.mediaIds.size(); });
  QList<CommunityMedium> media;
  for (const auto& attachment : resultOf(communityMedia(*cloud, *post)))
    media += CommunityMedium(post->id, attachment);
  return std::make_unique<CommunityMediaScreenState>(media, 1);
}

Screens communityScreens() {
  // "community_unknown" skips begin(), so it sets up no service or account of its own.
  return {
      {"community_unknown", [] { return std::make_unique<CommunityScreenState>(); }},
      {"community", [] { return community(true); }},
      {"community_signed_out", [] { return community(false); }},
      {"community_photos", [] { return community(true, "infant"); }},
      {"community_empty", [] { return community(true, "toddler", "gear"); }},
      {"community_comments", [] { return comments(true); }},
      {"community_comments_signed_out", [] { return comments(false); }},
      {"community_composer", [] { return composer(0, ""); }},
      {"community_composer_filled",
       [] {
         return composer(9, "凌晨四点，她对着窗帘上的影子笑。\n我决定把这个影子留下来。", "今晚，谁还醒着？");
       }},
      {"community_nickname", [] { return std::make_unique<CommunityNicknameDialogState>("小满妈妈"); }},
      {"community_media", media},
  };
}
