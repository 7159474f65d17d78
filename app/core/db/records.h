#pragma once
#include <QPointer>
#include <QTimeZone>
#include <algorithm>
#include <memory>

#include "core/db/database.h"

// A list of records. They are shared, so that a list of a hundred thousand is copied in no time.
template<class T>
using Records = QList<std::shared_ptr<const T>>;

// The record in a row, or none when it cannot be understood: it stays in the file and does not hide the
// others.
template<class T>
std::shared_ptr<const T> readRecord(const Columns& row, const char* table) {
  try {
    return std::make_shared<const T>(T::fromMap(row));
  } catch (const UnreadableRow& failure) {
    qWarning("a row of %s is left out: %s", table, failure.what());
    return nullptr;
  }
}

// The records of a table, newest first. The table is read whole once, and from then on only the rows that
// were written since.
template<class T>
class TableRecords : public QObject {
 public:
  TableRecords(const char* table, Instant T::* time) : table(table), time(time) {}

  Records<T> read() {
    auto& database = AppDatabase::instance();
    if (source != &database) follow(database);
    // In another time zone the stored local times are other moments.
    if (const auto now = QTimeZone::systemTimeZoneId(); std::exchange(zone, now) != now) complete = false;
    if (!complete || changed.size() > 100)
      readAll(database);
    else if (!changed.isEmpty())
      readChanged(database);
    complete = true;
    changed.clear();
    return records;
  }

 private:
  using Record = std::shared_ptr<const T>;

  void follow(SqliteDatabase& database) {
    source = &database;
    complete = false;
    connect(source, &SqliteDatabase::changed, this,
            [this](const ChangedRows& rows) { changed += rows.value(table); });
    connect(source, &SqliteDatabase::changedElsewhere, this, [this] { complete = false; });
  }

  void readAll(SqliteDatabase& database) {
    Records<T> next;
    Statement rows(database, "SELECT * FROM " + table.toStdString());
    while (rows.next())
      if (auto record = readRecord<T>(rows, table)) next += std::move(record);
    std::ranges::sort(next, newestFirst());
    records = next;
  }

  void readChanged(SqliteDatabase& database) {
    Records<T> next;
    next.reserve(records.size() + changed.size());
    for (const auto& record : std::as_const(records))
      if (!changed.contains(idOf(record))) next += record;
    for (const qint64 id : std::as_const(changed)) {
      Statement row(database, "SELECT * FROM " + table.toStdString() + " WHERE id = ?", id);
      const auto record = row.next() ? readRecord<T>(row, table) : nullptr;  // or it was deleted
      if (record) next.insert(std::ranges::upper_bound(std::as_const(next), record, newestFirst()), record);
    }
    records = next;
  }

  static qint64 idOf(const Record& record) { return *std::optional<qint64>(record->id); }

  // By the moment, not by the stored text, which may be in local time or in UTC.
  auto newestFirst() const {
    return [time = time](const Record& a, const Record& b) {
      if ((*a).*time != (*b).*time) return (*a).*time > (*b).*time;
      if constexpr (requires { a->createdAt; })
        if (a->createdAt != b->createdAt) return a->createdAt > b->createdAt;
      return idOf(a) < idOf(b);
    };
  }

  const QByteArray table;
  Instant T::* const time;

  QPointer<SqliteDatabase> source;
  QByteArray zone;
  bool complete = false;
  QSet<qint64> changed;
  Records<T> records;
};
