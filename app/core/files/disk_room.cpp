/*
 * Compares free bytes with a need; an unknown disk size gives false.
 */
#include "core/files/disk_room.h"

#include <QStorageInfo>

bool lacksRoom(const QString& folder, qint64 bytes) {
  const QStorageInfo disk(folder);
  return disk.bytesTotal() > 0 && disk.bytesAvailable() < bytes;
}
