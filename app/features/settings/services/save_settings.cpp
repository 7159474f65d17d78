/*
 * Runs one change against freshly reloaded preferences and turns a thrown failure into a notice
 * and a false result. PregnancySettings is the value such a change can edit: stored() gathers it
 * and save() writes it back in one call.
 */
#include "features/settings/services/save_settings.h"

#include "core/navigation/snack_bars.h"
#include "core/runtime/preferences.h"
#include "features/mother/providers/hospital_contact_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/profile/providers/due_date_provider.h"

bool reloadSettings() { return Preferences::instance().reload(); }

bool saveSettings(SnackBars* messages, const std::function<void()>& change, const char* failure) {
  try {
    // The reload comes first so that change() starts from the present values; a failed read throws
    // and so takes the same path as a failed write.
    if (!reloadSettings()) throw std::runtime_error("the preferences cannot be read");
    change();
    return true;
  } catch (const std::exception& error) {
    qWarning("a setting was not saved: %s", typeid(error).name());
  }
  reloadSettings();
  const QString notice = AppText::translate(failure);
  if (messages->text() != notice) messages->show(notice);  // one for each key would queue up
  return false;
}

PregnancySettings PregnancySettings::stored() {
  return {read(dueDateProvider), KickReminderSettings::stored()};
}

void PregnancySettings::save() const {
  Json preferences = reminders.toPreferences();
  if (dueDate) preferences["due_date"] = Instant(*dueDate).toString();
  Preferences::instance().save(preferences);
}
