#pragma once
#include <QStandardPaths>

// Where the program keeps what is the user's. PrivateFolder is for files that go with the process.
inline QString applicationFolder() {
  return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
}
inline QString databasesFolder() { return applicationFolder() + "/databases"; }
