#include "features/cloud_mode/providers/cloud_mode_provider.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/profile/providers/app_mode_provider.h"

const DerivedProvider<bool> cloudModeLockedProvider{[](Observer& reader) {
  const auto mode = reader.watch(appModeProvider).valueOr({});
  if (!mode || !mode->cloud()) return false;
  const auto endpoint = reader.watch(cloudEndpointProvider);
  const auto account = reader.watch(cloudAccountProvider);
  if (!account.value) return !account.loading;
  const auto& session = account.value->session;
  return !endpoint || !session || account.value->locked || !session->belongsTo(*endpoint) ||
         CloudScope(*endpoint, *session).scope != mode->scope;
}};
