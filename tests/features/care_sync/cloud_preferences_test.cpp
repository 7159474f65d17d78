/*
 * Tests how two installations of one family keep their care settings equal through a simulated
 * cloud service. Each Device has its own disk, store and sync object, but Preferences is a single
 * instance for the whole program, so a device has to be put in use before its settings are read,
 * written or synced. Family runs the jobs by turning the event loop and moving a test clock when
 * nothing is left to do. The cases cover first contact, conflicts and choices, restored or lost
 * cloud data and damaged local data, and end with a random storm of failures and kills.
 */
#include <QAbstractEventDispatcher>
#include <QtTest>
#include <random>

#include "cloud/synced_devices.h"
#include "core/cloud/cloud_failure.h"
#include "core/runtime/preferences.h"
#include "features/care_sync/services/care_preferences.h"
#include "features/care_sync/services/cloud_preferences_sync.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// An installation of the family. The program's preferences are those of the one in use.
struct Device : SyncedDevice {
  Device(CloudService& service, QString babyId) : SyncedDevice(service), babyId(std::move(babyId)) {
    store->observeRestoreGeneration(1);
    start();
  }
  // Also called after a kill, so the new sync object has only what the store and the disk kept,
  // not what the old one had in memory.
  void start() {
    sync = std::make_unique<CloudPreferencesSync>(store, cloud, babyId);
    use();
  }
  // Reloads when the preferences already live on this device's disk, and otherwise moves them
  // there. Code that touches Preferences::instance() directly depends on the device that was used
  // last.
  void use() const {
    if (Preferences::path().startsWith(disk.home()))
      Preferences::instance().reload();
    else
      startPreferencesIn(disk.home());
  }
  void kill() {
    SyncedDevice::kill();
    start();
  }

  // Reading has a side effect: this device stays the one in use afterwards.
  Json settings() const {
    use();
    return storedCarePreferences();
  }
  void set(const Json& changes) const {
    use();
    Preferences::instance().save(changes);
  }

  const QString babyId;
  std::unique_ptr<CloudPreferencesSync> sync;
};

// A run under way. Its outcome: "changed" or "", or the code of its failure.
struct Run : QObject {
  Run(Device& device, std::optional<CloudPreferencesSync::Choice> choice) {
    wait(device.sync->run(std::move(choice)));
  }
  // The job yields true when it wrote to the settings here, which becomes "changed". A run that
  // only sent something up, or found nothing to do, ends as "".
  Job<> wait(Job<bool> run) {
    try {
      outcome = co_await std::move(run) ? "changed" : "";
    } catch (const CloudFailure& failure) {
      outcome = failure.code;
    } catch (const Abandoned&) {
      outcome = "killed";
    }
  }
  // Empty for as long as the run is under way; the loops that wait for a run test exactly this.
  std::optional<QString> outcome;
};

// The settings that hang together in these tests.
static Json setOf(int number) {
  return {{"baby_name", QString::number(number)},
          {"hospital_name", QString::number(number)},
          {"reminder_hour", number % 24}};
}
// The reverse of setOf(). Names that are not set count as 0, and a set whose parts disagree ends
// the program, because settings must travel whole.
static int numberOf(const Json& settings) {
  const auto text = [&](const char* key) {
    return settings.at(key).is_null() ? "0" : settings.at(key).get<QString>();
  };
  const int number = text("baby_name").toInt();
  // For 0 the hour is not compared: setOf(0) would have the hour 0, but settings that were never
  // written need not have one.
  const bool whole =
      text("hospital_name").toInt() == number && (number == 0 || settings.at("reminder_hour") == number % 24);
  if (!whole) qFatal("a mixture: %s", qPrintable(writeJson(settings)));
  return number;
}

class CloudPreferencesTest : public QObject {
  Q_OBJECT

  struct Family {
    // Members are built from top to bottom: the devices need the service and the baby's id, and
    // the clock and the app are there before all of them.
    TestClock clock{"2025-03-01T08:30"};
    TestApp app;
    CloudService service;
    const QString babyId = newCloudID();
    Device phone{service, babyId}, laptop{service, babyId};

    Family() {
      const QString accountId = phone.session.accountId;
      service.state.babies[babyId] = {
          .id = babyId, .ownerId = accountId, .name = "Mimi", .gender = "girl", .version = 1};
    }
    // Runs at the end of each test that has a Family, so a complaint of the service fails the test
    // even where its own checks pass.
    ~Family() { QCOMPARE(service.complaints(), QStringList()); }

    void turn() {
      // Time moves only when no event was waiting. Delays and timeouts therefore pass without real
      // waiting, and not before the work at hand is done.
      if (!QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) clock.pass(1s);
    }
    QString run(Device& device, std::optional<CloudPreferencesSync::Choice> choice = {}) {
      device.use();
      const Run run(device, std::move(choice));
      while (!run.outcome) turn();
      return *run.outcome;
    }
    // The choice carries the conflict as the device knows it now. There has to be one, since
    // value() throws on an empty optional.
    QString choose(Device& device, bool useRemote) {
      device.use();
      return run(device, CloudPreferencesSync::Choice{useRemote, device.sync->conflict().value()});
    }
    CloudCareRecord& record() { return service.state.careRecords.begin()->second; }
    // The phone only sends, so its run ends as ""; the laptop takes the set over and reports
    // "changed".
    void agree() {  // on the set 1
      phone.set(setOf(1));
      QCOMPARE(run(phone), "");
      QCOMPARE(run(laptop), "changed");
    }
    // Leaves 3 in the cloud and 2 on the phone, which has not run since. Its next run is the one
    // that finds the conflict.
    void changeBoth() {  // the laptop tells the cloud first
      agree();
      phone.set(setOf(2));
      laptop.set(setOf(3));
      run(laptop);
    }
  };

 private slots:
  void allSettingsTravel() {
    Family family;
    const Json all{{"baby_name", "豆豆 👶"},
                   {"baby_gender", "girl"},
                   {"baby_birth_date", "2025-02-03T00:00:00.000"},
                   {"due_date", "2025-02-20T00:00:00.000"},
                   {"hospital_name", "市一医院"},
                   {"hospital_phone", "021-555 0100"},
                   {"postpartum_start_date", "2025-02-03"},
                   {"postpartum_visit_reminder_enabled", true},
                   {"reminder_enabled", false},
                   {"reminder_hour", 0},
                   {"reminder_minute", 59},
                   {"smart_enabled", true},
                   {"abnormal_enabled", true},
                   {"abnormal_hour", 23},
                   {"pattern_enabled", false},
                   {"tandri_home_destination", 0}};
    family.phone.set(all);
    QCOMPARE(family.run(family.phone), "");
    family.laptop.set({{"tandri_home_destination", 1}});  // as every program does at its first start
    QCOMPARE(family.run(family.laptop), "changed");
    QVERIFY(family.laptop.settings() == family.phone.settings());
    // The comparison above has put both devices in use, in an order the language leaves open.
    // Either will do here, as their settings are equal.
    QCOMPARE(Preferences::instance().date("due_date"), QDate(2025, 2, 20));
    QVERIFY(std::ranges::none_of(family.laptop.settings(), &Json::is_null));

    // Once both sides agree, further runs must not write: the version of the record would rise
    // with each write.
    const auto writes = family.record().version;
    for (Device* device : {&family.phone, &family.laptop}) QCOMPARE(family.run(*device), "");
    QCOMPARE(family.record().version, writes);

    // A null takes a setting away. The removal has to reach the phone like any other change,
    // instead of being filled up again from there.
    family.laptop.set({{"baby_birth_date", nullptr}, {"reminder_hour", 7}});
    QCOMPARE(family.run(family.laptop), "");
    QCOMPARE(family.run(family.phone), "changed");
    QVERIFY(family.phone.settings() == family.laptop.settings());
    family.phone.use();
    QCOMPARE(Preferences::instance().string("due_date"), "2025-02-20T00:00:00.000");  // left as it was
  }

  void theBabysProfileGoesBothWays() {
    Family family;
    Device& phone = family.phone;
    const auto lease = phone.store->acquire();
    CloudBabyStore babies(*phone.store);
    babies.cacheBabies(*lease, {family.service.state.babies[family.babyId]});
    QCOMPARE(family.run(phone), "changed");
    QCOMPARE(phone.settings().at("baby_name"), "Mimi");
    QCOMPARE(family.record().payload.at("baby_gender"), "girl");

    // The profile and the settings say the same here, so no request may be queued for the baby.
    phone.sync->updateBabyProjection();
    QVERIFY(!babies.babies().at(0).request);
    // A blank name holds back the whole update, the new due date included.
    phone.set({{"baby_name", " "}, {"due_date", "2025-02-20T00:00:00.000"}});
    phone.sync->updateBabyProjection();
    QVERIFY(!babies.babies().at(0).request);
    // With a usable name both changes go out together: the name is trimmed, and the date loses its
    // time of day.
    phone.set({{"baby_name", "Momo "}});
    phone.sync->updateBabyProjection();
    const auto sent = babies.babies().at(0);
    QVERIFY(sent.request && sent.baby.name == "Momo" && sent.baby.dueDate == "2025-02-20");
  }

  void onlyWhatTheCloudDoesNotKnowIsAConflictOnTheFirstDay() {
    // The laptop has never synced, so there is no earlier agreement to compare with. Its gender
    // "unknown" gives way to "girl" in the first case, where the name is the same in both places.
    // A different name is something the cloud does not know, and the run then stops without
    // touching it.
    for (const auto& [name, outcome] : {std::pair("豆豆", "changed"), {"小满", "preferences_conflict"}}) {
      Family family;
      family.phone.set({{"baby_name", "豆豆"}, {"baby_gender", "girl"}, {"hospital_name", "市一医院"}});
      QCOMPARE(family.run(family.phone), "");
      family.laptop.set({{"baby_name", name}, {"baby_gender", "unknown"}});
      QCOMPARE(family.run(family.laptop), outcome);
      QCOMPARE(family.laptop.settings().at("baby_name"), Json(name));
    }
  }

  void changesOnBothSidesWaitForTheUser_data() {
    QTest::addColumn<bool>("useRemote");
    QTest::addColumn<int>("kept");
    QTest::newRow("those here") << false << 2;
    QTest::newRow("those in the cloud") << true << 3;
  }
  void changesOnBothSidesWaitForTheUser() {
    QFETCH(bool, useRemote);
    QFETCH(int, kept);
    Family family;
    family.agree();
    family.phone.set(setOf(2));
    family.laptop.set(setOf(3));
    QCOMPARE(family.run(family.laptop), "");
    // The second run must report the same conflict again; neither of them may write to either
    // side.
    for (int i = 0; i < 2; ++i) QCOMPARE(family.run(family.phone), "preferences_conflict");
    QVERIFY(numberOf(family.phone.settings()) == 2 && numberOf(family.record().payload) == 3);

    // This choice describes the settings before smart_enabled was added. It must be refused,
    // because the user has not decided about the set that is there now.
    const auto stale = CloudPreferencesSync::Choice{useRemote, family.phone.sync->conflict().value()};
    family.phone.set({{"smart_enabled", true}});
    QCOMPARE(family.run(family.phone, stale), "local_version_conflict");
    // Takes the addition back, so the phone holds plain set 2 again for the choice that counts.
    family.phone.set({{"smart_enabled", nullptr}});

    QCOMPARE(family.choose(family.phone, useRemote), useRemote ? "changed" : "");
    QVERIFY(!family.phone.sync->conflict());
    family.run(family.laptop);
    for (const Device* device : {&family.phone, &family.laptop}) QCOMPARE(numberOf(device->settings()), kept);
  }

  void thoseHereAreKeptAlsoWhenOnlyTheCloudHadChanged() {
    Family family;
    family.changeBoth();
    QCOMPARE(family.run(family.phone), "preferences_conflict");
    // Back to the set both had agreed on. Seen from there only the cloud has changed, to 3, and a
    // plain run could just take that over. The user's choice must still put 1 in its place.
    family.phone.set(setOf(1));
    family.service.next("PUT").refuse(409, "version_conflict");  // somebody else was faster
    QCOMPARE(family.choose(family.phone, false), "version_conflict");
    QCOMPARE(family.run(family.phone), "preferences_conflict");
    // Without the reply the phone cannot know whether its write took effect. The conflict has to
    // outlast the failure, as the next choose() reads it, and choosing again must end well.
    family.service.next("PUT").loseReply();
    QCOMPARE(family.choose(family.phone, false), "network_unavailable");
    QCOMPARE(family.choose(family.phone, false), "");
    QVERIFY(numberOf(family.phone.settings()) == 1 && numberOf(family.record().payload) == 1);
  }

  void aChoiceIsAboutWhatTheCloudHasNow() {
    Family family;
    family.changeBoth();
    QCOMPARE(family.run(family.phone), "preferences_conflict");
    family.laptop.set(setOf(4));
    family.run(family.laptop);
    // The phone's conflict still speaks of 3 while the cloud has 4 by now, so the choice is
    // refused and the phone keeps 2. The refusal also brings the conflict up to date: the same
    // choice succeeds next, with no run in between.
    QCOMPARE(family.choose(family.phone, true), "version_conflict");
    QCOMPARE(numberOf(family.phone.settings()), 2);
    QCOMPARE(family.choose(family.phone, true), "changed");
    QCOMPARE(numberOf(family.phone.settings()), 4);
  }

  void equalSettingsAreNoConflict() {
    Family family;
    family.agree();
    // Both make the same change on their own. The phone sends it, and the laptop finds its own set
    // in the cloud, so neither has its settings written.
    for (const Device* device : {&family.phone, &family.laptop}) device->set(setOf(2));
    for (Device* device : {&family.phone, &family.laptop}) QCOMPARE(family.run(*device), "");

    const ServiceState backup = family.service.state;
    family.laptop.set(setOf(3));
    family.run(family.laptop);
    family.service.restore(backup);
    for (const Device* device : {&family.phone, &family.laptop}) device->store->observeRestoreGeneration(2);
    QCOMPARE(family.run(family.phone), "");
    // The restored cloud is back at 2. The phone has 2 as well, but the laptop's 3 came after the
    // backup and must not be replaced unasked.
    QCOMPARE(family.run(family.laptop), "preferences_conflict");
    // Setting the same values by hand settles the conflict without a choice.
    family.laptop.set(setOf(2));
    QCOMPARE(family.run(family.laptop), "");
    QVERIFY(!family.laptop.sync->conflict());
  }

  // The laptop has gone on from the backup, and the phone has not heard of one yet.
  void whatARestoredServiceHasReplacesNothing() {
    Family family;
    family.agree();
    const ServiceState backup = family.service.state;
    family.phone.set(setOf(2));
    QCOMPARE(family.run(family.phone), "");
    family.service.restore(backup);
    family.laptop.store->observeRestoreGeneration(2);
    // Set 1 is what the backup holds, so only 3 is written. That write raises the restored version
    // just as the phone's set 2 had raised it before, so equal versions now stand for different
    // settings.
    for (int number : {1, 3}) {  // and so to the same version
      family.laptop.set(setOf(number));
      QCOMPARE(family.run(family.laptop), "");
    }
    QCOMPARE(family.run(family.phone), "recovery_in_progress");
    QCOMPARE(numberOf(family.phone.settings()), 2);
    family.phone.store->observeRestoreGeneration(2);
    QCOMPARE(family.run(family.phone), "preferences_conflict");
  }

  void settingsThatTheBackupLacksGoUpAgain() {
    Family family;
    // Taken before the first sync, so this backup has no care record at all.
    const ServiceState backup = family.service.state;
    family.agree();
    family.service.restore(backup);
    for (Device* device : {&family.phone, &family.laptop}) {
      // The new generation explains why the record is gone, so the phone may send its settings
      // again; the laptop then finds them equal to its own.
      device->store->observeRestoreGeneration(2);
      QCOMPARE(family.run(*device), "");
    }
    QCOMPARE(numberOf(family.record().payload), 1);
  }

  void whatTheCloudHasLostIsNotWrittenAgain_data() {
    QTest::addColumn<bool>("forgotten");
    QTest::newRow("deleted") << false;
    QTest::newRow("forgotten") << true;
  }
  void whatTheCloudHasLostIsNotWrittenAgain() {
    QFETCH(bool, forgotten);
    Family family;
    family.agree();
    family.record().deletedAt = Instant::now();
    if (forgotten) family.service.forget(family.record().id);
    // No new restore generation was announced here, so a missing record is not a reason to write
    // it again. The run fails and the settings on the phone stay.
    QCOMPARE(family.run(family.phone), "cloud_record_missing");
    QCOMPARE(family.phone.sync->conflict().value().cloud, CloudPreferencesSync::historyMissing);
    QCOMPARE(numberOf(family.phone.settings()), 1);
  }

  void aChangeDuringTheWaitIsNotWrittenOver() {
    Family family;
    family.agree();
    // Changes the phone's settings while its next read is on the way, after the run has begun but
    // before the answer is there.
    const auto changing = [&](int number) {
      family.service.next("GET /v1/care-records/").during([&family, number] {
        family.phone.set(setOf(number));
      });
    };
    family.laptop.set(setOf(2));
    family.run(family.laptop);
    // The phone still has 1 when it starts and would simply take 2 from the cloud. The change to 3
    // in the meantime turns this into a conflict.
    changing(3);
    QCOMPARE(family.run(family.phone), "preferences_conflict");
    changing(4);
    QCOMPARE(family.choose(family.phone, true), "local_version_conflict");
    QCOMPARE(numberOf(family.phone.settings()), 4);

    // The write carries set 4, which was chosen; 5 comes too late for it and goes up with the next
    // run.
    family.service.next("PUT").during([&] { family.phone.set(setOf(5)); });
    QCOMPARE(family.choose(family.phone, false), "");
    QCOMPARE(numberOf(family.record().payload), 4);
    QCOMPARE(family.run(family.phone), "");
    QCOMPARE(numberOf(family.record().payload), 5);
  }

  void whatTheServiceRefusesDoesNotStopWhatComesLater() {
    Family family;
    family.agree();
    family.phone.set(setOf(2));
    // The refused request must not be kept and sent again ahead of newer settings, or set 3 would
    // never arrive.
    family.service.next("PUT").refuse(400, "invalid_care_payload");
    QCOMPARE(family.run(family.phone), "invalid_care_payload");
    family.phone.set(setOf(3));
    QCOMPARE(family.run(family.phone), "");
    QCOMPARE(numberOf(family.record().payload), 3);
  }

  void settingsThatCannotBeReadAreNotTakenForNone() {
    Family family;
    family.agree();
    const QString file = family.phone.disk.home() + "/data";
    family.phone.use();
    // An empty file takes the place of what the phone had stored under this name. The run must
    // fail: taking unreadable settings for an empty set could clear those of the family.
    QVERIFY(QFile::rename(file, file + "-away") && QFile(file).open(QFile::WriteOnly));
    QCOMPARE(family.run(family.phone), "local_storage_failed");
    QCOMPARE(numberOf(family.record().payload), 1);
  }

  void aFileThatIsLostMeanwhileTakesNothingFromTheFamily() {
    Family family;
    family.agree();
    family.phone.use();
    QVERIFY(QFile::remove(Preferences::path()));
    // Unlike unreadable storage, a missing file is no failure, but it must not be read as the user
    // having removed each setting.
    QCOMPARE(family.run(family.phone), "");
    QCOMPARE(numberOf(family.record().payload), 1);
  }

  void aDamagedRowStopsNothing() {
    Family family;
    family.agree();
    int number = 1;
    // The first value can be parsed but has nothing in it, the second cannot be parsed. Either way
    // the record of the last agreement is of no use, so even a change made only on the phone has
    // to be put to the user. The choice then repairs the row for the next round.
    for (const std::string damage : {"remote = '{}'", "request = '{', request_key = ''"}) {
      family.phone.store->database().run("UPDATE cloud_mode_preferences SET " + damage);
      family.phone.sync->bringBack();
      family.phone.set(setOf(++number));
      QCOMPARE(family.run(family.phone), "preferences_conflict");
      QCOMPARE(family.choose(family.phone, false), "");
      QCOMPARE(numberOf(family.record().payload), number);
    }
  }

  // Two machines, a bad connection, kills, and a user who changes whole sets of settings.
  void aStorm_data() { addStorms(); }
  void aStorm() {
    QFETCH(int, seed);
    Family family;
    // Seeded from the test row, so a seed gives the same sequence of random numbers each time.
    std::mt19937 random(seed);
    const auto oneIn = [&](unsigned times) { return random() % times == 0; };
    family.service.storm(seed);
    // The set last seen on each device; a device not looked at yet counts as 0.
    std::map<const Device*, int> shown;
    int last = 0;

    // What a run writes over has been in the cloud before.
    const auto look = [&](const Device& device) {
      const int before = std::exchange(shown[&device], numberOf(device.settings()));
      if (before == 0 || before == shown[&device]) return;
      const auto& answers = family.service.state.answers;
      const bool sent = std::ranges::any_of(answers, [&](const auto& answer) {
        const Json reply = parseJson(answer.second.reply);
        return reply.contains("payload") && numberOf(reply.at("payload")) == before;
      });
      if (!sent) qFatal("lost: %d", before);
    };
    for (int runs = 0; runs < 100; ++runs) {
      Device& device = oneIn(2) ? family.phone : family.laptop;
      device.use();
      const auto waiting = device.sync->conflict();
      const bool useRemote = oneIn(2);
      std::optional<CloudPreferencesSync::Choice> choice;
      if (waiting && oneIn(2)) choice = {useRemote, *waiting};
      auto run = std::make_unique<Run>(device, choice);
      while (run && !run->outcome) {
        if (oneIn(20)) {
          device.set(setOf(++last));
          // The user's own change loses nothing, so it is noted here and look() does not ask about
          // the set before it.
          shown[&device] = last;
        }
        if (oneIn(200)) {
          // The device starts anew before the old run is dropped. With the run gone the loop ends
          // after this pass, which still checks what the kill left behind.
          device.kill();
          run.reset();
        }
        family.turn();
        if (choice && useRemote)
          shown[&device] = numberOf(device.settings());  // given up by the user
        else
          look(device);
      }
    }
    family.service.calm();
    family.clock.pass(90s);
    // Each conflict is settled in favour of the device that has it. The laptop runs second and may
    // change the cloud after the phone has finished, so several rounds can be needed.
    const auto agreed = [&] {
      for (Device* device : {&family.phone, &family.laptop})
        if (family.run(*device) == "preferences_conflict") family.choose(*device, false);
      return family.phone.settings() == family.laptop.settings();
    };
    for (int rounds = 0; !agreed(); ++rounds) QVERIFY(rounds < 5);
    QCOMPARE(numberOf(family.record().payload), numberOf(family.phone.settings()));
  }
};

QTEST_MAIN(CloudPreferencesTest)
#include "cloud_preferences_test.moc"
