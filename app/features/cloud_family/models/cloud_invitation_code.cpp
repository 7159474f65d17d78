/*
 * Turns an invitation token into text that can be passed on, and back. encode() puts the service's
 * origin, its region and the token into JSON and writes that as base64 behind "TD1.". decode()
 * undoes this step by step, and compares the service only once the token has proved well formed,
 * so a damaged token is not reported as one for another region.
 */
#include "features/cloud_family/models/cloud_invitation_code.h"

#include <QRegularExpression>

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_map.h"

static constexpr auto unpadded = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;

bool CloudInvitationCode::validToken(const QString& text) {
  // Anchored, so the whole text must be the token; one inside a longer text does not count.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[A-Za-z0-9_-]{43}"));
  return form.match(text).hasMatch();
}

QString CloudInvitationCode::encode(const CloudEndpoint& endpoint, const QString& token) {
  require(validToken(token), "invalid_response");
  const Json content = {{"origin", endpoint.origin()}, {"region", endpoint.region}, {"token", token}};
  return "TD1." + writeJson(content).toUtf8().toBase64(unpadded);
}

// What the base64 says, in either alphabet, padded or not.
static QByteArray decoded(const QString& text) {
  static const QRegularExpression form(
      QRegularExpression::anchoredPattern("(?<letters>[A-Za-z0-9+/_-]+)(?<padding>={0,2})"));
  const auto match = form.match(text);
  const auto letters = match.captured("letters").replace('+', '-').replace('/', '_').toLatin1();
  const bool padded = match.capturedLength("padding") > 0;
  // One letter left over after groups of four holds six bits, too few for a byte. Padding, if
  // there is any, must fill the last group: "QUI=" passes, "QUI==" does not. A text that did not
  // match has empty captures and is refused here too.
  require(match.hasMatch() && letters.size() % 4 != 1 && (!padded || text.size() % 4 == 0),
          "invalid_invitation");
  return QByteArray::fromBase64(letters, unpadded);
}

static Json contentOf(const QString& code) {
  // The length is limited before anything is decoded or parsed.
  require(code.startsWith("TD1.") && code.size() <= CloudInvitationCode::mostCharacters,
          "invalid_invitation");
  const QByteArray bytes = decoded(code.mid(4));
  require(bytes.isValidUtf8(), "invalid_invitation");
  try {
    return parseJson(bytes);
  } catch (const JsonError&) {
    throw CloudFailure("invalid_invitation");
  }
}

QString CloudInvitationCode::decode(const CloudEndpoint& endpoint, const QString& text) {
  const Json content = contentOf(text.trimmed());
  const CloudMap from(content, "invalid_invitation");
  const QString token = from.text("token");
  from.require(validToken(token));
  // A missing origin or region reads as null, which equals no string, and so counts as another
  // service.
  require(content.value("origin", Json()) == Json(endpoint.origin()) &&
              content.value("region", Json()) == Json(endpoint.region),
          "invite_region_mismatch");
  return token;
}
