/*
 * Creates the table of cloud AI tasks, with an index that yields the tasks of one entry in order
 * of creation. It is one step of upgrade().
 */
#include "core/db/schema_steps.h"

// A request_key occurs once in a scope, so a second row for the same request is refused. Columns
// without NOT NULL, such as result, can stay empty.
void migrateCloudAISchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_ai_task (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      entry_id TEXT NOT NULL,
      baby_id TEXT NOT NULL,
      source_version INTEGER NOT NULL,
      draft_version INTEGER NOT NULL,
      input_hash TEXT NOT NULL,
      model TEXT NOT NULL,
      request_body TEXT,
      request_key TEXT NOT NULL,
      request_hash TEXT NOT NULL,
      original TEXT,
      candidate TEXT,
      result TEXT,
      phase TEXT NOT NULL,
      adopted_version INTEGER,
      created_at TEXT NOT NULL,
      expires_at TEXT NOT NULL,
      PRIMARY KEY (scope, id),
      UNIQUE (scope, request_key)
    );
    CREATE INDEX IF NOT EXISTS cloud_ai_entry ON cloud_ai_task (scope, entry_id, created_at))");
}
