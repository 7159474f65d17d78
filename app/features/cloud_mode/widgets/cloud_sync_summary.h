#pragma once
#include "core/navigation/screen_state.h"

// What the user has to do so that the sync goes on; mostly nothing.
class CloudSyncSummary : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(CloudSyncSummary::Task task READ task NOTIFY changed)
  Q_PROPERTY(QString details READ details NOTIFY changed)

 public:
  enum Task { Nothing, SignIn, Resume, Review };
  Q_ENUM(Task)

  Task task();
  QString details();

  Q_INVOKABLE void open();  // where it can be done
};
