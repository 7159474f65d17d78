#include "core/db/schema_steps.h"

void migrateCloudImportMediaSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_import_media (
      scope TEXT NOT NULL,
      target_id TEXT NOT NULL,
      position INTEGER NOT NULL,
      task_id TEXT NOT NULL,
      snapshot TEXT NOT NULL,
      backup_path TEXT NOT NULL,
      PRIMARY KEY (scope, target_id, position),
      UNIQUE (scope, task_id)
    ))");
}

// The local entries whose copy the user has discarded: nothing copies them again by itself.
void createDiscardedImportTable(SqliteDatabase& database) {
  database.execute(
      "CREATE TABLE IF NOT EXISTS cloud_import_discarded "
      "(scope TEXT NOT NULL, source_id TEXT NOT NULL, PRIMARY KEY (scope, source_id))");
}
