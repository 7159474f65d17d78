#pragma once
#include "core/state/provider.h"
#include "features/cloud_uploads/services/cloud_upload_run.h"

struct CloudUploadActivity {
  std::optional<QString> scope;       // of the workspace whose uploads run, or ran last
  QString current;                    // the task at work; may be empty
  QStringList queued;                 // those that come after it
  std::map<QString, QString> errors;  // codes of CloudFailure, by the tasks that the run could not finish
  bool running = false, stopping = false;
  std::function<QString()> message;  // how the run ended, in the language of the moment; may be empty
};

// The one place from which photos and videos are sent and removed: one batch at a time, while the user is
// with the program. It ends at once when the account signs out. After each sync it removes what was to be
// removed, whoever has asked for that.
class CloudUploadActivityNotifier : public Holder<CloudUploadActivity> {
 public:
  CloudUploadActivityNotifier();

  // How it ends is in the value. While a batch runs already, nothing more is done.
  Job<> start(QString scope, QStringList ids, CloudUploadRun::Options options = {});
  void pause(const QString& scope, const QString& id);  // by the user
  void pauseAll(bool automatic = false, const std::optional<QString>& reason = {});

  Job<int> clean(std::shared_ptr<CloudSignIn> cloud);  // what entries have by now; gives the number

 private:
  Job<> tidy(std::shared_ptr<CloudSignIn> cloud);
  void show();
  void followErasures(const QString& scope);
  void endUnwanted();

  std::unique_ptr<CloudUploadRun> run;  // while there is one
};
extern const Provider<CloudUploadActivityNotifier> cloudUploadActivityProvider;
