#pragma once
#include <QImage>

// Turns a photo as the Exif data of its file asks, where Qt reads PNG and WebP without looking at them.
QImage turnedByExif(const QImage& image, QByteArrayView file, const QByteArray& format);
