/*
 * Creates and extends the tables for syncing the journal, for the cloud workspace and for
 * recovery. Nearly all rows are keyed by scope first, so several scopes can share a file without
 * their ids colliding. The sync and workspace migrations end by installing the erasure triggers,
 * which need the tables to be there.
 */
#include "core/db/schema_steps.h"

// The primary keys set how much is kept: cloud_journal_revision holds many revisions of an entry,
// but cloud_journal_write holds one write per entry. Its idempotency_key is unique within the
// scope as well.
void migrateCloudSyncSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_sync_scope (
      scope TEXT PRIMARY KEY,
      origin TEXT NOT NULL,
      region TEXT NOT NULL,
      account_id TEXT NOT NULL,
      enabled INTEGER NOT NULL DEFAULT 0,
      allow_mother INTEGER NOT NULL DEFAULT 0,
      epoch INTEGER NOT NULL DEFAULT 0,
      cursor TEXT,
      lease_owner TEXT,
      lease_until INTEGER,
      last_success TEXT,
      last_error TEXT
    );
    CREATE TABLE IF NOT EXISTS cloud_journal (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      author_id TEXT NOT NULL,
      desired TEXT NOT NULL,
      remote TEXT,
      local_revision INTEGER NOT NULL,
      dirty INTEGER NOT NULL,
      conflict TEXT,
      blocked TEXT,
      PRIMARY KEY (scope, id)
    );
    CREATE TABLE IF NOT EXISTS cloud_journal_revision (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      revision INTEGER NOT NULL,
      snapshot TEXT NOT NULL,
      remote TEXT,
      reason TEXT NOT NULL,
      created_at TEXT NOT NULL,
      PRIMARY KEY (scope, id, revision)
    );
    CREATE TABLE IF NOT EXISTS cloud_journal_write (
      scope TEXT NOT NULL,
      entry_id TEXT NOT NULL,
      local_revision INTEGER NOT NULL,
      operation TEXT NOT NULL,
      snapshot TEXT NOT NULL,
      method TEXT NOT NULL,
      path TEXT NOT NULL,
      body TEXT NOT NULL,
      idempotency_key TEXT NOT NULL,
      PRIMARY KEY (scope, entry_id),
      UNIQUE (scope, idempotency_key)
    ))");
  // Has to come after the tables above, since guard() passes over those that do not exist.
  migrateCloudErasureSchema(database);
}

// UNIQUE (scope, target_id) beside the primary key makes cloud_import one to one: a local source
// has one target, and no two sources share it.
void migrateCloudWorkspaceSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_baby (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      snapshot TEXT NOT NULL,
      request TEXT,
      request_key TEXT,
      error TEXT,
      request_method TEXT NOT NULL DEFAULT 'POST',
      PRIMARY KEY (scope, id)
    );
    CREATE TABLE IF NOT EXISTS cloud_draft (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      snapshot TEXT NOT NULL,
      base_revision INTEGER NOT NULL,
      draft_version INTEGER NOT NULL,
      updated_at TEXT NOT NULL,
      PRIMARY KEY (scope, id)
    );
    CREATE TABLE IF NOT EXISTS cloud_import (
      scope TEXT NOT NULL,
      source_id TEXT NOT NULL,
      source_version INTEGER NOT NULL,
      target_id TEXT NOT NULL,
      baby_id TEXT NOT NULL,
      batch_id TEXT NOT NULL,
      PRIMARY KEY (scope, source_id),
      UNIQUE (scope, target_id)
    );
    CREATE TABLE IF NOT EXISTS cloud_import_batch (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      backup_path TEXT NOT NULL,
      backup_sha256 TEXT NOT NULL,
      entry_count INTEGER NOT NULL,
      created_at TEXT NOT NULL,
      PRIMARY KEY (scope, id)
    ))");
  // Repeated for cloud_draft, which did not exist when the sync migration asked for its triggers.
  migrateCloudErasureSchema(database);
}

// With scope alone as its key, cloud_recovery holds one recovery per scope, while its items and
// guards have a row for each id.
void migrateCloudRecoverySchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_recovery (
      scope TEXT PRIMARY KEY,
      request_body TEXT NOT NULL,
      request_key TEXT NOT NULL,
      manifest TEXT,
      next_offset INTEGER NOT NULL DEFAULT 0,
      catchup_cursor TEXT,
      ready INTEGER NOT NULL DEFAULT 0
    );
    CREATE TABLE IF NOT EXISTS cloud_recovery_item (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      snapshot TEXT,
      PRIMARY KEY (scope, id)
    );
    CREATE TABLE IF NOT EXISTS cloud_recovery_guard (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      PRIMARY KEY (scope, id)
    ))");
}

// One that another version has begun may be after a restore.
void addRecoveryReason(SqliteDatabase& database) {
  // The default fills the rows that are already there with 1, and also later ones that are
  // inserted without this column.
  addColumn(database, "cloud_recovery", "restored", "INTEGER NOT NULL DEFAULT 1");
}

// CREATE TABLE IF NOT EXISTS leaves an existing table as it is, so a cloud_baby made without
// request_method gets it here. Its old requests then count as POST.
void migrateCloudProfileSchema(SqliteDatabase& database) {
  addColumn(database, "cloud_baby", "request_method", "TEXT NOT NULL DEFAULT 'POST'");
}

// A pass asks again and again for the few entries to be sent, or to be looked at, among tens of thousands.
void indexUnsentJournal(SqliteDatabase& database) {
  // Both indexes are partial: with 30000 entries of which 3 are dirty, the first holds 3 rows.
  // SQLite uses one only if the query's own WHERE implies the condition of the index, so changing
  // either side alone brings back the full scan.
  database.execute(
      "CREATE INDEX IF NOT EXISTS cloud_journal_unsent ON cloud_journal (scope, id) WHERE dirty = 1;"
      "CREATE INDEX IF NOT EXISTS cloud_journal_stopped ON cloud_journal (scope) "
      "WHERE conflict IS NOT NULL OR blocked IS NOT NULL");
}
