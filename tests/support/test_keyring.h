#pragma once
#include <map>

#include "core/cloud/secure_store.h"

// The system's keyring, in memory: no test may touch the user's own. Each TestApp has one.
//
//   app.keyring.refuse = [](const QString& step) { return step.startsWith("write"); };
class TestKeyring {
 public:
  explicit TestKeyring(std::map<QString, QString> kept = {});

  bool exists = true;
  std::map<QString, QString> entries;
  std::function<void(const QString& step)> before = [](auto&) {};  // "read <name>", "write …", "remove …"
  std::function<bool(const QString& step)> refuse = [](auto&) { return false; };  // as a locked one does
};
