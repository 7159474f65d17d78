/*
 * Puts fetched bytes on disk piece by piece and keeps their count and SHA-256 in step, so both can
 * be compared with what was expected once finish() has succeeded.
 */
#include "core/cloud/cloud_media_file.h"

#include "core/cloud/cloud_failure.h"
#include "core/files/private_folder.h"

static QString newFolder() {
  try {
    return PrivateFolder::path() + "/cloud-XXXXXX";
  } catch (const std::exception&) {
    throw CloudFailure("local_storage_failed");
  }
}

CloudMediaFile::CloudMediaFile(const QString& name) : folder(newFolder()), file(folder.filePath(name)) {
  require(folder.isValid() && file.open(QFile::WriteOnly | QFile::NewOnly), "local_storage_failed");
}

void CloudMediaFile::write(const QByteArray& piece) {
  require(file.write(piece) == piece.size(), "local_storage_failed");
  hash.addData(piece);
  size += piece.size();
}

bool CloudMediaFile::remove() {
  file.close();
  return folder.remove();
}

void CloudMediaFile::finish() {
  // close() returns nothing, so the last buffered bytes are flushed first to learn whether they
  // were written.
  const bool whole = file.flush();
  file.close();
  require(whole, "local_storage_failed");
}
