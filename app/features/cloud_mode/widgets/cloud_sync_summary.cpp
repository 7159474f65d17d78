/*
 * Picks the one thing that keeps the sync from going on and leads to the screen where it can be
 * done. The cases are asked in order and the first that fits wins: a locked account hides a sync
 * that is switched off, and that hides reviews. The text and the target both ask for the task
 * anew, so they follow the same order.
 */
#include "features/cloud_mode/widgets/cloud_sync_summary.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/account/screens/cloud_account_screen_state.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"
#include "features/cloud_mode/providers/cloud_mode_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

CloudSyncSummary::Task CloudSyncSummary::task() {
  const auto mode = watch(appModeProvider).valueOr({});
  if (!mode || !mode->cloud()) return Nothing;
  if (watch(cloudModeLockedProvider)) return SignIn;
  const auto counts = watch(cloudWorkspaceCountsProvider).valueOr({});
  if (counts && !counts->status.enabled) return Resume;
  const auto sync = watch(cloudAutoSyncProvider).known();
  // The attention phase of another workspace does not count, so its scope has to be that of the
  // current mode.
  const bool attention = sync.phase == CloudAutoSyncPhase::attention && sync.scope == mode->scope;
  return attention || watch(cloudReviewsProvider) > 0 ? Review : Nothing;
}

QString CloudSyncSummary::details() {
  const auto sync = watch(cloudAutoSyncProvider).known();
  switch (task()) {
    case SignIn:
      return tr("此设备中的记录仍保留");
    case Resume:
      return tr("已保存的修改留在此设备");
    case Review:
      return sync.phase == CloudAutoSyncPhase::attention ? sync.message() : tr("查看详情，继续核对或重试");
    default:
      return {};
  }
}

void CloudSyncSummary::open() {
  if (task() == SignIn)
    CloudAccountScreenState::open();
  else
    CloudSyncScreenState::open(task() == Review);
}
