#pragma once
#include <QDir>

#include "core/runtime/preferences.h"

// While it lives, the disk takes no preferences.
struct FullDisk {
  FullDisk() { QDir().mkpath(inTheWay + "/of the next file"); }
  ~FullDisk() { QDir(inTheWay).removeRecursively(); }

  const QString inTheWay = Preferences::path() + ".new";
};
