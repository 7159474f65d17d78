/*
 * Stands in where there is no keyring: reading, writing and removing each fail with
 * "secure_storage_failed".
 */
#include "features/account_sync/services/secure_store.h"

#include "features/account_sync/models/cloud_failure.h"

class NoKeyring : public SecureStore {
 public:
  Job<std::optional<QString>> read(QString) override {
    // The co_return below is never reached, but it makes this a coroutine. Without it the
    // exception would leave the call itself instead of going through the Job.
    throw CloudFailure("secure_storage_failed");
    co_return std::nullopt;
  }
  Job<> write(QString, QString) override {
    throw CloudFailure("secure_storage_failed");
    co_return;
  }
  Job<> remove(QString) override {
    throw CloudFailure("secure_storage_failed");
    co_return;
  }
};

const Provider<SecureStore> secureStoreProvider([] { return std::make_unique<NoKeyring>(); });
