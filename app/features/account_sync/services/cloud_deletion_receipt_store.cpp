/*
 * Answers for deletion receipts without keeping them: reading finds none, preparing gives an empty
 * one, and accepting hands back the receipt it was given.
 */
#include "features/account_sync/services/cloud_deletion_receipt_store.h"

Job<std::optional<CloudDeletionReceipt>> CloudDeletionReceiptStore::read(CloudEndpoint) {
  co_return std::nullopt;
}
Job<CloudDeletionReceipt> CloudDeletionReceiptStore::prepare(CloudSession, CloudWrite) {
  co_return CloudDeletionReceipt();
}
Job<CloudDeletionReceipt> CloudDeletionReceiptStore::accept(CloudDeletionReceipt receipt,
                                                            CloudDeletionStatus) {
  co_return receipt;
}
const Provider<CloudDeletionReceiptStore> cloudDeletionReceiptStoreProvider;
