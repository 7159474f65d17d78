/*
 * Offers the link to the family screen, with a line of details computed from watched providers.
 */
#include "features/cloud_family/widgets/family_link.h"

#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/screens/cloud_family_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"

bool FamilyLink::isOpen() {
  const auto mode = watch(appModeProvider).valueOr({});
  const auto store = watch(cloudWorkspaceProvider);
  // The mode in use must belong to the same scope as the workspace.
  return mode && store && mode->scope == store->scope.scope;
}

QString FamilyLink::details() {
  // Family data is watched only while the link is open; without any families the general text is
  // shown.
  const auto known = isOpen() ? watch(cloudFamilyDataProvider).valueOr({}) : std::nullopt;
  if (!known || known->families.empty()) return tr("与家人共享成长回忆、管理邀请口令");
  return AppText::translate("已加入 {0} 个家庭 · 共享回忆与邀请管理", {qint64(known->families.size())});
}

void FamilyLink::follow() { CloudFamilyScreenState::open(); }
