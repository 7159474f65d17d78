/*
 * Builds the states of the pregnancy screens: home, counting, growth, history and the movement
 * alert. Sessions and exams are inserted straight into the database and care records go through
 * their holder, before the screen that lists them is made. One picture does the reverse and ruins
 * the database file first, to show how home copes.
 */
#include "cloud/cloud_service.h"
#include "core/db/database.h"
#include "core/db/database_file.h"
#include "core/runtime/preferences.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/pregnancy/screens/home_screen_state.h"
#include "features/pregnancy/screens/movement_alert_screen_state.h"
#include "features/pregnancy/screens/pregnancy_history_screen_state.h"
#include "features/pregnancy/screens/pregnancy_records_screen_state.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "pictures/screens.h"

// Fills the growth form with text and lets it make the record, so an exam comes about as it does
// from typed input.
static void storeExam(int week, double bpd, double hc, double ac, double fl) {
  GrowthForm form;
  form.setProperty("weeks", QString::number(week));
  form.setProperty("days", "3");
  const std::pair<const char*, double> measures[]{{"bpd", bpd}, {"hc", hc}, {"ac", ac}, {"fl", fl}};
  for (const auto& [name, value] : measures) form.setProperty(name, QString::number(value));
  auto exam = form.record();
  // Week 36 is today and earlier weeks lie 7 days back for each: week 20 is 16 * 7 = 112 days ago.
  // The days stay at 3, so dates and weeks agree.
  exam.examDate = Instant(Instant::now().date().addDays(7 * (week - 36)));
  if (week == 36) exam.note = "医生建议两周后复查";
  AppDatabase::insertGrowthRecord(exam.toMap());
}

static std::unique_ptr<ScreenState> pregnancyRecords(int view) {
  using namespace std::chrono_literals;
  // A length of zero means a session still running and leaves the end time empty. The strength is
  // derived from the kicks and stays within 1 to 5: 3 kicks give 4.
  const auto store = [](Instant::Duration ago, int kicks, Instant::Duration length,
                        const char* note = nullptr) {
    const Instant start = Instant::now() - ago;
    AppDatabase::insertSession({{"start_time", start},
                                {"kick_count", kicks},
                                {"end_time", length > 0s ? std::optional(start + length) : std::nullopt},
                                {"note", note ? std::optional<QString>(note) : std::nullopt},
                                {"kick_strength", kicks % 5 + 1}});
  };
  store(10min, 3, 0s);
  // Finished sessions 17 hours apart, so they fall at different times of day. Kicks run from 3 to
  // 13: i = 0, 1, 2 and 3 give 3, 8, 13 and 7. The 25 seconds matter at i = 0, where the length
  // would otherwise be zero and the session would count as running.
  for (int i = 0; i < 20; ++i)
    store(i * 17h + 30min, 3 + i * 5 % 11, i * 4min + 25s, i % 4 ? nullptr : "晚饭后，侧躺着数的");
  auto& care = holderOf(motherCareRecordsProvider);
  // The types repeat after five. Every third record has a value and every fourth a note, so the
  // first has both and the second neither.
  for (int i = 0; i < 12; ++i)
    care.add({.recordTime = Instant::now() - i * 9h,
              .type = MotherCareType(i % 5),
              .value = i % 3 ? std::optional<QString>() : "300 ml",
              .note = i % 4 ? std::optional<QString>() : "散步半小时，腰有点酸"});
  auto screen = std::make_unique<PregnancyRecordsScreenState>();
  screen->view = view;
  return screen;
}

Screens pregnancyScreens() {
  return {
      {"shell_pregnancy", [] { return shell(CareStage::pregnancy); }},
      {"home_full",
       [] {
         storeGuides();
         for (const int kicks : {3, 12, 7, 10, 11}) storeSession(kicks);
         return shell(CareStage::pregnancy);
       }},
      {"home_damaged",
       [] {
         // Opening for writing empties the file, and the text put in its place is not a database.
         // The file is closed, and so written out, before anything reads it.
         QFile file(DatabaseFile::path());
         if (!file.open(QFile::WriteOnly) || file.write("no database") < 0) qFatal("no file");
         file.close();
         auto screen = shell(CareStage::pregnancy);
         // Reads these and the guides of each language now, so that they have met the damaged file
         // before the picture is taken.
         read(recentSessionsProvider);
         read(recentMotherCareProvider);
         for (const auto& guides : CloudService().state.guides) read(stageGuidesProvider(guides.first));
         return screen;
       }},
      {"counting_ten", [] { return std::make_unique<CountingScreenState>("ten"); }},
      {"counting_twelve", [] { return std::make_unique<CountingScreenState>("twelve"); }},
      {"counting_mode_sheet", [] { return std::make_unique<CountingModeSheetState>(); }},
      {"movement_alert",
       [] {
         Preferences::instance().save(
             {{"hospital_name", "市一医院"}, {"hospital_phone", "+86 021-555 0100"}});
         return std::make_unique<MovementAlertScreenState>();
       }},
      {"growth", [] { return std::make_unique<GrowthScreenState>(); }},
      {"growth_full",
       [] {
         // Five exams four weeks apart, oldest first; only the one of week 36 has a note.
         storeGuides();
         storeExam(20, 48, 177, 152, 33);
         storeExam(24, 60, 222, 195, 44);
         storeExam(28, 71, 262, 240, 54);
         storeExam(32, 81, 296, 285, 62);
         storeExam(36, 89, 322, 322, 69);
         recordsSubTabProvider.set(1);
         return shell(CareStage::pregnancy, 1);
       }},
      {"records_pregnancy", [] { return shell(CareStage::pregnancy, 1); }},
      {"pregnancy_records_history", [] { return pregnancyRecords(0); }},
      {"pregnancy_records_trend", [] { return pregnancyRecords(1); }},
      {"pregnancy_records_care", [] { return pregnancyRecords(2); }},
      {"pregnancy_history", [] { return std::make_unique<PregnancyHistoryScreenState>(); }},
  };
}
