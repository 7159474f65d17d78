#pragma once
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <QFile>

// Says to other processes that a folder is in use: by this one alone (LOCK_EX), or by all that say so
// (LOCK_SH). It ends with the process, however that ends.
struct FolderLock {
  FolderLock(const QString& path, int how)
      : handle(open(QFile::encodeName(path), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC)),
        held(handle >= 0 && flock(handle, how) == 0) {}
  FolderLock(const FolderLock&) = delete;
  ~FolderLock() {
    if (handle >= 0) close(handle);
  }
  void change(int how) const { flock(handle, how); }

  const int handle;
  const bool held;
};
