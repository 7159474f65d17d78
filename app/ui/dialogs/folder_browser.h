#pragma once
#include <QStandardPaths>

#include "core/navigation/screen_state.h"

// Where the user is among the folders of the machine, in our own dialogs for files. FolderView shows it.
class FolderBrowser : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString folder MEMBER folder NOTIFY changed)
  Q_PROPERTY(QVariantList folders READ folders NOTIFY changed)
  Q_PROPERTY(QVariantList places READ places NOTIFY changed)

 public:
  using Kind = QStandardPaths::StandardLocation;
  explicit FolderBrowser(Kind kind);  // where such files are usually kept

  Q_INVOKABLE void open(const QString& path);
  void remember() const;  // the next file is likely to lie there too

  QString path() const { return folder; }
  QVariantList folders() const;  // that can be opened from here
  QVariantList places() const;   // where one can begin

 private:
  const Kind kind;
  QString folder;
};
