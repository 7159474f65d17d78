#include "core/db/database_file.h"

#include <sqlite3.h>

#include <QFile>

#include "core/db/database.h"
#include "core/runtime/desktop_runtime_io.h"

DatabaseFile& DatabaseFile::instance() {
  static DatabaseFile file;
  return file;
}

QString DatabaseFile::path() { return databasesFolder() + "/nestwell.db"; }

bool DatabaseFile::isDamage(const std::exception_ptr& failure) {
  try {
    if (failure) std::rethrow_exception(failure);
  } catch (const DatabaseError& error) {
    return error.getErrorCode() == SQLITE_CORRUPT || error.getErrorCode() == SQLITE_NOTADB;
  } catch (...) {
  }
  return false;
}

// Another window may have begun anew already, and closing the file may have mended it.
static bool isSound(const QString& path) {
  try {
    return SqliteDatabase(path).read<QString>("PRAGMA integrity_check(1)") == "ok";
  } catch (const DatabaseError&) {
    if (!DatabaseFile::isDamage(std::current_exception())) throw;
    return false;
  }
}

// The log goes first: beside a new file SQLite would delete it.
static QString putAside(const QString& path) {
  int n = 1;
  const auto aside = [&](const QString& part) { return path + ".damaged-" + QString::number(n) + part; };
  while (QFile::exists(aside("")) || QFile::exists(aside("-wal"))) ++n;
  for (const QString part : {"-wal", "-shm", ""})
    if (QFile::exists(path + part) && !QFile::rename(path + part, aside(part)))
      throw std::runtime_error("the damaged database cannot be put aside");
  return aside("");
}

QString DatabaseFile::beginAnew() {
  AppDatabase::close();
  const auto readAgain = qScopeGuard([this] { emit replaced(); });  // also after a failure
  return isSound(path()) ? QString() : putAside(path());
}

void DatabaseFile::reopen() {
  AppDatabase::close();
  emit replaced();
}
