/*
 * Turns a sign-in into JSON and back, checks its token on the way in, and compares it with an
 * endpoint or with another sign-in.
 */
#include "core/cloud/cloud_session.h"

#include <QRegularExpression>

#include "core/cloud/cloud_map.h"

CloudSession CloudSession::fromMap(const Json& map) {
  // Anchored, so the whole text has to match: 43 allowed characters pass, 42 or 44 do not.
  static const QRegularExpression token(QRegularExpression::anchoredPattern("[A-Za-z0-9_-]{43}"));
  const CloudMap from(map);
  CloudSession session{.accountId = from.id("account_id"),
                       .accessToken = from.text("access_token"),
                       .dataRegion = from.text("data_region"),
                       .origin = from.text("origin"),
                       .expiresAt = from.instant("expires_at")};
  from.require(token.match(session.accessToken).hasMatch());
  return session;
}

Json CloudSession::toMap() const {
  return {{"account_id", accountId},
          {"access_token", accessToken},
          {"data_region", dataRegion},
          {"origin", origin},
          {"expires_at", cloudTime(expiresAt)}};
}

bool CloudSession::belongsTo(const CloudEndpoint& endpoint) const {
  return origin == endpoint.origin() && dataRegion == endpoint.region;
}

bool CloudSession::sameCredential(const CloudSession& other) const {
  // The expiry is left out, so a sign-in whose end has moved still counts as the same, while
  // operator== tells the two apart.
  return accessToken == other.accessToken && accountId == other.accountId && origin == other.origin &&
         dataRegion == other.dataRegion;
}
