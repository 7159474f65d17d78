/*
 * Turns the address given to the build into an origin, or none unless it is valid https with a
 * host.
 */
#include "features/account_sync/services/cloud_build.h"

std::optional<QUrl> CloudBuild::origin() {
  QUrl origin(givenOrigin, QUrl::StrictMode);
  if (!origin.isValid() || origin.scheme() != "https" || origin.host().isEmpty()) return {};
  origin.setPath({});
  return origin;
}
