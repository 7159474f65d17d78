/*
 * Shows one photo of the community in a Qt Quick item. Changes to its properties, size or
 * visibility ask for a polish, and updatePolish compares what is wanted with what is held and
 * starts the step that is missing: fetch for the bytes or fit for a picture of the right size.
 * fetch leaves its bytes in `png` and asks for another polish; fit ends in show, which sets
 * picture and status and asks for a repaint. Cancellation and stop tokens keep abandoned work from
 * showing its result.
 */
#include "features/community/widgets/community_photo.h"

#include <QQuickWindow>
#include <QtEndian>
#include <array>

#include "core/async/background.h"
#include "core/async/turns.h"
#include "core/cloud/cloud_media_api.h"
#include "core/media/picture_file.h"
#include "features/account/providers/cloud_account_provider.h"
#include "ui/media/photo_copy.h"
#include "ui/media/picture_node.h"

// A page asks for dozens of small photos. A few at a time come sooner than all at once, and leave the line
// free for what the user does.
struct CommunityDownloads : Node {
  // Goes round the lanes: 1, 2, 3, 0, then 1 again.
  Job<Turns::Turn> next() { return lanes[size_t(++last) % lanes.size()].next(); }
  void make() override {}

  std::array<Turns, 4> lanes;
  int last = 0;
};
static const Provider<CommunityDownloads> downloads;

CommunityPhoto::CommunityPhoto(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &CommunityPhoto::changed, this, &QQuickItem::polish);
}

void CommunityPhoto::updatePolish() {
  // Must come before `held` is replaced, or the change would go unnoticed and the old bytes would
  // stay.
  if (!wanted || medium != held || full != heldFull) letGo();
  held = medium;
  heldFull = full;
  if (!medium.png.isEmpty()) png = medium.png;
  const qreal ratio = window() ? window()->effectiveDevicePixelRatio() : 1;
  const QSize pixels = (size() * ratio).toSize();
  if (!wanted || !isVisible() || pixels.isEmpty()) return;
  // `fitted` is noted before the work starts, so another polish at the same size does not start it
  // again. A fetch needs the status Loading: after Failed nothing is fetched until letGo resets
  // it, as retry does.
  if (!png.isEmpty() && pixels != fitted)
    fit(fitted = pixels);
  else if (png.isEmpty() && !busy && status == Loading && !medium.postId.isEmpty())
    fetch(fetching = Cancellation());
}

void CommunityPhoto::letGo() {
  stop();
  png.clear();
  fitted = {};
  unwanted.request_stop();
  show({}, Loading);
}

// Ends only the download. Bytes that are here already stay, so an item that was hidden need not
// fetch them again.
void CommunityPhoto::stop() {
  fetching.cancel();
  busy = false;
}

void CommunityPhoto::retry() {
  letGo();
  polish();
}

Job<> CommunityPhoto::fetch(Cancellation until) {
  // Set before the first wait, so that a polish in the meantime does not begin a second download.
  busy = true;
  std::optional<Turns::Turn> turn;
  // Only small photos queue; the full one, which somebody is looking at, starts at once.
  if (!full) turn.emplace(co_await holderOf(downloads).next());
  if (until.cancelled()) co_return;
  const CloudMediaVariant variant = held.attachment.variants.at(full ? 0 : 1);
  const auto cloud = cloudSignIn([until] { return !until.cancelled(); });
  QByteArray received;
  try {
    require(cloud != nullptr, "session_changed");
    const auto access = co_await mediaAccess(*cloud, held.attachment.id, variant, {.postId = held.postId});
    received = co_await fetchMediaBytes(*cloud, access, until);
  } catch (const CloudFailure&) {
  }
  // Leaves `busy` alone: stop has cleared it, and a newer fetch may have set it again.
  if (until.cancelled()) co_return;
  busy = false;
  png = received;
  // A failed download leaves the bytes empty, and that alone decides for Failed.
  if (png.isEmpty()) show({}, Failed);
  polish();
}

// Only what the cloud sends: a PNG that is as large as it was said to be.
static bool isExpected(const QByteArray& bytes, const std::vector<CloudMediaVariant>& variants, bool full) {
  // A PNG starts with 8 bytes of signature, then 4 of length and 4 of type; the width follows at
  // 16 and the height at 20, both big-endian. So 24 bytes are the least that can be checked.
  if (!bytes.startsWith("\x89PNG\r\n\x1a\n") || bytes.size() < 24) return false;
  if (variants.empty()) return true;  // a photo of the user's own
  const auto& variant = variants[full ? 0 : 1];
  return qFromBigEndian<quint32>(bytes.data() + 16) == variant.width &&
         qFromBigEndian<quint32>(bytes.data() + 20) == variant.height;
}

Job<> CommunityPhoto::fit(QSize pixels) {
  unwanted.request_stop();
  // A stopped source stays stopped, so each fit needs a new one.
  unwanted = std::stop_source();
  const auto ended = unwanted.get_token();
  const PhotoView view{.pixels = pixels,
                       .whole = whole,
                       .radius = radius * (window() ? window()->effectiveDevicePixelRatio() : 1)};
  const bool sound = isExpected(png, held.attachment.variants, full);
  // Holds copies only and never touches the item from the other thread. An empty image stands for
  // unsuitable bytes as well as for a stop.
  const auto fitted = [bytes = sound ? png : QByteArray(), view, ended] {
    return bytes.isEmpty() || ended.stop_requested() ? QImage() : fitPhoto(readPicture(bytes).image, view);
  };
  const QImage next = co_await inBackground(fitted, photoThreads());
  // After a stop, a newer fit or letGo decides what is shown. Otherwise an empty image means
  // Broken: there were bytes, but no usable picture.
  if (!ended.stop_requested()) show(next, next.isNull() ? Broken : Ready);
}

void CommunityPhoto::show(const QImage& next, State now) {
  picture = next;
  stale = true;
  update();
  if (std::exchange(status, now) != now) emit statusChanged();
}

void CommunityPhoto::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  // A mere move changes neither the pixels needed nor the picture.
  if (now.size() == before.size()) return;
  polish();
  update();
}

void CommunityPhoto::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemVisibleHasChanged && !data.boolValue) stop();
  if (change == ItemVisibleHasChanged || change == ItemSceneChange ||
      change == ItemDevicePixelRatioHasChanged)
    polish();
}

QSGNode* CommunityPhoto::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  // `stale` is cleared as it is read, so a picture is handed over as new only once.
  auto* const node = pictureNode(window(), old, picture, std::exchange(stale, false));
  if (node) node->setRect(pictureArea(boundingRect(), picture, whole));
  return node;
}
