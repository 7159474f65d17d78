/*
 * Derives the hash that names a workspace from origin, region and account, once session and
 * endpoint are known to fit together.
 */
#include "core/cloud/cloud_scope.h"

#include <QCryptographicHash>

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"

CloudScope::CloudScope(const CloudEndpoint& endpoint, const CloudSession& session)
    : origin(endpoint.origin()), region(endpoint.region), accountId(session.accountId) {
  if (!session.belongsTo(endpoint) || !cloudID(accountId)) throw CloudFailure("identity_mismatch");
  // The JSON array keeps the parts apart, and their order counts: any change here files existing
  // rows under a scope nobody looks up.
  const QByteArray name = writeJson(Json::array({origin, region, accountId})).toUtf8();
  scope = QCryptographicHash::hash(name, QCryptographicHash::Sha256).toHex();
}

bool CloudScope::matches(const CloudEndpoint& endpoint, const CloudSession& session) const {
  return origin == endpoint.origin() && session.belongsTo(endpoint) && region == session.dataRegion &&
         accountId == session.accountId;
}
