/*
 * Writes a ZIP archive through QuaZip, entry by entry, straight into a file that must not exist
 * yet. An entry is opened, written and closed before the next begins, and the result of these
 * steps goes through one check that throws. The directory of the archive is written at the very
 * end, so finish() comes after the last entry.
 */
#include "core/zip/zip_archive.h"

#include <quazip/quazip.h>
#include <quazip/quazipfile.h>
#include <zlib.h>

#include <stdexcept>

static void require(bool done) {
  if (!done) throw std::runtime_error("archive not written");
}

ZipArchive::ZipArchive(const QString& path) : file(path), zip(std::make_unique<QuaZip>(&file)) {
  // Marked as UTF-8, what lies beyond 4 GB would be refused by common programs.
  zip->setFileNameCodec("UTF-8");
  zip->setDataDescriptorWritingEnabled(false);  // not every program understands them
  require(file.open(QFile::ReadWrite | QFile::NewOnly) && zip->open(QuaZip::mdCreate));
}

ZipArchive::~ZipArchive() = default;

static void open(QuaZipFile& entry, QuaZipNewInfo info, int level) {
  info.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
  require(entry.open(QFile::WriteOnly, info, nullptr, 0, Z_DEFLATED, level));
}

static void close(QuaZipFile& entry) {
  entry.close();
  require(entry.getZipError() == ZIP_OK);
}

void ZipArchive::add(const QString& name, const QByteArray& content) {
  QuaZipFile entry(zip.get());
  open(entry, QuaZipNewInfo(name), Z_DEFAULT_COMPRESSION);
  require(entry.write(content) == content.size());
  close(entry);
}

void ZipArchive::addAsItIs(const QString& name, QFile& content, const std::function<void(qint64)>& copied) {
  QuaZipFile entry(zip.get());
  QuaZipNewInfo info(name);
  info.dateTime = content.fileTime(QFile::FileModificationTime).toLocalTime();
  open(entry, info, Z_NO_COMPRESSION);
  for (qint64 left = content.size(); left > 0;) {
    // At most 1 MiB is held at a time: 2.5 MiB go as 1, 1 and 0.5.
    const QByteArray piece = content.read(std::min<qint64>(left, 1 << 20));
    // An empty piece means that reading failed or the file has shrunk; without this check the loop
    // would never end.
    require(!piece.isEmpty() && entry.write(piece) == piece.size());
    left -= piece.size();
    copied(piece.size());
  }
  close(entry);
}

void ZipArchive::finish() {
  zip->close();
  // QFile buffers, so a full disk may show only at the flush.
  require(zip->getZipError() == ZIP_OK && file.flush() && file.error() == QFile::NoError);
  file.close();
}
