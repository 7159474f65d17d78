#pragma once
#include <QPointer>
#include <algorithm>
#include <compare>
#include <functional>
#include <memory>

#include "core/db/database.h"

// A list of records. They are shared, so that a list of a hundred thousand is copied in no time.
template<class T>
using Records = QList<std::shared_ptr<const T>>;

// The record in a row, or none when it cannot be understood: it stays in the file and does not hide the
// others.
template<class T>
std::shared_ptr<const T> readRecord(const Columns& row, const char* table,
                                    const std::function<T(const Columns&)>& read = &T::fromMap) {
  try {
    return std::make_shared<const T>(read(row));
  } catch (const UnreadableRow& failure) {
    qWarning("a row of %s is left out: %s", table, failure.what());
    return nullptr;
  }
}

// The records of a table, in their order. The table is read whole once, and from then on only the rows that
// were written since.
template<class T>
class TableRecords : public QObject {
 public:
  using Order = std::function<std::weak_ordering(const T&, const T&)>;
  using Read = std::function<T(const Columns& row)>;

  // Newest first. `column` holds the time, or says when a record was last under way.
  TableRecords(const char* table, Instant T::* time, const char* column)
      : TableRecords(table, "TRUE", newestFirst(time), [](SqliteDatabase&) { return Read(&T::fromMap); }) {
    timeColumn = column;
  }

  // Only the rows that meet a condition. `startReading` is called once for all rows that are read together:
  // what it gives may keep a statement for what belongs to a record in other tables.
  TableRecords(const char* table, const char* condition, Order order,
               std::function<Read(SqliteDatabase&)> startReading)
      : table(table),
        query("SELECT rowid, * FROM " + std::string(table) + " NOT INDEXED WHERE (" + condition + ")"),
        order(std::move(order)),
        startReading(std::move(startReading)) {}

  Records<T> read(SqliteDatabase& database = AppDatabase::instance()) {
    readAhead(database, -1);
    if (!changed.isEmpty()) readChanged(database);
    changed.clear();
    return records;
  }

  // What the first page needs, in no time: the records since a day and in any case the last three. Once all
  // are read, it gives them all.
  Records<T> readRecent(QDate since, SqliteDatabase& database = AppDatabase::instance()) {
    if (isComplete(database)) return read(database);
    // The stored text may be in UTC, where it is another day.
    const QString day = since.addDays(-1).toString(Qt::ISODate);
    auto found = readRows({database, query + " AND " + timeColumn + " >= ?", day});
    if (found.size() < 3) found = readRows({database, query + " ORDER BY " + timeColumn + " DESC LIMIT 3"});
    std::ranges::sort(found, inOrder());
    return recordsOf(found);
  }

  // For who must not stop the window until a long table is read: reads the next rows of it, and says whether
  // there may be more.
  bool readAhead(SqliteDatabase& database, int most = 500) {
    if (isComplete(database)) return false;
    const Read readRow = startReading(database);
    Statement row(database, query + " AND rowid > ? ORDER BY rowid LIMIT ?", reached, most);
    int found = 0;
    for (; row.next(); ++found) {
      if (auto record = recordIn(row, readRow)) rows.push_back(std::move(*record));
      row.value(0).read(reached);
    }
    if (found == most) return true;
    std::ranges::sort(rows, inOrder());
    records = recordsOf(rows);
    complete = true;
    return false;
  }

  int unreadable() const { return int(unreadableRows.size()); }  // when it was last read

 private:
  struct Row {
    qint64 id;  // the table's own, also where the record has a text as its id
    std::shared_ptr<const T> record;
  };

  bool isComplete(SqliteDatabase& database) {
    if (source != &database) follow(database);
    // In another time zone the stored local times are other moments.
    if (const auto now = Instant::timeZone(); std::exchange(zone, now) != now) beginAnew();
    if (complete && changed.size() > std::max<qsizetype>(100, qsizetype(rows.size()) / 10)) beginAnew();
    return complete;
  }

  void follow(SqliteDatabase& database) {
    source = &database;
    beginAnew();
    connect(source, &SqliteDatabase::changed, this,
            [this](const ChangedRows& rows) { changed += rows.value(table); });
    connect(source, &SqliteDatabase::changedElsewhere, this, &TableRecords::beginAnew);
  }

  void beginAnew() {
    complete = false;
    reached = std::numeric_limits<qint64>::min();
    rows.clear();
    unreadableRows.clear();
    changed.clear();
  }

  std::vector<Row> readRows(Statement row) {
    std::vector<Row> found;
    const Read readRow = startReading(*source);
    while (row.next())
      if (auto record = recordIn(row, readRow)) found.push_back(std::move(*record));
    return found;
  }

  void readChanged(SqliteDatabase& database) {
    std::erase_if(rows, [this](const Row& row) { return changed.contains(row.id); });
    unreadableRows -= changed;
    std::vector<Row> written, all;
    const Read readRow = startReading(database);
    Statement row(database, query + " AND rowid = ?");
    for (const qint64 id : std::as_const(changed)) {
      row.restart(id);
      if (!row.next()) continue;  // deleted
      if (auto record = recordIn(row, readRow)) written.push_back(std::move(*record));
    }
    std::ranges::sort(written, inOrder());
    std::ranges::merge(rows, written, std::back_inserter(all), inOrder());
    rows = std::move(all);
    records = recordsOf(rows);
  }

  std::optional<Row> recordIn(const Statement& row, const Read& readRow) {
    qint64 id = 0;
    row.value(0).read(id);
    if (auto record = readRecord<T>(row, table, readRow)) return Row{id, std::move(record)};
    unreadableRows += id;
    return {};
  }

  static Records<T> recordsOf(const std::vector<Row>& rows) {
    Records<T> records;
    records.reserve(qsizetype(rows.size()));
    for (const Row& row : rows) records += row.record;
    return records;
  }

  auto inOrder() const {
    return [this](const Row& a, const Row& b) {
      const auto compared = order(*a.record, *b.record);
      return compared == 0 ? a.id < b.id : compared < 0;
    };
  }

  // By the moment, not by the stored text, which may be in local time or in UTC.
  static Order newestFirst(Instant T::* time) {
    return [time](const T& a, const T& b) -> std::weak_ordering {
      if constexpr (requires { a.createdAt; })
        if (a.*time == b.*time) return b.createdAt <=> a.createdAt;
      return b.*time <=> a.*time;
    };
  }

  const QByteArray table;
  const std::string query;
  const Order order;
  const std::function<Read(SqliteDatabase&)> startReading;
  std::string timeColumn;

  QPointer<SqliteDatabase> source;
  QByteArray zone;
  bool complete = false;
  qint64 reached = 0;  // the last row read, until it is complete
  QSet<qint64> changed, unreadableRows;
  std::vector<Row> rows;
  Records<T> records;  // of the rows
};
