#pragma once
#include <QFile>
#include <functional>
#include <memory>

class QuaZip;

// A ZIP archive that is written file by file, and needs no more memory for a large one. What cannot be
// written throws. Only after finish() it is whole.
class ZipArchive {
 public:
  explicit ZipArchive(const QString& path);
  ~ZipArchive();

  void add(const QString& name, const QByteArray& content);

  // For what does not shrink, such as photos. `copied` hears of each piece, and may throw to end it.
  void addAsItIs(const QString& name, QFile& content, const std::function<void(qint64 bytes)>& copied);

  void finish();

 private:
  QFile file;
  const std::unique_ptr<QuaZip> zip;
};
