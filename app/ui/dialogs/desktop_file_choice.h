#pragma once
#include "core/async/job.h"
#include "core/runtime/app_lifecycle.h"
#include "ui/dialogs/choose_files.h"
#include "ui/dialogs/window_name.h"

// The desktop's own dialog for choosing files, through its portal. It ends with this object.
class DesktopFileChoice : public QObject {
  Q_OBJECT

 public:
  explicit DesktopFileChoice(const FileQuestion& question);
  ~DesktopFileChoice() override;

  // None when the desktop has no dialog.
  Job<std::optional<QStringList>> answer() const { return answered.job(); }

 private slots:
  void respond(uint result, const QVariantMap& answer);

 private:
  const AppLifecycle::DesktopDialog dialog;
  const WindowName window;
  QString request;  // names this dialog to the portal while it is open
  Completer<std::optional<QStringList>> answered;
};
