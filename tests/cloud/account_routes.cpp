/*
 * Plays the account side of the cloud service for tests, keeping everything in the ServiceState
 * that each handler receives. A code request leads to registering or resetting a password, a login
 * opens a session, and later calls act for the account of that session. Deletion takes a preview,
 * whose token confirms the request, and then status calls that move the work along. Handlers
 * refuse by throwing Refusal, and they do so before they change anything. The table at the end
 * ties them to their routes.
 */
#include <QPasswordDigestor>
#include <QRandomGenerator>

#include "cloud/routes.h"
#include "core/cloud/cloud_device_session.h"
#include "core/cloud/cloud_map.h"

using namespace std::chrono_literals;

// Turns 32 random bytes into 43 characters that can stand in a URL, as the padding is left out. It
// serves for access tokens, deletion tokens and salts.
QByteArray randomToken() {
  std::array<quint32, 8> bits;
  QRandomGenerator::system()->generate(bits.begin(), bits.end());
  return QByteArray(reinterpret_cast<const char*>(bits.data()), sizeof bits)
      .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

// Accounts and their passwords.

static QByteArray hashOf(const QString& password, const QByteArray& salt) {
  // The salt goes in as the text of the token, not as its decoded bytes. Changing the rounds or
  // the length makes the hashes already in the state useless for login.
  return QPasswordDigestor::deriveKeyPbkdf2(QCryptographicHash::Sha256, password.toUtf8(), salt, 2000, 32);
}
static void setPassword(ServiceAccount& account, const QString& password) {
  // A new salt each time gives the same password a different hash, so the two fields must be
  // replaced together.
  account.salt = randomToken();
  account.passwordHash = hashOf(password, account.salt);
}

// Compares addresses exactly, which suffices for requests because emailIn lets only trimmed
// lower-case ones through. Accounts under deletion are found too, so callers have to look at that
// themselves.
static ServiceAccount* findAccount(ServiceState& state, const QString& email) {
  for (auto& [id, account] : state.accounts)
    if (account.email == email) return &account;
  return nullptr;
}
// Doesn't look for an account with the same address; both callers do so first.
static ServiceAccount& newAccount(ServiceState& state, const QString& email, const QString& password) {
  const QString id = newCloudID();
  ServiceAccount& account = state.accounts[id] = {.id = id, .email = email};
  setPassword(account, password);
  return account;
}
// Gives tests an account without the registration steps. A known account keeps its password; only
// a new one gets the service's standard password.
ServiceAccount& accountOf(ServiceState& state, const QString& email) {
  ServiceAccount* const known = findAccount(state, email);
  return known ? *known : newAccount(state, email, CloudService::password);
}

static void endSessions(ServiceState& state, const QString& accountId,
                        const ServiceSession* except = nullptr) {
  // The session to spare is recognised by its address in the map, so a copy of it would not be
  // spared. With no exception, every session of the account goes.
  std::erase_if(state.sessions,
                [&](const auto& one) { return one.second.accountId == accountId && &one.second != except; });
}

static QString emailIn(const CloudMap& from) {
  const QString email = from.text("email");
  if (email.size() > 254 || !email.contains('@') || email != email.trimmed().toLower())
    throw Refusal{400, "invalid_email"};
  return email;
}
static QString newPasswordIn(const CloudMap& from) {
  const QString password = from.text("password");
  // The lower limit counts characters and the upper one bytes. Twelve emoji of four bytes each
  // pass with 48 bytes, while 43 Chinese characters of three bytes each make 129 and fail.
  if (password.toUcs4().size() < 12 || password.toUtf8().size() > 128) throw Refusal{400, "invalid_password"};
  return password;
}

// Registering, and setting a forgotten password anew: a code by e-mail, then that code with the password.

static Json sendCode(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"email", "purpose"});
  const ServiceEmailCode code{.email = emailIn(from),
                              .purpose = from.oneOf("purpose", {"register", "reset"}),
                              .expiresAt = Instant::now() + 10min};
  // Both codes live ten minutes, so comparing their ends compares the times of sending. After a
  // code at 12:00, which ends at 12:10, a request at 12:00:30 would end at 12:10:30, before 12:11,
  // and is refused; at 12:01 it passes. The purpose doesn't matter here, and earlier codes stay
  // valid.
  for (const auto& [id, earlier] : state.emailCodes)
    if (earlier.email == code.email && earlier.expiresAt + 1min > code.expiresAt)
      throw Refusal{429, "email_rate_limited"};
  const QString id = newCloudID();
  state.emailCodes[id] = code;
  return {{"challenge_id", id},
          {"data_region", CloudService::region},
          {"expires_at", asText(code.expiresAt)},
          {"retry_after_seconds", 60}};
}

// Finds the code that a request redeems. An unknown challenge, another address or purpose, an
// expired code and a wrong one get the same answer, so the caller can't tell which it was. The
// entry is returned and not erased, which lets a request that is refused later be repeated with
// the same code.
static auto codeIn(ServiceState& state, const CloudMap& from, const char* purpose) {
  from.requireKeys({"email", "challenge_id", "code", "password"});
  const auto sent = state.emailCodes.find(from.id("challenge_id"));
  if (sent == state.emailCodes.end() || sent->second.email != emailIn(from) ||
      sent->second.purpose != purpose || sent->second.expiresAt <= Instant::now() ||
      from.text("code") != CloudService::emailCode)
    throw Refusal{400, "email_code_invalid"};
  return sent;
}

static Json registerAccount(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  const QString password = newPasswordIn(from);
  const auto code = codeIn(state, from, "register");
  // This comes after the check of the code, so only a caller who holds a valid code for the
  // address learns that it is taken.
  if (findAccount(state, code->second.email)) throw Refusal{409, "email_already_registered"};
  newAccount(state, code->second.email, password);
  state.emailCodes.erase(code);
  return {{"completed", true}};
}

static Json resetPassword(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  const QString password = newPasswordIn(from);
  const auto code = codeIn(state, from, "reset");
  ServiceAccount* const account = findAccount(state, code->second.email);
  // A missing account and one under deletion answer like a wrong code, which doesn't betray the
  // state of the account.
  if (!account || account->deletion) throw Refusal{400, "email_code_invalid"};
  setPassword(*account, password);
  // Whoever was signed in with the old password has to sign in again, on every device.
  endSessions(state, account->id);
  state.emailCodes.erase(code);
  return {{"completed", true}};
}

// Signing in and out.

QByteArray openSession(ServiceState& state, const ServiceSession& device) {
  const QByteArray token = randomToken();
  ServiceSession& session = state.sessions[token] = device;
  session.id = newCloudID();
  session.createdAt = session.lastSeenAt = Instant::now();
  session.expiresAt = session.createdAt + 30 * 24h;
  return token;
}

static Json logIn(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_login");
  // The presence of a device id decides which of the two sets of keys the body must have. A short
  // login leaves the device fields empty.
  const bool detailed = from.find("device_id");
  if (detailed)
    from.requireKeys({"email", "password", "device_id", "device_name", "platform", "app_version"});
  else
    from.requireKeys({"email", "password"});
  const ServiceAccount* const account = findAccount(state, emailIn(from));
  // An unknown address and a wrong password give the same answer. The state of a deletion is told
  // only after the password has matched.
  if (!account || hashOf(from.text("password"), account->salt) != account->passwordHash)
    throw Refusal{401, "email_credentials_invalid"};
  if (account->deletion)
    throw Refusal{403, account->deletion->completed() ? "account_deleted" : "account_deletion_pending"};
  ServiceSession device{.accountId = account->id};
  if (detailed) {
    device.deviceId = from.id("device_id");
    device.deviceName = from.text("device_name");
    device.platform = from.text("platform");
    device.appVersion = from.text("app_version");
  }
  const QByteArray token = openSession(state, device);
  return {{"account_id", account->id},
          {"access_token", token},
          {"data_region", CloudService::region},
          {"expires_at", asText(state.sessions[token].expiresAt)}};
}

static Json whoAmI(ServiceState&, const ServiceCall& call) {
  return {{"account_id", call.accountId()}, {"data_region", CloudService::region}};
}

static Json logOut(ServiceState& state, const ServiceCall& call) {
  // The session is found by its address. Once it is erased, the call's pointer to it leads
  // nowhere, so nothing after this may use it.
  std::erase_if(state.sessions, [&](const auto& one) { return &one.second == call.session; });
  return Json::object();
}

// The devices.

static Json listSessions(ServiceState& state, const ServiceCall& call) {
  Json list = Json::array();
  for (const auto& [token, session] : state.sessions) {
    // Expired sessions are left out of the list but stay in the state.
    if (session.accountId != call.accountId() || session.expiresAt <= Instant::now()) continue;
    list.push_back(proven({{"id", session.id},
                           {"device_id", session.deviceId},
                           {"device_name", session.deviceName},
                           {"platform", session.platform},
                           {"app_version", session.appVersion},
                           {"created_at", asText(session.createdAt)},
                           {"last_seen_at", asText(session.lastSeenAt)},
                           {"expires_at", asText(session.expiresAt)},
                           {"is_current", &session == call.session}},
                          CloudDeviceSession::fromMap));
  }
  return {{"sessions", list}};
}

static Json revokeSession(ServiceState& state, const ServiceCall& call) {
  // The current session has to end through logout, so this check comes before the search. A
  // session of another account counts as not found.
  if (call.id() == call.session->id) throw Refusal{409, "current_session_cannot_be_revoked"};
  const auto ended = std::erase_if(state.sessions, [&](const auto& one) {
    return one.second.accountId == call.accountId() && one.second.id == call.id();
  });
  if (!ended) throw Refusal{404, "session_not_found"};
  return {{"revoked", true}};
}

static Json revokeOtherSessions(ServiceState& state, const ServiceCall& call) {
  const auto before = state.sessions.size();
  endSessions(state, call.accountId(), call.session);
  // The difference of the totals is the number ended: with five sessions in the state, three of
  // them this account's, two go and the answer is 2. Expired ones count too.
  return {{"revoked_count", before - state.sessions.size()}};
}

// Deleting the account. Each time that somebody asks, the work has come one step further.

static CloudImpact impactOn(const ServiceState& state, const QString& accountId) {
  return {{"sessions", std::ranges::count(state.sessions, accountId,
                                          [](const auto& one) { return one.second.accountId; })}};
}

static Json previewDeletion(ServiceState& state, const ServiceCall& call) {
  const QString token = randomToken();
  const Instant now = Instant::now();
  // The token is tied to the account and good for ten minutes. Asking for a preview leaves the
  // account itself unchanged, and an earlier token stays usable.
  state.deletionTokens[token] = {call.accountId(), now + 10min};
  Json impact = Json::object();
  for (const auto& [what, count] : impactOn(state, call.accountId())) impact[what.toStdString()] = count;
  return proven({{"account_id", call.accountId()},
                 {"state", "active"},
                 {"confirmation_token", token},
                 {"created_at", asText(now)},
                 {"expires_at", asText(now + 10min)},
                 {"impact", impact},
                 {"backup_cleanup_verified", false},
                 {"device_cleanup_verified", false},
                 {"external_copies_recallable", false}},
                [&](const Json& reply) { CloudDeletionPreview::fromMap(reply, call.accountId()); });
}

static Json answered(const CloudDeletionStatus& status) {
  return proven(status.toMap(),
                [&](const Json& reply) { CloudDeletionStatus::fromMap(reply, status.accountId); });
}

static Json deleteAccount(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "account_deletion_requires_confirmation");
  from.requireKeys({"confirm", "confirmation_token"});
  from.require(from.truth("confirm"));
  ServiceAccount& account = state.accounts.at(call.accountId());
  // A repeated request is told of the running deletion before its token is looked at, since the
  // first one has used that token up.
  if (account.deletion) throw Refusal{409, "account_deletion_already_requested"};
  const auto token = state.deletionTokens.find(from.text("confirmation_token"));
  if (token == state.deletionTokens.end() || token->second.accountId != account.id)
    throw Refusal{400, "invalid_account_deletion_confirmation"};
  if (token->second.expiresAt <= Instant::now()) throw Refusal{409, "account_deletion_confirmation_expired"};
  state.deletionTokens.erase(token);
  const Instant now = Instant::now();
  // The impact has to be counted before the sessions end. With three sessions it records 3,
  // although only the caller's remains afterwards.
  account.deletion = {.accountId = account.id,
                      .state = "pending",
                      .requestedAt = now,
                      .purgeAfter = now,
                      .impact = impactOn(state, account.id),
                      .backupCleanupVerified = false,
                      .deviceCleanupVerified = false,
                      .externalCopiesRecallable = false};
  // The caller's session is kept so that the same device can go on asking for the status.
  endSessions(state, account.id, call.session);
  return answered(*account.deletion);
}

// Reading the status also advances it. The deletion request answers "pending", the first status
// call "processing" and the second "completed"; further calls change nothing. A test that asks
// once too often therefore misses a step.
static Json deletionStatus(ServiceState& state, const ServiceCall& call) {
  auto& deletion = state.accounts.at(call.accountId()).deletion;
  if (!deletion) throw Refusal{404, "account_deletion_not_requested"};
  if (deletion->state == "pending") {
    deletion->state = "processing";
    deletion->liveDataCleanedAt = Instant::now();
  } else if (!deletion->completed()) {
    deletion->state = "completed";
    deletion->completedAt = Instant::now();
    deletion->backupCleanupVerified = deletion->providerRevocationVerified = true;
  }
  return answered(*deletion);
}

// For::nobody stands at the handlers that use no session, and For::leaver at those that deal with
// an account's deletion.
std::vector<ServiceRoute> accountRoutes() {
  return {
      {"POST /v1/auth/email/code", sendCode, For::nobody},
      {"POST /v1/auth/email/register", registerAccount, For::nobody},
      {"POST /v1/auth/email/reset-password", resetPassword, For::nobody},
      {"POST /v1/auth/email/login", logIn, For::nobody},
      {"POST /v1/auth/logout", logOut},
      {"GET /v1/me", whoAmI},
      {"GET /v1/auth/sessions", listSessions},
      {"POST /v1/auth/sessions/*/revoke", revokeSession},
      {"POST /v1/auth/sessions/revoke-others", revokeOtherSessions},
      {"GET /v1/account/deletion-preview", previewDeletion},
      {"POST /v1/account/delete", deleteAccount, For::leaver},
      {"GET /v1/account/deletion", deletionStatus, For::leaver},
  };
}
