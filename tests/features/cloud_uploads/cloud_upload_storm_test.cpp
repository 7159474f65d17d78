/*
 * Sends six photos through a service that misbehaves, while random moves pause, stop, remove,
 * reorder and switch off the machine. Each seed drives both the storm and the moves. The loop
 * starts a new run whenever the last one has ended, until each task is ready or cancelled. Then
 * the service is calmed, and the cloud, the disk and the keyring are compared with the order that
 * the draft should have.
 */
#include <QtTest>
#include <random>

#include "cloud/uploading_device.h"
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"

using namespace std::chrono_literals;

class CloudUploadStormTest : public QObject {
  Q_OBJECT

 private slots:
  void aStorm_data() { addStorms(); }

  // Somebody who pauses, goes on, removes and rearranges, on a machine that is switched off at any moment.
  void aStorm() {
    QFETCH(int, seed);
    UploadingDevice device;
    std::mt19937 random(seed);
    // Drawn anew in each turn of the loop, so 300 means about once in 300 turns.
    const auto oneIn = [&](unsigned times) { return random() % times == 0; };
    const CloudDraft draft = device.draft();
    QHash<QString, QString> photos;  // their hashes, by task
    QStringList order;               // of those that are to stay
    for (int look = 1; look <= 6; ++look) {
      // The second number is how many pieces the photo is sent in: 3, 2 and 1 for the first three
      // looks, and 1 for the rest.
      const auto photo = device.photo(look, std::max(1, 4 - look));
      order += device.add(photo, draft);
      photos[order.last()] = photo.sha256;
    }
    // Keeps all six, also the removed ones, as these have to be followed until they are cancelled.
    // Only order shrinks and is shuffled.
    const QStringList ids = order;
    const auto rearrange = [&](const std::optional<QString>& removed = {}) {
      // The draft is read again each time, since an earlier change has moved its version on.
      const auto now = device.machine.store->drafts().at(0);
      CloudSharingStore(*device.machine.store).editDraftMedia(*now, order, removed);
    };

    device.service.storm(seed);
    const auto isDone = [&] {
      return std::ranges::all_of(ids, [&](const QString& id) {
        const QString phase = device.task(id).phase;
        // A photo that is ready but to be removed is not done yet: its removal is still ahead.
        return phase == "cancelled" || (phase == "ready" && !device.task(id).cancelRequested);
      });
    };
    std::unique_ptr<CloudUploadRun> run;
    // Declared after run, and reset before it everywhere below, because the work goes on inside
    // the run and must not outlive it.
    std::optional<Job<>> work;
    for (int turns = 0; !isDone(); ++turns) {
      QVERIFY2(turns < 2'000'000, "it never ends");
      if (!work || work->done()) {
        run = device.run(ids);
        work = run->work();
      }
      const QString& one = ids[int(random() % ids.size())];
      if (oneIn(300)) run->pause(one);
      if (oneIn(400)) run->stop(oneIn(2));
      // At most two of the six are removed. removeOne is false for a photo that has gone already,
      // so none is removed twice.
      if (oneIn(800) && order.size() > 4 && order.removeOne(one)) rearrange(one);
      if (oneIn(600)) {
        std::ranges::shuffle(order, random);
        rearrange();
      }
      if (oneIn(300)) {
        work.reset();
        run.reset();
        device.kill();
      }
      device.turn();
    }
    work.reset();
    run.reset();
    device.service.calm();
    device.clock.pass(90s);  // what was still under way ends

    // Each photo has arrived once, as it was, and of the others nothing is left anywhere.
    for (const QString& id : ids) {
      const auto media = device.service.state.media.find(id);
      const bool there = media != device.service.state.media.end() && media->second.attachment;
      QCOMPARE(there, order.contains(id));
      if (there) QCOMPARE(media->second.attachment->variants[0].checksum, photos[id]);
    }
    // One folder and one key remain for each photo that stays, until its entry is published and
    // cleaned up.
    QCOMPARE(device.files().size(), order.size());
    QCOMPARE(qsizetype(device.app.keyring.entries.size()), order.size());

    CloudPublicationStore(*device.machine.store).publishDraft(*device.machine.store->drafts().at(0));
    device.sync();
    QCOMPARE(resultOf(cleanPublished(*device.uploads, device.machine.cloud, false)), order.size());
    QCOMPARE(device.files(), QStringList());
    QVERIFY(device.app.keyring.entries.empty());
    // Compares the sequence too, so the last shuffle must have reached the cloud.
    QCOMPARE(device.service.state.entries.at(draft.journal.id).now().mediaIds, order);
  }
};

QTEST_MAIN(CloudUploadStormTest)
#include "cloud_upload_storm_test.moc"
