#pragma once
#include "core/navigation/screen_state.h"
#include "features/care_sync/services/cloud_care_sync_service.h"

// Sends the care records of this machine to one of the user's own babies in the cloud, and shows what is
// there. It stops with its page; the next time goes on from there.
class CloudCareUpload : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool running READ isRunning NOTIFY changed)
  Q_PROPERTY(QString result READ resultText NOTIFY changed)  // of the last one; may be empty

  Q_PROPERTY(int done MEMBER done NOTIFY progressed)
  Q_PROPERTY(int all MEMBER all NOTIFY progressed)  // 0: not known yet

  Q_PROPERTY(bool followable READ isFollowable NOTIFY changed)  // it is known for which baby
  Q_PROPERTY(bool follows READ follows NOTIFY changed)          // later records go there by themselves

 public:
  CloudCareUpload();

  bool isRunning() const { return running; }
  QString resultText() const { return result ? result() : QString(); }
  bool isFollowable() const { return !babyId.isEmpty(); }
  bool follows();

  Q_INVOKABLE Job<> upload();
  Q_INVOKABLE Job<> openRecords();
  Q_INVOKABLE void setFollows(bool on);

 signals:
  void progressed();

 private:
  QString scope();
  Job<std::optional<CloudBaby>> chooseBaby();
  Job<> send(QString scope);
  Job<> offerToFollow();

  QString babyId;  // to which the last upload went
  bool running = false;
  std::unique_ptr<CloudCareSyncService> service;  // of the last upload
  std::function<QString()> result;
  int done = 0, all = 0;
};
