#pragma once
#include "core/cloud/cloud_upload.h"

// Where the file of an upload lies until the cloud has it, in a folder of its own. Nothing beside that is
// ever written or removed: a link in the place of one of the folders is refused, and one in the place of the
// file is never followed.
//
// What cannot be done fails with a CloudFailure. All of it takes time: for threads beside that of the UI.
class CloudUploadFolder {
 public:
  // Within the program's own folder, or another one that takes its place.
  CloudUploadFolder(const QString& home, const QStringList& names) : home(home), names(names) {}

  // Puts a finished file of ours there, which nobody writes to any more. It takes no more room where the disk
  // can give a file two names.
  void take(const QString& source, const QString& sha256) const;
  bool holds(const CloudUploadInput& input) const;  // every byte of it
  QByteArray read(const CloudUploadInput& input, qint64 chunk) const;
  void remove() const;  // with all that is in it

  QString file() const { return home + '/' + names.join('/') + "/input"; }  // to be shown

 private:
  std::optional<QString> open(bool make) const;  // none: it is not there

  QString home;
  QStringList names;
};
