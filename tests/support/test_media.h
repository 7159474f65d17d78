#pragma once
#include <QImage>

// A photo with a red half above a blue one, and noise that does not shrink when it is stored.
QImage testPhoto(QSize size);

// The bytes of a JPEG that a camera held upright has written: stored lying, with the hint to turn it.
QByteArray uprightJpeg(const QImage& seen);
QByteArray heic(const QImage& seen, bool upright, bool onlyInExif = false);

// Writes a rather dark video of moving shapes; an upright one is stored lying and in HLG, as phones do it.
void writeVideo(const QString& path, int seconds, bool upright = false, const char* kind = "mp4",
                QSize size = {96, 64});

struct TestVideo {
  QImage firstFrame = QImage(64, 36, QImage::Format_RGB32);  // what is no video counts as one all the same
  qint64 milliseconds = 5000;
};
TestVideo videoIn(const QByteArray& bytes);
