#pragma once
#include "cloud/test_device.h"
#include "features/cloud_workspace/services/cloud_sync_engine.h"
#include "support/test_clock.h"

// A machine of an account that keeps its journal in step; what keeps others of its data so is made on it.
class SyncedDevice {
 public:
  explicit SyncedDevice(CloudService& service, const QString& email = "mei@example.com");
  void kill();  // and started again

  CloudReplica write(const QString& body, const QString& id = newCloudID());  // for the first baby
  std::optional<CloudReplica> get(const QString& id) const { return store->get(id); }
  CloudBabyStore babies() const { return CloudBabyStore(*store); }

  const CloudSession session;
  TestDevice disk;
  std::shared_ptr<CloudSyncStore> store;
  std::shared_ptr<CloudSignIn> cloud;
  std::unique_ptr<CloudSyncEngine> engine;

 private:
  void start();
};

// A pass under way. Its outcome: "", "more", or the code of its failure.
struct SyncPass : QObject {
  explicit SyncPass(SyncedDevice& device) { wait(device.engine->run()); }
  std::optional<QString> outcome;

 private:
  Job<> wait(Job<CloudSyncResult> pass);
};

// How long storms last, unless the caller of the tests says: SYNC_STORMS=100 SYNC_CHANGES=1000
inline int numberFrom(const char* variable, int otherwise) {
  const int number = qEnvironmentVariableIntValue(variable);
  return number ? number : otherwise;
}
// The rows of a test that goes through some storms, each with its `seed`.
inline void addStorms(int most = 3) {
  QTest::addColumn<int>("seed");
  for (int seed = 1; seed <= numberFrom("SYNC_STORMS", most); ++seed) QTest::addRow("%d", seed) << seed;
}

// Two of them with the service, and a baby that all know.
struct SyncedDevices {
  SyncedDevices();
  ~SyncedDevices();

  void turn();  // of the event loop; when nothing happens, time passes
  QString pass(SyncedDevice& device);
  void sync(SyncedDevice& device);  // until nothing is left

  TestClock clock{"2025-03-01T08:30"};
  CloudService service;
  SyncedDevice phone{service}, laptop{service};
};
