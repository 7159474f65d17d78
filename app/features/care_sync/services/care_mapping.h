#pragma once
#include "core/db/sqlite_database.h"
#include "core/time/zone_history.h"
#include "features/care_sync/models/care_content.h"

// How a row of the record tables and a record in the cloud say the same.
class CareMapping {
 public:
  CareMapping(SqliteDatabase& database, const QString& scope) : database(database), scope(scope) {}

  static const char* tableOf(const QString& kind);  // "invalid_care_record"
  static const char* kindOf(const QByteArray& table);

  // Not everything in a cloud record has a column here, and some columns cannot be empty. So what is still as
  // `taken` has brought it is said in that record's own words. A row that cannot be understood gives a
  // content that is not valid.
  CareContent contentOf(const QByteArray& table, const Columns& row,
                        const CloudCareRecord* taken = nullptr) const;

  ColumnMap columnsOf(const CloudCareRecord& record) const;  // "invalid_care_record"

 private:
  CareContent combined(const QByteArray& table, const Columns& row, const CloudCareRecord* taken) const;
  CareContent plainContent(const QByteArray& table, const Columns& row, const CloudCareRecord* taken) const;

  SqliteDatabase& database;
  const QString scope;
  const ZoneHistory zones = ZoneHistory::ofThisMachine();
};
