/*
 * Gives journal_media two optional texts, NULL in the rows already there.
 */
#include "core/db/schema_steps.h"

void migrateJournalPhotoSchema(SqliteDatabase& database) {
  addColumn(database, "journal_media", "source_snapshot", "TEXT");
  addColumn(database, "journal_media", "edit_recipe", "TEXT");
}
