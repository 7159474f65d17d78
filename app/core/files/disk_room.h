#pragma once
#include <QString>

// Whether the disk of a folder says that it has less room than that. Not every one can tell.
bool lacksRoom(const QString& folder, qint64 bytes);
