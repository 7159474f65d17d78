#pragma once
#include "core/cloud/cloud_upload.h"
#include "core/cloud/cloud_write.h"
#include "core/db/column_map.h"

// A photo or video on its way to the cloud.
//
// "staging": its file is being prepared, "prepared": it can be sent, "uploading", "queued", "verifying",
// "quarantined": what the cloud says of it, "processing": so is it there, "ready": it waits for its draft to
// be published, "failed", "processing_failed", "erasing": its entry was erased for good. Then the closed
// ones: "linked": it belongs to an entry, "cleaning", "finished", "cancelled".
struct CloudUploadTask {
  static constexpr int previewWidth = 160;  // of the small copy that lists show

  QString id;                     // also of the upload, and later of the photo or video
  QString installation;           // that has prepared it: under its name lie the file and the token
  QString babyId, entryId, kind;  // those of its draft, and later of the entry
  QString mimeType, preparation;
  std::optional<QString> replacesId;
  std::optional<QString> declaration;     // what the cloud is told of the file, to the letter
  std::optional<CloudUploadInput> input;  // the same; none until the file is there
  QString createKey, completeKey, processKey, cancelKey;

  QString phase;
  qint64 generation;  // one more whenever somebody wants something else with it
  bool paused, pausedByUser, cancelRequested;
  bool started;            // the cloud may have heard of it
  bool retriesProcessing;  // that has failed, and is to be asked for again
  bool localRetained;      // finished, but its file stays
  qint64 receivedBytes;
  std::optional<QString> error;  // a code of CloudFailure
  std::optional<QString> leaseOwner;
  std::optional<qint64> leaseUntil;  // in milliseconds since 1970
  Instant createdAt;

  static CloudUploadTask fromRow(const Columns& row);

  bool isPhoto() const { return mimeType == "image/png"; }
  bool open() const;    // there is still something to do for it
  bool goesOn() const;  // it is sent without being asked for: nobody has stopped it, nothing has failed

  CloudWrite create() const;
  CloudWrite complete(const QString& token) const;
  CloudWrite process() const;
  CloudWrite cancel() const;
};

// The right to work on a task, which one pass at a time has. It ends two minutes after it was last renewed,
// and when somebody wants something else with the task.
struct CloudUploadLease {
  QString taskId, owner;
  qint64 epoch;  // of the workspace's settings
  qint64 generation;
};
