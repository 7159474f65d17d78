/*
 * Fetches the file of a video while it is shown, and lets go of file and request when it is
 * hidden. Each load has a cancellation of its own and looks at it after waiting, so that one given
 * up changes nothing.
 */
#include "features/community/widgets/community_video.h"

#include "core/cloud/cloud_media_api.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"

CommunityVideo::CommunityVideo(QObject* parent) : ViewState(parent) {
  connect(this, &CommunityVideo::wantedChanged, this, &CommunityVideo::follow);
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] { fetching.cancel(); });
}

void CommunityVideo::follow() {
  // This also runs when the medium changes; `begun` keeps it from starting twice in one showing.
  if (shown && !medium.postId.isEmpty() && !std::exchange(begun, true)) load();
  if (shown) return;
  fetching.cancel();
  file.reset();
  begun = failed = false;
  emit changed();
}

Job<> CommunityVideo::load() {
  const auto work = startWork();
  const Cancellation until = fetching = Cancellation();
  failed = false;
  file.reset();
  emit changed();
  std::shared_ptr<CloudMediaFile> next;
  try {
    const auto cloud = cloudSignIn([until] { return !until.cancelled(); });
    require(cloud != nullptr, "session_changed");
    const CloudAttachment video = medium.attachment;
    const auto access =
        co_await mediaAccess(*cloud, video.id, video.variants.at(0), {.postId = medium.postId});
    next = co_await fetchMedia(*cloud, access, until);
  } catch (const CloudFailure&) {
  }
  // The destructor cancels too, so no member may be touched between the first wait and this line.
  if (until.cancelled()) co_return;
  failed = !next;
  file = next;
  emit changed();
}
