#include "features/parenting/screens/parenting_screen_state.h"

#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_growth_screen_state.h"
#include "features/parenting/screens/parenting_records_screen_state.h"
#include "features/parenting/screens/parenting_today_screen_state.h"
#include "features/shell/providers/baby_profile_provider.h"

std::unique_ptr<ParentingScreenState> ParentingScreenState::of(ParentingView view) {
  if (view == ParentingView::today) return std::make_unique<ParentingTodayScreenState>();
  if (view == ParentingView::records) return std::make_unique<ParentingRecordsScreenState>();
  return std::make_unique<ParentingGrowthScreenState>();
}

ParentingScreenState::ParentingScreenState() : LoadingScreenState(parentingDataProvider) {
  connect(&minute, &Timer::timeout, this, &ParentingScreenState::changed);
  minute.every(std::chrono::minutes(1));
}

void ParentingScreenState::refresh() { holderOf(parentingDataProvider).refresh(); }

ParentingData ParentingScreenState::data() { return watch(parentingDataProvider).valueOr({}); }
QString ParentingScreenState::babyName() { return watch(babyProfileProvider).displayName(); }
