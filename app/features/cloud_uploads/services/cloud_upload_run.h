#pragma once
#include "features/cloud_uploads/services/cloud_upload_engine.h"

// A batch of uploads, one after another, each until it rests. Removals come first: they need no network that
// the user has to allow. When the others may not go on, all of them pause.
class CloudUploadRun : public QObject {
  Q_OBJECT

 public:
  struct Options {
    bool allowCellular = false;  // the user has agreed to it for this batch
    bool automatic = false;  // nobody has asked for it: what the user has paused, and what has failed, stays
  };
  CloudUploadRun(std::shared_ptr<CloudUploadStore> store, std::shared_ptr<CloudSignIn> cloud, QStringList ids,
                 Options options);
  ~CloudUploadRun() override { until.cancel(); }  // with what is being sent

  Job<> work();

  void pause(const QString& id);  // by the user
  // All that has not been done yet. The reason is a code of CloudFailure.
  void stop(bool automatic, const std::optional<QString>& reason = {});
  void followNetwork();  // which is another one now

  const std::shared_ptr<CloudUploadStore> store;
  const std::shared_ptr<CloudSignIn> cloud;

  QString current;                    // the task at work; empty between two
  QStringList queued;                 // those after it
  std::map<QString, QString> errors;  // of the tasks that could not be finished
  bool stopping = false;
  std::optional<QString> reason;  // why it was stopped

 signals:
  void changed();

 private:
  Job<> workOn(QString id);
  bool makeReady(const CloudUploadTask& task);
  Job<> passes(QString id);
  std::optional<QString> objection() const;  // to the network

  const Options options;
  CloudUploadEngine engine;
  Cancellation until;    // of the task at work
  bool sending = false;  // that is at work, and the network was good for it
};
