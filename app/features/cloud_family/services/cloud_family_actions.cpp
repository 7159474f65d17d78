/*
 * Keeps one family change per scope as JSON in a credential vault, whose name joins a fixed
 * prefix, the installation id and the scope.
 */
#include "features/cloud_family/services/cloud_family_actions.h"

#include "features/account/services/cloud_session_store.h"

static DeviceCredentialVault vaultOf(const QString& scope) {
  return {"tandri.family." + cloudInstallationId() + '.' + scope};
}

Job<std::optional<CloudFamilyAction>> CloudFamilyActions::read(QString scope) {
  const auto entry = co_await vaultOf(scope).read();
  if (!entry) co_return std::nullopt;
  try {
    co_return CloudFamilyAction::fromMap(parseJson(*entry));
  } catch (const JsonError&) {
  } catch (const CloudFailure&) {
  }
  // Both kinds of parse failure end here, so that an unreadable entry isn't taken for an absent
  // one and overwritten by a new change.
  throw CloudFailure("secure_storage_failed");
}

Job<> CloudFamilyActions::save(QString scope, CloudFamilyAction action) {
  co_await vaultOf(scope).write(writeJson(action.toMap()));
}
Job<> CloudFamilyActions::remove(QString scope) { co_await vaultOf(scope).remove(); }

const Provider<CloudFamilyActions> cloudFamilyActionsProvider;
