/*
 * Checks the configured address once, and builds each request's address on it.
 */
#include "core/cloud/cloud_endpoint.h"

#include <QRegularExpression>
#include <QUrlQuery>

#include "core/cloud/cloud_failure.h"

CloudEndpoint CloudEndpoint::validate(const QString& address, const QString& region) {
  static const QRegularExpression word(QRegularExpression::anchoredPattern("[a-z][a-z0-9-]{0,47}"));
  QUrl uri(address, QUrl::StrictMode);
  const bool bare = uri.userInfo().isEmpty() && !uri.hasQuery() && !uri.hasFragment() &&
                    (uri.path().isEmpty() || uri.path() == "/");
  // Port 0 is refused; without a port, 443 is assumed.
  if (!uri.isValid() || uri.scheme() != "https" || uri.host().isEmpty() || !bare || uri.port(443) < 1 ||
      !word.match(region).hasMatch())
    throw CloudFailure("invalid_configuration");
  uri.setPath({});
  if (uri.port() == 443) uri.setPort(-1);
  return {uri, region};
}

QUrl CloudEndpoint::uri(const QString& path, const CloudQuery& query) const {
  const bool known = path.startsWith("/v1/") || path == "/healthz";
  if (!known || path.contains("..") || path.contains('?') || path.contains('#'))
    throw CloudFailure("invalid_request");
  QUrl result = baseUri;
  result.setPath(path, QUrl::DecodedMode);
  if (query.empty()) return result;
  QUrlQuery items;
  // Encoded beforehand, so that "&" or "+" in a value stays part of it.
  for (const auto& [name, value] : query)
    items.addQueryItem(QUrl::toPercentEncoding(name), QUrl::toPercentEncoding(value));
  result.setQuery(items);
  return result;
}
