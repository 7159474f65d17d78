/*
 * Runs a SQLite wrapper against a real file in a temporary folder and checks values on their way
 * in and out, the announcing of changed rows, the write-ahead log, writes by other connections and
 * the text of errors. Before each test `init` opens a fresh connection to the same file and builds
 * the `record` table anew, so no test sees another's rows. Announcements gather in `heard`, which
 * is emptied after that setup and so holds only what the running test caused.
 */
#include "core/db/sqlite_database.h"

#include <QtTest>

class SqliteDatabaseTest : public QObject {
  Q_OBJECT

  QTemporaryDir folder;
  std::unique_ptr<SqliteDatabase> database;
  QList<ChangedRows> heard;

 private slots:
  void init() {
    // The new connection is opened before the assignment closes the previous one; both have
    // happened by the time the table is dropped. The umlaut brings the encoding of paths into
    // play.
    database = std::make_unique<SqliteDatabase>(folder.filePath("ä.db"));
    database->execute(
        "DROP TABLE IF EXISTS record;"
        "CREATE TABLE record (id INTEGER PRIMARY KEY, name TEXT UNIQUE, value REAL, data BLOB)");
    connect(database.get(), &SqliteDatabase::changed, this, [this](const auto& rows) { heard += rows; });
    heard.clear();
  }

  void valuesComeBackAsTheyWere() {
    // The explicit length keeps the leading zero byte, at which the array would otherwise end.
    const QByteArray bytes("\0\xff'", 3);
    const QString text = QString::fromUtf8("宝宝 🍼'\"; --");
    // The last six digits are a fraction of a second, down to the microsecond.
    const Instant time(std::chrono::microseconds(1740789000123456), true);
    const auto id = database->insert("record", {{"name", text}, {"value", 5.0}, {"data", bytes}});
    database->run("INSERT INTO record (name) VALUES (?)", time);

    Statement rows(*database, "SELECT * FROM record WHERE name = :name");
    rows.bind(":name", text);
    QVERIFY(rows.next());
    QCOMPARE(rows.get<qint64>("id"), id);
    QCOMPARE(rows.get<double>("value"), 5.0);
    QCOMPARE(rows.get<QString>("name"), text);
    QCOMPARE(rows.get<QByteArray>("data"), bytes);
    QVERIFY(rows.columns() == ColumnMap({{"id", id}, {"name", text}, {"value", 5.0}, {"data", bytes}}));
    QVERIFY(!rows.next());

    // In this table SQLite gives a new row the highest id plus one, so `id + 1` is the row holding
    // the time. Its value was never set and is null.
    Statement other(*database, "SELECT name, value FROM record WHERE id = ?", id + 1);
    QVERIFY(other.next());
    QVERIFY(!other.get<std::optional<double>>("value"));
    QCOMPARE(other.get<Instant>("name"), time);
    QVERIFY(other.get<Instant>("name").isUtc());
    // Null is fine for an optional but an error for a plain number, and so is a column that the
    // query doesn't have.
    QVERIFY_THROWS_EXCEPTION(DatabaseError, other.get<double>("value"));
    QVERIFY_THROWS_EXCEPTION(DatabaseError, other.get<int>("name"));
    QVERIFY_THROWS_EXCEPTION(DatabaseError, other.get<int>("typo"));
  }

  void onlyCommittedRowsAreAnnounced() {
    const auto id = database->insert("record", {{"name", "a"}});
    QCOMPARE(heard, (QList<ChangedRows>{{{"record", {id}}}}));
    {
      // Leaves the scope without a commit, so the update is undone and must not be announced:
      // below, the name is still "a" and `heard` still has one entry.
      Transaction transaction(*database);
      database->update("record", id, {{"name", "b"}});
    }
    // Row 7 alone would be valid, but the second row reuses an existing id. SQLite then takes back
    // the whole statement, so row 7 is neither kept nor announced.
    QVERIFY_THROWS_EXCEPTION(DatabaseError,
                             database->run("INSERT INTO record (id, name) VALUES (7, 'c'), (?, 'd')", id));
    QCOMPARE(heard.size(), 1);
    QCOMPARE(database->read<QString>("SELECT name FROM record"), "a");
    {
      Transaction transaction(*database);
      database->update("record", id, {{"name", "b"}});
      database->run("INSERT INTO record (id, name) VALUES (8, 'x')");
      QCOMPARE(heard.size(), 1);
      transaction.commit();
    }
    // Both statements of the transaction arrive as one announcement, after the commit.
    QCOMPARE(heard.last(), (ChangedRows{{"record", {id, 8}}}));
  }

  void aLongLogGoesIntoTheFileMeanwhile() {
    const QString path = folder.filePath("log.db");
    {
      SqliteDatabase logged(path);
      logged.execute("PRAGMA journal_mode = WAL; CREATE TABLE record (data BLOB)");
      logged.insert("record", {{"data", QByteArray(8'000'000, 'x')}});
      // In WAL mode a commit goes to the log first. The file itself grows only when the log is
      // copied into it, so this waits while the event loop runs.
      QTRY_VERIFY(QFileInfo(path).size() > 8'000'000);
      logged.insert("record", {{"data", "later"}});
    }
    QCOMPARE(SqliteDatabase(path).read<int>("SELECT count(*) FROM record"), 2);
  }

  void replacedAndTruncatedRowsAreAnnouncedToo() {
    database->run("INSERT INTO record (id, name) VALUES (1, 'a'), (2, 'b')");
    // The name is unique, so row 1 is deleted to make room for row 3, and both ids count as
    // changed.
    database->run("INSERT OR REPLACE INTO record (id, name) VALUES (3, 'a')");
    QCOMPARE(heard.last(), (ChangedRows{{"record", {1, 3}}}));
    database->run("UPDATE record SET id = 4 WHERE id = 3");
    QCOMPARE(heard.last(), (ChangedRows{{"record", {3, 4}}}));
    // Without a WHERE, SQLite can empty a table in one go and doesn't call its update hook for the
    // single rows. They have to be announced all the same.
    QCOMPARE(database->run("DELETE FROM record"), 2);
    QCOMPARE(heard.last(), (ChangedRows{{"record", {2, 4}}}));
  }

  void whatAnotherProcessWroteIsNoticedOnce() {
    QSignalSpy elsewhere(database.get(), &SqliteDatabase::changedElsewhere);
    database->insert("record", {{"name", "a"}});
    database->lookForForeignChanges();
    QCOMPARE(elsewhere.size(), 0);
    // A second connection, closed again at the end of the line, plays the other process.
    SqliteDatabase(folder.filePath("ä.db")).insert("record", {{"name", "b"}});
    database->lookForForeignChanges();
    database->lookForForeignChanges();
    QCOMPARE(elsewhere.size(), 1);
  }

  void aFileThatCannotBeReadIsAChange() {
    QSignalSpy elsewhere(database.get(), &SqliteDatabase::changedElsewhere);
    QFile file(folder.filePath("ä.db"));
    QVERIFY(file.open(QFile::ReadWrite));
    // Peeking leaves the position at 0, so the write below covers just these 100 bytes, which are
    // the header of a SQLite file.
    const auto start = file.peek(100);
    file.write(QByteArray(100, 'x'));
    file.flush();
    database->lookForForeignChanges();
    QCOMPARE(elsewhere.size(), 1);
    // Becoming readable again counts as a second change, even with the same content as before.
    file.seek(0);
    file.write(start);
    file.flush();
    database->lookForForeignChanges();
    QCOMPARE(elsewhere.size(), 2);
  }

  void aFailureNamesNoValue() {
    database->insert("record", {{"name", "secret"}});
    try {
      database->insert("record", {{"name", "secret"}});
      QFAIL("inserted twice");
    } catch (const DatabaseError& error) {
      QCOMPARE(error.what(), "UNIQUE constraint failed: record.name");
    }
  }
};

QTEST_GUILESS_MAIN(SqliteDatabaseTest)
#include "sqlite_database_test.moc"
