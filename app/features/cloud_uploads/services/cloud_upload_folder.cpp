/*
 * Reaches the file of an upload by way of open(), which goes down from home folder by folder and
 * fails at a link. take() puts the file there, holds() and read() compare it with what the input
 * says of it, and remove() takes the folder away.
 */
#include "features/cloud_uploads/services/cloud_upload_folder.h"

#include <QDir>

#include "core/cloud/cloud_failure.h"
#include "core/files/new_file.h"
#include "core/files/plain_file.h"

static constexpr auto fileName = "/input";

// One after another: beyond a link nothing may even be looked at.
std::optional<QString> CloudUploadFolder::open(bool make) const {
  // Links on the way to home are resolved here; those below it are refused in the loop.
  QString path = QFileInfo(home).canonicalFilePath();
  for (const QString& name : names) {
    path += '/' + name;
    if (make) QDir().mkdir(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    const QFileInfo folder(path);
    // A link to nowhere does not "exist", so isSymLink() is asked too, and the next line refuses
    // it.
    if (!make && !folder.exists() && !folder.isSymLink()) return {};
    require(folder.isDir() && !folder.isSymLink(), "media_storage_failed");
  }
  return path;
}

static QString copy(const QString& from, const QString& to) {
  QFile source;
  if (!openPlainFile(source, from)) throw std::runtime_error("no such file");
  NewFile file(to, {});
  file.writeAll(source);
  file.finish();
  return file.sha256();
}

void CloudUploadFolder::take(const QString& source, const QString& sha256) const {
  const QString folder = *open(true), path = folder + fileName;
  // What an earlier take() left would be in the way of the new name.
  for (const QString& left : {path, path + NewFile::unfinished}) QFile::remove(left);
  if (addName(source, path) && writeOut(folder)) return;
  QString copied;
  try {
    copied = copy(source, path);
  } catch (const std::runtime_error&) {
    throw CloudFailure("media_storage_failed");
  }
  // A second name leads to the same bytes, but a copy may differ, so its checksum is compared.
  require(copied == sha256, "media_file_changed");
}

bool CloudUploadFolder::holds(const CloudUploadInput& input) const {
  const auto folder = open(false);
  return folder && isIntactFile(*folder + fileName, input.bytes, input.checksum);
}

QByteArray CloudUploadFolder::read(const CloudUploadInput& input, qint64 chunk) const {
  const auto folder = open(false);
  QFile file;
  require(folder && openPlainFile(file, *folder + fileName) && file.seek(chunk * CloudUploadInput::chunkSize),
          "media_file_changed");
  const QByteArray bytes = file.read(input.chunkBytes(chunk));
  // A file cut short gives fewer bytes than chunkBytes() expects, and must not pass for a piece.
  require(bytes.size() == input.chunkBytes(chunk), "media_file_changed");
  return bytes;
}

void CloudUploadFolder::remove() const {
  const auto folder = open(false);
  require(!folder || QDir(*folder).removeRecursively(), "media_cleanup_failed");
}
