/*
 * Creates the list of erased entries and the triggers that keep them from coming back. The sync
 * and workspace migrations call it too, because each of them creates tables that need these
 * triggers; IF NOT EXISTS makes the repetition harmless.
 */
#include "core/db/schema_steps.h"

// An entry that was erased for good can never be written again: each write fails with "record_erased".
static void guard(SqliteDatabase& database, const std::string& table, const std::string& entryId) {
  // When the sync migration of a new file calls this, cloud_draft does not exist yet; the call
  // from the workspace migration catches up on it.
  if (!tableExists(database, table.c_str())) return;
  for (const std::string operation : {"INSERT", "UPDATE"})
    database.execute(
        "CREATE TRIGGER IF NOT EXISTS " + table + "_erased_" + operation + "\nBEFORE " + operation + " ON " +
        table + " WHEN EXISTS(SELECT 1 FROM cloud_journal_erasure e WHERE e.scope=NEW.scope AND e.id=NEW." +
        entryId + ") BEGIN SELECT RAISE(ABORT,'record_erased'); END");
}

void migrateCloudErasureSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_journal_erasure (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      observed_at TEXT NOT NULL,
      PRIMARY KEY (scope, id)
    );
    CREATE TABLE IF NOT EXISTS cloud_recovery_erasure_check (
      scope TEXT NOT NULL,
      id TEXT NOT NULL,
      PRIMARY KEY (scope, id)
    ))");
  guard(database, "cloud_journal", "id");
  guard(database, "cloud_journal_revision", "id");
  // Here the entry stands in entry_id, not in id.
  guard(database, "cloud_journal_write", "entry_id");
  guard(database, "cloud_draft", "id");
}
