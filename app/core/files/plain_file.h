#pragma once
#include <QFile>

// Opens a file of ours to read it: never through a link, and nothing that is not a file.
bool openPlainFile(QFile& file, const QString& path);

// Whether a file with this content has the SHA-256 that was recorded of it, in hexadecimal.
bool hasSha256(const QByteArray& content, const QString& recorded);

// Whether a file of ours is there as it was recorded. It reads all of it, which takes time.
bool isIntactFile(const QString& path, qint64 size, const QString& sha256);

// A text that differs as soon as somebody has written to the file or put another one in its place, also after
// the next start of the machine. Empty without a file.
QByteArray stateOfFile(const QString& path);
