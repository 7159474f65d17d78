#pragma once
#include "core/state/provider.h"

// What is known of the network that this machine uses now.
struct CloudUploadNetworkState {
  bool supported = false;  // the platform can tell
  bool online = false, wifi = false;
  bool expensive = true;    // paid by what is sent, or the hotspot of a phone
  bool constrained = true;  // the user wants little to be sent
  bool vpn = false;         // nobody can tell what lies beneath

  bool operator==(const CloudUploadNetworkState&) const = default;

  // Why no photos and videos may be sent over it: a code of CloudFailure. Without the user's consent to
  // mobile data only a Wi-Fi will do.
  std::optional<QString> objection(bool allowCellular) const;
};

// Set by the platform whenever it changes. This one cannot tell. None: it should, but has failed to.
extern const StateProvider<std::optional<CloudUploadNetworkState>> cloudUploadNetworkProvider;

// Whether photos and videos of a workspace travel over Wi-Fi only; so they do until the user says otherwise.
class CloudUploadNetworkPreference {
 public:
  CloudUploadNetworkPreference(const QString& installation, const QString& scope);

  bool wifiOnly() const;  // both fail with "upload_policy_storage_failed"
  void setWifiOnly(bool on) const;

 private:
  QString key;
};
