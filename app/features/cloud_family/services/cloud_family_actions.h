#pragma once
#include "core/async/turns.h"
#include "core/cloud/secure_store.h"
#include "features/cloud_family/models/cloud_family_action.h"

// Keeps the family change under way of each workspace in the keyring: one that invites somebody holds the
// secret. Whoever reads or changes it has the workspace's turn.
class CloudFamilyActions : public Node {
 public:
  Job<Turns::Turn> next(const QString& scope) { return turns[scope].next(); }

  // What is there but cannot be understood fails like a locked keyring: it may be what was sent.
  Job<std::optional<CloudFamilyAction>> read(QString scope);
  Job<> save(QString scope, CloudFamilyAction action);
  Job<> remove(QString scope);

 private:
  void make() override {}

  std::map<QString, Turns> turns;
};
extern const Provider<CloudFamilyActions> cloudFamilyActionsProvider;
