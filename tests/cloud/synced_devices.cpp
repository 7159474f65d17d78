/*
 * Runs the sync engines of two devices against one service in the same process. turn() handles
 * waiting events and moves the test clock when there are none, so delays take no real time; pass()
 * turns until one run of the engine has ended, and sync() repeats passes until nothing is left.
 * Complaints of the service fail the test at the end.
 */
#include "cloud/synced_devices.h"

#include <QAbstractEventDispatcher>
#include <QtTest>

using namespace std::chrono_literals;

SyncedDevice::SyncedDevice(CloudService& service, const QString& email)
    : session(service.signIn(email)), disk(service) {
  start();
  store->configure(true, true);
}

// Also runs after a kill: the session stays, but store, cloud and engine are new, so copies of the
// old pointers must not be used on.
void SyncedDevice::start() {
  const auto endpoint = CloudEndpoint::validate(session.origin, session.dataRegion);
  store = std::make_shared<CloudSyncStore>(disk.opener(), CloudScope(endpoint, session));
  store->database().execute("PRAGMA synchronous=OFF");  // a kill copies the files as they are
  cloud = disk.signIn(session);
  engine = std::make_unique<CloudSyncEngine>(store, cloud);
}

void SyncedDevice::kill() {
  disk.kill();
  start();
}

CloudReplica SyncedDevice::write(const QString& body, const QString& id) {
  Transaction transaction(store->database());
  const auto before = store->replica(id);
  CloudJournal entry{.id = id,
                     .authorId = session.accountId,
                     .kind = "baby",
                     .eventDate = "2025-03-01",
                     .timezoneName = "UTC"};
  // An existing entry keeps all but its body. A new one needs a baby in the store, as at(0) throws
  // without one, and is saved with revision 0.
  if (before)
    entry = before->desired;
  else
    entry.babyId = babies().babies().at(0).baby.id;
  entry.body = body;
  const auto saved = store->save(entry, before ? before->localRevision : 0);
  transaction.commit();
  return saved;
}

Job<> SyncPass::wait(Job<CloudSyncResult> pass) {
  try {
    outcome = (co_await std::move(pass)).more ? "more" : "";
  } catch (const CloudFailure& failure) {
    outcome = failure.code;
  }
}

SyncedDevices::SyncedDevices() {
  phone.babies().createBaby({.name = "Mimi", .gender = "girl"});
  // The phone goes first: it made the baby, which the laptop can only get from the service.
  for (SyncedDevice* device : {&phone, &laptop}) sync(*device);
}
SyncedDevices::~SyncedDevices() { QCOMPARE(service.complaints(), QStringList()); }

void SyncedDevices::turn() {
  if (!QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) clock.pass(1s);
}

QString SyncedDevices::pass(SyncedDevice& device) {
  const SyncPass pass(device);
  while (!pass.outcome) turn();
  return *pass.outcome;
}

void SyncedDevices::sync(SyncedDevice& device) {
  QString outcome = "more";
  while (outcome == "more") outcome = pass(device);
  QCOMPARE(outcome, "");
}
