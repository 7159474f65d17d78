#pragma once
#include <QTemporaryDir>

#include "cloud/service_transport.h"
#include "core/cloud/cloud_sign_in.h"
#include "core/db/sqlite_database.h"

// One installation of the program: a folder, and what it keeps in the system's keyring. Several sync side by
// side, each with stores and engines of its own:
//
//   TestDevice phone(service), laptop(service);
//   CloudSyncStore store(phone.opener(), scope);
//   CloudSyncEngine engine(store, phone.signIn(session));
//
// Whole programs take turns:
//
//   TestApp app(phone.home());
//   TestKeyring keyring(phone.secrets);
//   phone.goOnline();
class TestDevice {
 public:
  explicit TestDevice(CloudService& service);

  std::function<SqliteDatabase&()> opener() const;
  std::shared_ptr<CloudSignIn> signIn(
      const CloudSession& session, std::function<bool()> isCurrent = [] { return true; }) const;

  QString home() const;
  std::map<QString, QString> secrets;
  void goOnline() const { ::goOnline(service, lives.back()->line); }

  // As if the power had gone at this moment: what is asked for from now on goes on from a copy of the folder
  // as it lies on the disk. Whatever was made before keeps the old one, and reaches the service no more.
  void kill();

 private:
  struct Life {
    explicit Life(CloudService& service) : transport(service, line) {}

    QTemporaryDir folder;
    const std::shared_ptr<ServiceLine> line = std::make_shared<ServiceLine>();
    ServiceTransport transport;
    std::unique_ptr<SqliteDatabase> database;
  };
  CloudService& service;
  std::vector<std::shared_ptr<Life>> lives;
};
