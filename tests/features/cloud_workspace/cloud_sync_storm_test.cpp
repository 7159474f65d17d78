/*
 * Lets two machines, a phone and a laptop, sync with one simulated service under random trouble,
 * and checks that no text is lost. A seeded Writer changes entries and settles conflicts between
 * the turns of running passes, while machines are killed and, for even seeds, the service is put
 * back to an earlier state. Writer also keeps a record of the text last written to an entry on
 * each machine. Once the service is calm, both machines sync until nothing is left to send; then
 * that record and both stores are compared with the service.
 */
#include <QtTest>
#include <random>

#include "cloud/synced_devices.h"
#include "features/cloud_workspace/services/cloud_recovery_store.h"

using namespace std::chrono_literals;

// Somebody who writes on both machines, and settles what was changed on both. Knows what must not be lost.
class Writer {
 public:
  explicit Writer(unsigned seed) : random(seed) {}

  // Each call uses up a number, so the short-circuits in the callers decide how far the sequence
  // moves on. The same seed with the same course of calls gives the same choices.
  bool oneIn(unsigned times) { return random() % times == 0; }

  void change(SyncedDevice& device) {
    const auto entries = device.store->entries();
    if (entries.size() < 5 || oneIn(6)) return remember(device, device.write(newText()).desired);
    const auto& entry = *entries[random() % entries.size()];
    const QString id = entry.desired.id;
    if (entry.conflict || entry.blocked) return;
    // Moving an entry into or out of the trash leaves its body alone, so the same conflict may
    // rightly come up again with the same key. Without this line settle() would abort on it.
    shown.erase({&device, id});
    // An entry in the trash is taken out whenever it is picked. Another goes there one time in
    // six, and otherwise gets a new text.
    if (entry.desired.deletedAt || oneIn(6))
      device.store->setDeleted(id, !entry.desired.deletedAt, entry.localRevision);
    else
      remember(device, device.write(newText(), id).desired);
  }

  // Decides about what the program cannot.
  void settle(SyncedDevice& device) {
    if (device.store->recovering()) return;
    for (const auto& entry : device.store->entries()) {
      const QString id = entry->desired.id;
      // insert().second is true once for a machine and id, so an entry that stays blocked is not
      // copied again on a later call.
      if (entry->blocked == "cloud_record_missing" && copied.insert({&device, id}).second) {
        const auto copy = CloudRecoveryStore(*device.store).copyMissingRecord(id, entry->localRevision);
        // The text goes on under the copy's id. Moving the record along makes lost() judge it
        // there and no longer by the blocked original.
        if (const auto written = latest.extract(Place(&device, id)))
          latest[{&device, copy.desired.id}] = written.mapped();
      }
      if (!entry->conflict) continue;
      const QString both = entry->desired.body + " or " + entry->remote->body;
      if (!shown[{&device, id}].insert({entry->remote->version, entry->remote->updatedAt, both}).second)
        qFatal("a conflict was shown twice");
      const bool keeps = oneIn(2);
      if (!keeps) latest.erase({&device, id});  // given up by the one who wrote it
      device.store->resolve(id,
                            {.choice = keeps ? CloudConflictChoice::local : CloudConflictChoice::remote,
                             .remoteVersion = entry->remote->version,
                             .restoreConfirmed = true},
                            entry->localRevision);
    }
  }

  // Until now: later versions may be gone.
  void serviceRestored(const ServiceState& before) {
    shown.clear();
    // Texts that had been replaced before the restore need not survive it. If an entry went
    // through "3" and "7" and now says "9", the first two are excused and "9" is still looked for.
    for (const auto& [id, entry] : before.entries)
      for (const auto& version : entry.versions)
        if (version.body != entry.now().body) outdone += version.body;
  }

  // Of all that was written last on a machine: the texts that the service never got.
  QStringList lost(const ServiceState& service) const {
    QSet<QString> known = outdone;
    // Older versions count too: a text that arrived and was then overwritten is not lost.
    // newText() counts upwards, so no two writes share a text that could hide a loss.
    for (const auto& [id, entry] : service.entries)
      for (const auto& version : entry.versions) known += version.body;
    QStringList texts;
    for (const auto& [where, text] : latest)
      if (!known.contains(text) && !onlyHere(*where.first->get(where.second))) texts += text;
    return texts;
  }
  // In the trash before it was ever sent.
  static bool onlyHere(const CloudReplica& entry) { return !entry.remote && entry.desired.deletedAt; }

 private:
  using Place = std::pair<const SyncedDevice*, QString>;  // an entry on a machine

  QString newText() { return QString::number(++texts); }
  void remember(const SyncedDevice& device, const CloudJournal& entry) {
    latest[{&device, entry.id}] = entry.body;
  }

  std::mt19937 random;
  int texts = 0;
  std::map<Place, QString> latest;
  QSet<QString> outdone;
  std::set<Place> copied;
  // Conflicts since the last change. After a restore another machine may send its text once more: that gets
  // the same number, but is a new version, and a question of its own.
  std::map<Place, std::set<std::tuple<qint64, Instant, QString>>> shown;
};

class CloudSyncStormTest : public QObject {
  Q_OBJECT

 private slots:
  void aStorm_data() { addStorms(); }
  void aStorm() {
    QFETCH(int, seed);
    SyncedDevices all;
    Writer writer(seed);
    all.service.storm(seed);
    const std::array devices{&all.phone, &all.laptop};
    std::array<std::unique_ptr<SyncPass>, 2> passes;
    std::optional<ServiceState> backup;
    const int most = numberFrom("SYNC_CHANGES", 40) * 2;
    for (int changes = most; changes;) {
      for (int i = 0; i < 2; ++i) {
        // Conflicts are settled while this machine has no pass under way. The changes and kills
        // below may hit it in the middle of one.
        if (!passes[i] || passes[i]->outcome) {
          writer.settle(*devices[i]);
          passes[i] = std::make_unique<SyncPass>(*devices[i]);
        }
        // The first machine may have used up the last change in this same turn. Without the check
        // the count would go below zero and the loop would run on.
        if (changes && writer.oneIn(200)) {
          writer.change(*devices[i]);
          --changes;
        }
        if (writer.oneIn(4000)) {
          devices[i]->kill();
          passes[i].reset();
        }
      }
      // If there are 80 changes to make, the backup is renewed on each turn that ends with 40
      // left, and put back with 20 left. The exchange empties it, so this happens once.
      if (changes == most / 2) backup = all.service.state;
      if (changes == most / 4 && backup && seed % 2 == 0) {
        writer.serviceRestored(all.service.state);
        all.service.restore(*std::exchange(backup, {}));
      }
      all.turn();
    }
    all.service.calm();
    all.clock.pass(90s);
    passes = {};

    // Not a mere question: each call runs a pass and settles conflicts on both machines. Blocked
    // entries are left out of the answer, as they may stay dirty and would keep the rounds going.
    const auto unsettled = [&] {
      for (SyncedDevice* device : devices) {
        all.pass(*device);
        writer.settle(*device);
      }
      return std::ranges::any_of(devices, [](SyncedDevice* device) {
        return std::ranges::any_of(device->store->entries(),
                                   [](const auto& entry) { return entry->dirty && !entry->blocked; });
      });
    };
    for (int rounds = 0; unsettled(); ++rounds) QVERIFY(rounds < 100);
    // The phone goes first in each round, so what the laptop sent in the last one reaches the
    // phone here.
    for (SyncedDevice* device : devices) all.sync(*device);

    QCOMPARE(writer.lost(all.service.state), QStringList());
    for (SyncedDevice* device : devices) {
      // The loop checks each machine's entries against the service; the count checks the other
      // direction, that the machine has all the entries of the service.
      size_t shared = 0;
      for (const auto& entry : device->store->entries()) {
        if (Writer::onlyHere(*entry) || entry->blocked == "cloud_record_missing") continue;
        ++shared;
        QCOMPARE(entry->remote, all.service.state.entries.at(entry->desired.id).now());
        QVERIFY(entry->desired.sameIntent(*entry->remote) && !entry->dirty && !entry->conflict &&
                !entry->blocked);
      }
      QCOMPARE(shared, all.service.state.entries.size());
    }
  }
};

QTEST_MAIN(CloudSyncStormTest)
#include "cloud_sync_storm_test.moc"
