#pragma once
#include "core/state/async_notifier.h"
#include "features/cloud_family/services/cloud_family_service.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

// All that is known of families is read again.
void refreshFamilies();
inline const StateProvider<int> familyRefreshesProvider{0};

// What one page shows of a family, such as its members. It goes with the page.
//
//   FamilyValue<std::vector<CloudFamilyMember>> members{[this] { return familyMembers(cloud(), familyId); }};
template<class T>
class FamilyValue : public AsyncNotifier<T> {
 public:
  explicit FamilyValue(std::function<Job<T>()> ask) : ask(std::move(ask)) {}

 private:
  Job<T> load() override {
    this->watch(familyRefreshesProvider);
    return ask();
  }

  const std::function<Job<T>()> ask;
};

// The members of whichever family a view is about at the moment; of none at first.
class FamilyMembersNotifier : public AsyncNotifier<std::vector<CloudFamilyMember>> {
 public:
  FamilyMembersNotifier();
  FamilyMembersNotifier& of(const QString& familyId);

 private:
  Job<std::vector<CloudFamilyMember>> load() override;

  QString family;
};

// What the account signed in has; none while there is none. What was another account's never shows. It
// follows the workspace: that stays the same while the account is only being checked.
template<class T>
class AccountFamilyNotifier : public AsyncNotifier<std::optional<T>> {
 protected:
  virtual Job<std::optional<T>> ask(std::shared_ptr<CloudFamilyService> service) = 0;

 private:
  Job<std::optional<T>> load() override;

  QString scope;
};

// The families that the account belongs to, and the babies that it knows.
struct CloudFamilyData {
  std::vector<CloudFamily> families;
  std::vector<CloudBaby> babies;
};
class CloudFamilyDataNotifier : public AccountFamilyNotifier<CloudFamilyData> {
 public:
  CloudFamilyDataNotifier();

 private:
  Job<std::optional<CloudFamilyData>> ask(std::shared_ptr<CloudFamilyService> service) override;
  Job<> makeGood();
};
extern const Provider<CloudFamilyDataNotifier> cloudFamilyDataProvider;

// The family change that is kept until somebody has seen how it ended. What is begun here goes on when the
// page that asked for it has gone; then all pages show what has become of the families.
class CloudFamilyPendingNotifier : public AccountFamilyNotifier<CloudFamilyAction> {
 public:
  // As of CloudFamilyService. Once it is confirmed nothing is left to see, but for the code of an invitation.
  Job<CloudFamilyAction> perform(CloudFamilyOperation operation);
  Job<CloudFamilyAction> retry(QString key);

 private:
  Job<std::optional<CloudFamilyAction>> ask(std::shared_ptr<CloudFamilyService> service) override;
  Job<CloudFamilyAction> finish(std::shared_ptr<CloudFamilyService> service, Job<CloudFamilyAction> change);
};
extern const Provider<CloudFamilyPendingNotifier> cloudFamilyPendingProvider;

// For the account signed in; "session_expired" when there is none.
std::shared_ptr<CloudFamilyService> cloudFamilyService();
