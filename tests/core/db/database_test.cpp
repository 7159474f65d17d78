/*
 * Tries AppDatabase on real files: upgrades from old versions, several processes at once, killed
 * writers, and files that are deleted, damaged or put aside. The old files are made once, by
 * starting from a stored schema of version 28 and taking away, step by step, what each version
 * brought. Tests then place a copy of one of them, or let AppDatabase create a new file, and look
 * at the result through AppDatabase or a connection of their own. Where a second process is
 * needed, the program starts itself again with an argument that main() handles before any test
 * runs.
 */
#include "core/db/database.h"

#include <QtTest>
#include <thread>

#include "core/db/database_file.h"
#include "core/files/folder_lock.h"
#include "core/files/own_folders.h"
#include "core/runtime/app_lifecycle.h"
#include "support/test_app.h"

// What each version brought: tables, and columns of older tables.
struct Version {
  int number;
  // A name with a dot is a column, as in "session.mode"; one without is a whole table. takeAway()
  // tells them apart by that dot.
  QStringList brought;
};
// The order matters: from the newest down, without gaps, because makeOldFiles() derives each file
// from the one made just before it.
static const Version history[] = {
    {28, {"knowledge_cache_meta", "knowledge_article_cache", "knowledge_checklist_state"}},
    {27, {"community_draft", "community_draft_media", "community_draft_chunk"}},
    {26,
     {"cloud_mode_preferences", "cloud_auto_publish", "cloud_media_task.manual_pause",
      "cloud_media_task.local_retained"}},
    {25, {"cloud_import_media"}},
    {24,
     {"cloud_care_binding", "cloud_care_state", "cloud_care_replica", "cloud_care_write",
      "cloud_care_conflict_v2", "cloud_care_remote_guard"}},
    {23, {"cloud_restore_state"}},
    {22, {"cloud_care_conflict"}},
    {21, {"cloud_care_tombstone"}},
    {20, {"cloud_care_link"}},
    {19, {"cloud_journal_erasure", "cloud_recovery_erasure_check"}},
    {18, {"cloud_export_task"}},
    {17, {"journal_media.source_snapshot", "journal_media.edit_recipe"}},
    {16, {"cloud_ai_task"}},
    {15, {"cloud_media_task.replaces_id"}},
    {14, {"cloud_media_task"}},
    {13, {"cloud_baby.request_method"}},
    {12, {"cloud_recovery", "cloud_recovery_item", "cloud_recovery_guard"}},
    {11, {"cloud_baby", "cloud_draft", "cloud_import", "cloud_import_batch"}},
    {10, {"cloud_sync_scope", "cloud_journal", "cloud_journal_revision", "cloud_journal_write"}},
    {9,
     {"journal_identity", "journal_entry", "journal_media", "journal_attachment", "journal_draft",
      "journal_revision", "journal_outbox"}},
    {8,
     {"baby_diaper_record.stool_texture", "baby_diaper_record.stool_amount", "baby_sleep_record",
      "baby_measurement_record", "baby_daily_record", "baby_supplement_plan"}},
    {7, {"baby_sleep_check_record"}},
    {6, {"mother_care_record"}},
    {5, {"baby_feeding_record", "baby_diaper_record"}},
    {4, {"fetal_growth_record"}},
    {3, {"session.target_reached_at", "session.kick_strength"}},
    {2, {"session.hiccup_count", "session.mode"}},
};

static QString databasePath() { return databasesFolder() + "/nestwell.db"; }

// The user, to the window.
static void comeBack() {
  // Leaving first makes the second call a real change to the foreground. The events are then
  // processed, so that queued work is done before the test looks.
  AppLifecycle::instance().setForeground(false);
  AppLifecycle::instance().setForeground(true);
  QCoreApplication::processEvents();
}

// SQLite's own tables, such as sqlite_sequence, are left out. The names are collected in full
// before a caller writes to the tables.
static QByteArrayList tablesOf(SqliteDatabase& database) {
  QByteArrayList tables;
  Statement rows(database,
                 "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
  while (rows.next()) tables += rows.get<QString>("name").toUtf8();
  return tables;
}

// One row in each table, with something in every column.
static void fill(SqliteDatabase& database) {
  for (const auto& table : tablesOf(database)) {
    ColumnMap row;
    // Text and real columns with a default are skipped and keep it, which the later check of
    // session.mode for "ten" relies on. Integer columns are set even when they have a default, so
    // a lost value is not hidden by it.
    Statement columns(database,
                      "SELECT cid, name, type FROM pragma_table_info(?) WHERE dflt_value IS NULL "
                      "OR type = 'INTEGER'",
                      QString(table));
    while (columns.next()) {
      const auto type = columns.get<QString>("type");
      // The number differs from column to column, so values that change places are noticed: the
      // column with cid 2 of session gets "session 宝宝 12".
      const auto text = QString("%1 宝宝 %2").arg(QString(table)).arg(10 + columns.get<int>("cid"));
      row.set(columns.get<QString>("name").toUtf8(), type == "INTEGER" ? SqlValue(1)
                                                     : type == "REAL"  ? SqlValue(1.5)
                                                                       : SqlValue(text));
    }
    database.insert(table, row);
  }
}

static void takeAway(SqliteDatabase& database, const QString& thing) {
  const auto parts = thing.split('.');
  if (parts.size() == 2) {
    database.run(QString("ALTER TABLE %1 DROP COLUMN %2").arg(parts[0], parts[1]).toStdString());
    return;
  }
  // Dropping a table removes just the triggers that belong to it. Those of other tables that
  // mention it would stay and fail later, so they go first. Their names are collected before the
  // first DROP, so the schema does not change under a running query.
  QStringList triggers;
  // The pattern also finds longer names: cloud_care_conflict matches cloud_care_conflict_v2 too.
  // That does no harm, since the newer table is already gone when the older one's turn comes.
  Statement rows(database, "SELECT name FROM sqlite_master WHERE type = 'trigger' AND sql LIKE ?",
                 "%" + thing + "%");
  while (rows.next()) triggers += rows.get<QString>("name");
  for (const auto& trigger : triggers) database.run("DROP TRIGGER " + trigger.toStdString());
  database.run("DROP TABLE " + thing.toStdString());
}

// Files as each version left them.
static void makeOldFiles(const QDir& folder) {
  // Opens the file of that version, or creates it, and commits the change together with the
  // version number.
  const auto make = [&](int version, const std::function<void(SqliteDatabase&)>& change) {
    SqliteDatabase database(folder.filePath(QString::number(version)));
    Transaction transaction(database);
    change(database);
    database.execute("PRAGMA user_version = " + std::to_string(version));
    transaction.commit();
  };
  // This is the one file built from SQL. It is filled before the steps back begin, so the older
  // files inherit rows in the tables they keep.
  make(28, [](SqliteDatabase& database) {
    QFile tables(testsFolder() + "/core/db/version_28.sql");
    if (!tables.open(QFile::ReadOnly)) qFatal("version_28.sql is missing");
    database.execute(tables.readAll().toStdString());
    fill(database);
  });
  for (const auto& [number, brought] : history) {
    // The copy comes first, so the newer file stays as it is. For 28, the file "28" is copied to
    // "27", loses the three knowledge tables and is marked 27; the last round leaves the file "1".
    QFile::copy(folder.filePath(QString::number(number)), folder.filePath(QString::number(number - 1)));
    make(number - 1, [&](SqliteDatabase& database) {
      for (const auto& thing : brought) takeAway(database, thing);
    });
  }
}

// Takes the first row of each table. An empty table gets no entry, which the test of the damaged
// file uses to find what was lost.
static QHash<QByteArray, ColumnMap> rowsOf(SqliteDatabase& database) {
  QHash<QByteArray, ColumnMap> rows;
  for (const auto& table : tablesOf(database)) {
    Statement row(database, "SELECT * FROM " + table.toStdString());
    if (row.next()) rows[table] = row.columns();
  }
  return rows;
}

// What the database is made of; the columns of a table in any order.
static QStringList schema(SqliteDatabase& database) {
  QStringList all;
  // Indexes that SQLite makes by itself have no SQL and are left out. Triggers and other indexes
  // are compared as well.
  Statement rows(database, "SELECT * FROM sqlite_master WHERE sql NOT NULL ORDER BY name");
  while (rows.next()) {
    auto sql = rows.get<QString>("sql").remove(QRegularExpression("\\s"));
    // An upgrade appends columns to the end of a table, while a new file has them in their
    // declared place, so the parts are sorted before comparing.
    if (rows.get<QString>("type") == "table") {
      const auto start = sql.indexOf('(') + 1;
      // Splits at commas that are not inside parentheses: "aINTEGER,PRIMARYKEY(a,b)" gives
      // "aINTEGER" and "PRIMARYKEY(a,b)". The table's closing parenthesis must be cut off first,
      // or the last commas would seem to be inside a pair.
      auto parts = sql.mid(start).chopped(1).split(QRegularExpression(",(?![^(]*\\))"));
      parts.sort();
      sql = sql.left(start) + parts.join(",\n");
    }
    all += sql;
  }
  return all;
}

// Runs this same program with one argument, which main() turns into a task. Errors of the child
// appear among those of the test, while its standard output is left for the caller to read.
static std::unique_ptr<QProcess> startOther(const char* task) {
  auto process = std::make_unique<QProcess>();
  process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
  process->start(QCoreApplication::applicationFilePath(), {task});
  return process;
}

// Also serves as a way to open the database: instance() opens the file if need be and throws
// DatabaseError when that fails.
static bool hasSessions() { return AppDatabase::instance().read<bool>("SELECT count(*) > 0 FROM session"); }

static const ColumnMap session{{"start_time", "2025-03-01T08:30:00.000"}};

// An id is printed after its insert has returned, so each complete line stands for a row that must
// survive. Without the flush the ids would wait in the buffer of the pipe and be lost with the
// process. The caller has to kill it.
static void writeForever() {
  while (true) {
    printf("%lld\n", AppDatabase::insertSession(session));
    fflush(stdout);
  }
}

// The old files, the new schema and the newest version are prepared once in initTestCase() and
// then just read. What a test changes is its own copy.
class DatabaseTest : public QObject {
  Q_OBJECT

  QTemporaryDir oldFiles;
  QStringList newSchema;
  int newest = 0;  // version

  // To be called after TestApp is made and before AppDatabase is first used, since QFile::copy()
  // does not replace an existing file. A failed QVERIFY leaves this helper but not the test that
  // called it.
  void placeOld(int version) {
    QVERIFY(QFile::copy(oldFiles.filePath(QString::number(version)), databasePath()));
  }
  // The insert makes AppDatabase create the file. Closing it lets the test open it anew, as at the
  // start of the program.
  static void placeNewest() {
    AppDatabase::insertSession(session);
    AppDatabase::close();
  }

 private slots:
  void initTestCase() {
    makeOldFiles(oldFiles.path());
    TestApp app;
    // The schema of a file created from nothing is what upgraded files are measured against.
    newSchema = schema(AppDatabase::instance());
    newest = AppDatabase::instance().read<int>("PRAGMA user_version");
  }

  void everyEarlierVersionBecomesTheNewestAndKeepsItsRows_data() {
    QTest::addColumn<int>("version");
    for (int version = 1; version <= 28; ++version) QTest::addRow("%d", version) << version;
  }
  void everyEarlierVersionBecomesTheNewestAndKeepsItsRows() {
    QFETCH(int, version);
    TestApp app;
    placeOld(version);
    // The temporary connection is gone at the end of this statement, so the upgrade finds the file
    // closed.
    const auto rows = rowsOf(*std::make_unique<SqliteDatabase>(databasePath()));
    const auto upgraded = AppDatabase::open(databasePath());
    auto& database = *upgraded;
    QCOMPARE(schema(database).join('\n'), newSchema.join('\n'));
    QCOMPARE(database.read<int>("PRAGMA user_version"), newest);
    // Just the columns that the old row had are compared; those an upgrade added may hold
    // anything, apart from the two checked below.
    const auto now = rowsOf(database);
    for (auto row = rows.begin(); row != rows.end(); ++row)
      for (const auto& [column, value] : *row) QVERIFY2(now[row.key()].value(column) == value, column);
    // In the file of version 1 the column is missing, so there the value must come from the
    // upgrade.
    QCOMPARE(database.read<QString>("SELECT mode FROM session"), "ten");
    // The table came with version 14 and the column with 26. From 26 on the row brings its 1
    // along; from 14 to 25 the upgrade has to put it in.
    if (version >= 14) QCOMPARE(database.read<int>("SELECT manual_pause FROM cloud_media_task"), 1);
  }

  void aFailedUpgradeLeavesTheFileAndFailsAgain() {
    TestApp app;
    placeOld(1);
    SqliteDatabase old(databasePath());
    // Tables and indexes share their names in SQLite, so creating the table of this name fails.
    // The earlier steps have run by then, and the comparisons below show that they were undone
    // too.
    old.execute("CREATE INDEX knowledge_cache_meta ON session (id)");  // is in the way of the last step
    const auto before = schema(old);
    QVERIFY_THROWS_EXCEPTION(DatabaseError, AppDatabase::instance());
    // A second attempt must fail as well, instead of going on with a database that is half open.
    QVERIFY_THROWS_EXCEPTION(DatabaseError, hasSessions());
    QCOMPARE(schema(old), before);
    QCOMPARE(old.read<int>("PRAGMA user_version"), 1);
    old.execute("DROP INDEX knowledge_cache_meta");
    // With the obstacle gone, the same process can upgrade without being restarted, and the old
    // row is there.
    QVERIFY(hasSessions());
  }

  void everyStepMayRunAgain() {
    TestApp app;
    // Marking a finished file as version 1 makes the next opening run the steps over tables and
    // columns that already exist.
    AppDatabase::instance().execute("PRAGMA user_version = 1");
    AppDatabase::close();
    QCOMPARE(schema(AppDatabase::instance()), newSchema);
  }

  void aNewerFileIsLeftAsItIs() {
    TestApp app;
    placeNewest();
    SqliteDatabase file(databasePath());
    // The file has a table more and a trigger less than this program knows. Neither may be
    // corrected on opening; just the version number is set from 99 to the newest known one.
    file.execute("CREATE TABLE later (id); DROP TRIGGER session_cloud_care_delete; PRAGMA user_version = 99");
    const QStringList later = schema(file);
    QCOMPARE(schema(AppDatabase::instance()), later);
    QCOMPARE(AppDatabase::instance().read<int>("PRAGMA user_version"), newest);
  }

  void severalProcessesOpenTheSameOldFile() {
    TestApp app;
    placeOld(1);
    std::vector<std::unique_ptr<QProcess>> others;
    // All are started before the first is waited for, so that they compete for the upgrade. Exit
    // code 0 means that the process opened the file and found the old row.
    for (int i = 0; i < 6; ++i) others.push_back(startOther("--open"));
    for (const auto& other : others) {
      QVERIFY(other->waitForFinished());
      QCOMPARE(other->exitCode(), 0);
    }
  }

  void itOpensWhileAnotherProcessWrites() {
    TestApp app;
    placeNewest();
    // The shared lock marks the folder as in use by another process, and the open transaction
    // below keeps others from writing. Opening a file that is up to date has to manage with
    // reading.
    const FolderLock otherProcess(databasesFolder(), LOCK_SH);
    SqliteDatabase other(databasePath());
    const Transaction writing(other);
    QVERIFY(hasSessions());
  }

  void onlyTheFirstWaitInVainIsLong() {
    TestApp app;
    // Opens the database beforehand, so that the time for opening is not measured as waiting.
    QVERIFY(!hasSessions());
    SqliteDatabase other(databasePath());
    // Gives the milliseconds until the insert gave up, or -1 if it went through, which fails each
    // of the checks.
    const auto wait = [] {
      QElapsedTimer timer;
      timer.start();
      try {
        AppDatabase::insertSession(session);
      } catch (const DatabaseError&) {
        return timer.elapsed();
      }
      return qint64(-1);
    };
    {
      const Transaction writing(other);
      // The first insert waits five seconds or more. The second gives up within two, so a database
      // that stays locked does not hold up the program each time.
      const qint64 first = wait(), second = wait();
      QVERIFY2(first >= 5000 && second >= 100 && second < 2000, qPrintable(QString::number(second)));
    }
    // A write that succeeds ends the short waits: the next one in vain is long again.
    AppDatabase::insertSession(session);
    const Transaction writing(other);
    QVERIFY(wait() >= 5000);
  }

  void killedWhileWritingItKeepsEveryReportedRow() {
    TestApp app;
    // The rounds share one file, so later ones also open what a killed writer left behind.
    for (int round = 0; round < 3; ++round) {
      const auto writer = startOther("--write");
      QVERIFY(writer->waitForReadyRead());
      QTest::qWait(20 * round);
      writer->kill();
      writer->waitForFinished();
      const auto reported = writer->readAllStandardOutput().split('\n');
      SqliteDatabase database(databasePath());
      QCOMPARE(database.read<QString>("PRAGMA integrity_check"), "ok");
      QVERIFY(reported.size() > 1);
      // The part after the last line break is empty or cut short, so the one before it is the last
      // complete id: "7\n8\n9" gives 8.
      const auto last = reported[reported.size() - 2].toLongLong();
      // Ids count up from 1 and nothing is deleted, so there must be at least as many rows as the
      // last id. There may be more, when the process was killed between the insert and the print.
      QVERIFY(database.read<qint64>("SELECT count(*) FROM session") >= last);
    }
  }

  void killedWhileUpgradingItIsOldOrNew() {
    for (int round = 0; round < 5; ++round) {
      TestApp app;
      placeOld(1);
      // The loop below waits for the rollback journal, which shows that the upgrade has begun to
      // write, or for the end of the process if that comes sooner.
      const auto other = startOther("--open");
      while (!QFile::exists(databasePath() + "-journal") && !other->waitForFinished(1)) continue;
      QThread::msleep(round * 20);  // it is writing
      other->kill();
      other->waitForFinished();

      SqliteDatabase database(databasePath());
      const int version = database.read<int>("PRAGMA user_version");
      QCOMPARE(database.read<QString>("PRAGMA integrity_check"), "ok");
      // There is no state in between: the schema of version 1 has two entries, and otherwise it
      // must be as large as the newest one.
      QCOMPARE(schema(database).size(), version == 1 ? 2 : newSchema.size());
      // Opening it here completes an upgrade that was cut off, with the old row kept.
      QVERIFY(hasSessions());
    }
  }

  void aDeletedRecordIsDeletedInTheCloudToo() {
    TestApp app;
    auto& database = AppDatabase::instance();
    const auto linked = AppDatabase::insertSession(session), alone = AppDatabase::insertSession(session);
    database.insert("cloud_care_link", {{"source_table", "session"},
                                        {"source_id", linked},
                                        {"cloud_id", "c"},
                                        {"cloud_version", 4},
                                        {"updated_at", ""}});
    // An older tombstone for the same cloud id is in the way. The deletion has to replace it, so
    // that a single one is left at the end.
    database.insert("cloud_care_tombstone", {{"source_table", "session"},
                                             {"source_id", 99},
                                             {"cloud_id", "c"},
                                             {"kind", ""},
                                             {"cloud_version", 1},
                                             {"deleted_at", ""}});
    database.insert("cloud_care_replica", {{"scope", "s"},
                                           {"cloud_id", "c"},
                                           {"baby_id", "b"},
                                           {"source_table", "session"},
                                           {"source_id", linked},
                                           {"kind", ""}});
    // A session without a link must leave the replica of the other one alone.
    AppDatabase::deleteSession(alone);
    QCOMPARE(database.read<int>("SELECT deleted FROM cloud_care_replica"), 0);
    AppDatabase::deleteSession(linked);
    QCOMPARE(database.read<int>("SELECT deleted FROM cloud_care_replica"), 1);
    QVERIFY(!hasSessions());

    Statement tombstone(database, "SELECT * FROM cloud_care_tombstone");
    QVERIFY(tombstone.next());
    QCOMPARE(tombstone.get<qint64>("source_id"), linked);
    // The replica and the old tombstone have an empty kind, so this one is derived from the table;
    // the version 4 comes from the link.
    QCOMPARE(tombstone.get<QString>("kind"), "fetal_movement");
    QCOMPARE(tombstone.get<int>("cloud_version"), 4);
    QVERIFY(tombstone.get<Instant>("deleted_at").isUtc());
    QVERIFY(!tombstone.next());
  }

  void anErasedEntryCannotBeWritten() {
    TestApp app;
    auto& database = AppDatabase::instance();
    // The erasure holds for scope and entry together: the same entry 'e' can still be written in
    // the scope "other".
    database.run("INSERT INTO cloud_journal_erasure VALUES ('s', 'e', '')");
    const std::string insert = "INSERT INTO cloud_draft VALUES (?, 'e', '', 0, 0, '')";
    database.run(insert, "other");
    try {
      database.run(insert, "s");
      QFAIL("written");
    } catch (const DatabaseError& error) {
      // The message is the bare code, without any addition, so it can be compared as it is.
      QCOMPARE(error.what(), "record_erased");
    }
  }

  void aLeaseEndsWithTheLastProcess() {
    TestApp app;
    // count() passes over NULL, so this is the number of leases that still have an owner.
    const auto leases = [] {
      return AppDatabase::instance().read<int>("SELECT count(lease_owner) FROM cloud_sync_scope");
    };
    AppDatabase::instance().run(
        "INSERT INTO cloud_sync_scope (scope, origin, region, account_id, lease_owner, lease_until) "
        "VALUES ('s', '', '', '', 'killed', 9999999999999)");
    AppDatabase::close();
    {
      // While another process holds the folder its lease may still be in use, so opening leaves
      // it. The database is closed before the lock goes, so that the next opening is the first one
      // alone.
      const FolderLock otherProcess(databasesFolder(), LOCK_SH);
      QCOMPARE(leases(), 1);
      AppDatabase::close();
    }
    QCOMPARE(leases(), 0);
  }

  void whatAnotherProcessWroteIsNoticedOnReturn() {
    TestApp app;
    QSignalSpy elsewhere(&AppDatabase::instance(), &SqliteDatabase::changedElsewhere);
    AppLifecycle::instance().setForeground(false);
    // A connection of its own stands for the other process. It writes while the app is in the
    // background, and the return must give one signal.
    SqliteDatabase(databasePath()).insert("session", session);
    AppLifecycle::instance().setForeground(true);
    QCOMPARE(elsewhere.size(), 1);
  }

  void aFileThatSomebodyDeletesComesBack_data() {
    QTest::addColumn<bool>("alone");
    QTest::newRow("with its folder") << false;
    QTest::newRow("without its log") << true;
  }
  void aFileThatSomebodyDeletesComesBack() {
    QFETCH(bool, alone);
    TestApp app;
    const auto id = AppDatabase::insertSession(session);
    // In the new file this lies on another page: the old log would damage it.
    AppDatabase::instance().run("INSERT INTO knowledge_cache_meta (locale, synced_at) VALUES ('en', '')");
    // Either the whole folder goes, or the main file alone while its log stays behind. The open
    // connection still holds the deleted file and can read from it.
    QVERIFY(alone ? QFile::remove(databasePath()) : QDir(databasesFolder()).removeRecursively());
    QDir inTheWay(databasePath() + ".new");
    QVERIFY(inTheWay.mkpath("as on a full disk"));
    // In the first round the folder is in the way, in the second it is gone. The row has to be
    // readable after both.
    for (int i = 0; i < 2; ++i) {
      comeBack();
      QCOMPARE(AppDatabase::instance().read<qint64>("SELECT id FROM session"), id);
      inTheWay.removeRecursively();
    }
    // Closing lets go of the deleted file, so what is read from here on comes from the disk.
    AppDatabase::close();
    QCOMPARE(AppDatabase::instance().read<qint64>("SELECT id FROM session"), id);
    QCOMPARE(AppDatabase::instance().read<QString>("PRAGMA integrity_check(1)"), "ok");
    QCOMPARE(schema(AppDatabase::instance()), newSchema);
  }

  void whatIsRecordedWhileAnotherWindowBringsItBackStays() {
    TestApp app;
    const QString copy = applicationFolder() + "/copy";
    // The copy is made before any session is recorded, so the one found at the end can come from
    // the insert below alone.
    AppDatabase::instance().run("VACUUM INTO ?", copy);
    QVERIFY(QDir(databasesFolder()).removeRecursively());
    // Held as by a window that is bringing the file back. The thread puts the copy in place first
    // and then lets go.
    auto atWork = std::make_unique<FolderLock>(applicationFolder(), LOCK_EX);
    std::thread otherWindow([&] {
      QThread::msleep(200);
      QFile::rename(copy, databasePath());
      atWork.reset();
    });
    comeBack();
    // This may happen before or after the copy is in place; the row must be there in both cases.
    AppDatabase::insertSession(session);
    otherWindow.join();
    comeBack();
    QVERIFY(hasSessions());
    // The folder was made anew along the way and must again be closed to other users.
    QVERIFY(!(QFile::permissions(databasesFolder()) & QFile::ReadOther));
  }

  // A new table that is named here loses what it holds: database_file.cpp says what comes along.
  void whatIsRecordedComesAlongFromADamagedFile() {
    TestApp app;
    auto& damaged = AppDatabase::instance();
    // Each table gets a row, so one that is empty afterwards has lost its content.
    fill(damaged);
    // Pointing the root of the new table at a page that is not its own damages the file in a way
    // SQLite can detect.
    damaged.execute(
        "DELETE FROM cloud_care_binding; DELETE FROM cloud_care_link;"
        "CREATE TABLE broken (name); PRAGMA writable_schema = 1;"
        "UPDATE sqlite_master SET rootpage = 2 WHERE name = 'broken'");
    QVERIFY(!DatabaseFile::instance().beginAnew().isEmpty());
    const auto rows = rowsOf(AppDatabase::instance());
    QStringList lost;
    for (const auto& table : tablesOf(AppDatabase::instance()))
      if (!rows.contains(table) && !table.startsWith("cloud_")) lost += table;
    // The names come in the order in which sqlite_master lists the tables. Tables that begin with
    // "cloud_" are not checked here.
    QCOMPARE(lost.join(' '),
             "community_draft community_draft_media community_draft_chunk knowledge_cache_meta "
             "knowledge_article_cache");
  }

  void aFileThatWasPutAsideIsNotWrittenTo() {
    TestApp app;
    AppDatabase::insertSession(session);
    // The open connection follows the renamed file, so the app must notice that its path no longer
    // leads there. Unlike a deleted file, its content is not brought back: the new one has no
    // sessions.
    QVERIFY(QFile::rename(databasePath(), databasePath() + ".damaged-1"));  // by another window
    comeBack();
    QVERIFY(!hasSessions());
  }
};

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  // The tasks of the child processes come before QTest, which would not know these arguments. The
  // first does not return; the second reports its result as the exit code.
  if (application.arguments().contains("--write")) writeForever();
  if (application.arguments().contains("--open")) return hasSessions() ? 0 : 1;
  DatabaseTest test;
  return QTest::qExec(&test, argc, argv);
}
#include "database_test.moc"
