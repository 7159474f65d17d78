/*
 * Carries a family change from request to settled outcome through a single kept entry per scope.
 * perform() writes the entry before anything is sent, retry() sends the kept one again, and both
 * end in send(), which records the receipt or the refusal in the entry. dismiss() then removes it,
 * which makes room for the next change. Each of these holds the scope's turn throughout, and the
 * session is checked again after waits, since the sign-in can change while a coroutine is
 * suspended.
 */
#include "features/cloud_family/services/cloud_family_service.h"

#include "features/cloud_family/models/cloud_invitation_code.h"
#include "features/cloud_family/services/cloud_family_actions.h"
#include "features/cloud_family/services/cloud_family_api.h"

static CloudFamilyActions& actions() { return holderOf(cloudFamilyActionsProvider); }

CloudFamilyService::CloudFamilyService(std::shared_ptr<CloudSignIn> cloud,
                                       std::shared_ptr<CloudSyncStore> store)
    : cloud(std::move(cloud)), store(std::move(store)) {
  // The parameter of the same name has been moved from by now, so the member must be reached
  // through this.
  require(this->cloud->scope.scope == scope(), "identity_mismatch");
}

void CloudFamilyService::requireConsent(const CloudFamilyOperation& operation) const {
  require(!operation.needsConsent() || store->status().enabled, "consent_required");
}

Job<CloudFamilyAction> CloudFamilyService::perform(CloudFamilyOperation operation) {
  // The turn is a local of the coroutine, so it is held until send() has finished too.
  const auto turn = co_await actions().next(scope());
  cloud->guard();
  operation.validate();
  const auto kept = co_await actions().read(scope());
  require(!kept, "family_action_pending");
  requireConsent(operation);
  cloud->guard();
  const CloudFamilyAction action{.operation = operation};
  // Saved before sending: if the program ends after this, the entry is still there for retry() to
  // send.
  co_await actions().save(scope(), action);
  cloud->guard();
  co_return co_await send(action);
}

Job<CloudFamilyAction> CloudFamilyService::retry(QString key) {
  const auto turn = co_await actions().next(scope());
  cloud->guard();
  const auto kept = co_await actions().read(scope());
  cloud->guard();
  // The key ties the call to the change the caller saw; if another one is kept by now, nothing is
  // sent.
  require(kept && kept->key() == key, "local_version_conflict");
  // The outcome is already known, so it is handed back without a second request.
  if (kept->settled()) co_return *kept;
  requireConsent(kept->operation);
  co_return co_await send(*kept);
}

// Whether the service has said no to this very write, and always will. 410: what it is about was erased.
static bool refuses(const CloudFailure& answer) {
  static constexpr int refusals[] = {400, 403, 404, 409, 410, 413, 422};
  // A failure without a status counts as 0, which is not in the list: the outcome stays unknown
  // and the entry unsettled.
  return std::ranges::find(refusals, answer.status.value_or(0)) != std::end(refusals);
}

// Somebody else may have changed the member since the page was read: the same change of him as he is now.
Job<std::optional<CloudFamilyOperation>> CloudFamilyService::anew(CloudFamilyOperation refused) {
  // Without a member there is no newer version to build on, so the refusal stands.
  if (refused.memberId().isEmpty()) co_return std::nullopt;
  const Json known = refused.body().at("base_version");
  try {
    // If the change was based on version 3 and the member is now at 5, it is made again for 5. If
    // he is still at 3 or gone from the list, the refusal stands.
    for (const auto& member : co_await familyMembers(*cloud, refused.familyId()))
      if (member.accountId == refused.memberId() && member.version != known) co_return refused.of(member);
  } catch (const CloudFailure& failure) {
    // When the list itself is refused, the first refusal remains the outcome. Any other failure
    // goes up before anything is saved, so the entry stays as it was sent.
    if (!refuses(failure)) throw;
  }
  co_return std::nullopt;
}

Job<CloudFamilyAction> CloudFamilyService::send(CloudFamilyAction action) {
  co_await cloud->api->verify(cloud->session);
  cloud->guard();
  requireConsent(action.operation);
  try {
    const Json receipt = co_await cloud->write(action.operation.write);
    // Checked before it is stored, so a receipt that fails here does not become the result.
    action.operation.validateReceipt(receipt);
    action.result = receipt;
  } catch (const CloudFailure& failure) {
    cloud->guard();
    if (!refuses(failure)) throw;
    action.failure = failure.code;
  }
  std::optional<CloudFamilyOperation> next;
  if (action.failure == "version_conflict") next = co_await anew(action.operation);
  // Another window may have ended this one meanwhile, and begun the next.
  const auto kept = co_await actions().read(scope());
  // An entry with another key belongs to a later change and must not be overwritten; the outcome
  // of this one is then only returned.
  if (!kept || kept->key() == action.key()) {
    // The renewed operation takes the place of the refused one in the entry before it is sent, as
    // in perform().
    if (next) action = {.operation = *next};
    co_await actions().save(scope(), action);
  }
  cloud->guard();
  // A renewed action has neither result nor failure yet, so it goes round again within the same
  // turn.
  if (!action.settled()) co_return co_await send(action);
  co_return action;
}

Job<std::optional<CloudFamilyAction>> CloudFamilyService::pending() {
  const auto turn = co_await actions().next(scope());
  cloud->guard();
  const auto kept = co_await actions().read(scope());
  cloud->guard();
  co_return kept;
}

Job<> CloudFamilyService::dismiss(QString key) {
  const auto turn = co_await actions().next(scope());
  cloud->guard();
  const auto kept = co_await actions().read(scope());
  cloud->guard();
  // An unsettled entry must stay, because retry() needs it to send the same operation again.
  require(kept && kept->key() == key && kept->settled(), "family_action_pending");
  co_await actions().remove(scope());
}

Job<QString> CloudFamilyService::invitationCode(CloudFamilyAction invitation) {
  cloud->guard();
  require(invitation.is("invite") && invitation.result);
  const Json& receipt = *invitation.result;
  const auto invite =
      co_await familyInvite(*cloud, invitation.operation.familyId(), receipt.at("invite_id").get<QString>());
  // The invitation is looked up afresh, so a code is not given out for one that has been used or
  // revoked since the receipt.
  require(invitation.offers(invite), "invitation_inactive");
  co_return CloudInvitationCode::encode(cloud->api->endpoint, receipt.at("token").get<QString>());
}
