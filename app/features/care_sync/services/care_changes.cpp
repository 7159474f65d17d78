/*
 * Notes for an open database which care records were written, and drops the compared pages once a
 * write could make them wrong. The one object for a database is its child, found again by name,
 * and hears of writes through two signals.
 */
#include "features/care_sync/services/care_changes.h"

#include "core/db/cloud_care_schema.h"

static bool isMarked(const QByteArray& table) {
  return table == "cloud_care_tombstone" ||
         std::ranges::any_of(cloudCareTableKinds, [&](const auto& care) { return table == care.table; });
}

CareChanges& CareChanges::in(SqliteDatabase& database) {
  const auto existing = database.findChild<QObject*>("care changes", Qt::FindDirectChildrenOnly);
  return existing ? static_cast<CareChanges&>(*existing) : *new CareChanges(database);
}

CareChanges::CareChanges(SqliteDatabase& database) : QObject(&database) {
  setObjectName("care changes");
  // So that the records that are held back can be counted without reading them all.
  database.execute(
      "CREATE INDEX IF NOT EXISTS cloud_care_replica_blocked ON cloud_care_replica (scope, blocked) "
      "WHERE blocked IS NOT NULL");
  connect(&database, &SqliteDatabase::changed, this, [this](const ChangedRows& changed) {
    ++edits;
    for (const auto& [table, ids] : changed.asKeyValueRange()) {
      const bool isRecord = isMarked(table);
      if (isRecord) rows[table] += ids;
      // A write to cloud_care_state alone counts as an edit but leaves the pages valid.
      if (isRecord || (table.startsWith("cloud_care_") && table != "cloud_care_state")) forgetPages();
    }
  });
  connect(&database, &SqliteDatabase::changedElsewhere, this, [this] {
    ++edits;
    ++elsewhere;
    // Which rows were written elsewhere is not told here, so the marks alone no longer suffice.
    complete = false;
    forgetPages();
  });
}

void CareChanges::forgetPages() {
  pages.clear();
  ++forgotten;
}
