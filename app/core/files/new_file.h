#pragma once
#include <QCryptographicHash>
#include <QFile>
#include <stop_token>

#include "core/async/progress.h"

// A file of ours that is written whole or not at all, such as a copied photo or a download: it has another
// name until finish(), and goes if it is not finished, or was cancelled before. Its hash is worked out on the
// way.
class NewFile : public QFile {
 public:
  static constexpr auto unfinished = ".part";

  NewFile(const QString& path, std::stop_token cancelled);  // throws when it cannot be made
  ~NewFile() override;

  bool wanted() const { return !broken && !cancelled.stop_requested(); }  // else writing does nothing
  void writeAll(QFile& from, const Progress& progress = {});              // throws when that is not possible
  void finish();  // once it gives, the file is on the disk under its own name
  QString sha256() const { return QString::fromLatin1(hash.result().toHex()); }

 protected:
  qint64 writeData(const char* data, qint64 size) override;

 private:
  const QString path;
  const std::stop_token cancelled;
  QCryptographicHash hash{QCryptographicHash::Sha256};
  bool finished = false, broken = false;
};

// Gives a finished file a second name, under which it stays when the first one goes. False where that cannot
// be done, such as on another disk.
bool addName(const QString& file, const QString& name);

// A name is only on the disk once its folder is. That takes some milliseconds: once for many names.
bool writeOut(const QString& folder);
