/*
 * Content goes to a file with a suffixed name through writeData(), which hashes it and remembers a
 * failure instead of reporting it. finish() brings that failure out: it throws unless all is on
 * the disk and renamed. Without its success the destructor removes the file.
 */
#include "core/files/new_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <QFileInfo>
#include <stdexcept>

NewFile::NewFile(const QString& path, std::stop_token cancelled)
    : QFile(path + unfinished), path(path), cancelled(std::move(cancelled)) {
  if (!open(WriteOnly | NewOnly, ReadOwner | WriteOwner)) throw std::runtime_error("no new file");
}

NewFile::~NewFile() {
  if (finished) return;
  close();
  QFile::remove(fileName());  // remove() alone would keep it when the rest cannot be written to a full disk
}

qint64 NewFile::writeData(const char* data, qint64 size) {
  if (!wanted()) return size;  // a failure here makes Qt's PNG writer lose memory
  hash.addData({data, size});
  broken = QFile::writeData(data, size) != size;
  return size;
}

void NewFile::writeAll(QFile& from, const Progress& progress) {
  const qint64 size = from.size();
  qint64 copied = 0;
  from.seek(0);
  while (copied < size && wanted()) {
    const QByteArray piece = from.read(1 << 20);
    // After a failed write the size still matches, and wanted() ends the loop. An empty piece
    // means that the source gave less than its size promised.
    if (piece.isEmpty() || write(piece) != piece.size()) throw std::runtime_error("file not copied");
    copied += piece.size();
    progress(double(copied) / double(size));
  }
}

bool writeOut(const QString& folder) {
  const int handle = open(QFile::encodeName(folder), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool written = handle >= 0 && fsync(handle) == 0;
  if (handle >= 0) close(handle);
  return written;
}

void NewFile::finish() {
  // flush() may still pass buffered bytes to writeData() and set broken, so wanted() is asked
  // last.
  const bool whole = flush() && fsync(handle()) == 0 && wanted();
  close();
  if (whole && ::rename(QFile::encodeName(fileName()), QFile::encodeName(path)) == 0) {
    // If writeOut() fails, the destructor then removes the file under its new name.
    setFileName(path);
    finished = writeOut(QFileInfo(path).path());
  }
  if (!finished) throw std::runtime_error("file not written");
}

bool addName(const QString& file, const QString& name) {
  return link(QFile::encodeName(file), QFile::encodeName(name)) == 0;
}
