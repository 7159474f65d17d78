#pragma once
#include <QImage>

// Turns a photo as the Exif data of its file asks, where Qt reads PNG and WebP without looking at them.
QImage turnedByExif(const QImage& image, QByteArrayView file, const QByteArray& format);

// What the first picture of a TIFF file says under a name; Exif data have the same form.
quint32 tiffNumber(QByteArrayView file, quint16 name, quint32 none);
