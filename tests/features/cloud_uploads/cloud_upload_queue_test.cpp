/*
 * Runs the upload queue through the window of the whole app: a Queue holds the app, its local
 * store and the cloud that answers it, and the tests click buttons by their labels. What follows
 * is read in three places: the words on the screen, the rows of cloud_media_task, and the folders
 * on the disk. Work goes on behind the clicks, so its results are awaited with the QTRY macros,
 * while a plain comparison claims that something holds already. Two tests call sendOpenly first,
 * as without it this machine sends no photos.
 */
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/uploading_device.h"
#include "core/files/own_folders.h"
#include "core/runtime/platform_capabilities.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "features/journal/providers/journal_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "support/job_result.h"
#include "support/test_journal.h"

using namespace std::chrono_literals;

// Somebody with photos that wait in drafts, on a machine that cannot send them.
struct Queue : CloudWindow {
  // The result of holderOf is dropped, the call itself is what counts. begin() yields the child
  // for whom draft() opens its drafts, so baby must be set before any test uses it.
  Queue() {
    holderOf(cloudUploadActivityProvider);
    baby = begin();
  }

  // Callers must go on with the returned draft and not with the one that was opened, since the
  // saved one has the text and the version that later steps are compared with.
  CloudDraft draft(const QString& body) {
    CloudDraftStore drafts(store());
    const CloudDraft draft = drafts.openDraft(baby);
    return drafts.saveDraft(draft, draft.journal.edit({{"body", body}}, CloudJournal::Source::Draft));
  }
  // Takes the way of a photo that is in the journal already: it is stored there first, then its
  // file and its record are handed to the preparation. The returned id is that of the upload task,
  // not of the photo. Tests that need different pictures in one draft pass a different look for
  // each.
  QString add(const CloudDraft& draft, int look) {
    const auto photo = storePhoto(look, {80, 60});
    const QString path = read(journalMediaStoreProvider)->fileFor(photo);
    const auto preparation = read(cloudUploadPreparationProvider);
    return resultOf(preparation->add({.path = path, .record = photo, .draft = draft})).id;
  }
  // As many more as these, without their files.
  void multiply(const QString& id, int count) {
    // The recursive table counts from 1 to count, and printf makes an id of each number: 99
    // becomes aaaaaaaa-aaaa-4aaa-8aaa-000000000099. That id also replaces the old one inside the
    // input path, and all other columns are copied as they are. The INSERT names no columns, so
    // the SELECT must list them in the order of the table. As counting starts with a row for 1,
    // even a count of 0 would add one.
    store().database().run(
        "INSERT INTO cloud_media_task SELECT installation, scope, key, baby_id, entry_id, kind, mime_type, "
        "preparation, replace(input, id, key), create_key, complete_key, process_key, cancel_key, phase, "
        "paused, cancel_requested, generation, retry_processing, started, received_bytes, error, "
        "lease_owner, "
        "lease_until, created_at, replaces_id, manual_pause, local_retained FROM cloud_media_task, "
        "(WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) "
        "SELECT printf('aaaaaaaa-aaaa-4aaa-8aaa-%012d', i) AS key FROM n) WHERE id = ?",
        count, id);
  }
  // The condition is pasted into the statement as it stands, so it has to be a complete SQL
  // expression. It counts the tasks of all drafts together.
  static int count(const char* condition) {
    return AppDatabase::instance().read<int>(std::string("SELECT count(*) FROM cloud_media_task WHERE ") +
                                             condition);
  }
  QStringList files() {  // one folder for each photo
    const auto uploads = read(cloudUploadStoreProvider);
    // The path follows the installation and scope of the store as it is now. Once the installation
    // has another name, this looks into another folder and no longer sees the earlier photos.
    const QDir folder(applicationFolder() + "/cloud_uploads/" + uploads->installation + '/' +
                      uploads->scope());
    return folder.entryList(QDir::NoDotAndDotDot | QDir::AllEntries);
  }

  // Small copies that the list has shown.
  static qsizetype copies() {
    // A folder that does not exist yet lists nothing, so this is 0 before the first small copy is
    // made.
    return QDir(QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/photos")
        .entryList(QDir::Files)
        .size();
  }

  QString baby;
};

class CloudUploadQueueTest : public QObject {
  Q_OBJECT

 private slots:
  void twoThousandPhotosWait() {
    // Stands before the Queue so that warnings from building the window count too. The last line
    // of the test wants none at all.
    const Warnings warnings;
    Queue queue;
    const QString id = queue.add(queue.draft("看鸭子"), 1);
    // With the one that was really prepared, this makes 2000, the number in the label that must
    // not appear below.
    queue.multiply(id, 1999);
    queue.click("照片与视频上传");
    QTRY_VERIFY(queue.says("仅本机 · 待上传"));
    QVERIFY(queue.says("看鸭子"));

    QVERIFY(queue.says(PlatformCapabilities::mediaUploadUnavailable()));
    // Neither the button for all nor the one for a single photo is offered, as this machine could
    // not do what they promise.
    QVERIFY(!queue.button("继续 2000 项") && !queue.button("继续上传"));

    // Among the numbers 1 to 1999, those that end in 99 are 99, 199 and so on up to 1999: twenty,
    // which is the number the button has to show.
    queue.store().database().run("UPDATE cloud_media_task SET cancel_requested = 1 WHERE id LIKE '%99'");
    queue.click("继续 20 项");  // removals need nothing to be sent
    queue.click("继续");
    QTRY_COMPARE(queue.count("phase = 'cancelled'"), 20);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void onePhotoIsRemovedAndTheDraftOpened() {
    const Warnings warnings;
    Queue queue;
    const CloudDraft draft = queue.draft("看鸭子");
    const QString id = queue.add(draft, 1);
    queue.click("照片与视频上传");
    // The small copy is there only after the list has drawn the photo. Without waiting for it, the
    // 0 at the end would prove nothing.
    QTRY_COMPARE(queue.copies(), 1);
    // Only the next answer to this request is held back, by ten seconds of the test's clock. The
    // 20 ms of qWait are real time in which the window can redraw, while that clock stands still
    // and the check remains open.
    queue.service.next("GET /v1/me").delay(10s);
    holderOf(cloudAccountProvider).verify();
    QTest::qWait(20);
    QVERIFY(queue.says("看鸭子"));  // while the account is checked, all stays as it was
    queue.clock.pass(10s);
    queue.click("打开原草稿");
    QTRY_VERIFY(queue.says("写成长日记"));
    queue.window.back();
    queue.click("保留草稿");
    queue.click("移除上传副本");
    queue.click("移除副本");
    QTRY_VERIFY(queue.says("这里暂时没有上传任务。"));
    // The row outlives the removal with the phase 'cancelled'; the folder of the photo and its
    // small copy go.
    QCOMPARE(queue.count("phase = 'cancelled'"), 1);
    QCOMPARE(queue.files(), QStringList());
    QCOMPARE(queue.copies(), 0);
    // Opening, keeping and the removal have together moved the draft on by exactly one version.
    QCOMPARE(CloudDraftStore(queue.store()).draft(draft.journal.id)->draftVersion, draft.draftVersion + 1);
    QCOMPARE(Warnings::all(), QStringList());
  }

  // The cloud knows nothing of its photos yet.
  void aDraftIsOpenedWhileThousandsOfUploadsAreStillRead() {
    Queue queue;
    const CloudDraft draft = queue.draft("看鸭子");
    const QString id = queue.add(draft, 1);
    // These 5001 tasks belong to another draft. The one that is opened has a single photo, and
    // must show it without mixing in the others.
    queue.multiply(queue.add(queue.draft("看鹅"), 2), 5000);
    const CloudDraft arranged = CloudSharingStore(queue.store()).editDraftMedia(draft, {id});
    // What setting up has sent is forgotten, so that the 0 below speaks of opening the editor
    // alone.
    queue.service.requests.clear();
    queue.window.app.navigator.push(
        std::make_unique<CloudJournalEditorScreenState>(read(cloudWorkspaceProvider), arranged));
    // Both texts must be there at the same moment: the photo is counted and its state is known,
    // from what lies on this machine, without one request.
    QTRY_VERIFY(queue.says("1/9 张 · 0/1 段") && queue.says("仅本机 · 待上传"));
    QCOMPARE(queue.service.requests.size(), 0u);
  }

  // Whose name was in the preferences, and went with them.
  void photosOfALostInstallationCanBeLeftOut() {
    Queue queue;
    const CloudDraft draft = queue.draft("看鸭子");
    // Nine is the number of photos that the editor gives as the limit, so the draft is full.
    for (int look = 1; look <= 9; ++look) queue.add(draft, look);
    QCOMPARE(queue.files().size(), 9);
    QVERIFY(Preferences::instance().remove("tandri_cloud_installation"));
    // The store has been read already, with the old name. It must be made anew, or the lost
    // preference would not be noticed.
    invalidate(cloudUploadStoreProvider);

    queue.click("照片与视频上传");
    queue.click("打开原草稿");
    QTRY_VERIFY(queue.says("9/9 张 · 0/1 段"));
    // Counts what remains after each removal: with left = 8 one task is cancelled, with left = 0
    // all nine are. A removal that took two at once, or none, would fail in its own round.
    for (int left = 8; left >= 0; --left) {
      queue.click("移除上传副本");
      queue.click("移除副本");
      QTRY_VERIFY(queue.says(QString("%1/9 张 · 0/1 段").arg(left)));
      QTRY_VERIFY(!read(cloudUploadActivityProvider).running);  // else the next one waits for a sync
      QCOMPARE(queue.count("phase = 'cancelled'"), 9 - left);
    }
    queue.window.back();
    queue.click("丢弃草稿");
    // The draft can be discarded as well, although its photos were prepared under a name that is
    // gone.
    QTRY_VERIFY(queue.store().drafts().isEmpty());
  }

  // Whoever has asked for it, and however long ago.
  void eachSyncEndsWithWhatWasToBeRemoved() {
    Queue queue;
    const CloudDraft draft = queue.draft("看鸭子");
    const QString id = queue.add(draft, 1);
    queue.add(draft, 2);
    // The wish is written straight into the store, past the buttons and the activity. The sync has
    // to find it there by itself, and must leave the second photo, which nobody asked to remove.
    read(cloudUploadStoreProvider)->requestCancel(id);
    queue.sync();
    QTRY_COMPARE(queue.count("phase = 'cancelled'"), 1);
    QCOMPARE(queue.files().size(), 1);
  }

  void whereTheProgramIsUsedPhotosFollowByThemselves() {
    Queue queue;
    sendOpenly(queue.window.app);
    queue.add(queue.draft("看鸭子"), 1);
    const auto uploads = [&] {
      // The whole path is compared, so only the request that begins an upload counts, not those
      // for its pieces, whose paths are longer.
      return std::ranges::count_if(queue.service.requests,
                                   [](const auto& one) { return one.path == "/v1/media/uploads"; });
    };
    // Sending is possible now, but the app mode has not been saved for this scope and child. The
    // same sync sends the photo only after that, so the mode is what decides.
    queue.sync();
    QCOMPARE(uploads(), 0);
    holderOf(appModeProvider).save({.scope = queue.store().scope.scope, .baby = queue.baby});
    queue.sync();
    QTRY_COMPARE(uploads(), 1);
  }

  void anErasedEntryOnlyHoldsUpTheOthers() {
    Queue queue;
    sendOpenly(queue.window.app);
    const auto others = queue.draft("看鸭子"), erased = queue.draft("看鹅");
    // The erased one stands between two photos of the other draft, so the run has one before it
    // and one after it.
    const QStringList ids{queue.add(others, 1), queue.add(erased, 2), queue.add(others, 3)};
    // The entry is erased while a piece of a photo is being sent, after the run has begun. Erasing
    // needs the lease of the store, which is given back at once so that the run can go on using
    // the store.
    queue.service.next("PUT /v1/media/").during([&] {
      const auto lease = queue.store().acquire();
      CloudErasureStore(queue.store()).applyErasure(*lease, erased.journal.id);
      queue.store().release(*lease);
    });
    const auto activity = [] { return read(cloudUploadActivityProvider); };
    const QString scope = queue.store().scope.scope;
    holderOf(cloudUploadActivityProvider).start(scope, ids);
    QVERIFY(activity().running);
    QTRY_VERIFY(!activity().running);
    QCOMPARE(activity().message(), "这条云端日记已永久删除，不能继续编辑或恢复。");
    // The others are paused by the run and not by hand. This difference lets an automatic run take
    // them up again.
    QCOMPARE(queue.count("paused = 1 AND manual_pause = 0"), 2);

    // The automatic run first clears away the erased photo and is still busy with the others when
    // the user logs out. Then it has to end without a message and give back its leases, or the
    // tasks would stay claimed.
    holderOf(cloudUploadActivityProvider).start(scope, ids, {.automatic = true});
    QTRY_COMPARE(queue.count("phase = 'cancelled'"), 1);
    QVERIFY(activity().running);
    holderOf(cloudAccountProvider).logout();
    QTRY_VERIFY(!activity().running && !activity().message);
    QTRY_COMPARE(queue.count("lease_owner IS NOT NULL"), 0);
  }
};

QTEST_MAIN(CloudUploadQueueTest)
#include "cloud_upload_queue_test.moc"
