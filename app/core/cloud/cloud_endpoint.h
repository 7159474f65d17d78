#pragma once
#include <QUrl>
#include <map>

using CloudQuery = std::map<QString, QString>;

// The cloud service of this build.
struct CloudEndpoint {
  QUrl baseUri;    // https, without a path; without the port when it is the usual one
  QString region;  // where the data lie

  static CloudEndpoint validate(const QString& address, const QString& region);  // "invalid_configuration"

  QString origin() const { return baseUri.toString(); }  // as a session records it
  QUrl uri(const QString& path, const CloudQuery& query = {}) const;

  bool operator==(const CloudEndpoint&) const = default;
};
