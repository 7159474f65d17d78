#pragma once
#include <QCoroTask>

#include "core/cloud/cloud_sign_in.h"
#include "core/cloud/cloud_upload.h"

// A photo for a post that is being written, and how far it is on its way to the cloud.
struct CloudMediaSelection {
  QString id;        // of its upload, and of the photo there
  QByteArray bytes;  // a PNG that holds its pixels and nothing else
  QString checksum;
  std::optional<CloudAttachment> attachment;  // once the cloud has processed it

  std::optional<CloudWrite> create, complete, process;  // each is sent again as it was
  QString token;
  bool ended = false;  // this upload cannot go on: the photo needs another, with an id of its own
};

// Photos for the community on their way up, each in one call.
struct CloudMediaTransfer {
  // What the user may read about it, and how much of it is done, if that can be said.
  using Tell = std::function<void(const char* step, std::optional<double> part)>;

  // Reads a photo of the user's, not larger than it is looked at. Takes time, beside the UI thread.
  static QCoro::Task<CloudMediaSelection> photo(QString path);

  // Done when the photo has its attachment. What fails goes on from there the next time, unless it has
  // `ended`.
  static Job<> upload(CloudSignIn& cloud, std::shared_ptr<CloudMediaSelection> photo, Cancellation until,
                      Tell tell);
};
