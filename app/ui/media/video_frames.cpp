/*
 * Runs a libmpv player with its software renderer and turns its frames into QImages. Both libmpv's
 * update callback and setPlace() merely queue draw(), so rendering stays on the object's own
 * thread. The mutex is held just to read the wanted place and to hand over the finished image,
 * which picture() fetches after drawn() has told of it.
 */
#include "ui/media/video_frames.h"

#include <QThread>
#include <QTransform>

VideoFrames* VideoFrames::start() {
  // Phones film in HLG, which looks right when it is taken for the usual light. Else libmpv burns it out.
  VideoPlayer engine = startVideoPlayer({{"vo", "libmpv"}, {"vf", "format:gamma=bt.1886"}});
  if (!engine) return nullptr;
  mpv_render_param setup[] = {{MPV_RENDER_PARAM_API_TYPE, const_cast<char*>(MPV_RENDER_API_TYPE_SW)}, {}};
  mpv_render_context* renderer = nullptr;
  if (MPV(mpv_render_context_create)(&renderer, engine.get(), setup) < 0) return nullptr;

  auto* frames = new VideoFrames;
  frames->engine = std::move(engine);
  frames->renderer = renderer;
  auto* thread = new QThread;
  frames->moveToThread(thread);
  connect(thread, &QThread::finished, thread, &QObject::deleteLater);
  thread->start();
  // libmpv may call this from any thread and forbids calls to its API inside it, hence the detour
  // through the event queue.
  MPV(mpv_render_context_set_update_callback)(
      renderer,
      [](void* self) {
        auto* frames = static_cast<VideoFrames*>(self);
        QMetaObject::invokeMethod(frames, [frames] { frames->draw(false); }, Qt::QueuedConnection);
      },
      frames);
  return frames;
}

void VideoFrames::finish() {
  // Both callbacks go first, so that libmpv starts nothing more for an object about to vanish. A
  // draw() that is already queued still runs before the lambda below, as queued calls keep their
  // order.
  MPV(mpv_render_context_set_update_callback)(renderer, nullptr, nullptr);
  MPV(mpv_set_wakeup_callback)(player(), nullptr, nullptr);
  QMetaObject::invokeMethod(
      this,
      [this] {
        // libmpv wants the render context freed before its player is destroyed.
        MPV(mpv_render_context_free)(renderer);
        engine.reset();
        delete this;
        QThread::currentThread()->quit();
      },
      Qt::QueuedConnection);
}

void VideoFrames::setPlace(QSize size, int angle) {
  const QMutexLocker lock(&mutex);
  if (size == pixels && angle == turn) return;
  pixels = size;
  turn = angle;
  QMetaObject::invokeMethod(this, [this] { draw(true); }, Qt::QueuedConnection);
}

QImage VideoFrames::picture() const {
  const QMutexLocker lock(&mutex);
  return latest;
}

void VideoFrames::draw(bool again) {
  QMutexLocker lock(&mutex);
  const int angle = turn;
  // The renderer knows nothing of the turn: for a place of 300 by 400 turned by 90 degrees it
  // draws 400 by 300, and the rotation at the end makes that 300 by 400.
  const QSize size = angle % 180 ? pixels.transposed() : pixels;
  // Rendering may wait until the frame is due; with the mutex held, picture() and setPlace() would
  // wait as long.
  lock.unlock();
  const bool isNew = MPV(mpv_render_context_update)(renderer) & MPV_RENDER_UPDATE_FRAME;
  hasFrame |= isNew;  // before the first one all would be black
  if (!hasFrame || (!isNew && !again) || size.isEmpty()) return;

  QImage image(size, QImage::Format_RGB32);
  int wanted[] = {size.width(), size.height()};
  auto stride = size_t(image.bytesPerLine());
  mpv_render_param how[] = {{MPV_RENDER_PARAM_SW_SIZE, wanted},
                            {MPV_RENDER_PARAM_SW_FORMAT, const_cast<char*>("bgr0")},
                            {MPV_RENDER_PARAM_SW_STRIDE, &stride},
                            {MPV_RENDER_PARAM_SW_POINTER, image.bits()},
                            {}};
  if (MPV(mpv_render_context_render)(renderer, how) < 0) return;
  // The fourth byte holds anything now. A desktop that mixes its windows would show through the picture.
  image.convertTo(QImage::Format_ARGB32);
  image.reinterpretAsFormat(QImage::Format_RGB32);
  lock.relock();
  latest = angle ? image.transformed(QTransform().rotate(angle)) : image;
  emit drawn();
}
