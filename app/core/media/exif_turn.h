#pragma once
#include <QImage>
#include <QImageIOHandler>

// The Exif data of PNG and WebP, which Qt reads without looking at them; none of other files.
QByteArrayView exifIn(QByteArrayView file, const QByteArray& format);

// How they ask to turn their photo.
QImageIOHandler::Transformations turnInExif(QByteArrayView exif);
QImage turned(QImage image, QImageIOHandler::Transformations turn);

// What the first picture of a TIFF file says under a name; Exif data have the same form.
quint32 tiffNumber(QByteArrayView file, quint16 name, quint32 none);
