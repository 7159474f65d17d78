/*
 * Finds the orientation that a photo carries in its Exif data and applies it to the decoded
 * pixels. exifIn cuts the Exif piece out of a PNG or WebP file, turnInExif reads its orientation
 * through tiffNumber, and turned carries it out. The first two return views or numbers without
 * copying the file, so the bytes must outlive the view. Data that are missing or cut short end in
 * the default, no turn.
 */
#include "core/media/exif_turn.h"

#include <QColorSpace>
#include <QTransform>
#include <QtEndian>

// Both kinds of files are made of pieces with a name and a length.
QByteArrayView exifIn(QByteArrayView file, const QByteArray& format) {
  const bool png = format == "png";
  if (!png && format != "webp") return {};
  // Skips the signature of PNG, 8 bytes, or the RIFF header of WebP, 12 bytes. Each round needs
  // the 8 bytes of name and length to be there.
  for (qsizetype at = png ? 8 : 12; at + 8 <= file.size();) {
    const auto* const piece = file.data() + at;
    // PNG has the length first and big-endian, WebP the name first and the length little-endian.
    const qsizetype length = png ? qFromBigEndian<quint32>(piece) : qFromLittleEndian<quint32>(piece + 4);
    if (length > file.size() - at - 8) break;
    if (png ? !memcmp(piece + 4, "eXIf", 4) : !memcmp(piece, "EXIF", 4)) return file.sliced(at + 8, length);
    // PNG adds a checksum of 4 bytes, WebP a byte of padding after an odd length: a WebP piece of
    // 5 bytes at 12 is followed by one at 12 + 8 + 5 + 1 = 26.
    at += 8 + length + (png ? 4 : length % 2);
  }
  return {};
}

quint32 tiffNumber(QByteArrayView file, quint16 name, quint32 none) {
  const bool big = file.startsWith("MM");
  // Each read is checked against the end of the file, so offsets taken from the file itself can
  // point nowhere and still give the default.
  const auto number = [&]<class T>(qsizetype at, T none) {
    if (at + qsizetype(sizeof(T)) > file.size()) return none;
    return big ? qFromBigEndian<T>(file.data() + at) : qFromLittleEndian<T>(file.data() + at);
  };
  const qsizetype directory = number(4, quint32(0));
  for (int i = 0, count = number(directory, quint16(0)); i < count; ++i) {
    // A directory is a count of 2 bytes and then fields of 12 bytes: name, type, count and value
    // at 0, 2, 4 and 8.
    const qsizetype field = directory + 2 + 12 * i;
    if (number(field, quint16(0)) != name) continue;
    // Type 4 is a 32-bit number. Other types are read as 16 bits, which stand at the front of the
    // value in either byte order.
    const bool isLong = number(field + 2, quint16(0)) == 4;
    return isLong ? number(field + 8, none) : number(field + 8, quint16(none));
  }
  return none;
}

// From 1, upright, to 8.
static int orientationIn(QByteArrayView exif) {
  static constexpr QByteArrayView preface("Exif\0\0", 6);  // of JPEG, which some programs leave there
  if (exif.startsWith(preface)) exif = exif.sliced(preface.size());
  return int(tiffNumber(exif, 0x112, 1));
}

QImageIOHandler::Transformations turnInExif(QByteArrayView exif) {
  using enum QImageIOHandler::Transformation;
  static constexpr QImageIOHandler::Transformation turns[]{TransformationNone,
                                                           TransformationMirror,
                                                           TransformationRotate180,
                                                           TransformationFlip,
                                                           TransformationFlipAndRotate90,
                                                           TransformationRotate90,
                                                           TransformationMirrorAndRotate90,
                                                           TransformationRotate270};
  const int orientation = orientationIn(exif);
  // Orientation 6 takes turns[5], a quarter turn clockwise. Numbers outside 1 to 8 leave the photo
  // as it is.
  return orientation >= 1 && orientation <= 8 ? turns[orientation - 1] : TransformationNone;
}

QImage turned(QImage image, QImageIOHandler::Transformations turn) {
  const QColorSpace colours = image.colorSpace();  // Qt forgets it with a quarter turn
  // Mirroring comes before the quarter turn, as Qt defines the combinations. Rotate270 has all
  // three bits: both mirrorings make 180 degrees, and the turn below adds 90.
  image = std::move(image).mirrored(turn & QImageIOHandler::TransformationMirror,
                                    turn & QImageIOHandler::TransformationFlip);
  if (turn & QImageIOHandler::TransformationRotate90) image = image.transformed(QTransform().rotate(90));
  image.setColorSpace(colours);
  return image;
}
