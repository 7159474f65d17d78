/*
 * Builds the states around the shell: the first choices, the settings, the "me" tab, and the
 * pickers and file dialogs. Preferences, providers or files are prepared first, since the states
 * look at them when they are made or shown. Signing in is imitated by putting a ready account
 * state in place of the loaded one.
 */
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/screens/parenting_transition_screen_state.h"
#include "features/profile/widgets/stage_switch.h"
#include "features/settings/screens/settings_screen_state.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"
#include "pictures/screens.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/open_file_dialog_state.h"
#include "ui/dialogs/save_file_dialog_state.h"
#include "ui/dialogs/time_picker_state.h"

// Both stages get the same name, hospital and reminders and five finished sessions; only parenting
// adds a birth date, 45 days back.
static std::unique_ptr<ScreenState> settings(CareStage stage) {
  const QDate today = Instant::now().date();
  holderOf(careStageProvider).save(stage);
  Preferences::instance().save({{"baby_name", "豆豆"},
                                {"due_date", Instant(today.addDays(100)).toString()},
                                {"hospital_name", "市一医院"},
                                {"hospital_phone", "021-555 0100"},
                                {"reminder_enabled", true},
                                {"abnormal_enabled", true}});
  if (stage == CareStage::parenting)
    Preferences::instance().save("baby_birth_date", Instant(today.addDays(-45)).toString());
  for (const int kicks : {3, 12, 7, 10, 11}) storeSession(kicks);
  return std::make_unique<SettingsScreenState>();
}

// A tab of somebody who is signed in.
static std::unique_ptr<ScreenState> signedIn(int tab, const AppMode& mode) {
  cloudEndpointProvider.set(CloudEndpoint::validate("https://cloud.example", "here"));
  // The session is good for another hour, so it has not expired when the picture is taken. Nothing
  // is asked of a server for it.
  give(cloudAccountProvider,
       CloudAccountState{.session = CloudSession{.expiresAt = Instant::now() + std::chrono::hours(1)}});
  auto screen = shell(CareStage::pregnancy, tab);
  // Must come after shell, which saves the default mode itself and would overwrite this one.
  holderOf(appModeProvider).save(mode);
  return screen;
}

Screens shellScreens() {
  return {
      {"date_picker",
       [] {
         return std::make_unique<DatePickerState>(DateQuestion{{2025, 3, 8}, {2026, 5, 14}, {2026, 5, 20}});
       }},
      {"time_picker", [] { return std::make_unique<TimePickerState>(QTime(20, 5), false); }},
      {"app_mode_choice", [] { return std::make_unique<AppModeGateState>(); }},
      {"app_mode_choice_signing_in",
       [] {
         // With an endpoint set, the same gate has a service to sign in to; app_mode_choice sets
         // none.
         cloudEndpointProvider.set(CloudEndpoint::validate("https://cloud.example", "here"));
         return std::make_unique<AppModeGateState>();
       }},
      {"stage_onboarding", [] { return shell({}); }},
      {"stage_details",
       [] {
         auto screen = std::make_unique<StageOnboardingScreenState>();
         screen->choose(true);
         return screen;
       }},
      {"parenting_transition", [] { return std::make_unique<ParentingTransitionScreenState>(); }},
      {"parenting_transition_unread",
       [] {
         const QString path = Preferences::path();
         // A folder now stands where the preferences file should be, so it can't be read as a file
         // while the state is made.
         QDir().mkpath(path);
         auto screen = std::make_unique<ParentingTransitionScreenState>();
         // Only after the state has been made; removed earlier, the folder would no longer be in
         // the way. rmdir removes just this last, empty folder, not the parents that mkpath may
         // have made.
         QDir().rmdir(path);
         return screen;
       }},
      {"care_stage_sheet", [] { return std::make_unique<CareStageSheetState>(CareStage::parenting); }},
      {"me", [] { return shell(CareStage::pregnancy, 4); }},
      {"me_parenting", [] { return shell(CareStage::parenting, 4); }},
      {"me_signed_in", [] { return signedIn(4, {}); }},
      {"me_cloud", [] { return signedIn(4, {"scope", "baby"}); }},
      {"memories_locked", [] { return signedIn(2, {"scope", "baby"}); }},
      {"settings_pregnancy", [] { return settings(CareStage::pregnancy); }},
      {"settings_parenting", [] { return settings(CareStage::parenting); }},
      {"open_file",
       [] {
         // Static, because the folder is deleted with its object: a local one would take the
         // pictures away as soon as the state is returned.
         static const QTemporaryDir folder("/tmp/XXXXXX");  // whose name fits into a line
         const QString home = folder.path();
         // Set before the dialog is made, so that its home is this folder and not that of whoever
         // runs the program.
         qputenv("HOME", home.toUtf8());
         // Creates Pictures on the way, which the copies below need.
         QDir().mkpath(home + "/Pictures/豆豆满月");
         for (const char* name : {"tandri_memory_book.png", "tandri_baby_growth.png"})
           QFile::copy(QString(":/assets/illustrations/") + name, home + "/Pictures/" + name);
         auto screen =
             std::make_unique<OpenFileDialogState>(FileQuestion{"选择照片", "照片", {"image/png"}, true});
         // Picks the first picture by its full path, which exists only since the copying above.
         screen->tap(home + "/Pictures/tandri_memory_book.png");
         return screen;
       }},
      {"save_file", [] { return std::make_unique<SaveFileDialogState>("tandri_kicks_20250308_2005.csv"); }},
  };
}
