/*
 * Follows single photos through the upload services without a window. An UploadingDevice joins the
 * local store, the keyring, the files and a cloud that can be told how to answer the next request.
 * A photo is added to a draft, finish() or a run of its own sends it, publishing and a sync bring
 * its entry to the cloud, and cleanPublished then clears what is no longer needed here. The tests
 * break this path at chosen points and look at the phase of the task, the requests, the files and
 * the keys.
 */
#include <sys/stat.h>

#include <QtTest>

#include "cloud/uploading_device.h"
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"

using namespace std::chrono_literals;

// Compares only the beginning of method and path. "PUT" thus counts every piece sent, and a longer
// start narrows it down to one step of one upload. Refused requests count as well.
static qsizetype sent(const CloudService& service, const char* start) {
  return std::ranges::count_if(service.requests, [&](const ServiceRequest& request) {
    return (request.method + ' ' + request.path.toUtf8()).startsWith(start);
  });
}

// Somebody who pauses or removes what is being sent at that very moment.
static QString interrupted(UploadingDevice& device, const QString& id,
                           const std::function<void(CloudUploadRun&)>& act) {
  std::unique_ptr<CloudUploadRun> run = device.run({id});
  // act runs inside the first request for a piece, while the run waits for the answer. It happens
  // once; later pieces go through undisturbed.
  device.service.next("PUT /v1/media/uploads/").during([&] { act(*run); });
  const auto work = run->work();
  while (!work.done()) device.turn();
  // An empty string means that the run has noted no error for this photo, which is what a pause or
  // a stop should leave.
  const auto error = run->errors.find(id);
  return error == run->errors.end() ? QString() : error->second;
}

class CloudUploadTest : public QObject {
  Q_OBJECT

 private slots:
  void fromTheJournalToAnEntryInTheCloud() {
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    const auto photo = device.photo(1, 3);
    const QString id = device.add(photo, draft);
    struct stat file{};
    QCOMPARE(stat(QFile::encodeName(device.files().value(0)), &file), 0);
    // Two names for one file: that of the journal and that of the upload, which is a hard link. A
    // copy would give 1.
    QCOMPARE(file.st_nlink, 2U);  // the photo does not lie on the disk twice

    QCOMPARE(device.finish({id}).join(' '), "");
    QCOMPARE(device.task(id).phase, "ready");
    QCOMPARE(device.service.state.media.at(id).attachment->variants[0].checksum, photo.sha256);

    // Its file goes once the cloud has the entry too, and stays where the program is used with it.
    CloudPublicationStore(*device.machine.store).publishDraft(draft);
    const auto clean = [&] { return resultOf(cleanPublished(*device.uploads, device.machine.cloud, true)); };
    // Publishing only records the entry here. Nothing may be cleared before the sync has brought
    // it to the cloud.
    QCOMPARE(clean(), 0);
    device.sync();
    QCOMPARE(clean(), 1);
    QVERIFY(device.app.keyring.entries.empty());
    // With true as its last argument the cleaning gives up the key but keeps the file, which can
    // then be found by its entry and its id. Under any other entry it is not found.
    const auto kept = resultOf(localPublishedFile(*device.uploads, draft.journal.id, id));
    QCOMPARE(kept, device.files().value(0));
    QVERIFY(!resultOf(localPublishedFile(*device.uploads, newCloudID(), id)));

    // Erased for good, it goes from here too; the cloud does not know it any more by then.
    device.erase(draft.journal.id);
    // Erasing only marks the task. The file goes with the next run, and the journal's photo
    // remains, being another name of the same file.
    QCOMPARE(device.task(id).phase, "erasing");
    QCOMPARE(device.finish({id}).join(' '), "");
    QCOMPARE(device.files(), QStringList());
    QVERIFY(QFile::exists(device.pathOf(photo)));  // the journal's own
  }

  void oneThatCannotBeClearedHoldsUpNoOther() {
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    const QStringList ids{device.add(device.photo(1), draft), device.add(device.photo(2), draft)};
    QCOMPARE(device.finish(ids).join(' '), "");
    CloudPublicationStore(*device.machine.store).publishDraft(draft);
    device.sync();
    // Refuses the first call and allows the later ones: exchange returns true once and leaves
    // false behind. So the key of the first photo cannot be removed, but that of the second can.
    device.app.keyring.refuse = [first = true](auto&) mutable { return std::exchange(first, false); };
    // The failure is reported only after the second photo has had its turn. The first stays in
    // "cleaning", the second is "finished".
    QCOMPARE(codeOf(cleanPublished(*device.uploads, device.machine.cloud, true)), "media_cleanup_failed");
    QCOMPARE(device.task(ids[0]).phase, "cleaning");
    QCOMPARE(device.task(ids[1]).phase, "finished");
  }

  // Another machine has changed the entry too, and the user takes that version.
  void whatItsEntryGoesOnWithoutIsClearedOnceTheCloudLetsItGo() {
    UploadingDevice device;
    auto& store = *device.machine.store;
    const QString entry = device.machine.write("at the pond").desired.id;
    device.sync();
    const CloudDraft edit = CloudDraftStore(store).openDraft({}, {.entryId = entry});
    const QStringList ids{device.add(device.photo(1), edit), device.add(device.photo(2), edit)};
    QCOMPARE(device.finish(ids).join(' '), "");
    // The cloud's entry changes after the edit was opened and before it is published, so the sync
    // ends in a conflict with both versions kept.
    device.service.changeEntry(entry, {{"body", "and home"}});
    CloudPublicationStore(store).publishDraft(edit);
    device.sync();
    const auto clean = [&] { return resultOf(cleanPublished(*device.uploads, device.machine.cloud, true)); };
    // Time alone clears nothing. As long as the conflict is open, the photos may still be needed
    // for the local version, even after eight days.
    device.clock.pass(8 * 24h);
    QCOMPARE(clean(), 0);  // he may still take his own

    const auto both = store.get(entry).value();
    // The revision read together with the conflict goes along, so the choice applies to the
    // versions that were looked at.
    store.resolve(entry, {.choice = CloudConflictChoice::remote, .remoteVersion = both.remote->version},
                  both.localRevision);
    // The status 404 is not enough to take the photo for gone; the code in the answer counts. This
    // one is kept, while the other is cleared in the same pass, which leaves one file of two.
    device.service.next("GET /v1/media/uploads/").refuse(404, "server_error");  // not a word of the cloud's
    QCOMPARE(codeOf(cleanPublished(*device.uploads, device.machine.cloud, true)), "server_error");
    QCOMPARE(device.files().size(), 1);
    // Now the service really does not know the photo, and the same request that failed above lets
    // the rest be cleared.
    device.service.state.media.erase(ids[0]);
    QCOMPARE(clean(), 1);
    QCOMPARE(device.files(), QStringList());
    QVERIFY(device.app.keyring.entries.empty());
  }

  // The settings are gone, and a new installation goes on with what the old one had begun.
  void anUploadOutlivesItsInstallation() {
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    const QString id = device.add(device.photo(1, 2), draft), other = device.add(device.photo(2), draft);
    // Stopped while the first of two pieces is on its way, so that the new installation finds an
    // upload half done.
    interrupted(device, id, [](auto& run) { run.stop(true); });
    // Only the installation's name is new; the database and the folder are the same.
    device.uploads =
        std::make_shared<CloudUploadStore>(device.machine.store, newCloudID(), device.machine.disk.home());
    QCOMPARE(device.uploads->tasks().size(), 2);
    device.uploads->requestCancel(other);
    QCOMPARE(device.finish({id, other}).join(' '), "");
    QCOMPARE(device.task(id).phase, "ready");
    // Two pieces make two requests over both installations. A third would mean that the first
    // piece was sent again, or that the removed photo was sent at all.
    QCOMPARE(sent(device.service, "PUT"), 2);  // the first piece had arrived
    CloudPublicationStore(*device.machine.store).publishDraft(draft);
    device.sync();
    // Only the photo that was sent counts here. With false its file goes too, unlike with true.
    QCOMPARE(resultOf(cleanPublished(*device.uploads, device.machine.cloud, false)), 1);
    QCOMPARE(device.files(), QStringList());
    QVERIFY(device.app.keyring.entries.empty());
  }

  // An earlier version has prepared the photo anew when the settings were gone, under the same id.
  void ofOneIdTheLatestCounts() {
    UploadingDevice device;
    const QString id = device.add(device.photo(1), device.draft());
    // Saves the row, turns the one in the table into a failed one without a file, and puts the
    // saved one back. Now two rows share one id; they differ in their installation, for which the
    // id itself serves as a second name, and the good one was written last.
    device.machine.store->database().execute(
        "CREATE TEMP TABLE later AS SELECT * FROM cloud_media_task;"
        "UPDATE cloud_media_task SET installation = id, input = NULL, phase = 'failed';"
        "INSERT INTO cloud_media_task SELECT * FROM later");
    // replace changes the string it is called on, hence the copy. The result is the same path
    // under the other installation, and a file is put there so that both rows have something on
    // the disk.
    const QString copy = device.files().at(0),
                  before = QString(copy).replace(device.uploads->installation, id);
    QVERIFY(QDir().mkpath(QFileInfo(before).path()) && QFile::copy(copy, before));
    QCOMPARE(device.finish({id}).join(' '), "");
    QCOMPARE(device.task(id).phase, "ready");
    device.uploads->requestCancel(id);
    QCOMPARE(device.finish({id}).join(' '), "");
    QCOMPARE(device.files(), QStringList());
  }

  void amongThousandsEachIsFoundAtOnce() {
    UploadingDevice device;
    for (const QString column : {"id", "entry_id"}) {
      // SQLite writes "id=?" into its plan only where an index is searched by that column, also
      // when the query holds a plain value. A scan of the whole table would not have it.
      Statement plan(device.machine.store->database(),
                     "EXPLAIN QUERY PLAN SELECT * FROM cloud_media_task WHERE scope = '' AND " +
                         column.toStdString() + " = ''");
      QVERIFY(plan.next());
      QVERIFY2(plan.get<QString>("detail").contains(column + "=?"), qPrintable(plan.get<QString>("detail")));
    }
  }

  void aStepMayOutlastItsLease() {
    UploadingDevice device;
    const QString id = device.add(device.photo(1), device.draft());
    const auto slow = device.uploads->claim(id).value();
    device.clock.pass(10min);
    // The lease has run out, but nobody else has claimed the task, so the step still counts and
    // renews the lease. That is why the claim on the next line gets nothing.
    QCOMPARE(codeOf([&] { device.uploads->step(slow); }), "");
    QVERIFY(!device.uploads->claim(id));
    device.clock.pass(10min);
    // After ten more minutes another claim succeeds. From then on the first holder is too late,
    // and its step must fail instead of writing over the work of the new one.
    QVERIFY(device.uploads->claim(id));
    QCOMPARE(codeOf([&] { device.uploads->step(slow); }), "upload_lease_lost");
  }

  void aPauseBeatsARunningPass() {
    UploadingDevice device;
    const QString id = device.add(device.photo(1, 3), device.draft());
    // A pause is not a failure: the piece under way is completed, no second one follows, no error
    // is noted and the lease is given back.
    QCOMPARE(interrupted(device, id, [&](auto& run) { run.pause(id); }), "");
    QCOMPARE(sent(device.service, "PUT"), 1);
    QVERIFY(device.task(id).paused && !device.task(id).error && !device.task(id).leaseOwner);
    device.finish({id}, {.automatic = true});
    QCOMPARE(sent(device.service, "PUT"), 1);  // only the user ends his pause

    device.service.next("PUT").refuse(409, "upload_state_conflict");
    // Without automatic the run counts as the user's own wish and ends his pause. It then meets
    // the refusal, which is noted in the task, and the next run goes on from there.
    QCOMPARE(device.finish({id}).join(' '), "upload_state_conflict");
    QCOMPARE(device.task(id).error, "upload_state_conflict");
    QCOMPARE(device.finish({id}).join(' '), "");
    QCOMPARE(device.task(id).phase, "ready");
    // One piece before the pause, one that was refused, and the two that were left of three: 1 + 1
    // + 2 = 4.
    QCOMPARE(sent(device.service, "PUT"), 4);  // the first piece had arrived
    QCOMPARE(sent(device.service, "POST /v1/media/uploads/" + id.toUtf8() + "/process"), 1);
  }

  void aRemovedPhotoLeavesNothingBehind_data() {
    QTest::addColumn<QString>("state");
    for (const char* state : {"never sent", "half sent", "refused", "ready"}) QTest::newRow(state) << state;
  }
  void aRemovedPhotoLeavesNothingBehind() {
    QFETCH(const QString, state);
    UploadingDevice device;
    const QString id = device.add(device.photo(1, 2), device.draft());
    if (state == "half sent") interrupted(device, id, [&](auto& run) { run.stop(true); });
    if (state == "refused") {
      device.service.next("POST /v1/media/uploads").refuse(409, "media_quota_exceeded");
      QCOMPARE(device.finish({id}).join(' '), "media_quota_exceeded");
      // The refusal is set once more after the first was used up, so a request to begin the upload
      // is also refused during the removal. The photo must be cancelled all the same.
      device.service.next("POST /v1/media/uploads").refuse(409, "media_quota_exceeded");
    }
    if (state == "ready") device.finish({id});
    const auto before = device.service.requests.size();
    // A photo that was never sent has to go even when the keyring refuses everything, as the cloud
    // need not be told.
    if (state == "never sent") device.app.keyring.refuse = [](auto&) { return true; };

    device.uploads->requestCancel(id);
    QCOMPARE(device.finish({id}).join(' '), "");
    QCOMPARE(device.task(id).phase, "cancelled");
    QCOMPARE(device.files(), QStringList());
    QVERIFY(device.app.keyring.entries.empty());
    const auto& media = device.service.state.media;
    QVERIFY(!media.contains(id) || media.at(id).state == "cancelled");
    // Compares two truths: there are no further requests exactly when the photo was never sent. In
    // the other states the cloud has to be asked.
    QCOMPARE(device.service.requests.size() == before, state == "never sent");
  }

  // Nothing behind a link is read, written or removed, wherever it stands.
  void aPlantedLink_data() {
    QTest::addColumn<int>("level");
    // Level 0 is the file itself, 1 the folder of its task, 2 that of the scope, 3 that of the
    // installation and 4 cloud_uploads. Each step of the loop below goes up by one folder.
    for (int level = 0; level <= 4; ++level) QTest::addRow("%d", level) << level;
  }
  void aPlantedLink() {
    QFETCH(const int, level);
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    const QString id = device.add(device.photo(1), draft);
    QString path = device.files().value(0);  // …/cloud_uploads/installation/scope/task/input
    for (int i = 0; i < level; ++i) path = QFileInfo(path).path();
    const QString elsewhere = device.app.folder.path() + "/elsewhere";
    // The real file or folder is moved away and a link put in its place, so what is behind the
    // link looks right in every way and only the link gives it away.
    QVERIFY(QFile::rename(path, elsewhere));
    QVERIFY(QFile::link(elsewhere, path));
    const auto contents = [&] {
      // Lists names below the folder. At level 0 there is a file and no folder, so the list is
      // empty both times and the check that it still exists does the work.
      QStringList all;
      QDirIterator found(elsewhere, QDir::AllEntries | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
      while (found.hasNext()) all += found.next();
      return all;
    };
    const QStringList before = contents();

    QCOMPARE(device.finish({id}).join(' '), level ? "media_storage_failed" : "media_file_changed");
    QCOMPARE(sent(device.service, "POST /v1/media"), 0);
    device.uploads->requestCancel(id);
    // At level 0 the link itself can be removed without touching its target. Higher up, removing
    // the file would mean going through the link, so the cleaning fails instead.
    QCOMPARE(device.finish({id}).join(' '), level ? "media_cleanup_failed" : "");
    // From level 2 on the link also lies above the folder of any new task. At level 1 only the
    // folder of the first photo is a link, and another photo would not meet it.
    if (level > 1) {
      CloudUploadPreparation preparation(device.uploads);
      QCOMPARE(codeOf(preparation.add(device.upload(device.photo(2), draft))), "media_storage_failed");
    }
    QVERIFY(QFile::exists(elsewhere));
    QCOMPARE(contents(), before);
  }

  void aDraftHasRoomForTenAndOneReplacesAnother() {
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    QStringList ids;
    for (int look = 0; look < 9; ++look) ids += device.add(device.photo(look), draft);
    CloudUploadPreparation preparation(device.uploads);
    auto upload = device.upload(device.photo(9), draft);
    // Nine are in the draft and one more is too many. It is refused without leaving a folder
    // behind.
    QCOMPARE(codeOf(preparation.add(upload)), "media_count_limit");
    QCOMPARE(device.files().size(), 9);

    // A replacement does not add to the number, so the full draft takes it. It inherits the place
    // of the old photo, the fourth, and the old one is marked for removal.
    upload.replacesId = ids[3];
    ids[3] = resultOf(preparation.add(upload)).id;
    QCOMPARE(CloudSharingStore(*device.machine.store).draftMediaOrder(draft), ids);
    QVERIFY(device.task(*upload.replacesId).cancelRequested);
    // Needs an id of its own, since adding again under the same id only returns the task that
    // exists.
    upload.taskId = newCloudID();
    QCOMPARE(codeOf(preparation.add(upload)), "local_version_conflict");  // it has gone already
  }

  void whatTheUserChoosesIsPreparedAnew() {
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    CloudUploadPreparation preparation(device.uploads);
    auto upload = device.upload(device.photo(1), draft);
    // Without a record of the journal the photo counts as freshly chosen, and a file of its own is
    // made for it.
    upload.record.reset();
    const auto task = resultOf(preparation.add(upload));
    QVERIFY(device.uploads->folder(task).holds(*task.input));
    QCOMPARE(resultOf(preparation.add(upload)).createKey, task.createKey);  // with the same id it is the same

    upload = device.upload(device.photo(2), draft);
    // Copied before the guard is set, so that the inner add does not call the guard again and run
    // in circles.
    const auto same = upload;
    upload.guard = [&] {  // another window prepares it too, and is faster
      const auto known = device.uploads->get(same.taskId);
      // The guard does nothing before the task has a row, or once its file is there. Only in
      // between does the second window step in, complete the task and let the first one fail. That
      // failure must not take away the file which the second has made.
      if (!known || known->input) return;
      resultOf(preparation.add(same));
      throw CloudFailure("session_changed");
    };
    QCOMPARE(codeOf(preparation.add(upload)), "session_changed");
    QVERIFY(device.uploads->folder(device.task(same.taskId)).holds(*device.task(same.taskId).input));

    // A text file cannot be read as a picture. The user gets a message, and no task is left
    // behind.
    upload = {.path = testsFolder() + "/CMakeLists.txt", .draft = draft};
    QString failure;
    resultOf(preparation.add(upload), failure);
    QCOMPARE(failure, "无法读取照片，请重新选择");
    QVERIFY(!device.uploads->get(upload.taskId));
    upload = device.upload(device.photo(1), draft);
    upload.guard = [&] {  // another window changes the draft meanwhile
      // Saving the draft moves its version on as soon as the task has its row. The finished photo
      // no longer fits the draft it was meant for, so the row remains with an error and its file
      // goes.
      if (device.uploads->get(upload.taskId))
        CloudDraftStore(*device.machine.store).saveDraft(*device.machine.store->drafts()[0], draft.journal);
    };
    QCOMPARE(codeOf(preparation.add(upload)), "local_version_conflict");
    QCOMPARE(device.task(upload.taskId).error, "media_preparation_interrupted");
    QCOMPARE(device.files().size(), 2);
    // From here on each UPDATE of the table fails while an INSERT still works. The next photo gets
    // its row, but its failure cannot be written into it. The first cause must still be the one
    // reported, and the file must go.
    device.uploads->database().run(  // as on a full disk
        "CREATE TEMP TRIGGER full BEFORE UPDATE ON cloud_media_task BEGIN SELECT RAISE(ABORT, 'full'); END");
    upload = device.upload(device.photo(1), *device.machine.store->drafts()[0]);
    upload.guard = [&] { require(!device.uploads->get(upload.taskId), "session_changed"); };
    QCOMPARE(codeOf(preparation.add(upload)), "session_changed");
    QCOMPARE(device.files().size(), 2);
    // An empty guard, so that the refusal of videos is what ends the last attempt and not the
    // guard before it.
    upload.guard = [] {};
    upload.isVideo = true;
    QCOMPARE(codeOf(preparation.add(upload)), "video_preparation_unavailable");
  }

  void theNetworkDecides() {
    // An empty string stands for no objection.
    const auto objection = [](const CloudUploadNetworkState& state, bool allowCellular = false) {
      return state.objection(allowCellular).value_or("");
    };
    // All begins at its worst: not supported, offline, constrained, expensive and without Wi-Fi.
    // Each step takes away one obstacle and shows the next, which also fixes the order in which
    // they are named.
    CloudUploadNetworkState state;
    QCOMPARE(objection(state), "upload_network_unsupported");
    state.supported = true;
    QCOMPARE(objection(state, true), "network_unavailable");
    state.online = true;
    QCOMPARE(objection(state, true), "upload_low_data");
    state.constrained = false;
    QCOMPARE(objection(state), "upload_wifi_required");
    // Allowing cellular lifts only the demand for Wi-Fi; the obstacles before it hold regardless.
    QCOMPARE(objection(state, true), "");
    state.wifi = true;
    QCOMPARE(objection(state), "upload_wifi_required");  // the hotspot of a phone
    state.expensive = false;
    QCOMPARE(objection(state), "");
    state.vpn = true;
    QCOMPARE(objection(state), "upload_network_unverified");

    // When it is another one in the middle of a photo, all wait for the next run.
    UploadingDevice device;
    const CloudDraft draft = device.draft();
    const QStringList ids{device.add(device.photo(1, 2), draft), device.add(device.photo(2), draft)};
    const auto run = device.run(ids);
    // The state still has the VPN set, so the network turns unsuitable while the first piece is on
    // its way, and the run is told at once.
    device.service.next("PUT").during([&] {
      cloudUploadNetworkProvider.set(state);
      run->followNetwork();
    });
    const auto work = run->work();
    while (!work.done()) device.turn();
    QCOMPARE(run->reason, "upload_network_unverified");
    // Also the second photo is paused, whether it had begun or not. As the user did not ask for
    // it, an automatic run may go on once the VPN is gone, unlike after a pause of his own.
    for (const QString& id : ids) QVERIFY(device.task(id).paused && !device.task(id).pausedByUser);
    state.vpn = false;
    cloudUploadNetworkProvider.set(state);
    QCOMPARE(device.finish(ids, {.automatic = true}).join(' '), "");
    for (const QString& id : ids) QCOMPARE(device.task(id).phase, "ready");
  }
};

QTEST_MAIN(CloudUploadTest)
#include "cloud_upload_test.moc"
