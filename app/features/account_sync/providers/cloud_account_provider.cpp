/*
 * Holds the account and what hangs on it: the babies and the device sessions, which are asked for
 * in the name of its session. Both lists come out empty, with no request sent, unless there is an
 * api and an account that is verified and usable. The deletion receipt hangs on the endpoint
 * instead and needs no account.
 */
#include "features/account_sync/providers/cloud_account_provider.h"

Job<CloudAccountState> CloudAccountNotifier::load() { co_return CloudAccountState(); }
Job<> CloudAccountNotifier::login(QString, QString) { co_return; }
Job<> CloudAccountNotifier::verify(bool) { co_return; }
Job<> CloudAccountNotifier::resume() { co_return; }
Job<> CloudAccountNotifier::rejectSession(CloudSession, CloudFailure) { co_return; }
Job<> CloudAccountNotifier::logout() { co_return; }
Job<> CloudAccountNotifier::clearCredentials() { co_return; }
Job<> CloudAccountNotifier::deleteAccount(CloudDeletionPreview) { co_return; }
Job<> CloudAccountNotifier::checkDeletion(bool) { co_return; }
const Provider<CloudAccountNotifier> cloudAccountProvider;

Job<std::optional<CloudDeletionReceipt>> CloudDeletionReceiptNotifier::load() {
  const auto endpoint = watch(cloudEndpointProvider);
  // Receipts are looked up by endpoint, so without one the store is not asked at all.
  if (!endpoint) co_return std::nullopt;
  auto stored = holderOf(cloudDeletionReceiptStoreProvider).read(*endpoint);
  co_return co_await std::move(stored);
}
const Provider<CloudDeletionReceiptNotifier> cloudDeletionReceiptProvider;

Job<std::vector<CloudBaby>> CloudBabiesNotifier::load() {
  const auto account = watch(cloudAccountProvider).value;
  const auto api = watch(cloudApiProvider);
  // The order counts: the account is tested before its members are read, and its session is
  // dereferenced below only once usable() has agreed.
  if (!api || !account || !account->verified || !account->usable()) co_return std::vector<CloudBaby>();
  auto babies = api->babies(*account->session);
  co_return co_await std::move(babies);
}
const Provider<CloudBabiesNotifier> cloudBabiesProvider;

Job<std::vector<CloudDeviceSession>> CloudDeviceSessionsNotifier::load() {
  const auto account = watch(cloudAccountProvider).value;
  const auto api = watch(cloudApiProvider);
  // The same conditions as for the babies; whoever changes one of the two should look at the
  // other.
  if (!api || !account || !account->verified || !account->usable())
    co_return std::vector<CloudDeviceSession>();
  auto devices = api->deviceSessions(*account->session);
  co_return co_await std::move(devices);
}
const Provider<CloudDeviceSessionsNotifier> cloudDeviceSessionsProvider;
