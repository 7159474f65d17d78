/*
 * Runs the sync engine for the workspace and session that are current at the start, pass after
 * pass, until a pass reports that there is no more. The published state is busy meanwhile and
 * carries a message afterwards if a pass failed. The engine gets a check with which it can find
 * out that the sign-in or the workspace has changed under it.
 */
#include "features/account_sync/providers/cloud_sync_provider.h"

#include "core/l10n/app_text.h"
#include "features/account_sync/models/cloud_failure.h"
#include "features/account_sync/providers/cloud_account_provider.h"
#include "features/account_sync/providers/cloud_workspace_provider.h"

// Far more than any journal takes: a service that begins anew each time is not asked for ever.
constexpr int mostPasses = 1000;

// Whether the same sign-in still works in the same workspace.
static bool isSignedIn(const QString& scope, const CloudSession& session) {
  const auto store = read(cloudWorkspaceProvider);
  const auto now = read(cloudAccountProvider).valueOr({}).session;
  // The access token is compared as well as the scope, so a new sign-in to the same workspace does
  // not count as the same one.
  return store && store->scope.scope == scope && now && now->accessToken == session.accessToken;
}

Job<> CloudSyncNotifier::run() {
  const auto store = read(cloudWorkspaceProvider);
  const auto api = read(cloudApiProvider);
  const auto session = read(cloudAccountProvider).valueOr({}).session;
  // A run that is under way keeps a second one out, since busy is published before the first wait.
  if (current.busy || !store || !api || !session) co_return;

  const QString scope = store->scope.scope;
  publish({.scope = scope, .busy = true});
  // The check copies scope and session, so it compares the present with what this run began with.
  engine =
      std::make_unique<CloudSyncEngine>(store, api, *session, [=] { return isSignedIn(scope, *session); });
  std::function<QString()> message;
  try {
    bool more = true;
    for (int passes = 0; more && passes < mostPasses; ++passes) {
      auto pass = engine->run();
      more = (co_await std::move(pass)).more;
    }
  } catch (const CloudFailure& failure) {
    // The text is made when it is asked for, not here, and so the failure is copied: the caught
    // one does not outlive its handler.
    message = [failure] { return failure.message(); };
  } catch (const std::exception&) {
    message = [] { return AppText::translate("同步未完成，请稍后重试。"); };
  }
  publish({.scope = scope, .message = message});
}
const Provider<CloudSyncNotifier> cloudSyncProvider;
