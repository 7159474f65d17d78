/*
 * Looks into SQLite's own catalogue before a schema step adds a table or column.
 */
#include "core/db/schema_steps.h"

bool tableExists(SqliteDatabase& database, const char* table) {
  return database.read<bool>("SELECT count(*) FROM sqlite_master WHERE type = 'table' AND name = ?", table);
}

bool addColumn(SqliteDatabase& database, const char* table, const char* column, const char* type) {
  if (database.read<bool>("SELECT count(*) FROM pragma_table_info(?) WHERE name = ?", table, column))
    return false;
  // A placeholder cannot stand for a name, so these come from code, unquoted.
  database.execute(std::string("ALTER TABLE ") + table + " ADD COLUMN " + column + " " + type);
  return true;
}
