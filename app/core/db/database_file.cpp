#include "core/db/database_file.h"

#include <sqlite3.h>

#include <QDir>

#include "core/db/cloud_care_schema.h"
#include "core/db/database.h"
#include "core/files/folder_lock.h"
#include "core/files/own_folders.h"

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

// What the family has recorded besides its care. The rest comes anew from the cloud.
static constexpr auto otherTables = std::to_array<const char*>(
    {"journal_identity", "journal_entry", "journal_media", "journal_attachment", "journal_draft",
     "journal_revision", "journal_outbox", "knowledge_checklist_state"});

// Without their links, care records that are in the cloud would be sent there a second time.
static bool sharesCare(SqliteDatabase& database) {
  constexpr int firstWithLinks = 20;
  if (database.read<int>("PRAGMA user_version") < firstWithLinks) return false;
  const auto isUsed = [&](const std::string& table) {
    try {
      return database.read<bool>("SELECT EXISTS (SELECT 1 FROM " + table + ")");
    } catch (const DatabaseError&) {
      return true;  // perhaps: nobody can tell any more
    }
  };
  return isUsed("cloud_sync_scope") && (isUsed("cloud_care_binding") || isUsed("cloud_care_link"));
}

static void copyRows(SqliteDatabase& from, const std::string& table, const std::string& order) {
  Statement rows(from, "SELECT * FROM " + table + " NOT INDEXED ORDER BY rowid " + order);
  std::unique_ptr<Statement> copy;
  int count = 0;
  while (rows.next()) {
    if (!copy) {
      std::string names, places;
      for (const auto& [name, value] : rows.columns()) {
        names += (count++ ? ", " : "") + name.toStdString();
        places += places.empty() ? "?" : ", ?";
      }
      copy = std::make_unique<Statement>(AppDatabase::instance(), "INSERT OR IGNORE INTO " + table + " (" +
                                                                      names + ") VALUES (" + places + ")");
    }
    for (int i = 0; i < count; ++i) copy->bind(i + 1, rows.value(i));
    copy->run();
  }
}

// A damage mostly lies in one place: the rows before it and those behind it can still be read.
static void takeOver(SqliteDatabase& damaged, const char* table) {
  for (const char* order : {"ASC", "DESC"}) {
    try {
      return copyRows(damaged, table, order);
    } catch (const DatabaseError& failure) {
      if (failure.getErrorCode() == SQLITE_ERROR) return;  // there is no such table, or it cannot be found
      if (!DatabaseFile::isDamage(std::current_exception())) throw;
    }
  }
}

static void takeOver(const QString& aside) {
  try {
    SqliteDatabase damaged(aside, true);
    Transaction transaction(AppDatabase::instance());
    for (const char* table : otherTables) takeOver(damaged, table);
    if (!sharesCare(damaged))
      for (const auto& care : cloudCareTableKinds) takeOver(damaged, care.table);
    transaction.commit();
  } catch (const DatabaseError&) {
    // It is logged: the new file begins empty.
  }
}

QString DatabaseFile::beginAnew() {
  AppDatabase::close();
  const auto readAgain = qScopeGuard([this] { emit replaced(); });  // also after a failure
  if (isSound(path())) return {};
  const QString aside = putAside(path());
  takeOver(aside);
  return aside;
}

// Not when it was only put aside.
static bool isDeleted(const QString& path) {
  const QString deleted = '/' + QFileInfo(path).fileName() + " (deleted)";
  const auto files = QDir("/proc/self/fd").entryInfoList(QDir::AllEntries | QDir::System);
  return !QFile::exists(path) &&
         std::ranges::any_of(files, [&](const auto& file) { return file.symLinkTarget().endsWith(deleted); });
}

// A file that somebody deletes has everything as long as it is open. If its log is still there, SQLite would
// write that into the new file.
static void bringBack(const QString& path) {
  makeDatabasesFolder();  // it may have gone too
  // Another window may be doing the same, and has to be waited for: its copy lacks what is recorded later.
  const FolderLock alone(applicationFolder(), LOCK_EX);
  if (!alone.held || !isDeleted(path)) return;
  const QString copy = path + ".new";
  try {
    for (const char* left : {".new", "-wal", "-shm"}) QFile::remove(path + left);
    AppDatabase::instance().run("VACUUM INTO ?", copy);
    if (QFile file(copy); file.open(QFile::ReadWrite) && fsync(file.handle()) == 0) file.rename(path);
  } catch (const DatabaseError&) {
    // It is logged: there is no room for it.
  }
}

void DatabaseFile::reopen() {
  bringBack(path());
  if (isDeleted(path())) return;  // what is open still has everything: the next return tries again
  AppDatabase::close();
  emit replaced();
}
