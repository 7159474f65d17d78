/*
 * Creates the tables that tie local care records to cloud records, and the triggers that mark such
 * a tie when its local row is deleted. upgrade() runs the tables as a numbered step and the
 * triggers after all steps, so cloud_care_replica exists before a trigger can need it.
 */
#include "core/db/cloud_care_schema.h"

#include "core/db/schema_steps.h"

// The CHECK on its primary key limits cloud_care_binding to one row. UNIQUE (source_table,
// source_id) leaves out the scope: a local row can belong to one replica in one scope, and a
// second is refused.
void migrateCloudCareScopedSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_care_binding (
      id INTEGER PRIMARY KEY CHECK (id = 1),
      scope TEXT NOT NULL,
      baby_id TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS cloud_care_state (
      scope TEXT PRIMARY KEY,
      restore_generation INTEGER,
      lease_owner TEXT,
      lease_until INTEGER
    );
    CREATE TABLE IF NOT EXISTS cloud_care_replica (
      scope TEXT NOT NULL,
      cloud_id TEXT NOT NULL,
      baby_id TEXT NOT NULL,
      source_table TEXT NOT NULL,
      source_id INTEGER NOT NULL,
      kind TEXT NOT NULL,
      cloud_version INTEGER NOT NULL DEFAULT 0,
      payload_hash TEXT NOT NULL DEFAULT '',
      remote_snapshot TEXT,
      deleted INTEGER NOT NULL DEFAULT 0,
      blocked TEXT,
      PRIMARY KEY (scope, cloud_id),
      UNIQUE (source_table, source_id)
    );
    CREATE TABLE IF NOT EXISTS cloud_care_write (
      scope TEXT NOT NULL,
      cloud_id TEXT NOT NULL,
      body TEXT NOT NULL,
      request_key TEXT NOT NULL,
      source_hash TEXT NOT NULL,
      PRIMARY KEY (scope, cloud_id)
    );
    CREATE TABLE IF NOT EXISTS cloud_care_conflict_v2 (
      scope TEXT NOT NULL,
      cloud_id TEXT NOT NULL,
      reason TEXT NOT NULL,
      remote_snapshot TEXT NOT NULL,
      local_hash TEXT,
      detected_at TEXT NOT NULL,
      PRIMARY KEY (scope, cloud_id)
    );
    CREATE TABLE IF NOT EXISTS cloud_care_remote_guard (
      scope TEXT NOT NULL,
      cloud_id TEXT NOT NULL,
      PRIMARY KEY (scope, cloud_id)
    ))");
}

void followCareDeletions(SqliteDatabase& database) {
  for (const auto& [name, kind] : cloudCareTableKinds) {
    // CREATE TRIGGER fails on a table that does not exist, and that would end the whole upgrade.
    if (!tableExists(database, name)) continue;
    const std::string table = name;
    // Deleting row 7 of session sets deleted=1 where source_table is 'session' and source_id is 7.
    // A row without a replica changes nothing there.
    database.execute("CREATE TRIGGER IF NOT EXISTS " + table + "_cloud_care_delete AFTER DELETE ON " + table +
                     " BEGIN UPDATE cloud_care_replica SET deleted=1 WHERE source_table='" + table +
                     "' AND source_id=OLD.id; END");
  }
}
