#pragma once
#include "cloud/synced_devices.h"
#include "features/cloud_uploads/services/cloud_upload_network.h"
#include "features/cloud_uploads/services/cloud_upload_preparation.h"
#include "features/cloud_uploads/services/cloud_upload_run.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "support/job_result.h"
#include "support/test_app.h"

// As on a platform that can send photos and videos, over a Wi-Fi.
void sendOpenly(TestApp& app);

// A machine that can send photos and videos, with drafts to which they belong.
class UploadingDevice {
 public:
  UploadingDevice();
  ~UploadingDevice();

  CloudDraft draft();                            // a new one
  JournalMedia photo(int look, int chunks = 1);  // of the journal on this machine
  NewCloudUpload upload(const JournalMedia& photo, const CloudDraft& draft) const;
  QString add(const JournalMedia& photo, const CloudDraft& draft);  // gives the task's id

  CloudUploadTask task(const QString& id) const { return uploads->get(id).value(); }
  QStringList files() const;  // of uploads, that lie on the disk
  QString pathOf(const JournalMedia& photo) const;

  std::unique_ptr<CloudUploadRun> run(const QStringList& ids, CloudUploadRun::Options options = {}) const;
  // Until it has ended; time passes meanwhile. Gives the codes of what went wrong.
  QStringList finish(const QStringList& ids, CloudUploadRun::Options options = {});
  void sync();                         // the journal
  void erase(const QString& entryId);  // for good, on another machine; then it syncs
  void turn();
  void kill();

  TestClock clock{"2025-03-01T08:30"};
  TestApp app;
  CloudService service;
  SyncedDevice machine{service};
  std::shared_ptr<CloudUploadStore> uploads;

 private:
  void start();
};
