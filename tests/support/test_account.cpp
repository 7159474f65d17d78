/*
 * Signs a test in and hands back the account once it is at rest. Waiting runs the event loop, so
 * answers can arrive meanwhile, and an account that never settles ends the whole run.
 */
#include "support/test_account.h"

#include <QtTest>

#include "cloud/routes.h"

CloudAccountState settledAccount() {
  const auto settled = [] {
    const auto account = read(cloudAccountProvider);
    return !account.loading && (!account.value || !account.value->busy);
  };
  if (!QTest::qWaitFor(settled)) qFatal("the account is busy without end");
  return read(cloudAccountProvider).value.value_or(CloudAccountState());
}

CloudAccountState signIn(CloudService& service, const QString& email) {
  accountOf(service.state, email);
  // What the provider does on its own has to end before login, or the two would overlap.
  settledAccount();
  holderOf(cloudAccountProvider).login(email, CloudService::password);
  return settledAccount();
}
