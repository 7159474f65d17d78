#include "core/runtime/desktop_runtime_io.h"

#include <SQLiteCpp/Database.h>

#include <QDir>
#include <QStandardPaths>
#include <clocale>
#include <stdexcept>

#include "core/runtime/private_folder.h"

void initializeDesktopRuntime() {
  std::setlocale(LC_NUMERIC, "C");  // libmpv plays nothing with the user's, which Qt has set
  SQLite::Database(":memory:", SQLite::OPEN_READWRITE).exec("SELECT 1");
  const QFileInfo folder(databasesFolder());
  QDir().mkpath(folder.path());
  QDir().mkdir(folder.filePath(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
  if (!folder.isDir() || !folder.isWritable())
    throw std::runtime_error("the databases folder cannot be written");
  PrivateFolder::removeLeftBehind();
}

QString applicationFolder() { return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation); }
QString databasesFolder() { return applicationFolder() + "/databases"; }
