/*
 * Keeps one account deletion request across program runs, as a JSON entry in the keyring.
 * prepare() stores the session and the request before sending, accept() adds the service's answer,
 * and read() returns the receipt for a matching endpoint. These three each hold a turn while they
 * go through kept() and keep(), which take none and rely on their caller's. A pending receipt has
 * both session and request, a completed one has neither.
 */
#include "features/account/services/cloud_deletion_receipt_store.h"

#include "core/cloud/cloud_map.h"
#include "core/cloud/secure_store.h"
#include "features/account/services/cloud_session_store.h"

static const DeviceCredentialVault vault{"tandri.cloud.deletion-receipt.v1"};

// What is only kept until the account is gone.
static void readRequest(const CloudMap& from, CloudDeletionReceipt& receipt) {
  // The session must agree with the outer fields, or belongsTo() could match an endpoint that the
  // credential is not for.
  const auto session = CloudSession::fromMap(from.at("restricted_session"));
  from.require(session.accountId == receipt.accountId && session.origin == receipt.origin &&
               session.dataRegion == receipt.region);
  const auto write = CloudWrite::fromMap(from.at("request"));
  validateDeletionWrite(write);
  // Set together, after every check: prepare() dereferences both on a pending receipt without
  // testing them.
  receipt.restrictedSession = session;
  receipt.request = write;
}

static CloudDeletionReceipt receiptIn(const Json& map) {
  const CloudMap from(map);
  from.integer("version", 1, 1);
  CloudDeletionReceipt receipt{.installationId = from.id("installation_id"),
                               .origin = from.text("origin"),
                               .region = from.text("region"),
                               .accountId = from.id("account_id")};
  // Read before the branch below, because completed() depends on it. Without a status the receipt
  // counts as pending.
  if (const Json* status = from.find("status"))
    receipt.status = CloudDeletionStatus::fromMap(*status, receipt.accountId);
  if (!receipt.completed())
    readRequest(from, receipt);
  else
    for (const char* secret : {"session", "restricted_session", "request"})
      from.require(!map.contains(secret));
  return receipt;
}

CloudDeletionReceipt CloudDeletionReceipt::fromMap(const Json& map) {
  try {
    return receiptIn(map);
  } catch (const CloudFailure&) {
    throw CloudFailure("deletion_receipt_invalid");
  }
}

Json CloudDeletionReceipt::toMap() const {
  Json map{{"version", 1},
           {"installation_id", installationId},
           {"origin", origin},
           {"region", region},
           {"account_id", accountId}};
  // Absent parts are left out, not written as null: receiptIn() goes by whether the key is there.
  if (restrictedSession) map["restricted_session"] = restrictedSession->toMap();
  if (request) map["request"] = request->toMap();
  if (status) map["status"] = status->toMap();
  return map;
}

Job<std::optional<CloudDeletionReceipt>> CloudDeletionReceiptStore::read(CloudEndpoint endpoint) {
  const auto turn = co_await turns.next();
  const auto receipt = co_await kept();
  // A receipt for another origin or region is reported as none but stays in the keyring, where
  // prepare() still finds it.
  co_return receipt && receipt->belongsTo(endpoint) ? receipt : std::nullopt;
}

Job<CloudDeletionReceipt> CloudDeletionReceiptStore::prepare(CloudSession session, CloudWrite write) {
  const auto turn = co_await turns.next();
  validateDeletionWrite(write);
  const auto before = co_await kept();
  // A pending receipt is never replaced by a different request. With key K1 stored, the same
  // credential, K1 and the same body get the stored receipt back, while K2 throws. A completed one
  // is overwritten.
  if (before && !before->completed()) {
    const bool same = before->restrictedSession->sameCredential(session) &&
                      before->request->key == write.key && before->request->body == write.body;
    if (!same) throw CloudFailure("deletion_receipt_pending");
    co_return *before;
  }
  co_return co_await keep({.installationId = cloudInstallationId(),
                           .origin = session.origin,
                           .region = session.dataRegion,
                           .accountId = session.accountId,
                           .restrictedSession = session,
                           .request = write});
}

// Whether it is still the request that was asked about.
static bool isSame(const CloudDeletionReceipt& one, const CloudDeletionReceipt& other) {
  const auto key = [](const auto& receipt) { return receipt.request ? receipt.request->key : QString(); };
  const auto token = [](const auto& receipt) {
    return receipt.restrictedSession ? receipt.restrictedSession->accessToken : QString();
  };
  return one.accountId == other.accountId && one.origin == other.origin && one.region == other.region &&
         key(one) == key(other) && token(one) == token(other);
}

Job<CloudDeletionReceipt> CloudDeletionReceiptStore::accept(CloudDeletionReceipt receipt,
                                                            CloudDeletionStatus status) {
  const auto turn = co_await turns.next();
  // Read again, since the entry may have changed while the service was answering. An answer to an
  // earlier request must not be put on a newer one.
  auto now = co_await kept();
  if (!now || !isSame(*now, receipt) || status.accountId != receipt.accountId)
    throw CloudFailure("session_changed");
  now->status = status;
  if (now->completed()) {  // nothing is left to ask about
    // receiptIn() refuses a completed entry that still holds either of these.
    now->restrictedSession.reset();
    now->request.reset();
  }
  co_return co_await keep(*now);
}

Job<std::optional<CloudDeletionReceipt>> CloudDeletionReceiptStore::kept() {
  // Asked first, because cloudInstallationId() would make an id if there were none.
  if (!hasCloudInstallationId()) co_return std::nullopt;
  const QString installation = cloudInstallationId();
  const auto entry = co_await vault.read();
  if (!entry) co_return std::nullopt;
  std::optional<CloudDeletionReceipt> receipt;
  try {
    receipt = CloudDeletionReceipt::fromMap(parseJson(*entry));
  } catch (const JsonError&) {
    throw CloudFailure("deletion_receipt_invalid");
  }
  // An entry made under another installation id is removed. One that cannot be read throws
  // instead, and stays.
  if (receipt->installationId == installation) co_return receipt;
  co_await vault.remove();
  co_return std::nullopt;
}

Job<CloudDeletionReceipt> CloudDeletionReceiptStore::keep(CloudDeletionReceipt receipt) {
  co_await vault.write(writeJson(receipt.toMap()));
  co_return receipt;
}

const Provider<CloudDeletionReceiptStore> cloudDeletionReceiptStoreProvider;
