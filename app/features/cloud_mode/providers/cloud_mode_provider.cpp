/*
 * Adds up what waits for the user's decision in cloud mode: 2 items to review, 1 care conflict and
 * a conflict of the preferences make 4. Counts that are not known yet add 0.
 */
#include "features/cloud_mode/providers/cloud_mode_provider.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/care_sync/providers/cloud_preferences_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

const DerivedProvider<int> cloudReviewsProvider{[](Observer& reader) {
  const auto mode = reader.watch(appModeProvider).valueOr({});
  // In local mode this returns before the lock or any count is watched.
  if (!mode || !mode->cloud() || reader.watch(cloudModeLockedProvider)) return 0;
  const auto counts = reader.watch(cloudWorkspaceCountsProvider).valueOr({});
  return (counts ? counts->toReview : 0) + reader.watch(careConflictsProvider).valueOr(0) +
         int(reader.watch(cloudPreferencesConflictProvider).valueOr({}).has_value());
}};
