#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/widgets/family_invites.h"
#include "features/cloud_family/widgets/family_load.h"

// The family change that is kept: how it stands, and the way on. Of an invitation the code can be copied.
class PendingFamilyAction : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(FamilyLoad reading READ reading NOTIFY changed)
  Q_PROPERTY(bool kept READ kept NOTIFY changed)   // there is one
  Q_PROPERTY(QString key READ key NOTIFY changed)  // by which one is told from the next
  Q_PROPERTY(bool settled READ settled NOTIFY changed)
  Q_PROPERTY(bool refused READ refused NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)
  Q_PROPERTY(bool invites READ invites NOTIFY changed)  // it has made an invitation
  Q_PROPERTY(FamilyLoad readingInvite READ readingInvite NOTIFY changed)
  Q_PROPERTY(QVariantMap invite READ invite NOTIFY changed)  // familyInviteContent(), once it is known
  Q_PROPERTY(bool codeUsable READ codeUsable NOTIFY changed)

 public:
  PendingFamilyAction();

  FamilyLoad reading() { return FamilyLoad::of(watch(cloudFamilyPendingProvider)); }
  bool kept() { return action().has_value(); }
  QString key() { return kept() ? action()->key() : QString(); }
  bool settled() { return kept() && action()->settled(); }
  bool refused() { return kept() && action()->failure; }
  QString title();
  QString message();
  bool invites() { return kept() && action()->is("invite") && action()->result; }
  FamilyLoad readingInvite();
  QVariantMap invite();
  bool codeUsable();

  Q_INVOKABLE Job<> proceed();  // sends it again, or puts it away
  Q_INVOKABLE Job<> copyCode();
  Q_INVOKABLE void readAgain();
  Q_INVOKABLE void readInviteAgain() { record.refresh(); }

 signals:
  void joined();  // it was an invitation that this account has accepted

 private:
  std::optional<CloudFamilyAction> action() { return watch(cloudFamilyPendingProvider).valueOr({}); }
  void followInvite();
  Job<CloudInviteInfo> readRecord();
  Job<> sendAgain(CloudFamilyAction action);
  Job<> putAway(CloudFamilyAction action);

  std::shared_ptr<CloudFamilyService> service;  // that reads the record
  FamilyValue<CloudInviteInfo> record{[this] { return readRecord(); }};
  QString recordOf;  // the key of the change that it was read for
  FamilyInviteValidity validity;
};
