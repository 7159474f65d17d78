#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/widgets/family_invites.h"
#include "features/cloud_family/widgets/family_load.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The invitations of a family, a hundred a page: those that can still be used, and those that have ended.
class CloudFamilyInvitesScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString name MEMBER name CONSTANT)  // of the family
  Q_PROPERTY(FamilyLoad reading READ reading NOTIFY changed)
  Q_PROPERTY(ListRows* waiting READ waiting CONSTANT)
  Q_PROPERTY(ListRows* ended READ ended CONSTANT)
  Q_PROPERTY(bool first READ first CONSTANT)  // the first page
  Q_PROPERTY(bool more READ more NOTIFY changed)
  Q_PROPERTY(bool held READ held NOTIFY changed)            // another change of a family comes first
  Q_PROPERTY(bool revocable READ revocable NOTIFY changed)  // one can be withdrawn now

 public:
  CloudFamilyInvitesScreenState(const QString& scope, const QString& familyId, const QString& name,
                                const std::optional<QString>& cursor = {});

  FamilyLoad reading() { return FamilyLoad::of(watch(page)); }
  ListRows* waiting() { return &waitingRows; }  // familyInviteContent() with its id
  ListRows* ended() { return &endedRows; }
  bool first() const { return !cursor; }
  bool more() { return known().next.has_value(); }
  bool held() { return watch(cloudFamilyPendingProvider).valueOr({}).has_value(); }
  bool revocable();

  Q_INVOKABLE void refresh() { refreshFamilies(); }  // the invitation at the top of the page, too
  Q_INVOKABLE void openMore();
  Q_INVOKABLE Job<> revoke(QString id);

 private:
  CloudInvitePage known() { return locked() ? CloudInvitePage() : watch(page).valueOr({}); }
  void showRows();
  Job<> withdraw(CloudInviteInfo invite);

  const QString familyId, name;
  const std::optional<QString> cursor;
  FamilyValue<CloudInvitePage> page;
  FamilyInviteValidity validity;
  ListRows waitingRows, endedRows;
};
