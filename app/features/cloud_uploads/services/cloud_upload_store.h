#pragma once
#include "features/cloud_uploads/models/cloud_upload_task.h"
#include "features/cloud_uploads/services/cloud_upload_folder.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// The photos and videos of a workspace that are on their way from this machine to the cloud, also those of an
// installation whose name was lost with the settings. Every operation is one transaction. What cannot be done
// fails with a CloudFailure, and changes nothing.
//
// Whoever wants something else with a task raises its generation. A pass that works on it has then lost its
// lease: its next step fails, whatever it has done meanwhile.
class CloudUploadStore : public QObject {
 public:
  CloudUploadStore(std::shared_ptr<CloudSyncStore> workspace, const QString& installation,
                   const QString& home);  // the files lie below `home`

  const std::shared_ptr<CloudSyncStore> workspace;
  const QString installation;  // of what is new
  QString scope() const { return workspace->scope.scope; }
  SqliteDatabase& database() const { return workspace->database(); }
  CloudUploadFolder folder(const CloudUploadTask& task) const;

  Records<CloudUploadTask> tasks() { return all.read(database()); }  // the oldest first
  bool readAhead() { return all.readAhead(database()); }             // a part of them; false: all are read
  std::optional<CloudUploadTask> get(const QString& id);
  std::vector<CloudUploadTask> allOf(const QString& id);  // and what was left beside it

  // --- What the user wants
  // An automatic pause ends as soon as a run can go on; one by the user stays until he ends it.
  void pause(const QStringList& ids, bool automatic);
  void resume(const QString& id, bool automatic);
  void retry(const QString& id);          // what has failed
  void requestCancel(const QString& id);  // "media_in_use": it belongs to an entry

  // --- For a pass
  std::optional<CloudUploadLease> claim(const QString& id);  // none: nothing can be done for it now
  // Begins each step: renews the lease and gives the task as it is now, or says why it must not go on.
  CloudUploadTask step(const CloudUploadLease& lease);
  template<class... Values>
  void update(const CloudUploadLease& lease, const std::string& changes, const Values&... values) {
    Transaction transaction(database());
    check(lease);
    change(lease.taskId, changes, values...);
    transaction.commit();
  }
  // Why it has failed is kept only while nobody wants something else.
  void release(const CloudUploadLease& lease, const std::optional<QString>& error = {});

  // --- Within a transaction of the caller
  template<class... Values>
  void change(const QString& id, const std::string& changes, const Values&... values) {
    database().run("UPDATE cloud_media_task SET " + changes + " WHERE scope = ? AND id = ?", values...,
                   scope(), id);
  }

 private:
  CloudUploadTask check(const CloudUploadLease& lease);
  void requireSendable(const CloudUploadLease& lease, const CloudUploadTask& task);

  const QString home;
  TableRecords<CloudUploadTask> all;
};
