/*
 * Judges whether the present network may carry uploads, and keeps the Wi-Fi choice in the
 * preferences, under a key of its own for each pair of installation and scope.
 */
#include "features/cloud_uploads/services/cloud_upload_network.h"

#include <QCryptographicHash>

#include "core/cloud/cloud_failure.h"
#include "core/runtime/preferences.h"

const StateProvider<std::optional<CloudUploadNetworkState>> cloudUploadNetworkProvider{
    CloudUploadNetworkState()};

std::optional<QString> CloudUploadNetworkState::objection(bool allowCellular) const {
  if (!supported) return "upload_network_unsupported";
  if (!online) return "network_unavailable";
  if (constrained) return "upload_low_data";
  // Consent to mobile data skips the checks below, but neither a missing connection nor the wish
  // for little data.
  if (allowCellular) return {};
  if (vpn) return "upload_network_unverified";
  if (!wifi || expensive) return "upload_wifi_required";
  return {};
}

CloudUploadNetworkPreference::CloudUploadNetworkPreference(const QString& installation,
                                                           const QString& scope) {
  // As a JSON array, "ab" with "c" and "a" with "bc" give different keys; merely joined they would
  // not.
  const QByteArray names = writeJson(Json::array({installation, scope})).toUtf8();
  key = "tandri_upload_wifi_" + QCryptographicHash::hash(names, QCryptographicHash::Sha256).toHex();
}

bool CloudUploadNetworkPreference::wifiOnly() const {
  require(Preferences::instance().reload(), "upload_policy_storage_failed");
  return Preferences::instance().boolean(key).value_or(true);
}

void CloudUploadNetworkPreference::setWifiOnly(bool on) const {
  require(Preferences::instance().set(key, on), "upload_policy_storage_failed");
}
