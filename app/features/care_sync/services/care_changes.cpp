#include "features/care_sync/services/care_changes.h"

#include "core/db/cloud_care_schema.h"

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
    for (const auto& [table, kind] : cloudCareTableKinds)
      if (const auto ids = changed.constFind(table); ids != changed.cend()) rows[table] += *ids;
    if (const auto ids = changed.constFind("cloud_care_tombstone"); ids != changed.cend())
      rows["cloud_care_tombstone"] += *ids;
  });
  connect(&database, &SqliteDatabase::changedElsewhere, this, [this] {
    ++edits;
    ++elsewhere;
    complete = false;
  });
}
