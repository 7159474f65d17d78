#pragma once
#include <QTimer>

#include "core/db/database_file.h"
#include "core/db/records.h"
#include "core/state/async_notifier.h"
#include "core/time/today.h"

// Holds what is read from some tables, for all screens. It is read again when they change, whoever has
// written.
template<class T>
class DatabaseNotifier : public AsyncNotifier<T> {
 protected:
  explicit DatabaseNotifier(QByteArrayList tables) : tables(std::move(tables)) {}
  virtual T readDatabase() = 0;
  // Reads a part of what that would take long for, and says whether there may be more.
  virtual bool readAhead() { return false; }
  virtual bool concerns(const ChangedRows& rows) {
    return std::ranges::any_of(tables, [&](const auto& table) { return rows.contains(table); });
  }

 private:
  Job<T> load() final {
    this->connect(&DatabaseFile::instance(), &DatabaseFile::replaced, this, &Node::invalidate,
                  Qt::UniqueConnection);
    auto& database = AppDatabase::instance();
    this->connect(&database, &SqliteDatabase::changed, this, &DatabaseNotifier::follow, Qt::UniqueConnection);
    this->connect(&database, &SqliteDatabase::changedElsewhere, this, &Node::invalidate,
                  Qt::UniqueConnection);
    this->watch(todayProvider);  // in another time zone the stored times are other moments
    while (readAhead()) {
      Completer<bool> turn;  // of the event loop
      QTimer::singleShot(0, this, [turn]() mutable { turn.complete(true); });
      co_await turn.job();
    }
    co_return readDatabase();
  }

  void follow(const ChangedRows& rows) {
    if (concerns(rows)) this->invalidate();
  }

  const QByteArrayList tables;
};

// The records of one table.
template<class T>
class LocalRecordsNotifier : public DatabaseNotifier<Records<T>> {
 protected:
  LocalRecordsNotifier(const char* table, Instant T::* time)
      : DatabaseNotifier<Records<T>>({table}), records(table, time) {}

 private:
  Records<T> readDatabase() final { return records.read(); }

  TableRecords<T> records;
};
