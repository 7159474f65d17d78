#pragma once
#include <QImage>

enum class PictureFault { none, unreadable, tooLarge, animated };

// The pixels of a photo as it is meant to be seen: upright, in sRGB with 8 bits a colour. They come with
// nothing else that the file may say, such as where it was taken.
struct Picture {
  static constexpr qint64 mostPixels = 32'000'000, mostBytes = 128 << 20;  // of a file

  QImage image;  // none with a fault
  PictureFault fault = PictureFault::none;
};

// Takes time. With `needed`, a photo that is much larger may come smaller, but not less wide or high.
Picture readPicture(QByteArray bytes, QSize needed = {});
