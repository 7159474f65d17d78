#pragma once
#include "core/db/records.h"
#include "core/state/async_notifier.h"
#include "core/time/today.h"

// Holds what is read from the database, for all screens. Whoever has written calls refresh(); what another
// process wrote comes by itself.
template<class T>
class DatabaseNotifier : public AsyncNotifier<T> {
 protected:
  virtual T readDatabase() = 0;

 private:
  Job<T> load() final {
    this->connect(&AppDatabase::instance(), &SqliteDatabase::changedElsewhere, this, &Node::invalidate,
                  Qt::UniqueConnection);
    this->watch(todayProvider);  // in another time zone the stored times are other moments
    co_return readDatabase();
  }
};

// The records of one table.
template<class T>
class LocalRecordsNotifier : public DatabaseNotifier<Records<T>> {
 protected:
  LocalRecordsNotifier(const char* table, Instant T::* time) : records(table, time) {}

 private:
  Records<T> readDatabase() final { return records.read(); }

  TableRecords<T> records;
};
