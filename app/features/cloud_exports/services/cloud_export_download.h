#pragma once
#include <QDeadlineTimer>
#include <QStringList>

#include "core/cloud/cloud_media_file.h"
#include "features/cloud_exports/services/cloud_export_api.h"

// The volumes of a finished export on their way to this machine, one after another. They go with this object,
// whatever has ended it. What has come before the line broke or the user left need not come again.
class CloudExportDownload : public QObject {
  Q_OBJECT

 public:
  CloudExportDownload(std::shared_ptr<CloudSignIn> cloud, CloudExportJob job);
  ~CloudExportDownload() override { stop(); }

  Job<> fetch(std::vector<CloudExportVolume> volumes);  // also once more, when it canGoOn()
  Job<> check(qint64 volume = 1);                       // that the service still gives it out
  void stop() { end(false); }                           // then both fail with "export_cancelled"
  void pause() { end(true); }                           // the same, for a while

  bool canGoOn() const { return interrupted; }
  QStringList paths() const;
  qint64 received() const { return bytes; }  // of all volumes

  const CloudExportJob job;

 signals:
  void progressed();  // at most ten times a second

 private:
  Job<> fetchVolume(CloudExportVolume volume);
  Job<> fetchPart(CloudExportVolume volume, qint64 end);
  Job<> authorize(qint64 volume);
  Job<> persist(std::function<Job<>()> step);
  void take(const QByteArray& piece);
  void end(bool forAWhile);
  void requireWanted() const { require(!until.cancelled(), "export_cancelled"); }

  const std::shared_ptr<CloudSignIn> cloud;
  Cancellation until;
  bool interrupted = false;
  std::optional<CloudExportAccess> access;  // to the volume that is being fetched
  std::vector<std::unique_ptr<CloudMediaFile>> files;
  qsizetype whole = 0;  // of them; the next one may have begun
  qint64 bytes = 0;
  QDeadlineTimer limit;  // for the part that is being fetched
  QDeadlineTimer quiet;  // until then nobody is told of more
};
