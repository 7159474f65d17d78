#pragma once
#include <QDir>
#include <QStandardPaths>

// Where the program keeps what is the user's. PrivateFolder is for files that go with the process.
inline QString applicationFolder() {
  return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
}
inline QString databasesFolder() { return applicationFolder() + "/databases"; }

inline void makeDatabasesFolder() {  // nobody else may look into it
  static constexpr auto ours = QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner;
  QDir().mkpath(applicationFolder());
  QFile::setPermissions(applicationFolder(), ours);  // a USB stick or a backup may have opened all in it
  QDir().mkdir(databasesFolder(), ours);
}
