#pragma once
#include <mpv/render.h>

#include <QImage>
#include <QMutex>
#include <QObject>

#include "core/media/video_player.h"

// The frames of a video, drawn on a thread of their own: there libmpv waits until each is due, and there the
// player ends, which can take a while. Whoever has made it calls finish() in place of delete.
class VideoFrames : public QObject {
  Q_OBJECT

 public:
  static VideoFrames* start();  // none when videos cannot be played here
  void finish();

  mpv_handle* player() const { return engine.get(); }
  void setPlace(QSize pixels, int turn);  // which the video fills, and how far it is turned clockwise
  QImage picture() const;

 signals:
  void drawn();

 private:
  VideoFrames() = default;
  void draw(bool again);

  VideoPlayer engine;
  mpv_render_context* renderer = nullptr;
  bool hasFrame = false;

  mutable QMutex mutex;  // guards what both threads use:
  QImage latest;
  QSize pixels;
  int turn = 0;
};
