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

  // Somebody who pauses, goes on and changes his mind, on a machine that is switched off at any moment.
  void aStorm() {
    QFETCH(int, seed);
    UploadingDevice device;
    std::mt19937 random(seed);
    const auto oneIn = [&](unsigned times) { return random() % times == 0; };
    const CloudDraft draft = device.draft();
    QHash<QString, QString> photos;  // their hashes, by task
    for (int look = 1; look <= 6; ++look) {
      const auto photo = device.photo(look, std::max(1, 4 - look));
      photos[device.add(photo, draft)] = photo.sha256;
    }
    const QStringList ids = photos.keys();
    QSet<QString> removed;

    device.service.storm(seed);
    const auto isDone = [&] {
      return std::ranges::all_of(ids, [&](const QString& id) {
        const QString phase = device.task(id).phase;
        return phase == "cancelled" || (phase == "ready" && !device.task(id).cancelRequested);
      });
    };
    std::unique_ptr<CloudUploadRun> run;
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
      if (oneIn(800) && removed.size() < 2 && device.task(one).phase != "cancelled") {
        device.uploads->requestCancel(one);
        removed += one;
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
      QCOMPARE(there, !removed.contains(id));
      if (there) QCOMPARE(media->second.attachment->variants[0].checksum, photos[id]);
    }
    QCOMPARE(device.files().size(), ids.size() - removed.size());
    QCOMPARE(qsizetype(device.app.keyring.entries.size()), ids.size() - removed.size());

    CloudPublicationStore(*device.machine.store).publishDraft(*device.machine.store->drafts().at(0));
    device.sync();
    QCOMPARE(resultOf(cleanPublished(*device.uploads, device.machine.cloud, false)),
             ids.size() - removed.size());
    QCOMPARE(device.files(), QStringList());
    QVERIFY(device.app.keyring.entries.empty());
    const auto& entry = device.service.state.entries.at(draft.journal.id).now();
    QCOMPARE(entry.mediaIds.size(), ids.size() - removed.size());
  }
};

QTEST_MAIN(CloudUploadStormTest)
#include "cloud_upload_storm_test.moc"
