#include "core/db/schema_steps.h"

void migrateCloudUploadSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_media_task (
      installation TEXT NOT NULL,
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      baby_id TEXT NOT NULL,
      entry_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      mime_type TEXT NOT NULL,
      preparation TEXT NOT NULL,
      input TEXT,
      create_key TEXT NOT NULL,
      complete_key TEXT NOT NULL,
      process_key TEXT NOT NULL,
      cancel_key TEXT NOT NULL,
      phase TEXT NOT NULL DEFAULT 'staging',
      paused INTEGER NOT NULL DEFAULT 0,
      cancel_requested INTEGER NOT NULL DEFAULT 0,
      generation INTEGER NOT NULL DEFAULT 0,
      retry_processing INTEGER NOT NULL DEFAULT 0,
      started INTEGER NOT NULL DEFAULT 0,
      received_bytes INTEGER NOT NULL DEFAULT 0,
      error TEXT,
      lease_owner TEXT,
      lease_until INTEGER,
      created_at TEXT NOT NULL,
      PRIMARY KEY (installation, scope, id)
    );
    CREATE INDEX IF NOT EXISTS cloud_media_task_entry
      ON cloud_media_task (installation, scope, entry_id, created_at))");
}

// Each step of an upload looks for its row, and each draft for its uploads, whichever installation has
// prepared them. With `scope` in front SQLite would also take these for questions about all rows, and be far
// slower.
void indexUploads(SqliteDatabase& database) {
  database.execute(
      "CREATE INDEX IF NOT EXISTS cloud_media_task_id ON cloud_media_task (id);"
      "CREATE INDEX IF NOT EXISTS cloud_media_task_draft ON cloud_media_task (entry_id)");
}

void migrateCloudUploadEditingSchema(SqliteDatabase& database) {
  addColumn(database, "cloud_media_task", "replaces_id", "TEXT");
}
