#pragma once
#include <optional>

#include "core/runtime/failure.h"

// Why the cloud, or what is kept here for it, did not do what it was asked for: a code of the service or one
// of ours.
class CloudFailure : public UserFailure {
 public:
  explicit CloudFailure(const QString& code, std::optional<int> status = {});

  QString message() const override;  // in the language of the moment
  bool isOffline() const;            // nothing has answered
  bool passes() const;               // that, or too much was asked at once: a moment later it may work
  bool requiresLogin() const;        // the session has ended
  bool rejectsSession() const;       // it has ended, or it is not the one of this account and service
  bool isRefusal() const;            // the same request would always be answered so

  QString code;
  std::optional<int> status;  // of the reply that said so
};

// Fails with this code unless it holds.
inline void require(bool holds, const char* code = "invalid_request") {
  if (!holds) throw CloudFailure(code);
}
