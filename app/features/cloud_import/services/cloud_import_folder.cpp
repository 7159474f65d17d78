/*
 * Keeps each backup as a JSON document beside a folder of its media, under a folder for the scope.
 * The caller goes through begin(), then keepMedia() for each file, then finish(), which writes the
 * document and records its hash in the backup. document() later accepts the file only if it still
 * has that hash.
 */
#include "features/cloud_import/services/cloud_import_folder.h"

#include <QDir>

#include "core/cloud/cloud_failure.h"
#include "core/files/disk_room.h"
#include "core/files/new_file.h"
#include "core/files/plain_file.h"

// Makes what is missing on the way. A link anywhere could lead the diary to where others read it.
QString CloudImportFolder::folder(const QStringList& below) const {
  static constexpr auto ours = QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner;
  QDir().mkpath(documents);
  // The documents folder itself may be reached through a link, so it is resolved first; below it,
  // a name whose real path differs is refused.
  QString path = QFileInfo(documents).canonicalFilePath();
  for (const auto& name : QStringList{"cloud_import_backups", scope} + below) {
    path += '/' + name;
    QDir().mkdir(path, ours);
    require(QFileInfo(path).isDir() && QFileInfo(path).canonicalFilePath() == path, "backup_failed");
    // For a folder that was there already. It follows the check, or the rights would land on what
    // a link points to.
    QFile::setPermissions(path, ours);
  }
  return path;
}

static void write(const QString& path, const std::function<void(NewFile& file)>& content) {
  try {
    NewFile file(path, {});
    content(file);
    file.finish();
  } catch (const std::runtime_error&) {
    throw CloudFailure("local_storage_failed");
  }
}

CloudImportBackup CloudImportFolder::begin(const QString& id) const {
  return {.id = id, .path = folder() + '/' + id + ".json"};
}

void CloudImportFolder::keepMedia(const CloudImportBackup& backup, const QString& entryId, int position,
                                  const JournalMedia& media, const QString& file, qint64 bytesToCome) const {
  folder({backup.id, entryId});
  const QString path = backup.mediaPath(entryId, position);
  // Cheapest way first: a second name for the file, then one for an intact file of an earlier
  // batch. Only a real copy needs room.
  if (!addName(file, path) && !takeFromEarlier(path, entryId, media)) {
    require(!lacksRoom(folder(), bytesToCome), "local_storage_failed");
    write(path, [&](NewFile& copy) {
      QFile original;
      if (!openPlainFile(original, file)) throw std::runtime_error("the original has gone");
      copy.writeAll(original);
    });
    require(isIntactFile(path, media.byteSize, media.sha256), "backup_failed");
  }
  require(!stateOfFile(path).isEmpty() && QFileInfo(path).size() == media.byteSize, "backup_failed");
  QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner);
}

// A copy that was cut off has filled the disk already with what the next one needs.
bool CloudImportFolder::takeFromEarlier(const QString& path, const QString& entryId,
                                        const JournalMedia& media) const {
  const QDir all(folder());
  for (const auto& batch : all.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
    const QString earlier = all.filePath(batch + '/' + entryId + '/' + QFileInfo(path).fileName());
    if (isIntactFile(earlier, media.byteSize, media.sha256) && addName(earlier, path)) return true;
  }
  return false;
}

// Its document comes last, when all that it names is on the disk.
CloudImportBackup CloudImportFolder::finish(CloudImportBackup backup, const QByteArray& document) const {
  // A batch of entries without media has no folder of its own.
  if (const QDir media(folder() + '/' + backup.id); media.exists()) {
    for (const auto& entry : media.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
      require(writeOut(media.filePath(entry)), "local_storage_failed");
    require(writeOut(media.path()), "local_storage_failed");
  }
  write(backup.path, [&](NewFile& file) {
    file.write(document);
    backup.sha256 = file.sha256();
  });
  // Read back from the disk, so that a document that does not match its hash fails before any
  // entry is copied.
  this->document(backup);
  return backup;
}

QByteArray CloudImportFolder::document(const CloudImportBackup& backup) const {
  QFile file;
  // The path follows from the id, not from `backup.path`, so a documents folder that now lies
  // elsewhere still serves.
  const bool there = openPlainFile(file, begin(backup.id).path);
  const QByteArray content = there ? file.readAll() : QByteArray();
  require(there && hasSha256(content, backup.sha256), "backup_failed");
  return content;
}
