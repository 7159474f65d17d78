#include "core/files/private_folder.h"

#include <QDir>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <memory>
#include <stdexcept>

#include "core/files/folder_lock.h"

static QString allFolders() {
  return QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/private";
}

struct OwnFolder {
  QTemporaryDir folder{allFolders() + "/XXXXXX"};
  FolderLock lock{folder.path(), LOCK_EX};  // waits while another process removes it as left behind

  bool exists() const { return folder.isValid() && QFileInfo::exists(folder.path()); }
};

QString PrivateFolder::path() {
  static std::unique_ptr<OwnFolder> own;
  while (!own || !own->exists()) {  // also when the user has cleared the cache meanwhile
    QDir().mkpath(allFolders());
    own = std::make_unique<OwnFolder>();
    if (!own->folder.isValid())
      throw std::runtime_error("no private folder: " + own->folder.errorString().toStdString());
  }
  return own->folder.path();
}

void PrivateFolder::removeLeftBehind() {
  const QDir all(allFolders());
  for (const auto& name : all.entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot)) {
    const FolderLock lock(all.filePath(name), LOCK_EX | LOCK_NB);
    if (lock.held) QDir(all.filePath(name)).removeRecursively();  // removes links, not what they lead to
  }
}
