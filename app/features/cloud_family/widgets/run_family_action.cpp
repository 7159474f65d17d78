/*
 * Runs a family change for a page and reports its end there. New changes and retries both go
 * through the notifier of the pending change and then through tellOutcome(), which shows a
 * confirmation or passes the failure to tellFamilyFailure(). Callers get only a bool, true when
 * the change was confirmed.
 */
#include "features/cloud_family/widgets/run_family_action.h"

#include "features/account/widgets/cloud_error.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

void tellFamilyFailure(const ViewState& page, const std::exception& failure) {
  // The cast gives null for other exceptions, which then go to cloudError() like any ordinary
  // failure.
  const auto* told = dynamic_cast<const CloudFailure*>(&failure);
  if (told && told->code == "session_changed") return;
  if (told && told->code == "consent_required")  // it is given there
    page.snackBars()->showWithAction(told->message(), AppText::translate("同步中心"),
                                     [] { CloudSyncScreenState::open(); });
  else
    cloudError(page, failure);
}

bool mayChangeFamily(const ViewState& page) {
  const auto kept = read(cloudFamilyPendingProvider);
  // While the entry is still loading the answer is yes; perform() checks again and refuses if one
  // is kept.
  if (kept.loading || !kept.valueOr({})) return true;
  tellFamilyFailure(page, CloudFailure("family_action_pending"));
  return false;
}

static Job<bool> tellOutcome(ViewState& page, Job<CloudFamilyAction> change) {
  try {
    const auto action = co_await std::move(change);
    // A refusal arrives as a normal settled action, so it is thrown here to be told like a failed
    // request.
    if (action.failure) throw CloudFailure(*action.failure);
    page.snackBars()->showAtOnce(AppText::translate("{0}已确认", {action.operation.label()}));
    co_return true;
  } catch (const std::exception& failure) {
    tellFamilyFailure(page, failure);
  }
  co_return false;
}

Job<bool> runFamilyAction(ViewState& page, CloudFamilyOperation operation) {
  co_return co_await tellOutcome(page, holderOf(cloudFamilyPendingProvider).perform(operation));
}
Job<bool> retryFamilyAction(ViewState& page, QString key) {
  co_return co_await tellOutcome(page, holderOf(cloudFamilyPendingProvider).retry(key));
}
