#pragma once
#include "core/db/sqlite_database.h"

// The one database of the program, with what the user has recorded. It is opened, and brought up to date,
// when it is first asked for.
class AppDatabase {
 public:
  static SqliteDatabase& instance();
  static void close();  // the next use opens it again

  static std::unique_ptr<SqliteDatabase> open(const QString& path);  // another file, brought up to date

  static qint64 insertSession(const ColumnMap& columns);
  static bool updateSession(qint64 id, const ColumnMap& columns);  // false when it has been deleted
  static void deleteSession(qint64 id);

  static qint64 insertGrowthRecord(const ColumnMap& columns);
  static void deleteGrowthRecord(qint64 id);

  static qint64 insertMotherCareRecord(const ColumnMap& columns);
  static void deleteMotherCareRecord(qint64 id);
};
