#pragma once
#include "core/navigation/screen_state.h"

// How far the service has come with deleting the account, as the receipt kept here says.
class CloudDeletionProgress : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QStringList details READ details NOTIFY changed)
  Q_PROPERTY(bool completed READ completed NOTIFY changed)
  Q_PROPERTY(bool answered READ answered NOTIFY changed)  // the service is known to have the request
  Q_PROPERTY(bool busy READ busy NOTIFY changed)          // something is being done with the account

 public:
  QString title();
  QStringList details();
  bool completed();
  bool answered();
  bool busy();

  Q_INVOKABLE void check();
  Q_INVOKABLE void retry();  // the same request again
};
