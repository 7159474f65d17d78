#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_mode/models/cloud_auto_sync_state.h"

// What the user has to do so that the sync goes on; mostly nothing. While a pass runs it says what the one
// before has found: whoever only looks on sees and hears nothing of it.
class CloudSyncSummary : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(Task task READ task NOTIFY changed)
  Q_PROPERTY(QString details READ details NOTIFY changed)

 public:
  enum Task { Nothing, SignIn, Resume, Review };
  Q_ENUM(Task)

  Task task();
  QString details();

  Q_INVOKABLE void open();  // where it can be done

 private:
  const CloudAutoSyncState& ended();

  CloudAutoSyncState last;
};
