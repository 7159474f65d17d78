/*
 * Creates the tables for cloud mode preferences and automatic publishing, then extends
 * cloud_media_task where that table exists.
 */
#include "core/db/schema_steps.h"

void migrateCloudAutoSyncSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_mode_preferences (
      scope TEXT NOT NULL,
      baby_id TEXT NOT NULL,
      remote TEXT,
      local TEXT,
      request TEXT,
      request_key TEXT,
      generation INTEGER,
      conflict TEXT,
      initial_backup TEXT,
      PRIMARY KEY (scope, baby_id)
    );
    CREATE TABLE IF NOT EXISTS cloud_auto_publish (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      draft_version INTEGER NOT NULL,
      PRIMARY KEY (scope, id)
    ))");
  if (!tableExists(database, "cloud_media_task")) return;
  // The copy depends on addColumn reporting a new column. Repeated later, it would overwrite
  // manual_pause with pauses that the user did not ask for.
  if (addColumn(database, "cloud_media_task", "manual_pause", "INTEGER NOT NULL DEFAULT 0"))
    database.run("UPDATE cloud_media_task SET manual_pause=paused");  // until now only the user paused
  addColumn(database, "cloud_media_task", "local_retained", "INTEGER NOT NULL DEFAULT 0");
}
