#pragma once
#include "core/async/job.h"
#include "features/cloud_uploads/services/cloud_upload_store.h"
#include "features/journal/models/journal_media.h"

// What is to be added to a draft.
struct NewCloudUpload {
  QString path;  // of a photo or video that the user has chosen
  bool isVideo = false;
  std::optional<JournalMedia> record;  // what the file is, when it is a photo of the journal on this machine

  CloudDraft draft;                     // as it was last saved
  std::optional<QString> replacesId;    // of the draft's photos and videos: it takes the place of that one
  QString taskId = newCloudID();        // that of an earlier attempt goes on with it
  std::function<void()> guard = [] {};  // fails when it is no longer wanted
};

// Makes photos ready for their way to the cloud: pixels alone, in a file of their own that lasts until they
// are there. A photo of the journal is so already, and its file is taken as it is.
class CloudUploadPreparation : public QObject {
 public:
  static constexpr int mostPhotos = 9;  // of an entry

  explicit CloudUploadPreparation(std::shared_ptr<CloudUploadStore> store) : store(std::move(store)) {}

  // What cannot be done fails with a UserFailure. Once the upload is known it stays in the list then, so that
  // the user sees that something is missing.
  Job<CloudUploadTask> add(NewCloudUpload upload);

  const std::shared_ptr<CloudUploadStore> store;

 private:
  Job<CloudUploadTask> keep(NewCloudUpload upload, QString path, JournalMedia photo);
  CloudUploadTask begin(const NewCloudUpload& upload);
  void finish(const NewCloudUpload& upload, const JournalMedia& photo);
  Job<> giveUp(CloudUploadTask begun);
};
