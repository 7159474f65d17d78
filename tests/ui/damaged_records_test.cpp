/*
 * Spoils the app's SQLite database in several ways and checks what a user is offered and which
 * records survive. Two tests go through a window with the home page; the third calls the recovery
 * directly, each round working on the file that the round before left behind. They act on the one
 * shared AppDatabase and its file on disk, so the order of steps inside a test matters.
 */
#include <QtTest>

#include "core/db/database.h"
#include "core/db/database_file.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/screens/home_screen_state.h"
#include "features/pregnancy/screens/movement_alert_screen_state.h"
#include "support/test_window.h"

class DamagedRecordsTest : public QObject {
  Q_OBJECT

  static QByteArray contentOf(const QString& path) {
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }
  static void put(const QString& path, const QByteArray& content) {
    QFile file(path);
    QVERIFY(file.open(QFile::WriteOnly) && file.write(content) == content.size());
  }

 private slots:
  void theHelpInAnEmergencyNeedsNoRecords() {
    TestWindow window("Item { property var screen }");
    AppDatabase::instance().execute("DROP TABLE session");
    window.app.navigator.push(std::make_unique<HomeScreenState>());
    QTRY_VERIFY(window.button("重新读取") && !window.button("开始数胎动"));
    // The file itself can still be read, it merely lacks a table, so setting it aside is not
    // offered.
    QVERIFY(!window.button("保留原文件，开始新的记录"));
    window.click("胎动比平时少或变弱？");
    QVERIFY(qobject_cast<MovementAlertScreenState*>(window.app.navigator.routes().back()->screen()));
  }

  void aDamagedFileGivesWayOnlyWhenTheUserSaysSo() {
    TestWindow window("Item { property var screen }");
    const QString path = DatabaseFile::path();
    const QByteArray damaged(10000, 'x'), log = "the last records";
    put(path, damaged);
    // SQLite keeps recent changes in a log beside the database, so the two belong together and
    // have to be kept together.
    put(path + "-wal", log);
    window.app.navigator.push(std::make_unique<HomeScreenState>());
    QTRY_VERIFY(window.button("保留原文件，开始新的记录") && window.button("胎动比平时少或变弱？"));
    window.click("重新读取");
    window.click("保留原文件，开始新的记录");
    window.click("取消");
    QVERIFY(contentOf(path) == damaged && contentOf(path + "-wal") == log);

    window.click("保留原文件，开始新的记录");
    window.click("开始新的记录");
    QTRY_VERIFY(window.button("开始数胎动"));
    // The log takes the new name before its suffix, since SQLite looks for it under the database's
    // name plus -wal.
    QVERIFY(contentOf(path + ".damaged-1") == damaged && contentOf(path + ".damaged-1-wal") == log);
    QVERIFY(window.app.navigator.snackBars()->text().contains(path + ".damaged-1"));
    AppDatabase::insertSession({{"start_time", Instant::now()}});
    QCOMPARE(read(todaySessionsProvider).value->size(), 1);

    QVERIFY(DatabaseFile::instance().beginAnew().isEmpty());  // a second window was late
    // Had the late call started over again, the session just added would be gone.
    QCOMPARE(read(todaySessionsProvider).value->size(), 1);
  }

  void whatCanStillBeReadComesAlong() {
    TestApp app;
    const auto count = [](const std::string& table) {
      return AppDatabase::instance().read<int>("SELECT count(*) FROM " + table);
    };
    const auto damage = [](const QByteArray& note) {  // overwrites the page in which it lies
      AppDatabase::close();
      QByteArray content = contentOf(DatabaseFile::path());
      const qsizetype place = content.indexOf(note);
      QVERIFY(place > 0);
      // Division rounds down to the start of a page: a note at byte 9000 gives 9000 / 4096 = 2, so
      // bytes 8192 to 12287 are overwritten.
      content.replace(place / 4096 * 4096, 4096, QByteArray(4096, 'x'));
      put(DatabaseFile::path(), content);
    };
    AppDatabase::insertSession({{"start_time", Instant::now()}});
    // A text such as "note 250;" repeated 20 times takes 180 bytes, so the records spread over
    // more than 20 pages and one lost page costs a small part of them.
    for (int i = 0; i < 500; ++i)
      AppDatabase::insertMotherCareRecord({{"record_time", Instant::now()},
                                           {"stage", "postpartum"},
                                           {"type", "water"},
                                           {"note", QString("note %1;").arg(i).repeated(20)},
                                           {"created_at", Instant::now()}});
    damage("note 250;");
    QVERIFY(!DatabaseFile::instance().beginAnew().isEmpty());
    QCOMPARE(count("session"), 1);
    QVERIFY(count("mother_care_record") > 450 && count("mother_care_record") < 500);

    damage("CREATE TABLE community_draft");  // the list of tables
    QVERIFY(!DatabaseFile::instance().beginAnew().isEmpty());
    QCOMPARE(count("session"), 1);
    QVERIFY(count("mother_care_record") > 450);

    // Care records that the cloud has too come back from there.
    const auto share = [] {
      AppDatabase::instance().execute(
          "INSERT INTO cloud_sync_scope (scope, origin, region, account_id) VALUES ('s', 'o', 'r', 'a');"
          "INSERT INTO cloud_care_binding (id, scope, baby_id) VALUES (1, 'shared', 'b')");
    };
    share();
    damage("note 400;");
    QVERIFY(!DatabaseFile::instance().beginAnew().isEmpty());
    // Just a page of notes was hit, yet the session, which came through both earlier rounds, is
    // now left behind because of the binding.
    QCOMPARE(count("session"), 0);

    // The journal comes along even when nobody can tell whether it has them.
    share();
    AppDatabase::instance().execute("INSERT INTO journal_identity (key, value) VALUES ('baby', 'b')");
    damage("shared");
    QVERIFY(!DatabaseFile::instance().beginAnew().isEmpty());
    QCOMPARE(count("journal_identity"), 1);
  }
};

QTEST_MAIN(DamagedRecordsTest)
#include "damaged_records_test.moc"
