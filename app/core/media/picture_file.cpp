#include "core/media/picture_file.h"

#include <QBuffer>
#include <QColorSpace>
#include <QImageReader>
#include <QtEndian>

#include "core/media/exif_turn.h"
#include "core/media/heif_file.h"

// Others are no photos, such as drawings and icons.
static const QByteArrayList formats{"jpeg", "png", "webp", "gif", "bmp", "tiff"};

static bool isMoving(const QImageReader& reader, const QByteArray& bytes) {
  const bool movingPng = reader.format() == "png" && bytes.first(bytes.indexOf("IDAT") + 1).contains("acTL");
  return movingPng || reader.imageCount() > 1;
}

// There is a mark at the end of the picture; a small picture within a segment has one of its own.
static bool isWholeJpeg(QByteArrayView file) {
  for (qsizetype at = 2; (at = file.indexOf('\xff', at)) >= 0 && at + 1 < file.size();) {
    const auto mark = uchar(file[at + 1]);
    if (mark == 0xd9) return true;
    const bool hasLength = mark > 0x01 && mark != 0xff && (mark < 0xd0 || mark > 0xd8);
    if (hasLength && at + 3 >= file.size()) return false;
    at += mark == 0xff ? 1 : 2;
    if (hasLength) at += qFromBigEndian<quint16>(file.data() + at);
  }
  return false;
}

// Its reader makes room for a piece as long as it claims to be, up to 2 GB.
static bool isWholePng(QByteArrayView file) {
  for (qsizetype at = 8; at + 8 <= file.size(); at += 12 + qint64(qFromBigEndian<quint32>(file.data() + at)))
    if (!memcmp(file.data() + at + 4, "IEND", 4)) return true;
  return false;
}

// These readers make something up for what is missing; the others fail.
static bool isWhole(QByteArrayView file, const QByteArray& format) {
  if (format == "jpeg") return isWholeJpeg(file);
  if (format == "png") return isWholePng(file);
  return format != "bmp" || (file.size() >= 6 && qFromLittleEndian<quint32>(file.data() + 2) <= file.size());
}

// A raw photo of a camera begins with a small copy of it, for which the reader of TIFF files would take it.
static bool isSmallCopy(QByteArrayView file, const QByteArray& format) {
  return format == "tiff" && tiffNumber(file, 0xfe, 0) & 1;
}

static Picture readCommonFile(QByteArray& bytes, QSize needed) {
  QBuffer buffer(&bytes);
  QImageReader reader(&buffer);
  if (!reader.canRead() || !formats.contains(reader.format()) || !isWhole(bytes, reader.format()) ||
      isSmallCopy(bytes, reader.format()))
    return {{}, PictureFault::unreadable};
  const bool moving = isMoving(reader, bytes);  // asked later, some readers do not find out
  const QSize size = reader.size();
  if (qint64(size.width()) * size.height() > Picture::mostPixels) return {{}, PictureFault::tooLarge};
  if (moving) return {{}, PictureFault::animated};
  if (reader.format() == "jpeg" && !needed.isEmpty()) {
    const int side = std::max(needed.width(), needed.height());  // it may be turned
    const QSize smaller = size.scaled(side, side, Qt::KeepAspectRatioByExpanding);
    if (smaller.width() < size.width()) reader.setScaledSize(smaller);
  }
  const auto turn = reader.supportsOption(QImageIOHandler::ImageTransformation)
                        ? reader.transformation()
                        : turnInExif(exifIn(bytes, reader.format()));
  return {turned(reader.read(), turn)};
}

static void toPlainColours(QImage& image) {
  const auto plain = image.hasAlphaChannel() ? QImage::Format_ARGB32 : QImage::Format_RGB32;
  const QColorSpace space = image.colorSpace();
  if (space.isValid() && space != QColorSpace::SRgb) {
    const bool deep = image.depth() > 32 || image.format() == QImage::Format_Grayscale16;
    image.convertTo(deep ? QImage::Format_RGBA64 : plain);
    image.convertToColorSpace(QColorSpace::SRgb);
  }
  image.convertTo(plain);
}

// The same pixels without comments and all else that came with them.
static QImage pixelsOf(const QImage& image) {
  auto* const all = new QImage(image);
  QImage pixels(
      all->constBits(), all->width(), all->height(), all->bytesPerLine(), all->format(),
      [](void* all) { delete static_cast<QImage*>(all); }, all);
  pixels.setDotsPerMeterX(3780);  // whatever the user's screen is
  pixels.setDotsPerMeterY(3780);
  return pixels;
}

Picture readPicture(QByteArray bytes, QSize needed) {
  [[maybe_unused]] static const bool roomFor16Bits = (QImageReader::setAllocationLimit(256), true);
  Picture picture = isHeifFile(bytes) ? readHeifFile(bytes) : readCommonFile(bytes, needed);
  if (picture.fault != PictureFault::none) return picture;
  if (picture.image.isNull()) return {{}, PictureFault::unreadable};
  toPlainColours(picture.image);
  return {pixelsOf(picture.image)};
}
