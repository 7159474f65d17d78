#include "core/db/sqlite_database.h"

#define SQLITE_ENABLE_PREUPDATE_HOOK
#include <sqlite3.h>

#include <QDeadlineTimer>
#include <QFile>
#include <QThread>
#include <QtConcurrentRun>

#include "core/json/json.h"

using namespace std::chrono_literals;

// One for all connections of a thread: a file that cannot even be opened is tried with a new one each time.
static thread_local bool waitedInVain = false;

static int waitForOthers(void*, int round) {
  static thread_local QDeadlineTimer deadline;
  if (round == 0) deadline = QDeadlineTimer(waitedInVain ? 100ms : 5s);
  waitedInVain |= deadline.hasExpired();
  if (deadline.hasExpired()) return 0;
  QThread::msleep(std::min(round + 1, 25));
  return 1;
}

SqliteDatabase::SqliteDatabase(const QString& path, bool damaged)
    : file(attempt([&] {
        return SQLite::Database(QFile::encodeName(path).toStdString(),
                                SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE);
      })) {
  sqlite3_busy_handler(file.getHandle(), waitForOthers, nullptr);
  emptyLogAtClose(false);
  if (damaged) {
    sqlite3_db_config(file.getHandle(), SQLITE_DBCONFIG_WRITABLE_SCHEMA, 1, nullptr);
    file.tryExec("SELECT 1 FROM sqlite_master");  // fails, and from then on what was found counts
  }
  execute("PRAGMA synchronous = FULL");
  // The plain update hook keeps silent about rows that give way to others, and about a table that is emptied.
  const auto collect = [](void* self, sqlite3*, int operation, const char*, const char* table,
                          sqlite3_int64 before, sqlite3_int64 after) {
    auto& ids = static_cast<SqliteDatabase*>(self)->uncommitted[table];
    if (operation != SQLITE_INSERT) ids += before;
    if (operation != SQLITE_DELETE) ids += after;
  };
  sqlite3_preupdate_hook(file.getHandle(), collect, this);
  const auto forget = [](void* self) { static_cast<SqliteDatabase*>(self)->uncommitted.clear(); };
  sqlite3_rollback_hook(file.getHandle(), forget, this);
  const auto logged = [](void* self, sqlite3*, const char*, int pages) {
    static_cast<SqliteDatabase*>(self)->checkpoint(pages);
    return SQLITE_OK;
  };
  sqlite3_wal_hook(file.getHandle(), logged, this);
  foreignChanges = read<int>("PRAGMA data_version");
}

SqliteDatabase::~SqliteDatabase() { checkpointing.waitForFinished(); }

// What the write-ahead log has grown to goes into the file, which waits for the disk: SQLite would do that in
// the middle of a commit, and stop the window. While much is written without a pause the log cannot begin
// anew, so at some point it is done here all the same; most of it is in the file by then.
void SqliteDatabase::checkpoint(int pages) {
  constexpr int many = 1000, tooMany = 8'000;
  if (pages >= tooMany)
    sqlite3_wal_checkpoint_v2(file.getHandle(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
  else if (pages >= many && !checkpointing.isRunning() && !hasMoved())  // it is opened by its name
    checkpointing = QtConcurrent::run([path = file.getFilename()] {
      try {
        SQLite::Database beside(path, SQLite::OPEN_READWRITE);
        beside.exec("PRAGMA wal_checkpoint(PASSIVE)");
      } catch (const SQLite::Exception&) {
        // A later commit tries again.
      }
    });
}

static std::string quoted(QByteArray name) { return '"' + name.replace('"', "\"\"").toStdString() + '"'; }

qint64 SqliteDatabase::insert(const char* table, const ColumnMap& columns) {
  std::string names, places;
  for (const auto& [name, value] : columns) {
    names += (names.empty() ? "" : ", ") + quoted(name);
    places += places.empty() ? "?" : ", ?";
  }
  Statement statement(*this, "INSERT INTO " + quoted(table) + " (" + names + ") VALUES (" + places + ")");
  int position = 0;
  for (const auto& [name, value] : columns) statement.bind(++position, value);
  statement.finish();
  const qint64 id = file.getLastInsertRowid();  // before a listener inserts something else
  announce();
  return id;
}

int SqliteDatabase::update(const char* table, const SqlValue& id, const ColumnMap& columns) {
  std::string changes;
  for (const auto& [name, value] : columns) changes += (changes.empty() ? "" : ", ") + quoted(name) + " = ?";
  Statement statement(*this, "UPDATE " + quoted(table) + " SET " + changes + " WHERE id = ?");
  int position = 0;
  for (const auto& [name, value] : columns) statement.bind(++position, value);
  statement.bind(++position, id);
  return statement.run();
}

void SqliteDatabase::execute(const std::string& statements) {
  attempt([&] { file.exec(statements); });
  announce();
}

void SqliteDatabase::emptyLogAtClose(bool on) {
  sqlite3_db_config(file.getHandle(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, int(!on), nullptr);
}

bool SqliteDatabase::hasMoved() const {
  int moved = 0;
  sqlite3_file_control(file.getHandle(), "main", SQLITE_FCNTL_HAS_MOVED, &moved);
  return moved;
}

void SqliteDatabase::lookForForeignChanges() {
  if (hasMoved()) return emit moved();
  int now = -1;  // a file that cannot be read has changed too: whoever reads it again can say so
  try {
    now = read<int>("PRAGMA data_version");
  } catch (const DatabaseError&) {
  }
  if (std::exchange(foreignChanges, now) != now) emit changedElsewhere();
}

void SqliteDatabase::announce() {
  const bool committed = sqlite3_get_autocommit(file.getHandle());
  if (!committed || uncommitted.isEmpty()) return;
  waitedInVain = false;
  emit changed(std::exchange(uncommitted, {}));
}

Transaction::Transaction(SqliteDatabase& database, Kind kind)
    : database(database),
      transaction(database.attempt([&] { return SQLite::Transaction(database.file, kind); })) {}

void Transaction::commit() {
  database.attempt([&] { transaction.commit(); });
  database.announce();
}

QuickCommits::QuickCommits(SqliteDatabase& database)
    : database(database), waited(database.read<int>("PRAGMA synchronous") == 2) {
  if (waited) database.execute("PRAGMA synchronous = NORMAL");
}
QuickCommits::~QuickCommits() {
  if (waited) database.execute("PRAGMA synchronous = FULL");
}

void Statement::bind(int position, const SqlValue& value) {
  if (const auto* number = std::get_if<qint64>(&value.held))
    statement.bind(position, static_cast<int64_t>(*number));
  else if (const auto* real = std::get_if<double>(&value.held))
    statement.bind(position, *real);
  else if (const auto* text = std::get_if<QString>(&value.held))
    statement.bind(position, text->toStdString());
  else if (const auto* bytes = std::get_if<QByteArray>(&value.held))
    statement.bind(position, bytes->constData(), static_cast<int>(bytes->size()));
  else
    statement.bind(position);
}

bool Statement::next() {
  expected = 0;
  const bool found = database.attempt([&] { return statement.executeStep(); });
  if (!found) database.announce();
  return found;
}

int Statement::run() {
  const int changes = finish();
  database.announce();
  return changes;
}

int Statement::finish() {
  database.attempt([&] {
    while (statement.executeStep()) continue;
  });
  const int changes = statement.getChanges();
  statement.reset();
  return changes;
}

SqlValue Statement::value(int column) const {
  const auto cell = statement.getColumn(column);
  switch (cell.getType()) {
    case SQLITE_INTEGER:
      return static_cast<qint64>(cell.getInt64());
    case SQLITE_FLOAT:
      return cell.getDouble();
    case SQLITE_TEXT:
      return textFromUtf8({cell.getText(), cell.getBytes()});
    case SQLITE_BLOB:
      return QByteArray(static_cast<const char*>(cell.getBlob()), cell.getBytes());
    default:
      return {};
  }
}

SqlValue Statement::value(const char* column) const {
  if (names.empty())
    for (int i = 0; i < statement.getColumnCount(); ++i) names.emplace_back(statement.getColumnName(i));
  for (size_t tried = 0; tried < names.size(); ++tried, ++expected) {
    const size_t i = expected % names.size();
    if (names[i] != column) continue;
    expected = i + 1;
    return value(static_cast<int>(i));
  }
  throw DatabaseError(std::string("no column ") + column);
}

ColumnMap Statement::columns() const {
  ColumnMap map;
  for (int i = 0; i < statement.getColumnCount(); ++i) map.set(statement.getColumnName(i), value(i));
  return map;
}
