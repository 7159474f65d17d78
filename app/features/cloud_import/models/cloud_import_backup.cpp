/*
 * Builds a backup record from a database row and derives where its media files lie.
 */
#include "features/cloud_import/models/cloud_import_backup.h"

#include <QFileInfo>

CloudImportBackup CloudImportBackup::fromRow(const Columns& row) {
  return {.id = row.get<QString>("id"),
          .path = row.get<QString>("backup_path"),
          .sha256 = row.get<QString>("backup_sha256"),
          .entryCount = row.get<int>("entry_count"),
          .createdAt = row.get<Instant>("created_at")};
}

QString CloudImportBackup::mediaPath(const QString& entryId, int position) const {
  // With path /a/b.json, id b, entry e and position 0 this gives /a/b/e/0.media.
  return QString("%1/%2/%3/%4.media").arg(QFileInfo(path).path(), id, entryId, QString::number(position));
}
