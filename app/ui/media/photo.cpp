/*
 * Shows a photo that is read and scaled on the threads of photoThreads. A changed property or size
 * leads to updatePolish, which takes the picture from memory or starts load; show then hands the
 * result to updatePaintNode. What was asked for last is kept in `asked`, and its stop source ends
 * work that a newer view has made needless.
 */
#include "ui/media/photo.h"

#include <qtconcurrenttask.h>
#include <QCache>
#include <QCoroFuture>
#include <QQuickWindow>
#include <QTimer>

#include "ui/media/picture_node.h"

struct Fitted {
  QImage source, picture;
};

// Fields left out here, such as `whole`, cost at most a collision: the comparison of views still
// tells them apart.
static size_t qHash(const PhotoView& view, size_t seed = 0) {
  return qHashMulti(seed, view.file, view.sha256, view.pixels.width(), view.pixels.height(), view.radius);
}

// What was seen lately, as it was seen.
static QCache<PhotoView, QImage>& inMemory() {
  // The cost of an entry is its size in bytes, so this is a limit of 64 MB for all photos
  // together.
  static QCache<PhotoView, QImage> pictures(64 << 20);
  return pictures;
}

// What was asked for last comes first.
static QCoro::Task<Fitted> fitBeside(PhotoView view, QImage source, std::stop_token unwanted) {
  static int order = 0;
  auto fitting = QtConcurrent::task([=] {
                   // A task may have waited in the queue while its photo was scrolled away; it
                   // then ends without touching the file.
                   if (unwanted.stop_requested()) return Fitted();
                   const QImage photo = source.isNull() ? readPhoto(view, unwanted) : source;
                   return Fitted{photo, fitPhoto(photo, view)};
                 })
                     .onThreadPool(*photoThreads())
                     .withPriority(++order)
                     .spawn();
  co_return co_await fitting;
}

Photo::Photo(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &Photo::changed, this, &QQuickItem::polish);
}

PhotoView Photo::wanted() const {
  const qreal ratio = window() ? window()->effectiveDevicePixelRatio() : 1;
  const QSize pixels(int(std::ceil(width() * ratio)), int(std::ceil(height() * ratio)));
  return {file, sha256, copyWidth, pixels, whole, radius * ratio, joined};
}

void Photo::updatePolish() {
  const PhotoView view = wanted();
  // Without a size or a window there is nothing to fit to yet. Either one's arrival polishes the
  // item again.
  if (view == asked || view.pixels.isEmpty() || !window()) return;
  unwanted.request_stop();
  // A stop source cannot be taken back once used. Earlier loads keep their stopped token, and the
  // next gets a new one.
  unwanted = std::stop_source();
  // Only another file empties the item. After a mere change of size the old picture stays until
  // the new one is ready.
  if (view.file != asked.file || view.sha256 != asked.sha256) {
    source = {};
    show({}, false);
  }
  asked = view;
  if (const auto* known = inMemory().object(view))
    show(*known, false);
  else
    load(view);
}

Job<> Photo::load(PhotoView view) {
  QTimer::singleShot(200, this, [this] { setStatus(status, status == Loading); });
  const auto ended = unwanted.get_token();  // the same view may be asked for again meanwhile
  const Fitted fitted = co_await fitBeside(view, source, ended);
  // The destructor stops the token too, so this must come before any member is touched after the
  // wait.
  if (ended.stop_requested()) co_return;
  // Without a small copy on disk, what was read is kept, and a new size needs only scaling. With
  // one, the fitted picture goes to memory instead.
  if (!view.copyWidth)
    source = fitted.source;
  else if (!fitted.picture.isNull())
    inMemory().insert(view, new QImage(fitted.picture), fitted.picture.sizeInBytes());
  show(fitted.picture, fitted.picture.isNull());
}

void Photo::show(const QImage& next, bool failed) {
  picture = next;
  stale = true;
  update();
  setStatus(failed ? Failed : next.isNull() ? Loading : Ready, false);
}

void Photo::setStatus(State now, bool takesLong) {
  if (now == status && takesLong == late) return;
  status = now;
  late = takesLong;
  emit statusChanged();
}

void Photo::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  if (now.size() == before.size()) return;
  polish();
  update();  // the old picture fills the new place until there is a sharp one
}

void Photo::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange) polish();
}

QSGNode* Photo::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  // A new texture is made only after show; a mere change of size stretches the one there is.
  auto* const node = pictureNode(window(), old, picture, std::exchange(stale, false));
  if (node) node->setRect(pictureArea(boundingRect(), picture, whole));
  return node;
}
