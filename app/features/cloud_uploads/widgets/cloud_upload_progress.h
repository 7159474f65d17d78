#pragma once
#include "core/navigation/screen_state.h"

// Whether photos and videos of a workspace are being sent now, and the way to their list.
class CloudUploadProgress : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString scope MEMBER scope NOTIFY changed)
  Q_PROPERTY(QString text READ text NOTIFY changed)  // empty: nothing is sent

 public:
  QString text();
  Q_INVOKABLE void openQueue();

 private:
  QString scope;
};
