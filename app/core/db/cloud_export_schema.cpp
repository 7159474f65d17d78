/*
 * Creates the table of export tasks, with an index that lists those of a scope from the newest, id
 * deciding between equal times.
 */
#include "core/db/schema_steps.h"

// SQLite counts nulls as distinct in UNIQUE, so many tasks without a request_key can coexist in a
// scope.
void migrateCloudExportSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_export_task (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      selection TEXT NOT NULL,
      request_body TEXT,
      request_key TEXT,
      request_hash TEXT,
      snapshot TEXT,
      cancel_requested INTEGER NOT NULL DEFAULT 0,
      cancel_key TEXT,
      cancelled INTEGER NOT NULL DEFAULT 0,
      created_at TEXT NOT NULL,
      PRIMARY KEY (scope, id),
      UNIQUE (scope, request_key)
    );
    CREATE INDEX IF NOT EXISTS cloud_export_recent ON cloud_export_task (scope, created_at DESC, id DESC))");
}
