#pragma once
#include "core/cloud/cloud_endpoint.h"

// The text that is handed to whoever is invited: "TD1." and, in base64, which cloud service it is for and the
// token by which it is accepted there. Whoever has it can use it, once.
struct CloudInvitationCode {
  static constexpr int mostCharacters = 2048;

  static bool validToken(const QString& text);
  static QString encode(const CloudEndpoint& endpoint, const QString& token);
  // The token in what was pasted; "invalid_invitation", or "invite_region_mismatch" when it is for another
  // service.
  static QString decode(const CloudEndpoint& endpoint, const QString& text);
};
