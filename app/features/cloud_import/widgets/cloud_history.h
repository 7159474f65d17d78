#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"

// The ways of the local journal into the workspace: one for each of the user's own babies. And the backups
// that were made there.
class CloudHistory : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ListRows* babies READ babies CONSTANT)
  Q_PROPERTY(ListRows* backups READ backups CONSTANT)

 public:
  CloudHistory();

  ListRows* babies() { return &babyRows; }     // { id, name }
  ListRows* backups() { return &backupRows; }  // { id, entries, date }

  Q_INVOKABLE void open(const QString& babyId, const QString& name);
  Q_INVOKABLE Job<> exportBackup(QString id);

 private:
  void showRows();

  ListRows babyRows, backupRows;
};
