/*
 * Reads a family action with its outcome and tells whether an invitation is the one it created.
 */
#include "features/cloud_family/models/cloud_family_action.h"

#include "core/cloud/cloud_map.h"

CloudFamilyAction CloudFamilyAction::fromMap(const Json& map) {
  const CloudMap from(map);
  CloudFamilyAction action{.operation = CloudFamilyOperation::fromMap(from.object("operation")),
                           .failure = from.textOrNone("failure")};
  if (from.find("result")) {
    // A result and a failure exclude each other.
    from.require(!action.failure);
    action.operation.validateReceipt(action.result.emplace(from.object("result")));
  }
  return action;
}

bool CloudFamilyAction::offers(const CloudInviteInfo& invite) const {
  if (!is("invite") || !result || !invite.active()) return false;
  const Json body = operation.body();
  // The id comes from the receipt, role and care access from the request; all three must match.
  return result->at("invite_id") == Json(invite.inviteId) && body.at("role") == Json(invite.role) &&
         body.at("care_access") == Json(invite.careAccess);
}
