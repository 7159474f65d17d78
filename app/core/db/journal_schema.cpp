/*
 * Creates the tables of the journal. Entries and media meet in journal_attachment, while revisions
 * and the outbox refer to an entry by its id and version. No foreign key joins them, so deleting a
 * row leaves the others as they are. A table that is added here is saved from a damaged file only
 * if otherTables in database_file.cpp names it too.
 */
#include "core/db/schema_steps.h"

void migrateJournalSchema(SqliteDatabase& database) {
  // Two attachments of an entry cannot share a position even for a moment: to swap 0 and 1, one of
  // them must first move to a free number. The index serves one baby's entries with deleted_at
  // NULL, latest event first. A table that exists is left alone, so a new column needs a step of
  // its own.
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS journal_identity (
      key TEXT PRIMARY KEY,
      value TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS journal_entry (
      id TEXT PRIMARY KEY,
      baby_id TEXT NOT NULL,
      author_id TEXT NOT NULL,
      space_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      body TEXT NOT NULL,
      milestone TEXT,
      event_date TEXT NOT NULL,
      event_time TEXT,
      timezone_offset_minutes INTEGER NOT NULL,
      timezone_name TEXT NOT NULL,
      visibility TEXT NOT NULL DEFAULT 'private' CHECK (visibility = 'private'),
      version INTEGER NOT NULL,
      created_at TEXT NOT NULL,
      updated_at TEXT NOT NULL,
      deleted_at TEXT,
      sync_state TEXT NOT NULL DEFAULT 'local_only'
    );
    CREATE INDEX IF NOT EXISTS journal_entry_date ON journal_entry (baby_id, deleted_at, event_date DESC);

    CREATE TABLE IF NOT EXISTS journal_media (
      id TEXT PRIMARY KEY,
      relative_path TEXT NOT NULL UNIQUE,
      kind TEXT NOT NULL,
      mime_type TEXT NOT NULL,
      byte_size INTEGER NOT NULL,
      sha256 TEXT NOT NULL,
      width INTEGER,
      height INTEGER,
      duration_ms INTEGER,
      provenance TEXT NOT NULL,
      source_media_id TEXT,
      created_at TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS journal_attachment (
      entry_id TEXT NOT NULL,
      media_id TEXT NOT NULL,
      position INTEGER NOT NULL,
      PRIMARY KEY (entry_id, media_id),
      UNIQUE (entry_id, position)
    );
    CREATE TABLE IF NOT EXISTS journal_draft (
      id TEXT PRIMARY KEY,
      snapshot TEXT NOT NULL,
      updated_at TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS journal_revision (
      entry_id TEXT NOT NULL,
      version INTEGER NOT NULL,
      snapshot TEXT NOT NULL,
      created_at TEXT NOT NULL,
      PRIMARY KEY (entry_id, version)
    );
    CREATE TABLE IF NOT EXISTS journal_outbox (
      id TEXT PRIMARY KEY,
      entry_id TEXT NOT NULL,
      version INTEGER NOT NULL,
      operation TEXT NOT NULL,
      state TEXT NOT NULL DEFAULT 'awaiting_consent',
      created_at TEXT NOT NULL,
      UNIQUE (entry_id, version)
    ))");
}
