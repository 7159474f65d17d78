#pragma once
#include <QDeadlineTimer>

#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/cloud_workspace/services/cloud_recovery_store.h"

struct CloudSyncResult {
  bool more = false;              // it ended at its limits: another pass goes on from there
  std::optional<QString> reason;  // why nothing was sent; a code of CloudFailure
};

// Brings the journal of a workspace in step with the service. One pass at a time has the lease for it, and
// each of its steps is stored before the next one begins: whenever a pass ends, the next goes on from there.
//
// What was sent once is sent again exactly so until its outcome is known. Changes are read only when nothing
// is left to be sent.
class CloudSyncEngine : public QObject {
  Q_OBJECT

 public:
  CloudSyncEngine(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud);

  // Whoever calls while a pass runs joins it.
  Job<CloudSyncResult> run();
  // Pass after pass, until nothing is left to be sent or read. False: the time was up before. Where there is
  // no end, it fails with "sync_paused".
  Job<bool> runUntilDone(QDeadlineTimer until = QDeadlineTimer::Forever);

  bool isCurrent() const { return cloud->isCurrent(); }  // whether its passes are still wanted

 private:
  Job<CloudSyncResult> pass();
  Job<CloudSyncResult> steps(CloudSyncLease lease);
  void endFailed(const CloudSyncLease& lease, const CloudFailure& failure);

  void step(const CloudSyncLease& lease);  // begins another one, if the pass is still wanted

  Job<bool> restored(CloudSyncLease lease);  // the service has come back from a backup
  Job<> lookAhead(CloudSyncLease lease);

  Job<bool> recover(CloudSyncLease lease);                              // false: it goes on in the next pass
  Job<bool> recoverStep(CloudSyncLease lease, CloudRecovery recovery);  // true: it has ended
  Job<> collect(CloudSyncLease lease, CloudRecovery recovery);

  Job<> sendBabies(CloudSyncLease lease);
  Job<> sendBaby(CloudSyncLease lease, CloudBabyRecord record);
  Job<> readBabies(CloudSyncLease lease);

  Job<bool> sendJournal(CloudSyncLease lease);  // false: some is left
  Job<> send(CloudSyncLease lease, CloudPendingWrite write);
  Job<> refused(CloudSyncLease lease, CloudPendingWrite write, CloudFailure failure);
  Job<> settle(CloudSyncLease lease, CloudPendingWrite write);

  Job<bool> pull(CloudSyncLease lease);  // false: there is more

  const std::shared_ptr<CloudSyncStore> store;
  const std::shared_ptr<CloudSignIn> cloud;
  std::optional<Job<CloudSyncResult>> running;
  int restarts = 0;  // of recoveries
  // Ends the lease with this object, while a pass waits: at the end of the program nothing wakes it any more.
  std::optional<CloudLeaseGuard> whenDropped;
};
