#pragma once
#include "core/cloud/cloud_media_api.h"
#include "core/time/clock.h"

// A photo or video of the cloud while it is looked at: it is fetched, and from then on the service is asked
// again and again whether it may still be seen. The request, the file and all answers that are still to come
// end with this object.
class CloudMediaShowing : public QObject {
  Q_OBJECT

 public:
  // Finds the file that is kept on this machine; none: it has gone meanwhile.
  using Kept = std::function<Job<std::optional<QString>>()>;

  CloudMediaShowing(std::shared_ptr<CloudSignIn> cloud, QString mediaId, CloudMediaVariant variant,
                    CloudMediaReader reader, Kept kept = {});
  ~CloudMediaShowing() override { until.cancel(); }

  Job<> fetch();  // once, when all who want to hear of it listen

  const std::shared_ptr<CloudSignIn> cloud;

  double received() const { return part; }                         // from 0 to 1
  QString path() const { return seen ? file->path() : keptPath; }  // empty until it may be seen
  bool removeFile() { return !file || file->remove(); }            // see CloudMediaFile

 signals:
  void changed();
  void failed(const CloudFailure& why);  // nothing more comes of it

 private:
  Job<> askAgain();
  Job<CloudMediaAccess> access();

  const QString mediaId;
  const CloudMediaVariant variant;
  const CloudMediaReader reader;
  const Kept kept;  // in place of fetching it
  const Cancellation until;
  double part = 0;
  std::shared_ptr<CloudMediaFile> file;
  QString keptPath;
  bool seen = false;     // it is whole, and the service has agreed once more
  bool unheard = false;  // the last question did not reach it
  Timer renewal;
};
