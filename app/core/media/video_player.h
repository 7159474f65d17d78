#pragma once
#include <mpv/client.h>

#include <QByteArray>
#include <QSize>
#include <memory>
#include <optional>
#include <stop_token>
#include <vector>

#include "core/media/from_library.h"

#define MPV(name) FROM_LIBRARY("mpv", 2, name)

// libmpv, which is loaded with the first video: that takes 60 ms, but seconds from a hard disk that has not
// read it yet.
bool loadVideoPlayer();

struct EndVideoPlayer {
  void operator()(mpv_handle* player) const { MPV(mpv_terminate_destroy)(player); }  // can take a while
};
using VideoPlayer = std::unique_ptr<mpv_handle, EndVideoPlayer>;

// A paused player of local files; none if it cannot start. The options are libmpv's: what it draws with, and
// what else differs.
using VideoOptions = std::vector<std::pair<QByteArray, QByteArray>>;
VideoPlayer startVideoPlayer(const VideoOptions& options);
void openVideo(mpv_handle* player, const QString& file);

struct VideoFacts {
  qint64 microseconds = 0;
  QSize frame;  // as it is seen
};

// Takes time, half a minute at most. None when the video cannot be played.
std::optional<VideoFacts> readVideoFacts(const QString& file, const std::stop_token& cancelled);
