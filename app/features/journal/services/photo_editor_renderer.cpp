/*
 * Turns a recorded photo file and an edit recipe into pixels. decode() checks the file against its
 * record before decoding it, and render() then turns, crops, recolours and masks in that order.
 * The functions share no mutable state. Refusals are thrown as untranslated Refused texts, for the
 * caller to translate.
 */
#include "features/journal/services/photo_editor_renderer.h"

#include <QPainter>

#include "core/files/plain_file.h"
#include "core/media/picture_file.h"
#include "features/journal/services/refused.h"

static constexpr int longestSide = 16384;

static void require(bool holds, const char* otherwise) {
  if (!holds) throw Refused{otherwise};
}

static QByteArray readRecorded(const QString& path, const JournalMedia& media) {
  QFile file;
  // The size is compared before reading, so a file of the wrong length is not loaded. The order
  // matters: file.size() needs the file that openPlainFile() opened.
  require(media.canEditLocally() && media.byteSize > 0 && media.byteSize <= Picture::mostBytes &&
              openPlainFile(file, path) && file.size() == media.byteSize,
          QT_TR_NOOP("这张照片暂时无法编辑，请检查本机副本"));
  const QByteArray bytes = file.readAll();
  // The hash is taken of the bytes in memory, the same ones that are decoded later, so a change to
  // the file in between has no effect.
  require(bytes.size() == media.byteSize && hasSha256(bytes, media.sha256),
          QT_TR_NOOP("照片校验失败，未进行修改"));
  return bytes;
}

QImage PhotoEditorRenderer::decode(const QString& file, const JournalMedia& media, int maxEdge) {
  static constexpr auto wrongSize = QT_TR_NOOP("照片尺寸无法核对或超过本机编辑上限");
  QByteArray bytes = readRecorded(file, media);
  const QSize recorded(media.width.value_or(0), media.height.value_or(0));
  // Checked before decoding, to refuse huge pictures early. A missing width or height counts as 0
  // and is refused too.
  require(!recorded.isEmpty() && std::max(recorded.width(), recorded.height()) <= longestSide, wrongSize);
  const Picture picture = readPicture(std::move(bytes));
  require(picture.fault != PictureFault::animated, QT_TR_NOOP("暂不支持编辑动态图片"));
  if (picture.fault == PictureFault::unreadable) throw std::runtime_error("photo not decoded");
  require(picture.fault == PictureFault::none && picture.image.size() == recorded, wrongSize);

  // With maxEdge 1600, 4000 x 3000 gives 0.4 and so 1600 x 1200. A maxEdge of 0 gives 1, and
  // smaller photos are not enlarged.
  const double scale = maxEdge ? double(maxEdge) / std::max(recorded.width(), recorded.height()) : 1;
  if (scale >= 1) return picture.image;
  // A strip of 16000 x 2 at 0.1 would round to a height of 0, so each side is kept at 1 or more.
  const QSize reduced = (QSizeF(recorded) * scale).toSize().expandedTo({1, 1});
  return picture.image.scaled(reduced, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

QImage PhotoEditorRenderer::turn(QImage photo, int quarterTurns) {
  return quarterTurns ? photo.transformed(QTransform().rotate(90 * quarterTurns)) : photo;
}

// No colour depends on another one, so each has a table of its own.
static std::array<uchar, 256> levels(double factor, double more) {
  // With factor 1.1 and 10 more, level 100 becomes 120, while 250 would give 285 and is held at
  // 255.
  std::array<uchar, 256> table;
  for (int level = 0; level < 256; ++level)
    table[size_t(level)] = uchar(std::clamp(std::lround(level * factor + more), 0l, 255l));
  return table;
}

QImage PhotoEditorRenderer::adjust(QImage photo, const PhotoEditRecipe& recipe) {
  if (recipe->brightness == 0 && recipe->warmth == 0) return photo;
  // Each matrix row has five numbers: 0, 6 and 12 are the factors of the colours themselves, and
  // 4, 9 and 14 what is added.
  const auto matrix = recipe.colorMatrix();
  const auto red = levels(matrix[0], matrix[4]), green = levels(matrix[6], matrix[9]),
             blue = levels(matrix[12], matrix[14]);
  // The loop reads pixels as QRgb, which needs 32 bits each and colours not premultiplied by
  // alpha.
  photo.convertTo(photo.hasAlphaChannel() ? QImage::Format_ARGB32 : QImage::Format_RGB32);
  for (int y = 0; y < photo.height(); ++y) {
    auto* const line = reinterpret_cast<QRgb*>(photo.scanLine(y));
    for (auto* pixel = line; pixel < line + photo.width(); ++pixel)
      *pixel = qRgba(red[size_t(qRed(*pixel))], green[size_t(qGreen(*pixel))], blue[size_t(qBlue(*pixel))],
                     qAlpha(*pixel));
  }
  return photo;
}

// The masks come last, so that nothing shines through them.
QImage PhotoEditorRenderer::render(QImage photo, const PhotoEditRecipe& recipe) {
  // Turning comes first because crop and masks are measured on the turned photo.
  photo = turn(std::move(photo), recipe->quarterTurns);
  const QSize whole = photo.size();
  const QRect crop = PhotoEditRecipe::pixels(recipe->crop, whole);
  if (crop.size() != whole) photo = photo.copy(crop);
  photo = adjust(std::move(photo), recipe);
  if (photo.isNull()) throw Refused{QT_TR_NOOP("照片生成失败，原图未改变")};

  QPainter painter(&photo);
  painter.setCompositionMode(QPainter::CompositionMode_Source);
  // Masks are placed on the uncropped photo: one at x 500 lands at 300 when the crop starts at
  // 200.
  painter.translate(-crop.topLeft());
  for (const auto& mask : recipe->masks)
    painter.fillRect(PhotoEditRecipe::pixels(mask, whole), PhotoEditRecipe::maskColor);
  return photo;
}
