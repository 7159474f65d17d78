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
 public:
  const QByteArrayList tables;

 protected:
  explicit DatabaseNotifier(QByteArrayList tables) : tables(std::move(tables)) {
    eventLoop.setSingleShot(true);  // else it would turn for ever
  }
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
    while (readAhead()) co_await nextTurn();
    co_return readDatabase();
  }

  Job<bool> nextTurn() {  // of the event loop
    Completer<bool> turn;
    const auto come = [turn]() mutable { turn.complete(true); };
    this->connect(&eventLoop, &QTimer::timeout, this, come, Qt::SingleShotConnection);
    eventLoop.start(0);
    return turn.job();
  }

  void follow(const ChangedRows& rows) {
    if (concerns(rows)) this->invalidate();
  }

  QTimer eventLoop;
};

// Everything of a kind that was ever recorded. Ten years of it are read bit by bit, and meanwhile `loading`.
// What the first page shows comes from a RecentRecordsNotifier, and read() waits for nothing.
template<class T>
class AllRecordsNotifier : public DatabaseNotifier<T> {
 public:
  virtual T readRecent(QDate since) = 0;

  AsyncValue<T> now() override {
    const auto value = this->value();
    if (!value.loading) return value;
    try {
      this->setData(this->readDatabase());
    } catch (const DatabaseError&) {
      // The load that is under way will say so.
    }
    return this->current;
  }

 protected:
  using DatabaseNotifier<T>::DatabaseNotifier;
};

// Of the same records those that were made of late: all of the last two weeks, and the last of each table
// however old they are. They are there at once, and soon after them the others are read.
template<class T>
class RecentRecordsNotifier : public DatabaseNotifier<T> {
 public:
  explicit RecentRecordsNotifier(AllRecordsNotifier<T>& all) : DatabaseNotifier<T>(all.tables), all(all) {
    this->connect(&pause, &Timer::timeout, &all, [&all] { all.update(); });
  }

 private:
  T readDatabase() override {
    T recent = all.readRecent(read(todayProvider).addDays(-14));
    pause.once(std::chrono::milliseconds(500));  // the window comes first
    return recent;
  }

  AllRecordsNotifier<T>& all;
  Timer pause;
};

template<class T>
class RecentRecordsProvider : public Provider<RecentRecordsNotifier<T>> {
 public:
  template<class H>
  explicit RecentRecordsProvider(const Provider<H>& all)
      : Provider<RecentRecordsNotifier<T>>(
            [&all] { return std::make_unique<RecentRecordsNotifier<T>>(holderOf(all)); }) {}
};

// The records of one table.
template<class T>
class LocalRecordsNotifier : public AllRecordsNotifier<Records<T>> {
 public:
  Records<T> readRecent(QDate since) final { return records.readRecent(since); }

 protected:
  LocalRecordsNotifier(const char* table, Instant T::* time, const char* column)
      : AllRecordsNotifier<Records<T>>({table}), records(table, time, column) {}

 private:
  Records<T> readDatabase() final { return records.read(); }
  bool readAhead() final { return records.readAhead(AppDatabase::instance()); }

  TableRecords<T> records;
};
