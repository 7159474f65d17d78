/*
 * Creates the tables for community drafts: one draft per scope, its media, and the bytes of the
 * media cut into numbered chunks.
 */
#include "core/db/schema_steps.h"

// No foreign key ties the three tables, so deleting a draft leaves its media and chunks unless
// they are deleted as well. UNIQUE (scope, position) refuses two media in one place, even for a
// moment while they are being reordered.
void migrateCommunityDraftSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS community_draft (
      scope TEXT PRIMARY KEY,
      revision INTEGER NOT NULL,
      body TEXT NOT NULL,
      publication TEXT,
      restore_generation INTEGER,
      updated_at TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS community_draft_media (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      position INTEGER NOT NULL,
      video INTEGER NOT NULL,
      bytes INTEGER NOT NULL,
      checksum TEXT NOT NULL,
      attachment TEXT,
      PRIMARY KEY (scope, id),
      UNIQUE (scope, position)
    );
    CREATE TABLE IF NOT EXISTS community_draft_chunk (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      chunk_index INTEGER NOT NULL,
      data BLOB NOT NULL,
      PRIMARY KEY (scope, id, chunk_index)
    ))");
}
