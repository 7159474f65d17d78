#include "features/community/widgets/community_video.h"

#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/services/cloud_media_transfer.h"

CommunityVideo::CommunityVideo(QObject* parent) : ViewState(parent) {
  connect(this, &CommunityVideo::wantedChanged, this, &CommunityVideo::follow);
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] { fetching.cancel(); });
}

void CommunityVideo::follow() {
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
  bool whole = false;
  try {
    const auto cloud = cloudSignIn();
    require(cloud != nullptr, "session_changed");
    next = std::make_shared<CloudMediaFile>("video.mp4");
    co_await CloudMediaTransfer::fetchMedia(*cloud, medium.postId, medium.attachment.id,
                                            medium.attachment.variants.at(0), until,
                                            [next](const QByteArray& piece) { next->write(piece); });
    next->finish();
    whole = true;
  } catch (const CloudFailure&) {
  }
  if (until.cancelled()) co_return;
  failed = !whole;
  if (whole) file = next;
  emit changed();
}
