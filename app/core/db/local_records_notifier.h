#pragma once
#include "core/db/records.h"
#include "core/state/async_notifier.h"
#include "core/time/today.h"

// Holds the records of one table for all screens. Whoever has written the table calls refresh().
template<class T>
class LocalRecordsNotifier : public AsyncNotifier<Records<T>> {
 protected:
  LocalRecordsNotifier(const char* table, Statement (*all)(), Instant T::* time)
      : records(table, all, time) {}

  Job<Records<T>> load() override {
    this->connect(&AppDatabase::instance(), &SqliteDatabase::changedElsewhere, this, &Node::invalidate,
                  Qt::UniqueConnection);
    this->watch(todayProvider);  // in another time zone the stored times are other moments
    co_return records.read();
  }

 private:
  TableRecords<T> records;
};
