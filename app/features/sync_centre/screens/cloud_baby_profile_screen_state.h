#pragma once
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The profile of one baby in the cloud. Whoever created it can change it, and decides about a change
// that the service refused.
class CloudBabyProfileScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool known READ known NOTIFY changed)  // the account can see the baby
  Q_PROPERTY(bool own READ own NOTIFY changed)
  Q_PROPERTY(QVariantMap profile READ profile NOTIFY changed)
  Q_PROPERTY(QString pending READ pending NOTIFY changed)  // how a request stands; empty without one
  Q_PROPERTY(bool editable READ editable NOTIFY changed)
  Q_PROPERTY(bool sendable READ sendable NOTIFY changed)  // its request can be sent again
  Q_PROPERTY(bool conflicting READ conflicting NOTIFY changed)
  Q_PROPERTY(QVariantMap cloudProfile READ cloudProfile NOTIFY changed)  // empty until it was read
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(bool recovering READ recovering NOTIFY changed)
  Q_PROPERTY(bool writable READ writable NOTIFY changed)  // changes can be stored now

 public:
  CloudBabyProfileScreenState(const QString& scope, const QString& babyId)
      : CloudPageState(scope), babyId(babyId) {}

  bool known() { return record().has_value(); }
  bool own();
  QVariantMap profile();  // { name, gender, birthDate, dueDate }, as texts
  QString pending();
  bool editable();
  bool sendable();
  bool conflicting();
  QVariantMap cloudProfile();
  bool busy() { return working() || syncing(); }
  bool recovering() { return data().status.recovering; }
  bool writable() { return !busy() && !recovering() && data().status.enabled; }

  Q_INVOKABLE Job<> edit();
  Q_INVOKABLE void sendAgain();
  Q_INVOKABLE Job<> readCloudProfile();
  Q_INVOKABLE Job<> resolve(bool keepLocal);

 private:
  std::optional<CloudBabyRecord> record();
  std::optional<CloudBaby> current();

  const QString babyId;
  struct Current {  // the service's profile, as it was read for the choice about this request
    CloudBaby baby;
    QString requestKey;
  };
  std::optional<Current> lastRead;
};
