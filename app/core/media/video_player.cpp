/*
 * Starts libmpv players with a fixed set of options and reads the length and frame size of a video
 * with one that neither shows nor plays anything. openVideo only queues the file; what became of
 * it arrives as events, which readVideoFacts waits for. A VideoPlayer owns its handle and ends it
 * when it goes out of scope.
 */
#include "core/media/video_player.h"

#include <QElapsedTimer>

// Asking for one function loads the library; false means that it was not found.
bool loadVideoPlayer() { return MPV(mpv_create); }

VideoPlayer startVideoPlayer(const VideoOptions& more) {
  VideoPlayer player(MPV(mpv_create) ? MPV(mpv_create)() : nullptr);
  if (!player) return nullptr;
  VideoOptions options{{"pause", "yes"},
                       {"keep-open", "yes"},
                       {"video-rotate", "no"},  // turning would end the whole program
                       {"ytdl", "no"},
                       {"access-references", "no"},  // nothing but this file is read
                       {"sub-auto", "no"},
                       {"audio-file-auto", "no"},
                       {"cover-art-auto", "no"},
                       {"demuxer", "lavf"},
                       {"demuxer-lavf-format", "mov"}};  // some of the others listen to the network
  // Set after the defaults, so an option of the caller with the same name wins. One that is
  // refused is only logged.
  options.insert(options.end(), more.begin(), more.end());
  for (const auto& [name, value] : options)
    if (MPV(mpv_set_option_string)(player.get(), name, value) < 0)
      qWarning("no video option %s", name.constData());
  // On failure the local player is still the owner and ends the handle.
  return MPV(mpv_initialize)(player.get()) < 0 ? nullptr : std::move(player);
}

void openVideo(mpv_handle* player, const QString& file) {
  const QByteArray path = file.toUtf8();
  const char* load[] = {"loadfile", path.constData(), nullptr};
  MPV(mpv_command_async)(player, 0, load);
}

// Stays 0 when the property cannot be read, which the callers take as not there.
static double number(mpv_handle* player, const char* name) {
  double value = 0;
  MPV(mpv_get_property)(player, name, MPV_FORMAT_DOUBLE, &value);
  return value;
}

std::optional<VideoFacts> readVideoFacts(const QString& file, const std::stop_token& cancelled) {
  const VideoPlayer player = startVideoPlayer({{"vo", "null"}, {"ao", "null"}});
  if (!player) return {};
  openVideo(player.get(), file);
  QElapsedTimer time;
  for (time.start(); time.elapsed() < 30'000 && !cancelled.stop_requested();) {
    // Waits a tenth of a second at most, so that a cancellation or the end of the time is soon
    // noticed.
    const auto* event = MPV(mpv_wait_event)(player.get(), 0.1);
    if (event->event_id == MPV_EVENT_END_FILE) return {};
    // Tracks are numbered from 1, so 0 means no video. Its frame would never come, and the loop
    // would wait out the half minute.
    const bool onlySound =
        event->event_id == MPV_EVENT_FILE_LOADED && number(player.get(), "current-tracks/video/id") == 0;
    if (onlySound) return {};
    if (event->event_id != MPV_EVENT_VIDEO_RECONFIG) continue;  // the first frame was decoded
    const QSize stored(int(number(player.get(), "dwidth")), int(number(player.get(), "dheight")));
    if (stored.isEmpty()) continue;
    // As video-rotate is off, the size is the stored one: 1920 × 1080 with a rotation of 90
    // becomes 1080 × 1920, and with 180 it stays.
    const int turn = int(number(player.get(), "current-tracks/video/demux-rotation"));
    return VideoFacts{.microseconds = qint64(number(player.get(), "duration") * 1e6),
                      .frame = turn % 180 ? stored.transposed() : stored};
  }
  return {};
}
