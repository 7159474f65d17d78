/*
 * Builds the states of the mother's care, postpartum and stage guide screens. The helpers save
 * guides, preferences or care records first and construct the state afterwards, so that it finds
 * them. Dates are counted from today, and the stage decides whether a birth has taken place.
 */
#include "core/runtime/preferences.h"
#include "features/knowledge/screens/stage_guide_screen_state.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/mother/screens/postpartum_safety_screen_state.h"
#include "features/mother/screens/postpartum_screen_state.h"
#include "features/profile/providers/postpartum_provider.h"
#include "pictures/screens.h"

// Of a baby that came 40 days early, or is still to come.
static std::unique_ptr<ScreenState> stageGuide(const char* stage) {
  storeGuides();
  const QDate today = Instant::now().date();
  // Wrapped in a QByteArray to compare the text; == on two plain pointers would compare addresses.
  const bool born = QByteArray(stage) != "pregnancy";
  // Once born, the baby was due 5 days ago and came 45 days ago, which makes the 40 days. Before
  // that the due date is 60 days ahead and no birth date is saved.
  Preferences::instance().save({{"due_date", Instant(today.addDays(born ? -5 : 60)).toString()},
                                {"hospital_name", "市一医院"},
                                {"hospital_phone", "021-555 0100"},
                                {"tandri_use_corrected_age", true}});
  if (born) Preferences::instance().save("baby_birth_date", Instant(today.addDays(-45)).toString());
  auto screen = std::make_unique<StageGuideScreenState>(stage);
  // Ticks the second item, so the list shows ticked and open ones; a checklist of one item or none
  // is left alone.
  if (screen->checklist().size() > 1) screen->tick(1);
  return screen;
}

static std::unique_ptr<ScreenState> postpartum(std::optional<int> day) {
  // Without a day no start date is saved, which gives the empty picture; 22 puts the start 22 days
  // back.
  if (day) holderOf(postpartumStartDateProvider).save(Instant::now().date().addDays(-*day));
  return std::make_unique<PostpartumScreenState>();
}

static std::unique_ptr<ScreenState> motherCare(MotherCareStage stage) {
  storeGuides();
  // One record for each of the types 0 to 4, all with the stage that the screen is opened for.
  for (int type = 0; type < 5; ++type)
    holderOf(motherCareRecordsProvider)
        .add({.recordTime = Instant::now(),
              .stage = stage,
              .type = MotherCareType(type),
              .note = "睡了一小时，想吃清淡一点"});
  const bool born = stage == MotherCareStage::postpartum;
  // Before the birth the callback is an empty function, afterwards one that does nothing. Naming
  // std::function in one branch gives both the same type.
  return std::make_unique<MotherCareScreenState>(stage, born, born ? [] {} : std::function<void()>());
}

Screens motherScreens() {
  return {
      {"mother_care_pregnancy", [] { return motherCare(MotherCareStage::pregnancy); }},
      {"mother_care_postpartum", [] { return motherCare(MotherCareStage::postpartum); }},
      {"postpartum_empty", [] { return postpartum({}); }},
      {"postpartum", [] { return postpartum(22); }},
      {"postpartum_safety",
       [] {
         Preferences::instance().save(
             {{"hospital_name", "市一医院"}, {"hospital_phone", "+86 021-555 0100"}});
         return std::make_unique<PostpartumSafetyScreenState>();
       }},
      {"guide_pregnancy", [] { return stageGuide("pregnancy"); }},
      {"guide_postpartum", [] { return stageGuide("postpartum"); }},
      {"guide_parenting", [] { return stageGuide("parenting"); }},
  };
}
