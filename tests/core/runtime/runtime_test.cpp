/*
 * Tests how the program deals with the desktop around it: its private folder, being in the
 * foreground, the rights and folders set up at the start, and painting while the thread pool is
 * busy. The folder tests need a second process, so the executable starts itself with
 * --other-process and main() sends that copy to otherProcess(). The test then closes its input for
 * an orderly end, or kills it for an abrupt one.
 */
#include <QtTest>

#include "core/files/own_folders.h"
#include "core/files/private_folder.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/desktop_runtime_io.h"
#include "support/test_app.h"

static void write(const QString& path) {
  QFile file(path);
  QVERIFY(file.open(QFile::WriteOnly));
}

// Another process with a private folder, and a file in it. It lives until it is killed or its input ends.
static int otherProcess() {
  // Written before the path is printed, so the file is there once the test has read the line.
  write(PrivateFolder::path() + "/export.csv");
  printf("%s\n", qPrintable(PrivateFolder::path()));
  fflush(stdout);
  getchar();
  return 0;
}

// Returns the other process's folder, or an empty text if it printed nothing in time.
static QString startOther(QProcess& process) {
  process.start(QCoreApplication::applicationFilePath(), {"--other-process"});
  return process.waitForReadyRead() ? process.readLine().trimmed() : QString();
}

class RuntimeTest : public QObject {
  Q_OBJECT

 private slots:
  void thePrivateFolderIsForTheUserAloneAndComesBackWhenTheCacheIsCleared() {
    TestApp app;
    const auto path = PrivateFolder::path();
    QCOMPARE(PrivateFolder::path(), path);
    QCOMPARE(
        QFile::permissions(path) & (QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther),
        QFile::Permissions());
    QVERIFY(QDir(path).removeRecursively());
    // Asking for the path again is what brings the folder back.
    QVERIFY(QDir(PrivateFolder::path()).exists());
  }

  void itGoesWithTheProcess() {
    TestApp app;
    QProcess other;
    const auto path = startOther(other);
    QVERIFY(QFile::exists(path));
    // The end of input makes getchar() return, so the process ends in the normal way and can tidy
    // up.
    other.closeWriteChannel();
    QVERIFY(other.waitForFinished());
    QVERIFY(!QFile::exists(path));
  }

  void onlyWhatAnEndedProcessLeftIsRemovedAndNoLinkIsFollowed() {
    TestApp app;
    const auto own = PrivateFolder::path();
    QProcess other;
    const auto path = startOther(other);

    const auto outside = app.folder.filePath("outside");
    QDir().mkdir(outside);
    write(outside + "/photo.jpg");
    // One link lies in the folder that will be removed, the other next to the folders, so the
    // cleaning meets a link at both levels.
    QVERIFY(QFile::link(outside, path + "/link"));
    QVERIFY(QFile::link(outside, QFileInfo(own).path() + "/link"));

    PrivateFolder::removeLeftBehind();
    // The other process is still running, so its folder must stay.
    QVERIFY(QFile::exists(path + "/export.csv"));

    // A killed process can't tidy up, so its folder is left for the cleaning.
    other.kill();
    other.waitForFinished();
    PrivateFolder::removeLeftBehind();
    QVERIFY(!QFile::exists(path));
    QVERIFY(QFile::exists(own));
    QVERIFY(QFile::exists(outside + "/photo.jpg"));
  }

  void theUserIsAwayOnlyWhenNoWindowOfOursHasTheFocus() {
    auto& lifecycle = AppLifecycle::instance();
    QSignalSpy left(&lifecycle, &AppLifecycle::left), resumed(&lifecycle, &AppLifecycle::resumed);
    auto first = std::make_unique<QWindow>(), second = std::make_unique<QWindow>();
    first->show();
    second->show();
    QTRY_COMPARE(QGuiApplication::focusWindow(), second.get());
    first->requestActivate();
    QTRY_COMPARE(QGuiApplication::focusWindow(), first.get());
    {
      // While this object lives, having no focused window doesn't count as leaving; once it goes,
      // the same state does.
      const AppLifecycle::DesktopDialog dialog;
      first.reset();
      second.reset();
      QVERIFY(!QGuiApplication::focusWindow());
      // Time for a late report to arrive, so that 0 isn't just too early a count.
      QTest::qWait(500);
      QCOMPARE(left.size(), 0);
    }
    QTRY_COMPARE(left.size(), 1);
    QVERIFY(!lifecycle.foreground());

    QWindow third;
    third.show();
    QTRY_COMPARE(resumed.size(), 1);
    QVERIFY(lifecycle.foreground());
    QCOMPARE(left.size(), 1);
  }

  void nobodyElseReadsWhatCameFromAnotherComputer() {
    TestApp app;
    // 0x7755 lets the group and others read and enter the folder; the start must take that away
    // and leave 0x700.
    QVERIFY(QFile::setPermissions(applicationFolder(), QFile::Permissions(0x7755)));
    initializeDesktopRuntime();
    QCOMPARE(QFile::permissions(applicationFolder()) & 0xfff, QFile::Permissions(0x700));
  }

  void withTwoProcessorsTheWindowIsPaintedWhileFilesAreRead() {
    auto& threads = *QThreadPool::globalInstance();
    const int before = threads.maxThreadCount();
    threads.setMaxThreadCount(2);
    TestApp app;
    QSemaphore painted;
    // Both threads of the pool are now taken for up to five seconds. If the conversion below
    // handed work to this pool and waited for it, it would last that long too.
    for (int file = 0; file < 2; ++file) threads.start([&] { painted.tryAcquire(1, 5000); });
    QElapsedTimer time;
    time.start();
    QImage(1000, 1000, QImage::Format_RGB32).convertTo(QImage::Format_RGBA64);
    QVERIFY(time.elapsed() < 5000);
    // Lets both tasks end at once; they must be done before the semaphore they refer to goes.
    painted.release(2);
    threads.waitForDone();
    threads.setMaxThreadCount(before);
  }

  void theStartMakesTheDatabasesFolderOrFails() {
    TestApp app;
    initializeDesktopRuntime();
    QVERIFY(QDir(databasesFolder()).exists());
    QVERIFY(QDir().rmdir(databasesFolder()));
    // A file now has the folder's name, so the folder can't be made and the start must fail.
    write(databasesFolder());
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, initializeDesktopRuntime());
  }
};

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  if (application.arguments().contains("--other-process")) return otherProcess();
  RuntimeTest test;
  return QTest::qExec(&test, argc, argv);
}
#include "runtime_test.moc"
