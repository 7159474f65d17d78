#pragma once
#include "features/cloud_uploads/services/cloud_chunk_exchange.h"
#include "features/cloud_uploads/services/cloud_upload_store.h"

// Brings one task as far as it will go now: to the cloud, or out of it and off this machine once its removal
// is asked for. It never waits for the cloud to get on with its own work: a later pass does.
//
// One pass at a time has the lease for a task, and each of its steps begins by looking whether it is still
// wanted. What was sent once is sent again exactly so, under the same key.
class CloudUploadEngine : public QObject {
 public:
  CloudUploadEngine(std::shared_ptr<CloudUploadStore> store, std::shared_ptr<CloudSignIn> cloud,
                    bool allowCellular);
  ~CloudUploadEngine() override { end(); }

  // One at a time. It fails with a CloudFailure; what the cloud finds wrong with the file is no failure, but
  // stands in the task.
  Job<> run(QString taskId, Cancellation until);

 private:
  void check() const;
  CloudUploadTask step();
  template<class... Values>
  void update(const std::string& changes, const Values&... values) {
    check();
    store->update(*lease, changes, values...);
  }
  void end(const std::optional<QString>& error = {});

  Job<> upload(CloudUploadTask task);
  Job<QString> create(CloudUploadTask task);
  Job<CloudUploadStatus> readStatus(CloudUploadInput input);
  Job<> sendMissing(CloudUploadInput input, CloudUploadStatus status, QString token);
  Job<> sendChunk(CloudUploadInput input, CloudUploadChunk chunk, QByteArray bytes, QString token);
  Job<> process(CloudUploadInput input);

  Job<> remove(CloudUploadTask task);
  Job<> removeFromCloud(CloudUploadTask task);
  Job<std::optional<CloudUploadStatus>> statusIfKnown(CloudUploadInput input);

  const std::shared_ptr<CloudUploadStore> store;
  const std::shared_ptr<CloudSignIn> cloud;
  const bool allowCellular;

  Cancellation until;                     // of the pass that runs
  std::optional<CloudUploadLease> lease;  // that it has
};
