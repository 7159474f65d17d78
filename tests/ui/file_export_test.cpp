// Saves files with the keyboard and the mouse, as a user would.
#include <sys/stat.h>

#include <QtTest>

#include "core/l10n/app_text.h"
#include "support/test_window.h"
#include "ui/dialogs/app_file_export.h"
#include "ui/dialogs/save_file_dialog_state.h"

class FileExportTest : public QObject {
  Q_OBJECT

 private slots:
  // Runs before each test and gives it a fresh home folder; assigning the new QTemporaryDir
  // deletes the previous one with all that was saved in it. HOME is changed because Qt derives
  // Downloads and Documents from it.
  void init() {
    AppText::setLanguage(AppLanguage::simplified);
    home = std::make_unique<QTemporaryDir>();
    qputenv("HOME", QFile::encodeName(home->path()));
    for (const char* folder : {"Downloads", "Documents/Baby/Old"}) QVERIFY(QDir(home->path()).mkpath(folder));
  }

  void eachFileGoesWhereTheUserWants() {
    TestWindow w("Item { property var screen }");
    qunsetenv("XDG_CONFIG_HOME");  // the folders are those of the home above
    const auto shared = AppFileExport::share({AppFileExport::prepare("kicks.csv", "a"),
                                              AppFileExport::prepare("kicks.pdf", "b"),
                                              AppFileExport::prepare("kicks.txt", "c")});
    QVERIFY(fieldWith(w, "title", "保存文件 · CSV · 1/3"));
    w.press(Qt::Key_Return);
    QTRY_COMPARE(content("Downloads/kicks.csv"), "a");

    // The files are asked for one after another; the suffix tells that the dialog for the second
    // has arrived.
    QTRY_VERIFY(fieldWith(w, "suffix", ".pdf"));
    QVERIFY(fieldWith(w, "title", "保存文件 · PDF · 2/3"));
    for (const auto key : {Qt::Key_Tab, Qt::Key_Right, Qt::Key_Space}) w.press(key);  // Documents
    for (const auto key : {Qt::Key_Tab, Qt::Key_B, Qt::Key_Return}) w.press(key);     // its folder Baby
    QTRY_VERIFY(!w.button("Baby"));
    w.click("保存");
    QTRY_COMPARE(content("Documents/Baby/kicks.pdf"), "b");

    QTRY_VERIFY(fieldWith(w, "suffix", ".txt"));
    w.doubleClick("上一层文件夹");  // as in other programs: one folder up
    // The dialog starts in Baby, where the last file went. One step up is Documents, which shows
    // Baby; two steps would end in the home folder, which does not.
    QVERIFY(w.button("Baby"));
    w.click("取消");
    QTRY_VERIFY(shared.done());
    QCOMPARE(w.routes(), 2);
    QCOMPARE(content("Documents/Baby/kicks.txt"), "");
    QCOMPARE(w.app.navigator.snackBars()->text(), "已保存到 Baby/kicks.pdf");
  }

  void whoHasClickedOnAFolderTypesTheName() {
    TestWindow w("Item { property var screen }");
    const auto shared = AppFileExport::share({AppFileExport::prepare("kicks.csv", "a")});
    w.click("上一层文件夹");
    QTRY_VERIFY(w.button("Documents"));
    w.click("Documents");
    // Choosing a folder hands the focus back to the name with its text selected, so typing
    // replaces kicks instead of adding to it, and Space is a character rather than a click.
    QTRY_COMPARE(w.view.activeFocusItem()->property("text"), "kicks");
    for (const auto key : {Qt::Key_A, Qt::Key_Space, Qt::Key_B, Qt::Key_Return}) w.press(key);
    QTRY_VERIFY(shared.done());
    QCOMPARE(content("Documents/a b.csv"), "a");
  }

  void aFileIsOnlyReplacedWhenTheUserAgrees() {
    write("Downloads/kicks.csv", "old");
    TestWindow w("Item { property var screen }");
    AppFileExport::share({AppFileExport::prepare("kicks.csv", "new")});
    QVERIFY(fieldWith(w, "title", "保存文件"));
    w.click("保存");
    w.press(Qt::Key_Escape);
    QTRY_COMPARE(w.routes(), 3);
    QCOMPARE(content("Downloads/kicks.csv"), "old");
    w.click("保存");
    w.click("替换");
    QTRY_COMPARE(content("Downloads/kicks.csv"), "new");
    QTRY_COMPARE(w.routes(), 2);
  }

  void aFailedCopyIsToldAndLeavesWhatWasThere() {
    write("Downloads/kicks.csv", "old");
    TestWindow w("Item { property var screen }");
    const auto file = AppFileExport::prepare("kicks.csv", "new");
    const auto shared = AppFileExport::share({file});
    // With its source gone the copy fails after the user has agreed to replace the old file, the
    // moment at which that file could be lost.
    QVERIFY(QFile::rename(file, file + "2"));
    w.click("保存");
    w.click("替换");
    QTRY_VERIFY(fieldWith(w, "error", "没能保存到这里，原有的文件没有变。请换个位置或名称再试。"));
    QCOMPARE(content("Downloads/kicks.csv"), "old");

    QVERIFY(QFile::rename(file + "2", file));
    w.click("保存");
    w.click("替换");
    QTRY_VERIFY(shared.done());
    QCOMPARE(content("Downloads/kicks.csv"), "new");
  }

  void aLargeCopyIsWatchedAndCanBeStopped() {
    write("memories.zip", "");
    const QString file = home->filePath("memories.zip"), target = home->filePath("Documents/Baby/far.zip");
    // On file systems with sparse files, resizing leaves a hole instead of writing the 4 TiB, so
    // the source itself takes next to no room.
    QVERIFY(QFile::resize(file, 1ll << 42));  // more than there is room for
    QVERIFY(
        QFile::link(target, home->filePath("Downloads/memories.zip")));  // is not moved, like to another disk
    TestWindow w("Item { property var screen }");
    const auto shared = AppFileExport::share({file});
    auto& dialog = *qobject_cast<SaveFileDialogState*>(w.app.navigator.routes().back()->screen());
    dialog.save();
    QTRY_VERIFY(!dialog.error().isEmpty());

    // 24 << 20 is 24 MiB, 25165824 bytes: enough that the copy is still under way when cancel()
    // follows.
    QVERIFY(QFile::resize(file, 24 << 20));
    dialog.save();
    dialog.cancel();
    QTRY_COMPARE(dialog.property("saving"), false);
    QCOMPARE(dialog.error(), "");
    // Neither the failed copy nor the stopped one may leave a partial file behind.
    QCOMPARE(QDir(home->filePath("Documents/Baby")).entryList(QDir::Files), QStringList());

    double most = 0;
    connect(&dialog, &ScreenState::changed, this,
            [&] { most = std::max(most, dialog.property("copied").toDouble()); });
    dialog.save();
    QTRY_VERIFY(shared.done());
    QVERIFY(most > 0.5);
    QCOMPARE(QFileInfo(target).size(), 24 << 20);
  }

  void theWindowStaysWhenACopyHasFailed() {
    const QString file = home->filePath("memories.zip");  // whoever opens it waits for the other end
    // Opening a named pipe for reading blocks until somebody opens it for writing, which keeps the
    // copy running for as long as the test wants.
    QCOMPARE(mkfifo(QFile::encodeName(file), 0600), 0);
    TestWindow w("Item { property var screen }");
    const auto shared = AppFileExport::share({file});
    w.click("保存");
    QVERIFY(!w.view.close());
    // Without its target folder the copy is bound to fail once the pipe lets it go on.
    QVERIFY(QDir(home->filePath("Downloads")).removeRecursively());
    QFile otherEnd(file);
    QVERIFY(otherEnd.open(QFile::WriteOnly));
    QTRY_VERIFY(fieldWith(w, "error", "没能保存到这里，原有的文件没有变。请换个位置或名称再试。"));
    // Leaves time for the close refused earlier to be carried out after all; it must not be, or
    // the user would miss the error.
    QTest::qWait(50);
    QVERIFY(w.view.isVisible());
    QVERIFY(w.view.close());
  }

  void aDiskThatDoesNotAnswerHoldsNobody() {
    const QString file = home->filePath("memories.zip");  // whoever opens it waits for the other end
    QCOMPARE(mkfifo(QFile::encodeName(file), 0600), 0);
    TestWindow w("Item { property var screen }");
    const auto shared = AppFileExport::share({file});
    w.click("保存");
    w.click("取消");
    // The first cancel gives up the copy, the second leaves the dialog; the job ends although a
    // worker thread still hangs in opening the pipe.
    QVERIFY(!shared.done());
    w.click("取消");
    QTRY_VERIFY(shared.done());

    QFile otherEnd(file);
    QVERIFY(otherEnd.open(QFile::WriteOnly));
    // The released worker has to finish before the folder is inspected, or a file it still created
    // would go unnoticed.
    QVERIFY(QThreadPool::globalInstance()->waitForDone(5000));
    QCOMPARE(QDir(home->filePath("Downloads")).entryList(QDir::Files), QStringList());
  }

 private:
  static bool fieldWith(const TestWindow& w, const char* property, const QString& text) {
    return TestWindow::find(w.view.contentItem(),
                            [&](QQuickItem* item) { return item->property(property) == text; });
  }
  // A file that is missing or cannot be opened reads as empty, so a comparison with "" also holds
  // when nothing was saved.
  QByteArray content(const QString& path) const {
    QFile file(home->filePath(path));
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }
  void write(const QString& path, const QByteArray& content) const {
    QFile file(home->filePath(path));
    QVERIFY(file.open(QFile::WriteOnly) && file.write(content) == content.size());
  }

  std::unique_ptr<QTemporaryDir> home;
};

QTEST_MAIN(FileExportTest)
#include "file_export_test.moc"
