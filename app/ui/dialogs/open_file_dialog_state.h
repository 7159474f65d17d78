#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "ui/dialogs/choose_files.h"
#include "ui/dialogs/folder_browser.h"

// Our own dialog for choosing files. Its result is the list of their paths.
class OpenFileDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(bool several READ several CONSTANT)
  Q_PROPERTY(FolderBrowser* browser READ folders CONSTANT)
  Q_PROPERTY(ListRows* rows READ files CONSTANT)
  Q_PROPERTY(int count READ count NOTIFY changed)

 public:
  explicit OpenFileDialogState(FileQuestion question);

  Q_INVOKABLE void tap(const QString& path);  // chooses a file, or lets it go
  Q_INVOKABLE void choose();

  QString title() const { return AppText::translate(question.title); }
  bool several() const { return question.several; }
  FolderBrowser* folders() { return &browser; }
  ListRows* files() { return &rows; }  // in the open folder, newest first
  int count() const { return int(chosen.size()); }

 private:
  void readFolder();
  void showRows();

  const FileQuestion question;
  FolderBrowser browser;
  QFileInfoList found;
  qint64 firstKey = 0;  // of the folder that is open: its rows are not those of another one
  QStringList chosen;   // from any folder
  ListRows rows;
};
