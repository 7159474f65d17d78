/*
 * Drives two machines of one account against a simulated cloud service and checks that both end
 * with the same entries and that no written text is lost. Each machine keeps its files in a disk
 * that outlives its store, api and engine, so a kill can rebuild those three and go on from what
 * was stored. A pass of the engine runs as a coroutine while the test turns the event loop; when
 * the loop has nothing to do, the shared clock moves on. The storm mixes changes, conflicts and
 * kills into passes under way, then calms the service and repeats passes until nothing is dirty.
 */
#include <QAbstractEventDispatcher>
#include <QtTest>
#include <random>

#include "cloud/test_device.h"
#include "features/account_sync/services/cloud_erasure_store.h"
#include "features/account_sync/services/cloud_sync_engine.h"
#include "support/job_result.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

static const QString owner = "a@b.example";

// An installation with somebody who writes on it.
struct Device {
  explicit Device(CloudService& service)
      : session(service.signIn(owner)),
        disk(service),
        endpoint(CloudEndpoint::validate(service.origin, CloudService::region)) {
    start();
    store->configure(true, true);
  }

  // Also called after a kill: store, api and engine are made anew, while session, disk and
  // endpoint stay. The engine gets the new store and api, so the three are replaced together and
  // in this order. The callback holds this, so a Device must stay where it was made.
  void start() {
    store = std::make_shared<CloudSyncStore>(disk.opener(), CloudScope(endpoint, session));
    api = std::make_shared<CloudApi>(endpoint, disk.transport(),
                                     CloudApi::Options{.checksRestoreGeneration = true});
    engine = std::make_unique<CloudSyncEngine>(store, api, session, [this] { return !signedOut; });
    store->database().execute("PRAGMA synchronous=OFF");  // a kill copies the files as they are
  }
  void kill() {
    disk.kill();
    start();
  }

  // Reads and saves in one transaction, so the revision handed to save is still that of the entry
  // just read. An unknown id starts from the empty journal with revision 0; a known one keeps its
  // other fields and changes its body alone. A baby must be in the store already, or at(0) fails.
  CloudReplica write(const QString& body, const QString& id = newCloudID()) {
    Transaction transaction(store->database());
    const auto before = store->replica(id);
    const CloudJournal empty{.id = id,
                             .authorId = session.accountId,
                             .babyId = CloudWorkspaceStore(*store).babies().at(0).baby.id,
                             .kind = "baby",
                             .eventDate = "2025-03-01",
                             .timezoneName = "UTC"};
    CloudJournal entry = before ? before->desired : empty;
    entry.body = body;
    const auto saved = store->save(entry, before ? before->localRevision : 0);
    transaction.commit();
    return saved;
  }
  std::optional<CloudReplica> get(const QString& id) const { return store->get(id); }
  QString body(const QString& id) const { return get(id).value().desired.body; }

  CloudSession session;
  TestDevice disk;
  CloudEndpoint endpoint;
  std::shared_ptr<CloudSyncStore> store;
  std::shared_ptr<CloudApi> api;
  std::unique_ptr<CloudSyncEngine> engine;
  bool signedOut = false;
};

// Somebody who writes on both machines, and settles what was changed on both. Knows what must not be lost.
class Writer {
 public:
  explicit Writer(unsigned seed) : random(seed) {}

  bool oneIn(unsigned times) { return random() % times == 0; }

  // With fewer than five entries it writes a new one, later still one time in six. Otherwise it
  // picks an entry at random: a deleted one is restored, a living one is deleted one time in six
  // or else rewritten. A deletion leaves the expected text in place, so a text that was to be sent
  // must still have reached the service.
  void change(Device& device) {
    const auto entries = device.store->entries();
    if (entries.size() < 5 || oneIn(6)) return remember(device, device.write(newText()).desired);
    const auto& entry = *entries[random() % entries.size()];
    const QString id = entry.desired.id;
    // An entry in conflict waits for settleConflicts. The storm still counts this call as one of
    // its changes.
    if (entry.conflict) return;
    // After a new local change the same conflict may rightly come up again, so what was shown for
    // this entry is forgotten.
    shown.erase({&device, id});
    if (entry.desired.deletedAt || oneIn(6))
      device.store->setDeleted(id, !entry.desired.deletedAt, entry.localRevision);
    else
      remember(device, device.write(newText(), id).desired);
  }

  void settleConflicts(Device& device) {
    for (const auto& entry : device.store->entries()) {
      if (!entry->conflict) continue;
      const QString id = entry->desired.id;
      // A conflict is known by the remote version and the local text. If version 3 against text
      // "12" was settled and comes back with no change between, the decision did not hold and the
      // test stops.
      if (!shown[{&device, id}].insert({entry->remote->version, entry->desired.body}).second)
        qFatal("a conflict was shown twice");
      const bool keeps = oneIn(2);
      if (!keeps) latest.erase({&device, id});  // given up by the one who wrote it
      // The decision names the remote version and the local revision it was based on, both from
      // the same reading of the entry.
      device.store->resolve(id,
                            {.choice = keeps ? CloudConflictChoice::local : CloudConflictChoice::remote,
                             .remoteVersion = entry->remote->version,
                             .restoreConfirmed = true},
                            entry->localRevision);
    }
  }

  // Of all that was written last on a machine: the texts that the service never got.
  QStringList lost(const CloudService& service) const {
    // Looks through the whole history at the service, not just the newest version, because the
    // other machine may have written over a text that did arrive. An entry the service does not
    // know makes at() throw, unless it was deleted here before it was sent.
    QStringList texts;
    for (const auto& [where, text] : latest) {
      const auto& [device, id] = where;
      if (onlyHere(*device->get(id))) continue;
      const auto& versions = service.state.entries.at(id).versions;
      if (std::ranges::none_of(versions, [&](const auto& version) { return version.body == text; }))
        texts += text;
    }
    return texts;
  }
  // In the trash before it was ever sent.
  static bool onlyHere(const CloudReplica& entry) { return !entry.remote && entry.desired.deletedAt; }

 private:
  using Place = std::pair<const Device*, QString>;  // an entry on a machine

  // The counter makes each text unique, so finding "17" at the service proves that this very
  // change arrived.
  QString newText() { return QString::number(++texts); }
  void remember(const Device& device, const CloudJournal& entry) { latest[{&device, entry.id}] = entry.body; }

  std::mt19937 random;
  int texts = 0;
  std::map<Place, QString> latest;
  std::map<Place, std::set<std::pair<qint64, QString>>> shown;  // conflicts since the last change
};

// A pass under way. Its outcome: "" or "more", or the code of its failure.
struct Pass : QObject {
  // Starts the pass at once. The outcome has no value while the pass runs; an empty string means
  // that it ended well with nothing more to fetch or send. Loops must therefore test whether there
  // is an outcome, not whether it is empty.
  explicit Pass(Device& device) { wait(device.engine->run()); }
  Job<> wait(Job<CloudSyncResult> pass) {
    try {
      const auto result = co_await std::move(pass);
      outcome = result.more ? "more" : "";
    } catch (const CloudFailure& failure) {
      outcome = failure.code;
    }
  }
  std::optional<QString> outcome;
};

// An unset variable, one that is no number and 0 all give the default, so SYNC_STORMS=0 still runs
// three storms.
static int numberFrom(const char* variable, int otherwise) {
  const int number = qEnvironmentVariableIntValue(variable);
  return number ? number : otherwise;
}

class CloudSyncTest : public QObject {
  Q_OBJECT

  struct Setting {
    // Declared first, so the clock is there before the service and the devices are made and goes
    // after them.
    TestClock clock{"2025-03-01T08:30"};
    CloudService service;
    Device phone{service}, laptop{service};

    Setting() {
      CloudWorkspaceStore(*phone.store).createBaby({.name = "Mimi", .gender = "girl"});
      // The phone goes first because the baby was created there. The laptop then fetches it, and
      // write() works on both.
      for (Device* device : {&phone, &laptop}) sync(*device);
    }
    ~Setting() { QCOMPARE(service.complaints(), QStringList()); }

    // Whenever nothing happens, time passes.
    void turn() {
      // A wait of 30 s on this clock takes thirty idle turns instead of thirty real seconds.
      if (!QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) clock.pass(1s);
    }
    QString pass(Device& device) {
      const Pass pass(device);
      while (!pass.outcome) turn();
      return *pass.outcome;
    }
    void sync(Device& device) {
      // A failure code ends the loop just as "" does, and the comparison below then reports it.
      QString outcome = "more";
      while (outcome == "more") outcome = pass(device);
      QCOMPARE(outcome, "");
    }
  };

 private slots:
  void whatOneWritesTheOtherReads() {
    Setting all;
    const QString id = all.phone.write("first").desired.id;
    all.sync(all.phone);
    all.sync(all.laptop);
    QCOMPARE(all.laptop.body(id), "first");
    all.laptop.write("second", id);
    all.sync(all.laptop);
    all.sync(all.phone);
    QCOMPARE(all.phone.get(id)->desired, all.laptop.get(id)->desired);
    // The revision is read again here, as the passes since the last write may have changed it.
    all.phone.store->setDeleted(id, true, all.phone.get(id)->localRevision);
    all.sync(all.phone);
    all.sync(all.laptop);
    QVERIFY(all.laptop.get(id)->desired.deletedAt);
  }

  // Longer: SYNC_STORMS=100 SYNC_CHANGES=1000
  void aStorm_data() {
    QTest::addColumn<int>("seed");
    for (int seed = 1; seed <= numberFrom("SYNC_STORMS", 3); ++seed) QTest::addRow("%d", seed) << seed;
  }
  void aStorm() {
    QFETCH(int, seed);
    Setting all;
    Writer writer(seed);
    all.service.storm(seed);
    const std::array devices{&all.phone, &all.laptop};
    std::array<std::unique_ptr<Pass>, 2> passes;
    // Counts the changes of both machines together, 80 by default, and goes down only when one is
    // made.
    for (int changes = numberFrom("SYNC_CHANGES", 40) * 2; changes;) {
      for (int i = 0; i < 2; ++i) {
        // A machine starts its next pass as soon as the last has ended, however it ended: failures
        // are expected in a storm.
        if (!passes[i] || passes[i]->outcome) {
          writer.settleConflicts(*devices[i]);
          passes[i] = std::make_unique<Pass>(*devices[i]);
        }
        // Each machine changes something about once in 200 turns, mostly in the middle of a pass.
        // The default 80 changes thus take some 8000 turns, which at one in 4000 for each machine
        // gives about four kills.
        if (changes && writer.oneIn(200)) {
          writer.change(*devices[i]);
          --changes;
        }
        if (writer.oneIn(4000)) {
          devices[i]->kill();
          passes[i].reset();
        }
      }
      all.turn();
    }
    all.service.calm();
    all.clock.pass(90s);
    passes = {};

    // Outcomes are ignored here, since a round may end with new conflicts. Keeping the local side
    // can leave an entry dirty, which needs another pass, so rounds go on until neither machine
    // has one.
    const auto unsettled = [&] {
      for (Device* device : devices) {
        all.pass(*device);
        writer.settleConflicts(*device);
      }
      return std::ranges::any_of(devices, [](Device* device) {
        return std::ranges::any_of(device->store->entries(), [](const auto& entry) { return entry->dirty; });
      });
    };
    for (int rounds = 0; unsettled(); ++rounds) QVERIFY(rounds < 100);
    // The rounds above hide failures; here each machine must finish without one.
    for (Device* device : devices) all.sync(*device);

    QCOMPARE(writer.lost(all.service), QStringList());
    for (Device* device : devices) {
      // Each shared entry must equal the current version at the service, and the count must match
      // too. Without the count, an entry that never reached this machine would go unnoticed.
      size_t shared = 0;
      for (const auto& entry : device->store->entries()) {
        if (Writer::onlyHere(*entry)) continue;
        ++shared;
        QCOMPARE(entry->remote, all.service.state.entries.at(entry->desired.id).now());
        QVERIFY(entry->desired.sameIntent(*entry->remote) && !entry->dirty && !entry->conflict &&
                !entry->blocked);
      }
      QCOMPARE(shared, all.service.state.entries.size());
    }
  }
};

QTEST_MAIN(CloudSyncTest)
#include "cloud_sync_test.moc"
