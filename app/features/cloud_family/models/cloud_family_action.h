#pragma once
#include "features/cloud_family/models/cloud_family_operation.h"

// A change of a family and what is known of its outcome.
struct CloudFamilyAction {
  CloudFamilyOperation operation;
  std::optional<Json> result;      // the receipt: it is done
  std::optional<QString> failure;  // the code with which the service refused it

  bool settled() const { return result || failure; }
  const QString& key() const { return operation.write.key; }
  bool is(const char* kind) const { return operation.kind == kind; }
  bool offers(const CloudInviteInfo& invite) const;  // it has made this invitation, and its code still works

  static CloudFamilyAction fromMap(const Json& map);  // as toMap() has kept it
  Json toMap() const { return {{"operation", operation.toMap()}, {"result", result}, {"failure", failure}}; }
};
