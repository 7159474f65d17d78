#pragma once
#include <SQLiteCpp/Database.h>
#include <SQLiteCpp/Statement.h>
#include <SQLiteCpp/Transaction.h>

#include <QFuture>
#include <QHash>
#include <QObject>
#include <QSet>

#include "core/db/column_map.h"

using ChangedRows = QHash<QByteArray, QSet<qint64>>;  // row ids by table

// An open database file. Whoever needs it while another process writes waits some seconds; after a wait in
// vain only a moment, until something could be written.
class SqliteDatabase : public QObject {
  Q_OBJECT

 public:
  // One that is `damaged` also opens when its list of tables is broken: those before the damage can be read.
  explicit SqliteDatabase(const QString& path, bool damaged = false);
  ~SqliteDatabase() override;

  // Runs one statement, each "?" taking the next value, and gives the number of rows changed.
  template<class... Values>
  int run(const std::string& sql, const Values&... values);

  // The first column of the first row. Without a row an optional T is none.
  template<class T, class... Values>
  T read(const std::string& sql, const Values&... values);

  qint64 insert(const char* table, const ColumnMap& columns);  // gives the id of the new row
  int update(const char* table, const SqlValue& id, const ColumnMap& columns);

  void execute(const std::string& statements);  // several, without values

  void lookForForeignChanges();
  void emptyLogAtClose(bool on);  // off from the start: beside a damaged file the log would be lost

 signals:
  void changed(const ChangedRows& rows);  // once they are committed
  void changedElsewhere();                // by another process; anything may be different
  void moved();                           // the file no longer lies where it was opened

 private:
  friend class Statement;
  friend class Transaction;
  void announce();
  void checkpoint(int pages);
  bool hasMoved() const;  // another file may lie where it was opened

  // Each failure of the file is logged here.
  template<class Work>
  static auto attempt(Work work) {
    try {
      return work();
    } catch (const DatabaseError& failure) {
      qWarning("the database failed: %s (%d)", failure.what(), failure.getExtendedErrorCode());
      throw;
    }
  }

  SQLite::Database file;
  ChangedRows uncommitted;
  int foreignChanges = 0;
  QFuture<void> checkpointing;
};

// What is written while it lives is kept by commit(), or else undone at its end. It waits for other processes
// at its start: later it could only fail.
class Transaction {
 public:
  using Kind = SQLite::TransactionBehavior;
  explicit Transaction(SqliteDatabase& database, Kind kind = Kind::IMMEDIATE);
  void commit();

 private:
  SqliteDatabase& database;
  SQLite::Transaction transaction;
};

// While it lives, commits do not wait for the disk, which takes longer than all else. A power cut may undo
// the last of them: it is for what can be told again.
class QuickCommits {
 public:
  explicit QuickCommits(SqliteDatabase& database);
  ~QuickCommits();
  QuickCommits(const QuickCommits&) = delete;

 private:
  SqliteDatabase& database;
  const bool waited;
};

// A running statement, and as Columns the row at which it stands:
//
//   Statement rows(database, "SELECT * FROM session WHERE mode = ?", mode);
//   while (rows.next()) sessions += KickSession::fromMap(rows);
class Statement : public Columns {
 public:
  template<class... Values>
  Statement(SqliteDatabase& database, const std::string& sql, const Values&... values)
      : database(database),
        statement(database.attempt([&] { return SQLite::Statement(database.file, sql); })) {
    int position = 0;
    (bind(++position, values), ...);
  }
  // Begins anew with other values.
  template<class... Values>
  void restart(const Values&... values) {
    statement.reset();
    int position = 0;
    (bind(++position, values), ...);
  }

  void bind(int position, const SqlValue& value);                                                // from 1
  void bind(const char* name, const SqlValue& value) { bind(statement.getIndex(name), value); }  // ":name"

  bool next();  // goes to the next row, if there is one
  int run();    // goes to the end and gives the number of rows changed; may be bound and run again

  SqlValue value(int column) const;  // from 0
  SqlValue value(const char* column) const override;
  ColumnMap columns() const;

 private:
  friend class SqliteDatabase;
  int finish();

  SqliteDatabase& database;
  SQLite::Statement statement;
  mutable std::vector<QByteArray> names;
  mutable size_t expected = 0;  // columns are mostly read in their order
};

template<class... Values>
int SqliteDatabase::run(const std::string& sql, const Values&... values) {
  return Statement(*this, sql, values...).run();
}

template<class T, class... Values>
T SqliteDatabase::read(const std::string& sql, const Values&... values) {
  Statement row(*this, sql, values...);
  T result{};
  if (!(row.next() ? row.value(0) : SqlValue()).read(result)) throw DatabaseError("unexpected value: " + sql);
  return result;
}
