/*
 * Puts a store in memory in the place of the system's keyring. Reading, writing and removing go
 * through ask, which waits a turn of the event loop, tells the test of the step and may then
 * refuse it. The entries belong to TestKeyring, so they outlast a store and a test can look at
 * them or change them.
 */
#include "support/test_keyring.h"

#include <QTimer>

class MemoryStore : public SecureStore {
 public:
  explicit MemoryStore(TestKeyring& keyring) : keyring(keyring) {}

  bool exists() const override { return keyring.exists; }

  Job<std::optional<QString>> read(QString name) override {
    co_await ask("read " + name);
    const auto found = keyring.entries.find(name);
    co_return found == keyring.entries.end() ? std::nullopt : std::optional(found->second);
  }
  Job<> put(QString name, QString text) override {
    co_await ask("write " + name);
    keyring.entries[name] = text;
  }
  Job<> take(QString name) override {
    // A refused step throws here, before the entries are touched. Removing a name that is not
    // there is no failure.
    co_await ask("remove " + name);
    keyring.entries.erase(name);
  }

 private:
  Job<> ask(QString step) {
    auto answer = later();
    co_await std::move(answer);
    // Runs before refuse is asked, so a test can still change the answer from here.
    keyring.before(step);
    requireSecured(!keyring.refuse(step));
  }

  // A real one takes its time. Only the timer holds the answer: it ends with the store.
  Job<bool> later() {
    Completer<bool> answer;
    QTimer::singleShot(0, this, [answer]() mutable { answer.complete(true); });
    return answer.job();
  }

  TestKeyring& keyring;
};

TestKeyring::TestKeyring(std::map<QString, QString> kept) : entries(std::move(kept)) {
  Container::root().override(secureStoreProvider, [this] { return std::make_unique<MemoryStore>(*this); });
}
