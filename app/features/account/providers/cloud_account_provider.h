#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/state/async_notifier.h"
#include "core/time/clock.h"
#include "features/account/providers/cloud_providers.h"
#include "features/account/services/cloud_deletion_receipt_store.h"

struct CloudAccountState {
  std::optional<CloudSession> session;
  bool verified = false;  // the service has confirmed it
  bool busy = false;      // something is being done with the account
  bool locked = false;    // no work in the cloud: a deletion waits, or credentials could not be removed
  bool credentialResidue = false;    // credentials are left that must go first
  std::function<QString()> message;  // how the last action ended, in the language of the moment; may be empty

  bool usable() const { return session && !session->expired() && !busy && !locked; }
};

// Whether somebody is signed in, and all that changes it. No action fails: how it ended is in the state. Only
// the newest one publishes, and a session that was to go never comes back.
class CloudAccountNotifier : public AsyncNotifier<CloudAccountState> {
 public:
  CloudAccountNotifier();

  Job<> login(QString email, QString password);
  Job<> verify(bool background = false);
  Job<> resume();  // the user has come back
  Job<> rejectSession(CloudSession session, CloudFailure failure);
  Job<> logout();
  Job<> clearCredentials();
  Job<> deleteAccount(CloudDeletionPreview preview);
  Job<> checkDeletion(bool retry = false);
  void forgetMessage();  // the user has turned to something else
  void readAgain();      // the account and the receipt: the keyring may have been unlocked meanwhile

 private:
  Job<CloudAccountState> load() override;

  std::optional<CloudAccountState> known();  // none while it loads or could not be read
  std::optional<CloudAccountState> idle();   // nor while something is being done

  void show(CloudAccountState state);
  int begin(CloudAccountState meanwhile);
  void finish(int mine, CloudAccountState outcome);
  std::function<bool()> isNewest(int mine) const;
  void requireNewest(int mine) const;
  Job<std::optional<CloudFailure>> failureOf(Job<> work);

  void watchExpiry(const CloudAccountState& state);
  void expire();

  CloudWrite loginWrite(const CloudApi& api, const QString& email, const QString& password);
  Job<CloudAccountState> askAboutDeletion(std::shared_ptr<CloudApi> api, CloudDeletionReceipt receipt,
                                          bool submit);

  int newest = 0;     // the last load or action: those before it no longer publish
  int verifying = 0;  // what was the newest when a verification began that still runs
  PendingWrite pendingLogin;
  Timer expiry;
};
extern const Provider<CloudAccountNotifier> cloudAccountProvider;

// The account that is signed in now, for work that ends with this sign-in, or once `wanted` no longer holds;
// that may also throw a reason of its own. Empty when nobody is.
std::shared_ptr<CloudSignIn> cloudSignIn(std::function<bool()> wanted = [] { return true; });

// Whether the program is used in the cloud, but nobody is signed in to that workspace. While the account is
// read or checked nothing is locked: what stands on the screen stays.
extern const DerivedProvider<bool> cloudModeLockedProvider;

// The request for a deletion that is kept on this machine, if there is one.
class CloudDeletionReceiptNotifier : public AsyncNotifier<std::optional<CloudDeletionReceipt>> {
 private:
  Job<std::optional<CloudDeletionReceipt>> load() override;
};
extern const Provider<CloudDeletionReceiptNotifier> cloudDeletionReceiptProvider;

// Whether the account page offers to delete the account.
inline const StateProvider<bool> cloudAccountDeletionEnabledProvider{false};

// What the cloud lists of the account; empty until the account is verified. It loads again whenever the
// account's state changes, and never shows what was another account's.
template<class T, Job<std::vector<T>> (CloudApi::*ask)(CloudSession)>
class CloudListNotifier : public AsyncNotifier<std::vector<T>> {
 private:
  Job<std::vector<T>> load() override {
    const auto account = this->watch(cloudAccountProvider).value;
    const auto api = this->watch(cloudApiProvider);
    const bool verified = api && account && account->verified && account->usable();
    const QString now = verified ? account->session->accountId : QString();
    if (std::exchange(accountId, now) != now) this->current.value.reset();
    if (!verified) co_return std::vector<T>();
    co_return co_await ((*api).*ask)(*account->session);
  }

  QString accountId;
};
using CloudBabiesNotifier = CloudListNotifier<CloudBaby, &CloudApi::babies>;
using CloudDeviceSessionsNotifier = CloudListNotifier<CloudDeviceSession, &CloudApi::deviceSessions>;
extern const Provider<CloudBabiesNotifier> cloudBabiesProvider;
extern const Provider<CloudDeviceSessionsNotifier> cloudDeviceSessionsProvider;
