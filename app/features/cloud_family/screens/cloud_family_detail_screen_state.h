#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/widgets/family_load.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// One family: who belongs to it, and what the account may change there.
class CloudFamilyDetailScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(FamilyLoad reading READ reading NOTIFY changed)
  Q_PROPERTY(bool member READ isMember NOTIFY changed)  // the account still belongs to it
  Q_PROPERTY(bool owner READ isOwner NOTIFY changed)
  Q_PROPERTY(bool canWrite READ canWrite NOTIFY changed)
  Q_PROPERTY(QString name READ name NOTIFY changed)
  Q_PROPERTY(QString role READ role NOTIFY changed)
  Q_PROPERTY(FamilyLoad readingMembers READ readingMembers NOTIFY changed)
  Q_PROPERTY(ListRows* members READ members CONSTANT)

 public:
  CloudFamilyDetailScreenState(const QString& scope, const QString& familyId);

  FamilyLoad reading() { return standing(watch(cloudFamilyDataProvider)); }
  bool isMember() { return family().has_value(); }
  bool isOwner() { return isMember() && family()->role == "owner"; }
  bool canWrite() { return isMember() && family()->canWrite(); }
  QString name() { return isMember() ? family()->name : QString(); }
  QString role() { return isMember() ? familyRoleLabel(family()->role) : QString(); }
  FamilyLoad readingMembers() { return isMember() ? standing(watch(all)) : FamilyLoad(); }
  ListRows* members() { return &rows; }  // { id, title, details, owner, own }

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void readMembersAgain() { all.refresh(); }

  Q_INVOKABLE void write();  // for the family to read
  Q_INVOKABLE void openJournal();

  Q_INVOKABLE Job<> editProfile();
  Q_INVOKABLE Job<> invite();
  Q_INVOKABLE void openInvites();
  Q_INVOKABLE Job<> changeRole(QString accountId);
  Q_INVOKABLE Job<> handOver(QString accountId);
  Q_INVOKABLE Job<> removeMember(QString accountId);
  Q_INVOKABLE Job<> leaveFamily();
  Q_INVOKABLE Job<> closeFamily();

 private:
  // What is read again without being asked stays on the page meanwhile.
  template<class T>
  FamilyLoad standing(const AsyncValue<T>& value) const {
    return back && value.value ? FamilyLoad() : FamilyLoad::of(value);
  }
  std::optional<CloudFamily> family();
  Job<std::vector<CloudFamilyMember>> readMembers();
  std::optional<CloudFamilyMember> memberOf(const QString& accountId);
  void showRows();
  // Whether the user agreed to it, however it ended.
  Job<bool> change(CloudFamilyOperation operation, std::function<QString()> consequences);

  const QString familyId;
  bool back = false;
  FamilyValue<std::vector<CloudFamilyMember>> all;
  ListRows rows;
};
