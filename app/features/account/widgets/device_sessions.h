#pragma once
#include "core/cloud/cloud_device_session.h"
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"

// The devices that are signed in to the account, and the way to sign the others out.
class DeviceSessions : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ListRows* devices READ devices CONSTANT)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(QString failure READ failure NOTIFY changed)  // empty when the list could be read
  Q_PROPERTY(bool hasOthers READ hasOthers NOTIFY changed)
  Q_PROPERTY(bool busy READ busy NOTIFY changed)  // with one of them, or with the account

 public:
  DeviceSessions();

  ListRows* devices() { return &rows; }  // { id, name, title, details, current }
  bool loading();
  QString failure();
  bool hasOthers();
  bool busy();

  Q_INVOKABLE void retry();
  Q_INVOKABLE Job<> revoke(QString id, QString name);
  Q_INVOKABLE Job<> revokeOthers();

 private:
  const std::vector<CloudDeviceSession>& known();
  void show();
  void setRevoking(bool on);
  void tellFailure(const std::exception& failure);

  std::vector<CloudDeviceSession> last;
  bool revoking = false;
  ListRows rows;
};
