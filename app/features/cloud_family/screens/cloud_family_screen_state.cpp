/*
 * Lists the account's families and leads to creating, joining or opening one. The list and the
 * flags for what can be begun all come from one snapshot of the shared family data, which is empty
 * while the page is locked. Creating asks for a name and a baby first, then runs the operation
 * while the page counts as working.
 */
#include "features/cloud_family/screens/cloud_family_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_family/screens/cloud_family_detail_screen_state.h"
#include "features/cloud_family/screens/cloud_family_join_screen_state.h"
#include "features/cloud_family/screens/create_family_dialog_state.h"
#include "features/cloud_family/widgets/run_family_action.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

Job<QVariant> CloudFamilyScreenState::open() {
  return Navigator::instance().push(std::make_unique<CloudFamilyScreenState>(currentScope()),
                                    {.name = "/cloud/family"});
}

// Others may have changed them since they were last looked at.
CloudFamilyScreenState::CloudFamilyScreenState(const QString& scope) : CloudPageState(scope) {
  // Only data that is already there is asked for again.
  if (read(cloudFamilyDataProvider).value) refreshFamilies();
  connect(this, &ScreenState::changed, this, &CloudFamilyScreenState::showRows);
  showRows();
}

CloudFamilyData CloudFamilyScreenState::known() {
  if (locked()) return {};
  // Two cases end in an empty result: nothing has been read, and what was read holds no data.
  return watch(cloudFamilyDataProvider).valueOr({}).value_or(CloudFamilyData());
}

void CloudFamilyScreenState::showRows() {
  std::vector<ListRows::Row> next;
  for (const auto& family : known().families)
    next.push_back({family.id, [family] {
                      return QVariantMap{
                          {"id", family.id}, {"name", family.name}, {"role", familyRoleLabel(family.role)}};
                    }});
  rows.show(std::move(next));
}

// The account's own babies that no family is around. With babies b1 and b2 and a family around b1,
// it gives b2. While the page is locked there are no babies to go through, so store() is not
// touched.
std::vector<CloudBaby> CloudFamilyScreenState::babiesWithoutFamily() {
  const auto [families, babies] = known();
  std::vector<CloudBaby> without;
  for (const auto& baby : babies)
    if (baby.ownerId == store()->scope.accountId &&
        std::ranges::find(families, baby.id, &CloudFamily::babyId) == families.end())
      without.push_back(baby);
  return without;
}

Job<> CloudFamilyScreenState::create() {
  if (!mayChangeFamily(*this)) co_return;
  const auto chosen = co_await Navigator::instance().askDialog<NewFamily>(
      std::make_unique<CreateFamilyDialogState>(babiesWithoutFamily()));
  // Other work may have begun while the dialog was open.
  if (!chosen || working()) co_return;
  const auto work = startWork();
  co_await runFamilyAction(*this, CloudFamilyOperation::create(chosen->name, chosen->babyId));
}

void CloudFamilyScreenState::openFamily(const QString& id) {
  Navigator::instance().push(std::make_unique<CloudFamilyDetailScreenState>(scope, id));
}
void CloudFamilyScreenState::join() {
  Navigator::instance().push(std::make_unique<CloudFamilyJoinScreenState>(scope));
}
void CloudFamilyScreenState::openSyncCentre() { CloudSyncScreenState::open(); }
