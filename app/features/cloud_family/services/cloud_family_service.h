#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_family/models/cloud_family_action.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"

// Changes families, one change of a workspace at a time. It is kept before it is sent, sent again unchanged
// until its outcome is known, and that is kept until it is dismissed: a lost reply or a kill does nothing
// twice.
class CloudFamilyService : public QObject {
 public:
  CloudFamilyService(std::shared_ptr<CloudSignIn> cloud, std::shared_ptr<CloudSyncStore> store);

  // Both give an action that is settled. When they fail, what became of it may not be known: then it stays.
  Job<CloudFamilyAction> perform(
      CloudFamilyOperation operation);  // "family_action_pending" while one is kept
  Job<CloudFamilyAction> retry(QString key);

  Job<std::optional<CloudFamilyAction>> pending();  // the one that is kept
  Job<> dismiss(QString key);                       // "family_action_pending" unless it is settled

  Job<QString> invitationCode(CloudFamilyAction invitation);  // "invitation_inactive" when it is of no use

  const std::shared_ptr<CloudSignIn> cloud;

 private:
  Job<std::optional<CloudFamilyOperation>> anew(CloudFamilyOperation refused);
  Job<CloudFamilyAction> send(CloudFamilyAction action);
  void requireConsent(const CloudFamilyOperation& operation) const;
  const QString& scope() const { return store->scope.scope; }

  const std::shared_ptr<CloudSyncStore> store;
};
