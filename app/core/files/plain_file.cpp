/*
 * Reads files only if they are regular ones and not links themselves, and compares them with a
 * recorded hash or describes their present state for a later comparison.
 */
#include "core/files/plain_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QCryptographicHash>

bool openPlainFile(QFile& file, const QString& path) {
  // Without O_NONBLOCK, opening a pipe would wait for a writer before fstat() could refuse it.
  const int handle = open(QFile::encodeName(path), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
  if (handle < 0) return false;
  struct stat found{};
  if (fstat(handle, &found) == 0 && S_ISREG(found.st_mode) &&
      file.open(handle, QFile::ReadOnly, QFile::AutoCloseHandle))
    return true;
  close(handle);
  return false;
}

bool hasSha256(const QByteArray& content, const QString& recorded) {
  // toHex() writes small letters, so a record in capitals never matches.
  return QCryptographicHash::hash(content, QCryptographicHash::Sha256).toHex() == recorded.toLatin1();
}

bool isIntactFile(const QString& path, qint64 size, const QString& sha256) {
  QFile file;
  QCryptographicHash hash(QCryptographicHash::Sha256);
  // The size is compared first: a file of another length is not read.
  return openPlainFile(file, path) && file.size() == size && hash.addData(&file) &&
         hash.result().toHex() == sha256.toLatin1();
}

QByteArray stateOfFile(const QString& path) {
  struct stat file{};
  if (lstat(QFile::encodeName(path), &file) != 0 || !S_ISREG(file.st_mode)) return {};
  QByteArrayList parts;
  // A replacement usually has another inode, and writing moves the change time even when the size
  // stays.
  for (const qint64 part :
       {qint64(file.st_ino), qint64(file.st_size), qint64(file.st_ctim.tv_sec), qint64(file.st_ctim.tv_nsec)})
    parts += QByteArray::number(part);
  return parts.join('-');
}
