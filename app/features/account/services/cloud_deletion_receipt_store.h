#pragma once
#include "core/async/turns.h"
#include "core/cloud/cloud_deletion.h"
#include "core/cloud/cloud_session.h"
#include "core/state/provider.h"

// A request to delete the account, kept until the service says that it is done.
struct CloudDeletionReceipt {
  QString installationId, origin, region, accountId;
  std::optional<CloudSession> restrictedSession;  // may only ask about the deletion; none once it is done
  std::optional<CloudWrite> request;
  std::optional<CloudDeletionStatus> status;

  bool completed() const { return status && status->completed(); }
  bool belongsTo(const CloudEndpoint& endpoint) const {
    return origin == endpoint.origin() && region == endpoint.region;
  }
  static CloudDeletionReceipt fromMap(const Json& map);  // "deletion_receipt_invalid"
  Json toMap() const;
};

// Keeps one receipt in the system's keyring. Operations take their turn.
class CloudDeletionReceiptStore : public Node {
 public:
  Job<std::optional<CloudDeletionReceipt>> read(CloudEndpoint endpoint);
  Job<CloudDeletionReceipt> prepare(CloudSession session, CloudWrite write);  // before it is first sent
  Job<CloudDeletionReceipt> accept(CloudDeletionReceipt receipt, CloudDeletionStatus status);

 private:
  void make() override {}
  Job<std::optional<CloudDeletionReceipt>> kept();
  Job<CloudDeletionReceipt> keep(CloudDeletionReceipt receipt);

  Turns turns;
};
extern const Provider<CloudDeletionReceiptStore> cloudDeletionReceiptStoreProvider;
