/*
 * Makes photos and videos as phones store them, and reads videos back to check them. An upright
 * picture is turned counterclockwise before it is encoded and carries a hint to turn it clockwise,
 * so a reader that follows the hint gets what was seen, and one that ignores it gets a lying
 * picture. Videos are written and read by libmpv, whose events are awaited until the file has
 * ended.
 */
#include "support/test_media.h"

#include <libheif/heif.h>

#include <QBuffer>
#include <QFile>
#include <QTemporaryDir>
#include <QtEndian>

#include "core/media/video_player.h"

#define HEIF(name) FROM_LIBRARY("heif", 1, name)

QImage testPhoto(QSize size) {
  QImage photo(size, QImage::Format_RGB32);
  // Always the same start, so equal sizes give equal photos.
  quint32 noise = 1;
  for (int y = 0; y < size.height(); ++y)
    for (int x = 0; x < size.width(); ++x) {
      noise = noise * 1664525 + 1013904223;
      // The upper four bits give 0 to 15, too little to hide which half is red and which blue.
      const int grain = int(noise >> 28);
      photo.setPixel(x, y, y < size.height() / 2 ? qRgb(230, grain, grain) : qRgb(grain, grain, 230));
    }
  return photo;
}

// The length is given because the bytes contain zeros, at the first of which a plain C string
// would end.
static const QByteArray turnInExif("Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0\0\0\0\0",
                                   32);

QByteArray uprightJpeg(const QImage& seen) {
  QByteArray bytes;
  QBuffer buffer(&bytes);
  buffer.open(QBuffer::WriteOnly);
  QImage stored = seen.transformed(QTransform().rotate(-90));
  stored.setColorSpace(seen.colorSpace());
  stored.setText("Comment", "31.2304 N, 121.4737 E");
  stored.save(&buffer, "JPG", 95);
  // The segment goes right behind the two bytes that open a JPEG. Its length, 0x22 or 34, counts
  // its own two bytes and the 32 of turnInExif, but not the marker.
  return bytes.insert(2, QByteArray("\xff\xe1\x00\x22", 4) + turnInExif);
}

QByteArray heic(const QImage& seen, bool upright, bool onlyInExif) {
  const QImage stored =
      (upright ? seen.transformed(QTransform().rotate(-90)) : seen).convertToFormat(QImage::Format_RGB888);
  auto* file = HEIF(heif_context_alloc)();
  heif_image* pixels = nullptr;
  HEIF(heif_image_create)
  (stored.width(), stored.height(), heif_colorspace_RGB, heif_chroma_interleaved_RGB, &pixels);
  HEIF(heif_image_add_plane)(pixels, heif_channel_interleaved, stored.width(), stored.height(), 8);
  int stride = 0;
  auto* plane = HEIF(heif_image_get_plane)(pixels, heif_channel_interleaved, &stride);
  // Copied line by line, as both sides may pad their lines differently: at a width of 5, a QImage
  // line takes 16 bytes for 15 of colour.
  for (int y = 0; y < stored.height(); ++y)
    memcpy(plane + y * stride, stored.constScanLine(y), size_t(stored.width()) * 3);

  heif_encoder* encoder = nullptr;
  HEIF(heif_context_get_encoder_for_format)(file, heif_compression_HEVC, &encoder);
  auto* options = HEIF(heif_encoding_options_alloc)();
  // With onlyInExif the container itself says nothing of a turn, and a reader has to find it in
  // the Exif data.
  if (upright && !onlyInExif) options->image_orientation = heif_orientation_rotate_90_cw;
  heif_image_handle* written = nullptr;
  const auto result = HEIF(heif_context_encode_image)(file, pixels, encoder, options, &written);
  if (result.code) qFatal("no HEIC: %s", result.message);
  if (upright) {
    const QByteArray exif = turnInExif + "irot";  // the name of the format's own turn, as it occurs by chance
    HEIF(heif_context_add_exif_metadata)(file, written, exif.data(), int(exif.size()));
  }
  HEIF(heif_image_handle_release)(written);

  QByteArray bytes;
  // Appends what it is given, so the bytes gather in memory and no file is needed.
  heif_writer writer{1, [](heif_context*, const void* data, size_t size, void* to) {
                       static_cast<QByteArray*>(to)->append(static_cast<const char*>(data), qsizetype(size));
                       return heif_error{heif_error_Ok, heif_suberror_Unspecified, nullptr};
                     }};
  HEIF(heif_context_write)(file, &writer, &bytes);
  HEIF(heif_encoding_options_free)(options);
  HEIF(heif_encoder_release)(encoder);
  HEIF(heif_image_release)(pixels);
  HEIF(heif_context_free)(file);
  return bytes;
}

// As phones film: the matrix of the track says to turn it a quarter clockwise, and the light is HLG.
static void likeAPhone(const QString& path) {
  QFile file(path);
  if (!file.open(QFile::ReadWrite)) qFatal("no video");
  const QByteArray all = file.readAll();
  // Overwrites the box from its name on. The new content has 15 bytes, and btrt has 16 there, so
  // nothing behind it moves and the sizes and offsets in the file stay true. A file without such a
  // box keeps its colours.
  if (const auto box = all.indexOf("btrt"); box > 0 && file.seek(box))  // of an MP4; nobody needs it
    file.write("colrnclx" + QByteArray::fromHex("00090012000900"));
  // From the name of the track header to its matrix: 4 bytes of name, 4 of version and flags, 20
  // of times, id and duration, 8 reserved, and 8 of layer, group and volume. This holds for
  // headers with 32-bit times.
  file.seek(all.indexOf("tkhd") + 44);
  // Fixed-point numbers, big-endian: 1 << 16 is one, and in the last place 1 << 30 is. The matrix
  // takes (x, y) to (-y, x), so what pointed right points down, a quarter clockwise.
  for (const qint32 part : {0, 1 << 16, 0, -(1 << 16), 0, 0, 0, 0, 1 << 30}) {
    const qint32 big = qToBigEndian(part);
    file.write(reinterpret_cast<const char*>(&big), 4);
  }
}

// libmpv can also write what it plays.
void writeVideo(const QString& path, int seconds, bool upright, const char* kind, QSize size) {
  VideoPlayer player = startVideoPlayer({{"o", path.toUtf8()},
                                         {"of", kind},
                                         {"ovc", "mpeg4"},
                                         {"keep-open", "no"},
                                         {"pause", "no"},
                                         {"demuxer-lavf-format", "lavfi"}});
  if (!player) qFatal("no player");
  // Five frames a second, so 3 seconds make 15 frames. The limits of 0.5 halve the brightest
  // colours.
  openVideo(player.get(), QString("av://lavfi:testsrc=size=%1x%2:rate=5:duration=%3,"
                                  "colorlevels=romax=0.5:gomax=0.5:bomax=0.5")
                              .arg(size.width())
                              .arg(size.height())
                              .arg(seconds));
  // After ten seconds without an event the call returns an empty one, and the waiting goes on.
  while (MPV(mpv_wait_event)(player.get(), 10)->event_id != MPV_EVENT_END_FILE) {
  }
  player.reset();  // writes the end of the file
  // Only now, since the headers that it changes are complete once the player is gone.
  if (upright) likeAPhone(path);
}

TestVideo videoIn(const QByteArray& bytes) {
  if (bytes.mid(4, 4) != "ftyp") return {};  // libmpv would look for a long time
  const QTemporaryDir folder;
  QFile file(folder.filePath("video.mp4"));
  if (!file.open(QFile::WriteOnly) || file.write(bytes) < 0) qFatal("no video");
  file.close();
  const auto facts = readVideoFacts(file.fileName(), {});
  if (!facts) return {};
  // Shows one frame and writes it as a picture into the folder that holds the video.
  const VideoPlayer player = startVideoPlayer({{"vo", "image"},
                                               {"vo-image-format", "png"},
                                               {"vo-image-outdir", folder.path().toUtf8()},
                                               {"frames", "1"},
                                               {"keep-open", "no"},
                                               {"pause", "no"}});
  openVideo(player.get(), file.fileName());
  while (MPV(mpv_wait_event)(player.get(), 10)->event_id != MPV_EVENT_END_FILE) {
  }
  // The picture is loaded into memory before the folder is removed on return.
  return {QImage(folder.filePath("00000001.png")), facts->microseconds / 1000};
}
