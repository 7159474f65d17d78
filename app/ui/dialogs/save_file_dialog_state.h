#pragma once
#include <stop_token>

#include "core/async/job.h"
#include "core/navigation/screen_state.h"
#include "ui/dialogs/folder_browser.h"

// Lets the user choose a folder and a name, and puts a file of ours there. Its result names both once that is
// done.
class SaveFileDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString part READ part CONSTANT)
  Q_PROPERTY(QString name MEMBER name NOTIFY nameChanged)
  Q_PROPERTY(QString ending MEMBER ending CONSTANT)
  Q_PROPERTY(FolderBrowser* browser READ folders CONSTANT)
  Q_PROPERTY(bool saving MEMBER saving NOTIFY changed)
  Q_PROPERTY(double copied MEMBER copied NOTIFY changed)  // from 0 to 1; below while nobody can say
  Q_PROPERTY(QString error READ error NOTIFY changed)

 public:
  explicit SaveFileDialogState(const QString& path, const QString& place = {});
  ~SaveFileDialogState() override { unwanted.request_stop(); }  // the program ends, and waits for the work

  Q_INVOKABLE Job<> save();
  Q_INVOKABLE void cancel();  // first the saving, and then the dialog

  QString part() const;  // which of several files this is, as "CSV · 1/2"; empty for a single one
  FolderBrowser* folders() { return &browser; }
  QString error() const;

 signals:
  void nameChanged();

 private:
  const QString source, place;
  QString name;          // without its ending, with which the user has nothing to do
  const QString ending;  // ".csv"
  FolderBrowser browser{FolderBrowser::Kind::DownloadLocation};
  bool saving = false, failed = false;
  double copied = -1;
  std::stop_source unwanted;
};
