#pragma once
#include "core/db/sqlite_database.h"

// Marks the records that were written since they were last compared with what the cloud has. It lives as long
// as the database is open.
class CareChanges : public QObject {
 public:
  static CareChanges& in(SqliteDatabase& database);

  bool complete = false;  // else anything may have changed: before the first comparison, or elsewhere
  ChangedRows rows;       // the marked ones of the record tables, and the tombstones of deleted records

  int edits = 0;      // by anybody but a pass
  int elsewhere = 0;  // how often another process has written

  // The pages of the cloud's list that have been compared with all that is here, by their cursors. Whatever
  // is written that could make a difference, by whomever, has them forgotten.
  struct Page {
    QByteArray sum;
    std::optional<QString> next;
    int records = 0;
  };
  QHash<QString, Page> pages;
  int forgotten = 0;  // how often

  void mark(const QByteArray& table, qint64 id) { rows[table] += id; }
  void unmark(const QByteArray& table, qint64 id) { rows[table].remove(id); }

 private:
  explicit CareChanges(SqliteDatabase& database);
  void forgetPages();
};
