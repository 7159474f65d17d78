#pragma once
#include <QDir>
#include <QStandardPaths>

// While it lives, the disk takes no preferences.
struct FullDisk {
  static QString preferences() {
    return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) + "/preferences.json";
  }
  FullDisk() { QDir().mkpath(preferences() + ".new/in the way"); }
  ~FullDisk() { QDir(preferences() + ".new").removeRecursively(); }
};
