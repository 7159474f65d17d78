#include "features/account/services/cloud_session_store.h"

#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"
#include "core/cloud/secure_store.h"
#include "core/runtime/preferences.h"

static const DeviceCredentialVault vault{"tandri.cloud.session.v1"};
static constexpr auto installationKey = "tandri_cloud_installation";
static constexpr auto blockedKey = "tandri_cloud_session_blocked";

bool hasCloudInstallationId() {
  auto& preferences = Preferences::instance();
  const auto known = [&] { return cloudID(preferences.string(installationKey).value_or(QString())); };
  if (!known()) requireSecured(preferences.reload());  // the program may run twice
  return known();
}

QString cloudInstallationId() {
  auto& preferences = Preferences::instance();
  if (!hasCloudInstallationId()) requireSecured(preferences.set(installationKey, newCloudID()));
  return preferences.string(installationKey).value_or(QString());
}

// While this is set, no session that may still be in the keyring counts.
static bool isBlocked() {
  requireSecured(Preferences::instance().reload());
  return Preferences::instance().boolean(blockedKey).value_or(false);
}
static bool setBlocked(bool blocked) { return Preferences::instance().set(blockedKey, blocked); }

bool expectsCloudSession() {
  return Preferences::instance().reload() && Preferences::instance().boolean(blockedKey) == false;
}

static void requireCurrent(const CloudSessionStore::IsCurrent& isCurrent) {
  if (!isCurrent()) throw CloudFailure("session_changed");
}

// None when it is no session, or that of another installation.
static std::optional<CloudSession> sessionIn(const QString& entry, const QString& installation) {
  try {
    const Json kept = parseJson(entry);
    const CloudMap from(kept);
    from.require(from.text("installation_id") == installation);
    return CloudSession::fromMap(from.at("session"));
  } catch (const JsonError&) {
  } catch (const CloudFailure&) {
  }
  return {};
}

Job<std::optional<CloudSession>> CloudSessionStore::read(CloudEndpoint endpoint, IsCurrent isCurrent) {
  const auto turn = co_await turns.next();
  requireCurrent(isCurrent);
  if (!hasCloudInstallationId()) co_return std::nullopt;
  const QString installation = cloudInstallationId();
  const auto entry = co_await vault.read();
  requireCurrent(isCurrent);
  if (!entry) co_return std::nullopt;
  const auto session = sessionIn(*entry, installation);
  if (session && !session->expired() && session->belongsTo(endpoint)) {
    if (isBlocked()) throw CloudFailure("credential_cleanup_required");
    co_return session;
  }
  co_await wipe();
  co_return std::nullopt;
}

Job<> CloudSessionStore::save(CloudSession session, IsCurrent isCurrent) {
  const auto turn = co_await turns.next();
  requireCurrent(isCurrent);
  try {
    co_await replace(session, isCurrent);
    co_return;
  } catch (const CloudFailure&) {
  }
  try {
    co_await wipe();
  } catch (const CloudFailure&) {  // it stays blocked
  }
  requireSecured(false);
}

// Blocked until it is there for sure: if the program ends meanwhile, nobody knows what the keyring holds.
Job<> CloudSessionStore::replace(CloudSession session, IsCurrent isCurrent) {
  const Json entry{{"installation_id", cloudInstallationId()}, {"session", session.toMap()}};
  requireSecured(setBlocked(true));
  co_await vault.write(writeJson(entry));
  requireCurrent(isCurrent);
  requireSecured(setBlocked(false));
}

static bool holds(const QString& entry, const CloudSession& session) {
  try {
    const Json kept = parseJson(entry);
    const CloudMap from(kept);
    return kept.value("blocked", Json()) == Json(true) ||
           CloudSession::fromMap(from.at("session")).sameCredential(session);
  } catch (const JsonError&) {
  } catch (const CloudFailure&) {
  }
  throw CloudFailure("secure_storage_failed");
}

Job<> CloudSessionStore::clear(std::optional<CloudSession> only) {
  const auto turn = co_await turns.next();
  if (only) {
    Preferences::instance().reload();  // another program may have signed in meanwhile
    const bool wasBlocked = Preferences::instance().boolean(blockedKey).value_or(false);
    setBlocked(true);  // before anything is asked: the keyring may be locked, or the program end
    const auto entry = co_await vault.read();
    if (!entry) co_return;  // it stays blocked: some keyrings hide what they hold while they are locked
    if (!holds(*entry, *only)) {
      if (!wasBlocked) setBlocked(false);  // a newer sign-in stays
      co_return;
    }
  }
  co_await wipe();
}

Job<> CloudSessionStore::wipe() {
  if (!setBlocked(true)) {
    try {
      co_await vault.write(R"({"blocked":true})");
    } catch (const CloudFailure&) {  // it is removed anyway, if the keyring lets us
    }
  }
  co_await vault.remove();
}

const Provider<CloudSessionStore> cloudSessionStoreProvider;
