/*
 * Plays a video file with mpv and paints its frames as a picture. A new file makes open drop the
 * old player, load the library in the background and start a new one; mpv then reports through
 * readEvents, and each drawn frame arrives in show. The other methods send commands without
 * waiting for them, and set their own state at once so that the controls follow without delay.
 * `frames` is null whenever there is no player, and is tested or implied by the status before use.
 */
#include "ui/media/video.h"

#include <QQuickWindow>

#include "core/async/background.h"
#include "core/runtime/app_lifecycle.h"
#include "ui/media/picture_node.h"

Video::Video(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  patience.setSingleShot(true);
  patience.setInterval(30'000);
  connect(&patience, &QTimer::timeout, this, &Video::fail);
  connect(this, &Video::fileChanged, this, &Video::open);
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] { setPlaying(false); });
}

Video::~Video() {
  if (frames) frames->finish();
}

Job<> Video::open() {
  // The pointer is cleared first, so that nothing called by finish finds the old player here.
  if (frames) std::exchange(frames, nullptr)->finish();
  drawn = failed = playing = ended = seeking = muted = false;
  position = duration = 0;
  stored = {};
  emit changed();
  if (file.isEmpty()) co_return;

  // Runs until the first frame is drawn. If none comes in 30 seconds, the video counts as failed.
  patience.start();
  const QString wanted = file;
  co_await inBackground(loadVideoPlayer);
  // During the wait the time may have run out, another call of open may have started a player, or
  // the file may have changed. Going on would then start a second player or the wrong video.
  if (failed || frames || file != wanted) co_return;
  frames = VideoFrames::start();
  if (!frames) co_return fail();
  connect(frames, &VideoFrames::drawn, this, [this, from = frames] {
    if (from == frames) show();  // else it is the last one of a video before
  });
  MPV(mpv_set_wakeup_callback)(
      frames->player(),
      [](void* self) {
        // mpv calls this from threads of its own and allows no calls to it from here, so the
        // reading is queued for the item's thread.
        QMetaObject::invokeMethod(static_cast<Video*>(self), &Video::readEvents, Qt::QueuedConnection);
      },
      this);
  // They are told in this order: once the size is known, so is the way to turn it.
  for (const char* name :
       {"current-tracks/video/demux-rotation", "dwidth", "dheight", "duration", "time-pos"})
    MPV(mpv_observe_property)(frames->player(), 0, name, MPV_FORMAT_DOUBLE);
  MPV(mpv_observe_property)(frames->player(), 0, "eof-reached", MPV_FORMAT_FLAG);
  openVideo(frames->player(), file);
}

void Video::show() {
  patience.stop();
  update();
  // Only the first frame changes what others see of the state; later ones just repaint.
  if (!std::exchange(drawn, true)) emit changed();
}

void Video::fail() {
  patience.stop();
  failed = true;
  playing = false;
  emit changed();
}

void Video::readEvents() {
  while (frames) {
    // A timeout of 0 does not wait. One wakeup may stand for several events, so they are read
    // until none is left.
    const auto* event = MPV(mpv_wait_event)(frames->player(), 0);
    if (event->event_id == MPV_EVENT_NONE) break;
    if (event->event_id == MPV_EVENT_END_FILE) return fail();  // it stays open at its end
    const bool refused = event->event_id == MPV_EVENT_COMMAND_REPLY && event->error < 0;
    // A refused seek brings no restart of playback. Without this, the position would stand still
    // from then on.
    if (event->event_id == MPV_EVENT_PLAYBACK_RESTART || refused) seeking = false;
    if (event->event_id == MPV_EVENT_PROPERTY_CHANGE)
      readProperty(*static_cast<mpv_event_property*>(event->data));
  }
  emit changed();
  updatePlace();  // which may have other proportions now
}

void Video::readProperty(const mpv_event_property& property) {
  const QByteArrayView name(property.name);
  if (property.format == MPV_FORMAT_FLAG) {
    ended = *static_cast<int*>(property.data);
    // mpv has stopped at the last frame by itself, so only the state here has to follow.
    if (ended) playing = false;
  }
  // A value that is not known yet comes without a format and without data, so this must stand
  // before the data is read.
  if (property.format != MPV_FORMAT_DOUBLE) return;
  const double value = *static_cast<double*>(property.data);
  if (name == "time-pos")
    position = seeking ? position : value;  // else the thumb would jump back for a moment
  else if (name == "duration")
    duration = value;
  else if (name == "dwidth")
    stored.setWidth(int(value));
  else if (name == "dheight")
    stored.setHeight(int(value));
  else
    turn = int(value);
}

double Video::ratio() const {
  if (stored.isEmpty()) return 16. / 9;
  // Stored as 1920 x 1080 and turned by 90 degrees, it is seen as 1080 x 1920, a ratio of 0.5625.
  // A turn by 180 leaves the sides as they are.
  const QSizeF seen = turn % 180 ? stored.transposed() : stored;
  return seen.width() / seen.height();
}

void Video::setPlaying(bool on) {
  if (on == playing || status() != Ready) return;
  // At the end there is nothing left to play, so it starts over.
  if (on && ended) seek(0);
  playing = on;
  int pause = !on;
  MPV(mpv_set_property_async)(frames->player(), 0, "pause", MPV_FORMAT_FLAG, &pause);
  emit changed();
}

void Video::setMuted(bool on) {
  muted = on;
  int mute = on;
  if (frames) MPV(mpv_set_property_async)(frames->player(), 0, "mute", MPV_FORMAT_FLAG, &mute);
  emit changed();
}

void Video::seek(double seconds) {
  if (status() != Ready) return;
  // As long as the duration is unknown it is 0, and each seek goes to the start.
  position = std::clamp(seconds, 0., duration);
  seeking = true;
  // Kept in a variable because the command only points to its text. Three decimals are
  // milliseconds: 12.3456 is sent as 12.346.
  const QByteArray to = QByteArray::number(position, 'f', 3);
  const char* command[] = {"seek", to.constData(), "absolute+exact", nullptr};
  MPV(mpv_command_async)(frames->player(), 0, command);
  emit changed();
}

void Video::updatePlace() {
  // The place is in pixels of the screen. Before the size of the video is known there is nothing
  // to fit; readEvents comes back here once it is.
  if (frames && window() && !stored.isEmpty())
    frames->setPlace((size() * window()->effectiveDevicePixelRatio()).toSize(), turn);
}

void Video::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  updatePlace();
}

void Video::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  // A video that is out of sight would otherwise go on with its sound.
  if (change == ItemVisibleHasChanged && !data.boolValue) setPlaying(false);
  if (change == ItemSceneChange || change == ItemDevicePixelRatioHasChanged) updatePlace();
}

QSGNode* Video::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  // Each update may bring another frame, so the picture is passed as fresh every time, unlike that
  // of a photo.
  auto* const node = pictureNode(window(), old, frames ? frames->picture() : QImage());
  if (node) node->setRect(boundingRect());
  return node;
}
