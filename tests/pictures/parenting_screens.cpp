/*
 * Builds the states of the baby's records: the parenting tabs, the record editors and the quick
 * sheets. Records go through the parenting data holder as maps under their kind, and the screens
 * are made after that. Times count back from now, so a picture shows the same intervals whenever
 * it is taken. The nursing timer and the chosen sub-tab are shared providers and are set before
 * the shell or sheet that shows them.
 */
#include "core/runtime/preferences.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_record_editor_state.h"
#include "features/parenting/screens/parenting_records_screen_state.h"
#include "features/parenting/screens/supplement_plan_editor_state.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "pictures/screens.h"

// A full day and the night before it. The baby has just fallen asleep.
static void storeBabysDay() {
  using namespace std::chrono_literals;
  storeGuides();
  const Instant now = Instant::now();
  auto& records = holderOf(parentingDataProvider);
  // Born 59 days ago but due 29 days ago, so 30 days early; with the corrected age switched on,
  // the two ages differ.
  Preferences::instance().save({{"baby_name", "豆豆"},
                                {"baby_birth_date", Instant(now.date().addDays(-59)).toString()},
                                {"due_date", Instant(now.date().addDays(-29)).toString()},
                                {"tandri_use_corrected_age", true}});
  // Twelve rounds, oldest first, 170 minutes apart. The first feed was 11 * 170 + 40 = 1910
  // minutes ago, almost 32 hours, and the last 40 minutes ago.
  for (int i = 11; i >= 0; --i) {
    const Instant time = now - i * 170min - 40min;
    // Rounds 11, 7 and 3 are bottles. The others take feeding type 0 or 1 by turns, as i is even
    // or odd.
    const bool bottle = i % 4 == 3;
    // A bottle has an amount and no duration, the other feeds a duration and no amount, so the
    // unused field stays empty instead of zero.
    records.save(ParentingKind::feeding,
                 BabyFeedingRecord{.feedTime = time,
                                   .type = bottle ? FeedingType::formula : FeedingType(i % 2),
                                   .amountMl = bottle ? std::optional(120.) : std::nullopt,
                                   .durationMinutes = bottle ? std::nullopt : std::optional(18),
                                   .createdAt = time}
                     .toMap());
    records.save(
        ParentingKind::diaper,
        BabyDiaperRecord{.recordTime = time + 20min, .type = DiaperType(i % 3), .createdAt = time}.toMap());
    // Falls asleep 35 minutes after the feed. The longest sleep, 11 * 9 = 99 minutes, ends 134
    // minutes after its feed and so before the next one at 170.
    BabySleepRecord sleep{.startTime = time + 35min};
    // The last round gets no end: that sleep began 5 minutes ago and is still going on.
    if (i > 0) sleep.endTime = sleep.startTime + i * 9min;
    records.save(ParentingKind::sleep, sleep.toMap());
  }
  records.savePlan({.name = "维生素 D", .dose = 400, .unit = "IU", .reminder = true});
}

// Adds weights and two milestones to the full day, then opens the records tab on its second
// sub-tab.
static std::unique_ptr<ScreenState> babysGrowth() {
  using namespace std::chrono_literals;
  const Instant now = Instant::now();
  auto& records = holderOf(parentingDataProvider);
  storeBabysDay();
  // One weight every 8 days, going back. Whole numbers are divided by 100 at the end, so i = 0, 1,
  // 2 and 3 give 5.60, 5.39, 5.18 and 4.79; the small extra of i % 3 keeps the curve from being a
  // straight line. Every fourth has a note.
  for (int i = 0; i < 9; ++i)
    records.save(ParentingKind::measurement,
                 BabyMeasurement{.recordTime = now - i * 8 * 24h,
                                 .value = (560 - i * 27 + i % 3 * 6) / 100.,
                                 .note = i % 4 ? std::optional<QString>() : "穿着衣服称的"}
                     .toMap());
  for (const char* title : {"对奶奶笑了", "自己抓住了小摇铃"})
    records.save(ParentingKind::milestone, BabyDailyRecord{.recordTime = now - 3h,
                                                           .kind = ParentingKind::milestone,
                                                           .title = title,
                                                           .note = "对着奶奶笑了好久"}
                                               .toMap());
  // Set before the shell is built, so that it opens on this sub-tab.
  recordsSubTabProvider.set(1);
  return shell(CareStage::parenting, 1);
}

// Shared by the record editors, which store it, and by the plan editor, which is given it
// directly.
static const BabySupplementPlan vitaminPlan{
    .name = "维生素 D3", .dose = 0.5, .unit = "ml", .note = "早餐后，医生建议到两岁", .reminder = true};

// Filled, and with what went wrong.
static std::unique_ptr<ScreenState> recordEditor(ParentingKind kind) {
  const Instant now = Instant::now();
  // Stays empty for the kinds without a branch below; their editor then starts with no event.
  std::optional<ParentingEvent> event;
  if (kind == ParentingKind::feeding)
    event =
        eventOf(BabyFeedingRecord{1, now, FeedingType::formula, 120, 15, "喝得很慢，中间拍了一次嗝", now});
  if (kind == ParentingKind::diaper)
    event = eventOf(BabyDiaperRecord{1, now, DiaperType::both, "黄色", "像粥", {}, {}, now});
  // A sleep of 20 hours, ending now.
  if (kind == ParentingKind::sleep)
    event = eventOf(BabySleepRecord{1, now - std::chrono::hours(20), now, {}});
  // Stored before the editor is made and for every kind, so that the plan is already there when
  // the editor for an intake opens.
  holderOf(parentingDataProvider).savePlan(vitaminPlan);
  auto screen = std::make_unique<ParentingRecordEditorState>(kind, ParentingEditorStart{.event = event});
  // These two have no event, so saving an unfilled form brings out the complaint that the picture
  // shows. A sleep check gets neither an event nor a save.
  if (kind == ParentingKind::measurement || kind == ParentingKind::intake) screen->save();
  return screen;
}

// The sheet takes no arguments, so the previous feed reaches it only through the stored records.
// That feed was 165 minutes ago, or 2 hours and 45 minutes, and has 90 ml whatever its type.
static std::unique_ptr<ScreenState> quickFeeding(FeedingType last) {
  const Instant time = Instant::now() - std::chrono::minutes(165);
  const BabyFeedingRecord feeding{.feedTime = time, .type = last, .amountMl = 90, .createdAt = time};
  holderOf(parentingDataProvider).save(ParentingKind::feeding, feeding.toMap());
  return std::make_unique<QuickFeedingSheetState>();
}

Screens parentingScreens() {
  return {
      {"shell_parenting", [] { return shell(CareStage::parenting); }},
      {"today_full",
       [] {
         storeBabysDay();
         return shell(CareStage::parenting);
       }},
      {"records_nursing",
       [] {
         // Starts the timer on the right side before the shell is built.
         holderOf(nursingTimerProvider).toggleSide(FeedingType::breastRight);
         return shell(CareStage::parenting, 1);
       }},
      {"records_sleep",
       [] {
         // No end time, so the baby has been asleep for 2 hours and 5 minutes and still is.
         const BabySleepRecord sleep{.startTime = Instant::now() - std::chrono::minutes(125)};
         holderOf(parentingDataProvider).save(ParentingKind::sleep, sleep.toMap());
         return shell(CareStage::parenting, 1);
       }},
      {"parenting_records_full",
       [] {
         storeBabysDay();
         auto screen = std::make_unique<ParentingRecordsScreenState>();
         screen->goBy(-1);  // a whole day, at any hour
         return screen;
       }},
      {"parenting_kind_sheet", [] { return std::make_unique<ParentingKindSheetState>("2026/05/14"); }},
      {"parenting_growth",
       [] {
         // The same place as in parenting_growth_full, with nothing stored beforehand.
         recordsSubTabProvider.set(1);
         return shell(CareStage::parenting, 1);
       }},
      {"parenting_growth_full", babysGrowth},
      {"quick_feeding_bottle", [] { return quickFeeding(FeedingType::formula); }},
      {"quick_feeding_solid", [] { return quickFeeding(FeedingType::solid); }},
      {"quick_feeding_breast", [] { return quickFeeding(FeedingType::breastLeft); }},
      {"quick_feeding_timer",
       [] {
         // The timer runs on the right while the last stored feed was on the left, so the sheet
         // has both to deal with.
         holderOf(nursingTimerProvider).toggleSide(FeedingType::breastRight);
         return quickFeeding(FeedingType::breastLeft);
       }},
      {"quick_diaper", [] { return std::make_unique<QuickDiaperSheetState>(); }},
      {"quick_diaper_stool",
       [] {
         auto sheet = std::make_unique<QuickDiaperSheetState>();
         sheet->choose(int(DiaperType::both));
         // The message is put in by hand; no save has been tried.
         sheet->setProperty("refusal", "磁盘已满，没有保存");
         return sheet;
       }},
      {"editor_feeding", [] { return recordEditor(ParentingKind::feeding); }},
      {"editor_diaper", [] { return recordEditor(ParentingKind::diaper); }},
      {"editor_sleep", [] { return recordEditor(ParentingKind::sleep); }},
      {"editor_measurement", [] { return recordEditor(ParentingKind::measurement); }},
      {"editor_intake", [] { return recordEditor(ParentingKind::intake); }},
      {"editor_sleep_check", [] { return recordEditor(ParentingKind::sleepCheck); }},
      {"editor_plan", [] { return std::make_unique<SupplementPlanEditorState>(vitaminPlan); }},
  };
}
