/*
 * Drives the program's cloud account as a user would and runs the event loop until it is neither
 * loading nor busy.
 */
#include "cloud/test_account.h"

#include <QCoreApplication>
#include <QDeadlineTimer>

#include "cloud/routes.h"

CloudAccountState settledAccount() {
  const auto settled = [] {
    const auto account = read(cloudAccountProvider);
    return !account.loading && (!account.value || !account.value->busy);
  };
  // Real time, not the program's clock, so a hang ends even where that clock stands still.
  const QDeadlineTimer limit(10'000);
  while (!settled()) {
    if (limit.hasExpired()) qFatal("the account is busy without end");
    QCoreApplication::processEvents();
  }
  return read(cloudAccountProvider).value.value_or(CloudAccountState());
}

CloudAccountState signIn(CloudService& service, const QString& email) {
  accountOf(service.state, email);
  // Lets what is already under way end before the login starts.
  settledAccount();
  holderOf(cloudAccountProvider).login(email, CloudService::password);
  return settledAccount();
}
