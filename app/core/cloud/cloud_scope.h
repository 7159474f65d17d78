#pragma once
#include "core/cloud/cloud_session.h"

// Which workspace it is: all that is kept here for one account of one cloud service. Two are the same when
// their `scope` is.
struct CloudScope {
  CloudScope(const CloudEndpoint& endpoint, const CloudSession& session);  // "identity_mismatch"

  bool matches(const CloudEndpoint& endpoint, const CloudSession& session) const;

  QString scope;  // a hash of the others, under which the rows of all tables are filed
  QString origin, region, accountId;
};
