#pragma once
#include <QImageIOHandler>

// How the Exif data of a file ask to turn its photo, where Qt reads PNG and WebP without looking at them.
QImageIOHandler::Transformations turnInExif(QByteArrayView file, const QByteArray& format);

// What the first picture of a TIFF file says under a name; Exif data have the same form.
quint32 tiffNumber(QByteArrayView file, quint16 name, quint32 none);
