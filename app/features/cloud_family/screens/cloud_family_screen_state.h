#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/widgets/family_load.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The families that the account belongs to, and the ways into one.
class CloudFamilyScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(FamilyLoad reading READ reading NOTIFY changed)
  Q_PROPERTY(ListRows* families READ families CONSTANT)
  Q_PROPERTY(bool creatable READ creatable NOTIFY changed)  // a baby of the account has no family yet
  Q_PROPERTY(bool needsBaby READ needsBaby NOTIFY changed)  // there is nothing to begin with

 public:
  explicit CloudFamilyScreenState(const QString& scope);
  static Job<QVariant> open();  // that of the account signed in

  FamilyLoad reading() { return FamilyLoad::of(watch(cloudFamilyDataProvider)); }
  ListRows* families() { return &rows; }  // { id, name, role }
  bool creatable() { return !babiesWithoutFamily().empty(); }
  bool needsBaby() { return !creatable() && known().families.empty(); }

  Q_INVOKABLE void refresh() { refreshFamilies(); }
  Q_INVOKABLE Job<> create();
  Q_INVOKABLE void openFamily(const QString& id);
  Q_INVOKABLE void join();
  Q_INVOKABLE void openSyncCentre();

 private:
  CloudFamilyData known();
  std::vector<CloudBaby> babiesWithoutFamily();
  void showRows();

  ListRows rows;
};
