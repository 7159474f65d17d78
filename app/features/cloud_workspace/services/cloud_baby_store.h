#pragma once
#include "features/cloud_workspace/models/cloud_baby_record.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// What the user can say about a baby.
struct CloudBabyInput {
  QString name, gender;
  std::optional<QString> birthDate, dueDate;
};

// The profiles of babies in a workspace. Each has at most one request under way.
class CloudBabyStore {
 public:
  explicit CloudBabyStore(CloudSyncStore& store) : store(store) {}

  std::vector<CloudBabyRecord> babies();  // by id
  CloudBabyRecord createBaby(const CloudBabyInput& input);
  // A request that was refused is replaced by a new one for the same baby: sent again as it was, it would
  // only be refused again, and until a baby is created its journal waits.
  void editBaby(const CloudBaby& shown, const CloudBabyInput& input);
  void retryBaby(const QString& id);
  // Forgets new babies that the service did not take, and for which nothing was written: the journal would
  // wait for them. `except` is still wanted.
  void dropRefusedBabies(const QString& except);
  // After a version conflict: the user's edit goes on from the service's profile, or gives way to it. That is
  // an older one when the service has come back from a backup.
  void resolveBabyEdit(const CloudBabyRecord& record, const CloudBaby& current, bool keepLocal);

  // For a pass.
  std::optional<CloudBabyRecord> nextBaby(const CloudSyncLease& lease);
  void acknowledgeBaby(const CloudSyncLease& lease, const CloudBabyRecord& sent, const CloudBaby& returned);
  void rejectBaby(const CloudSyncLease& lease, const CloudBabyRecord& sent, const QString& code);
  void cacheBabies(const CloudSyncLease& lease, const std::vector<CloudBaby>& all);
  // After the service has come back from a backup that is older than they are: under the same ids, with which
  // all is stored that was written for them.
  void createLostBabies(const CloudSyncLease& lease, const std::vector<CloudBaby>& all);

  // Within a transaction of the caller.
  void requireOwnBaby(const QString& id);  // "read_only"

 private:
  std::optional<CloudBabyRecord> baby(const QString& id);
  void write(const CloudBabyRecord& record);

  CloudSyncStore& store;
};
