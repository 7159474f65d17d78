/*
 * Sorts failures of the cloud by HTTP status and by the service's code, so that callers can tell a
 * sign-in that has run out from a session they must give up.
 */
#include "features/account_sync/models/cloud_failure.h"

CloudFailure::CloudFailure(const QString& code, std::optional<int> status)
    : UserFailure("CloudFailure(" + code + ")"), code(code), status(status) {}

bool CloudFailure::requiresLogin() const { return status == 401 || code == "session_expired"; }

// Wider than requiresLogin(): a mismatch of identity or region rejects the session too, whatever
// the status is.
bool CloudFailure::rejectsSession() const {
  return requiresLogin() || code == "identity_mismatch" || code == "region_mismatch" ||
         code == "account_region_mismatch";
}

QString CloudFailure::message() const { return QCoreApplication::translate("", "操作未完成，请稍后重试。"); }
