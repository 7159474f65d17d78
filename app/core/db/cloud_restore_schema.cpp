/*
 * Creates the table that keeps one restore generation, always above zero, for each scope.
 */
#include "core/db/schema_steps.h"

void migrateCloudRestoreGenerationSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_restore_state (
      scope TEXT PRIMARY KEY,
      generation INTEGER NOT NULL CHECK (generation > 0),
      observed_at TEXT NOT NULL
    ))");
}
