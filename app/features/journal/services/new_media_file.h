#pragma once
#include <QCryptographicHash>
#include <QFile>
#include <stop_token>

// A file on its way into the media folder. It has another name until finish(), and goes if it is not
// finished, or was cancelled before.
class NewMediaFile : public QFile {
 public:
  static constexpr auto unfinished = ".part";

  NewMediaFile(const QString& path, std::stop_token cancelled);  // throws when it cannot be made
  ~NewMediaFile() override;

  bool wanted() const { return !broken && !cancelled.stop_requested(); }  // else writing does nothing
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
