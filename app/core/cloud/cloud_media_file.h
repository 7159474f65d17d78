#pragma once
#include <QCryptographicHash>
#include <QFile>
#include <QTemporaryDir>

// A file that is fetched from the cloud for a while. It lies in a private folder of its own, which goes with
// this object.
class CloudMediaFile {
 public:
  explicit CloudMediaFile(const QString& name);  // what goes wrong on the disk is "local_storage_failed"

  void write(const QByteArray& piece);
  void finish();  // all of it has come

  bool remove();  // at once, and says whether nothing is left; else it goes with this object

  QString path() const { return file.fileName(); }
  qint64 bytes() const { return size; }
  QString sha256() const { return QString::fromLatin1(hash.result().toHex()); }

 private:
  QTemporaryDir folder;
  QFile file;
  qint64 size = 0;
  QCryptographicHash hash{QCryptographicHash::Sha256};
};
