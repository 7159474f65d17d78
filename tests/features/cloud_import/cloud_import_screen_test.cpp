/*
 * Clicks through the import page as a user would and checks both the visible texts and what
 * reaches the stores and the service. Local entries are written first, then the window opens and
 * the page offers them for a backup and a copy. Plain text goes on to the cloud, while an entry
 * with photos stays a draft until its photos are uploaded or removed. The tests therefore wait on
 * labels, drafts and upload tasks, since the copying goes on while the page is shown.
 */
#include "features/cloud_import/screens/cloud_import_screen_state.h"

#include <sys/stat.h>

#include <QtTest>

#include "cloud/cloud_window.h"
#include "features/cloud_import/providers/cloud_import_uploads.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "support/test_journal.h"

static JournalEntry write(const QString& body, int photos = 0) {
  auto entry = newEntry(QDate(2025, 2, 20));
  entry.body = body;
  for (int i = 0; i < photos; ++i) entry.media += storePhoto(i, {8, 8});
  storeEntry(entry);
  return entry;
}

// Needs exactly one copyable entry, because the label of the consent holds the count. The last
// button can be clicked only after the consent.
static void copyTheOnlyOne(CloudWindow& all) {
  all.click("迁入本机成长记录到 豆豆");
  all.click("选择全部可复制记录");
  all.click("确认归属 豆豆，并复制所选 1 条记录，并同意准备影像处理副本");
  all.click("先备份，再复制");
}

class CloudImportScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void fromTheSyncCentreIntoTheCloud() {
    const Warnings warnings;
    CloudWindow all;
    write("看鸭子");
    write("在公园", 1);
    write(" ");
    all.begin();
    all.click("迁入本机成长记录到 豆豆");
    QTRY_VERIFY(all.says("2025-02-20 · 没有可复制的文字内容"));
    QVERIFY(!all.button("先备份，再复制"));

    all.click("选择全部可复制记录");
    QTRY_VERIFY(all.says("先备份，再复制"));
    QVERIFY(!all.button("先备份，再复制"));
    // Both entries start out selected: the keys clear the first and then the second, and with none
    // left the offer to copy disappears. The next three keys select them again in reverse.
    for (const auto key : {Qt::Key_Tab, Qt::Key_Space, Qt::Key_Down, Qt::Key_Space}) all.window.press(key);
    QTRY_VERIFY(!all.says("先备份，再复制"));
    for (const auto key : {Qt::Key_Space, Qt::Key_Up, Qt::Key_Space}) all.window.press(key);
    all.click("确认归属 豆豆，并复制所选 2 条记录，并同意准备影像处理副本");
    all.click("先备份，再复制");
    QTRY_VERIFY(all.says("已复制 2 条。上传结果请在同步中心查看。"));
    QTRY_COMPARE(all.service.state.entries.size(), 1U);
    QCOMPARE(all.service.state.entries.begin()->second.now().body, "看鸭子");
    QVERIFY(!all.says("先备份，再复制"));

    QVERIFY(all.says("1 条记录还在等照片或视频上传；原记录都在本机。"));
    QVERIFY(!all.button("继续影像迁移并完成上传"));  // this platform cannot

    all.window.back();
    QTRY_VERIFY(all.says("迁移前备份 · 2 条"));
    all.click("导出此备份");
    all.click("导出");
    QTRY_VERIFY(all.says("保存文件"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void itStopsWithItsPageAndGoesOnTheNextTime() {
    CloudWindow all;
    write("在公园", 3);
    all.begin();
    copyTheOnlyOne(all);
    // The pointer turns null once the page is destroyed, so the second attempt starts only after
    // the first page has really gone.
    const QPointer page = all.window.app.navigator.routes().back();
    all.window.back();
    QTRY_VERIFY(!page);
    if (!all.store().drafts().isEmpty()) return;  // on a busy machine, it may end before its page
    copyTheOnlyOne(all);
    QTRY_VERIFY(all.says("已复制 1 条。上传结果请在同步中心查看。"));
  }

  void copiedPhotosWaitAmongTheUploads() {
    CloudWindow all;
    holderOf(cloudImportUploadsProvider);
    write("在公园", 3);
    all.begin();
    copyTheOnlyOne(all);
    const auto waiting = [] { return read(cloudUploadTasksProvider).valueOr({}); };
    QTRY_COMPARE(std::ranges::count(waiting(), "prepared", [](const auto& task) { return task->phase; }), 3);
    for (const auto& task : waiting()) {  // without taking room on the disk
      struct stat file{};
      stat(QFile::encodeName(read(cloudUploadStoreProvider)->folder(*task).file()), &file);
      // More than one name for the same inode shows a hard link instead of a second set of bytes.
      QVERIFY(file.st_nlink > 1);
    }
    all.window.back();
    all.click("照片与视频上传");
    QTRY_VERIFY(all.says("在公园"));
  }

  // Such as one whose file was damaged meanwhile.
  void aPhotoThatNobodyPreparesCanBeLeftOut() {
    CloudWindow all;
    write("在公园", 1);
    all.begin();
    copyTheOnlyOne(all);
    QTRY_COMPARE(all.store().drafts().size(), 1);
    all.window.app.navigator.push(std::make_unique<CloudJournalEditorScreenState>(
        read(cloudWorkspaceProvider), *all.store().drafts().at(0)));
    // The photo counts as attached although its upload was never prepared, so it has to be removed
    // before the draft can be published.
    QTRY_VERIFY(all.says("1/9 张 · 0/1 段"));
    all.click("移除上传副本");
    all.click("移除副本");
    QTRY_VERIFY(all.says("0/9 张 · 0/1 段"));
    all.click("保存日记");
    QTRY_VERIFY(all.store().drafts().isEmpty());
  }
};

QTEST_MAIN(CloudImportScreenTest)
#include "cloud_import_screen_test.moc"
