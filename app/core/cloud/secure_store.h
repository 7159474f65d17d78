#pragma once
#include "core/async/job.h"
#include "core/cloud/cloud_failure.h"
#include "core/state/provider.h"

// The only place for secrets: texts that the system's keyring keeps, each under a name. Whatever goes wrong
// is the CloudFailure "secure_storage_failed", also when the keyring is locked or there is none.
class SecureStore : public Node {
 public:
  virtual bool exists() const { return true; }  // whether this machine has a keyring, perhaps a locked one
  virtual Job<std::optional<QString>> read(QString name) = 0;
  Job<> write(QString name, QString text);
  Job<> remove(QString name);  // also when there is nothing under this name

 protected:
  virtual Job<> put(QString name, QString text) = 0;
  virtual Job<> take(QString name) = 0;

 private:
  void make() override {}
};
extern const Provider<SecureStore> secureStoreProvider;

inline void requireSecured(bool done) {
  if (!done) throw CloudFailure("secure_storage_failed");
}

// One text of the store.
struct DeviceCredentialVault {
  QString key;

  Job<std::optional<QString>> read() const { return holderOf(secureStoreProvider).read(key); }
  Job<> write(const QString& text) const { return holderOf(secureStoreProvider).write(key, text); }
  Job<> remove() const { return holderOf(secureStoreProvider).remove(key); }
};
