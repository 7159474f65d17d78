/*
 * Lets two machines record, sync, fail, die and restart at random, then checks that they agree
 * with the cloud. Parent makes the changes and remembers the last text for each row on each
 * machine, dropping it when the row is deleted or the remote version is accepted. One test
 * restores the service from backups and asks that conflicts come to an end; the other runs a bad
 * connection and asks that no text is lost. Both first stir things up with failures ignored, then
 * go in rounds over both machines until a whole round brings nothing new.
 */
#include <QAbstractEventDispatcher>
#include <QThreadPool>
#include <random>

#include "cloud/care_family.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

// Somebody who records on both machines, and settles what was changed on both. Knows what must not be lost.
class Parent {
 public:
  explicit Parent(unsigned seed) : random(seed) {}

  bool oneIn(unsigned times) { return random() % times == 0; }

  void change(CareDevice& device) {
    auto& database = device.database();
    // Numbered, so each text stands for one change and can be looked for later.
    const QString note = "text " + QString::number(++texts);
    // Picks one of the first eight rows. An offset past the end finds none and a row is added:
    // with 3 rows, offsets 3 to 7 add one. A table thus fills quickly and then mostly sees rows
    // rewritten, or deleted one time in four.
    const auto row = database.read<std::optional<qint64>>(
        "SELECT id FROM baby_feeding_record ORDER BY id LIMIT 1 OFFSET ?", int(random() % 8));
    if (!row) {
      latest[{&device, database.insert("baby_feeding_record", {{"feed_time", Instant::now() + 123us},
                                                               {"type", "water"},
                                                               {"note", note},
                                                               {"created_at", Instant::now()}})}] = note;
    } else if (oneIn(4)) {
      remove(device, *row);
    } else {
      database.run("UPDATE baby_feeding_record SET note = ? WHERE id = ?", note, *row);
      latest[{&device, *row}] = note;
    }
  }

  // True when there was something to decide.
  bool decide(CareDevice& device, const std::function<QString(Job<>)>& wait) {
    // Takes the cloud's side throughout: where the remote record is missing or deleted the local
    // row goes too, otherwise the remote one is accepted. The local text is given up only if
    // accepting succeeded; after a failure it is still expected at the service.
    const auto sync = device.sync();
    const auto conflicts = sync->conflicts();
    for (const auto& conflict : conflicts) {
      const auto row = device.database().read<std::optional<qint64>>(
          "SELECT source_id FROM cloud_care_replica WHERE cloud_id = ?", conflict.cloudId);
      if (!conflict.remote || conflict.remote->deletedAt)
        remove(device, row.value());
      else if (wait(sync->acceptRemote(conflict)).isEmpty())
        latest.erase({&device, row.value()});
    }
    // True even if accepting failed, so the caller goes another round and the conflict is tried
    // again.
    return !conflicts.empty();
  }

  // Of all that was written last on a machine: what the service never got.
  QStringList lost(const CloudService& service) const {
    QByteArray sent;
    // Searches the bodies of the requests and not the present records, since a text that arrived
    // may have been replaced later. The quotes matter: without them "text 1" would be found inside
    // "text 12".
    for (const auto& request : service.requests) sent += request.body;
    QStringList texts;
    for (const auto& [where, text] : latest)
      if (!sent.contains('"' + text.toUtf8() + '"')) texts += text;
    return texts;
  }

 private:
  void remove(CareDevice& device, qint64 row) {
    device.database().run("DELETE FROM baby_feeding_record WHERE id = ?", row);
    // A deleted row's text need not reach the service any more.
    latest.erase({&device, row});
  }

  std::mt19937 random;
  int texts = 0;
  std::map<std::pair<const CareDevice*, qint64>, QString> latest;
};

// Two machines, a bad connection, kills and restores, and somebody who records all the time.
class CloudCareStormTest : public QObject {
  Q_OBJECT

 private slots:
  // Also when the service comes back from backups again and again.
  void whoeverAnswersIsLeftInPeace_data() { aStorm_data(); }
  void whoeverAnswersIsLeftInPeace() {
    QFETCH(int, seed);
    CareFamily all;
    Parent parent(seed);
    const std::array devices{&all.first, &all.second};
    // Accepts a living remote record and otherwise keeps the local side. True means there was
    // nothing to answer, so a round in which something was answered is not yet peace, even if each
    // answer worked.
    const auto answer = [](CareDevice& device) {
      const auto sync = device.sync();
      const auto conflicts = sync->conflicts();
      for (const auto& conflict : conflicts) {
        try {
          if (conflict.remote && !conflict.remote->deletedAt)
            resultOf(sync->acceptRemote(conflict));
          else
            sync->keepLocal(conflict);
        } catch (const CloudFailure&) {
          // It has changed meanwhile.
        }
      }
      return conflicts.empty();
    };
    ServiceState backup = all.cloud.state;
    for (int change = numberFrom("SYNC_CHANGES", 60); change; --change) {
      CareDevice& device = *devices[parent.oneIn(2)];
      device.use(all.clock);
      parent.change(device);
      // Failures are allowed here, as a restore may have come between; the rounds below have to
      // put things right.
      if (parent.oneIn(2)) (void)codeOf(device.sync()->uploadAll());
      if (parent.oneIn(2)) (void)codeOf(device.sync()->downloadChanges());
      if (parent.oneIn(10)) answer(device);
      // A backup may be restored several times and long after it was taken, so the service can
      // fall back behind what both machines have seen.
      if (parent.oneIn(10)) backup = all.cloud.state;
      if (parent.oneIn(20)) all.cloud.restore(backup);
      if (parent.oneIn(20)) device.kill();
    }
    bool peace = false;
    for (int round = 0; !peace; ++round) {
      QVERIFY(round < 10);
      peace = true;
      for (CareDevice* device : devices) {
        device->use(all.clock);
        // Done once for each machine, after the last restore and before its first upload of the
        // closing rounds.
        if (round == 0) resultOf(device->sync()->reconcileRecovery());
        const auto uploaded = resultOf(device->sync()->uploadAll());
        const auto downloaded = resultOf(device->sync()->downloadChanges());
        // answer stands first so that it runs whatever the counts are. Peace needs both machines
        // in the same round to have no conflict and nothing left for review.
        peace &= answer(*device) && uploaded.needsReview + downloaded.needsReview == 0;
      }
    }
  }

  void aStorm_data() { addStorms(); }
  void aStorm() {
    QFETCH(int, seed);
    CareFamily all;
    // The two machines write their times in different zones, so the final comparison also covers
    // the conversion.
    all.second.zone = "America/New_York";
    Parent parent(seed);
    const std::array devices{&all.first, &all.second};
    // Whenever nothing happens, time passes.
    const auto wait = [&](auto job) {
      // An idle event loop is not enough: work on a pool thread may still bring a result. The
      // clock moves on only when no such thread is active, or waits could run out while that work
      // is being done.
      while (!job.done())
        if (!QCoreApplication::eventDispatcher()->processEvents(QEventLoop::AllEvents) &&
            !QThreadPool::globalInstance()->activeThreadCount())
          all.clock.pass(1s);
      return codeOf(std::move(job));
    };
    const auto pass = [&](CareDevice& device) {
      const auto sync = device.sync();
      // The upload comes first and the download runs even if it failed. The joined codes are empty
      // only when both succeeded.
      const QString uploaded = wait(sync->uploadAll()), downloaded = wait(sync->downloadChanges());
      return uploaded + downloaded;
    };
    all.cloud.storm(seed);
    for (int change = numberFrom("SYNC_CHANGES", 60); change; --change) {
      CareDevice& device = *devices[parent.oneIn(2)];
      device.use(all.clock);
      parent.change(device);
      // Makes a change while an upload is on its way, so the answer belongs to a text that is no
      // longer the latest. The PUT may come in a later turn or from the other machine; the change
      // is still made on the device chosen here.
      if (parent.oneIn(10)) all.cloud.next("PUT").during([&] { parent.change(device); });
      if (parent.oneIn(2)) pass(device);
      if (parent.oneIn(10)) parent.decide(device, wait);
      if (parent.oneIn(20)) device.kill();
    }
    all.cloud.calm();
    all.clock.pass(121s);

    bool settled = false;
    for (int round = 0; !settled; ++round) {
      QVERIFY(round < 20);
      settled = true;
      for (CareDevice* device : devices) {
        device->use(all.clock);
        // A pass that uploads something changes these records, and the other machine may have gone
        // before it in this round. Another round is then needed, so settled asks for unchanged
        // records as well as no decisions.
        const auto before = all.cloud.state.careRecords;
        QCOMPARE(pass(*device), "");
        settled &= !parent.decide(*device, wait) && before == all.cloud.state.careRecords;
      }
    }
    // Comes after settling, when each text still remembered has had its chance to be sent.
    QCOMPARE(parent.lost(all.cloud), QStringList());
    // Deleted records are left out, since the machines have no row for them.
    QStringList inCloud;
    for (const auto& [id, record] : all.cloud.state.careRecords)
      if (!record.deletedAt)
        inCloud += record.payload["note"].get<QString>() + ' ' + record.recordTime.toString();
    inCloud.sort();
    for (CareDevice* device : devices) {
      device->use(all.clock);
      QStringList here;
      Statement rows(device->database(), "SELECT note, feed_time FROM baby_feeding_record");
      while (rows.next())
        here += rows.get<QString>("note") + ' ' + rows.get<Instant>("feed_time").toUtc().toString();
      here.sort();
      QCOMPARE(here, inCloud);
    }
  }
};

QTEST_MAIN(CloudCareStormTest)
#include "cloud_care_storm_test.moc"
