/*
 * Checks the shared Preferences against their JSON file: what is written and read back, and what
 * happens when the file is damaged, lost, unreadable, on a full disk or shared by two processes.
 * The tests change the file directly through put(), then compare both the file and the values in
 * memory. For the last case the executable starts itself twice with --write, and main() sends
 * those copies to writeUntilKilled().
 */
#include "core/runtime/preferences.h"

#include <QProcess>
#include <QtTest>

#include "support/full_disk.h"
#include "support/test_app.h"

static Preferences& preferences() { return Preferences::instance(); }

class PreferencesTest : public QObject {
  Q_OBJECT

  static QByteArray content(const QString& path = Preferences::path()) {
    // A file that is missing or can't be opened reads as empty.
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }
  // A failing check returns only from this helper: the test is marked as failed, but its caller
  // goes on.
  static void put(const QByteArray& content) {
    QFile file(Preferences::path());
    QVERIFY(file.open(QFile::WriteOnly) && file.write(content) == content.size());
  }

 private slots:
  void eachKeyKeepsItsType() {
    const TestApp app;
    QVERIFY(preferences().set("name", QString("岚")) && preferences().set("on", true));
    QVERIFY(preferences().set("hour", 20) && preferences().set("factor", 1.0));
    QVERIFY(preferences().set("list", QStringList{"a"}) && preferences().remove("on"));
    // The factor is written as 1.0, not 1, which keeps it apart from the integers. The keys stay
    // in the order they were set in.
    QCOMPARE(content(), R"({"name":"岚","hour":20,"factor":1.0,"list":["a"]})");

    preferences().reload();
    QCOMPARE(preferences().string("name"), "岚");
    QCOMPARE(preferences().integer("hour"), 20);
    // A value asked for as another type reads as nothing: hour holds the integer 20.
    QVERIFY(!preferences().contains("on") && !preferences().boolean("hour") && !preferences().string("hour"));
    // Qt reports the owner's rights twice, and the mask drops the upper copy. What is left, 0x600,
    // lets the user read and write, and gives the group and others nothing.
    QCOMPARE(QFileInfo(Preferences::path()).permissions() & 0xfff, QFile::Permissions(0x600));
  }

  void aWriteChangesItsOwnKeyOnly() {
    const TestApp app;
    QVERIFY(preferences().set("mine", 1));
    // Another writer has added a key meanwhile; the next set must keep it, so it can't just write
    // out what it remembers.
    put(R"({"mine":1,"others":2})");
    QVERIFY(preferences().set("mine", 3));
    QCOMPARE(content(), R"({"mine":3,"others":2})");
    // A null removes its key, in the same write that adds the other one.
    preferences().save({{"mine", nullptr}, {"new", 4}});
    QCOMPARE(content(), R"({"others":2,"new":4})");
  }

  void whatIsNoObjectIsKeptAside() {
    const TestApp app;
    // The first text is cut off, the second is valid JSON but no object; both are put aside under
    // the next free number.
    for (const char* damaged : {"{\"due_date\":\"2025", "[1]"}) {
      put(damaged);
      preferences().reload();
      QVERIFY(!preferences().contains("due_date"));
      QVERIFY(preferences().set("a", 1));
      QCOMPARE(content(), R"({"a":1})");
    }
    QCOMPARE(content(Preferences::path() + ".unreadable-1"), "{\"due_date\":\"2025");
    QCOMPARE(content(Preferences::path() + ".unreadable-2"), "[1]");
    // Gives the newest file put aside and forgets it, so a second call is empty.
    QCOMPARE(preferences().takeDamaged(), Preferences::path() + ".unreadable-2");
    QVERIFY(preferences().takeDamaged().isEmpty());
  }

  void whatWasKnownTakesThePlaceOfADamagedOrLostFile() {
    const TestApp app;
    QVERIFY(preferences().set("due_date", "2025-06-01"));
    put("{\"due");
    // The file is cut off, but due_date is still in memory and is written back.
    QVERIFY(preferences().reload());
    QCOMPARE(content(), R"({"due_date":"2025-06-01"})");

    QVERIFY(QFile::remove(Preferences::path()) && preferences().reload());
    QCOMPARE(content(), R"({"due_date":"2025-06-01"})");
    // With the file gone, a set writes all that is remembered and not just its own key.
    QVERIFY(QFile::remove(Preferences::path()) && preferences().set("a", 1));
    QCOMPARE(content(), R"({"due_date":"2025-06-01","a":1})");
    {
      const FullDisk disk;
      put("{\"due");
      QVERIFY(!preferences().reload());  // it is put aside, and nothing can take its place yet
    }
    // The disk has room again, so the remembered keys can be written after all.
    QVERIFY(preferences().reload());
    QCOMPARE(content(), R"({"due_date":"2025-06-01","a":1})");
  }

  void aFailedReadIsNoDamagedFile() {
    const TestApp app;
    QVERIFY(preferences().set("a", 1));
    const QString path = Preferences::path();
    QVERIFY(QFile::remove(path) && QFile::link("/proc/self/mem", path));  // it opens, but gives nothing
    // A set has to fail as well when the file can't be read. It is tried again after the failed
    // reload, which must not have cleared the way for it.
    QVERIFY(!preferences().set("a", 2) && !preferences().reload() && !preferences().set("a", 2));
    QVERIFY(QFileInfo(path).isSymLink() && QFileInfo(path).dir().entryList({"*.unreadable*"}).isEmpty());
    QCOMPARE(preferences().integer("a"), 1);

    QVERIFY(QFile::remove(path));
    put(R"({"a":5})");
    QVERIFY(!preferences().set("a", 2));  // nobody has seen what it would write over
    // The refused set has taken in the 5 from the file, so the next one may write. The order
    // matters, since that set changes the value.
    QVERIFY(preferences().integer("a") == 5 && preferences().set("a", 2));
  }

  void aRefusedWriteChangesNothing() {
    const TestApp app;
    QVERIFY(preferences().set("a", 1));
    const FullDisk disk;
    QVERIFY(!preferences().set("a", 2));
    QCOMPARE(preferences().integer("a"), 1);
  }

  void twoProcessesWriteAndAreKilled() {
    const TestApp app;
    for (int round = 0; round < 5; ++round) {
      QProcess writers[2];
      for (auto& writer : writers)
        writer.start(qApp->applicationFilePath(), {"--write", &writer == writers ? "a" : "b"});
      // Both must have saved at least once before the first is killed.
      for (auto& writer : writers) QVERIFY(writer.waitForReadyRead());
      // 20 to 24 ms, so that the kills fall at different points of a write.
      QTest::qSleep(20 + round);
      for (auto& writer : writers) {
        writer.kill();
        QVERIFY(writer.waitForFinished());
        // The output ends in a line break, so the last piece is empty and the one before it is the
        // last number: "1\n2\n" gives 2.
        const int reported = writer.readAllStandardOutput().split('\n').end()[-2].toInt();
        preferences().reload();
        const auto saved = preferences().integer(&writer == writers ? "a" : "b").value_or(0);
        QVERIFY(saved == reported || saved == reported + 1);  // the last one may have had no time to tell
      }
    }
    QCOMPARE(QFileInfo(Preferences::path()).dir().entryList({"*.unreadable*"}), QStringList());
  }
};

static int writeUntilKilled(const char* key) {
  // Each number is saved before it is printed, so the file may be one ahead of the output but not
  // behind it.
  for (int n = 1; preferences().set(key, n); ++n) {
    printf("%d\n", n);
    // Output to a pipe is buffered, so without this the test would wait for a first line in vain.
    fflush(stdout);
    QThread::msleep(1);  // the other's turn
  }
  return 1;
}

int main(int argc, char** argv) {
  const QGuiApplication application(argc, argv);
  if (argc == 3 && qstrcmp(argv[1], "--write") == 0) return writeUntilKilled(argv[2]);
  PreferencesTest test;
  return QTest::qExec(&test, argc, argv);
}
#include "preferences_test.moc"
