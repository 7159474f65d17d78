/*
 * Derives the mother's delivery date and the visit reminder from the watched preferences, and
 * writes them there. Saving the delivery date may move the baby's birth date too, in the same
 * save.
 */
#include "features/profile/providers/postpartum_provider.h"

#include "core/runtime/preferences_provider.h"
#include "core/time/instant.h"
#include "features/profile/models/earlier_child.h"

static const char* const startDate = "postpartum_start_date";
static const char* const birthDate = "baby_birth_date";
static const char* const visitReminder = "postpartum_visit_reminder_enabled";

PostpartumStartDateNotifier::PostpartumStartDateNotifier()
    : DerivedHolder([](Observer& reader) {
        reader.watch(preferencesProvider);
        return Preferences::instance().date(startDate);
      }) {}

void PostpartumStartDateNotifier::save(QDate date) {
  auto& preferences = Preferences::instance();
  const QString day = Instant(date).toString();
  Json changes{{startDate, day}};
  const auto before = preferences.date(startDate);
  // With both on 1 January, a correction to 5 January moves both. A date one year later is more
  // than 130 days on, so it counts as the next child's and the birth date stays.
  if (before && before == preferences.date(birthDate) && !isOfAnEarlierChild(before, date))
    changes[birthDate] = day;
  preferences.save(changes);
}

// Leaves the birth date alone. The next save then finds no earlier date to compare and sets the
// mother's only.
void PostpartumStartDateNotifier::clear() { Preferences::instance().save(startDate, nullptr); }

PostpartumVisitReminderNotifier::PostpartumVisitReminderNotifier()
    : DerivedHolder([](Observer& reader) {
        reader.watch(preferencesProvider);
        return Preferences::instance().boolean(visitReminder).value_or(false);
      }) {}

void PostpartumVisitReminderNotifier::save(bool on) { Preferences::instance().save(visitReminder, on); }

const Provider<PostpartumStartDateNotifier> postpartumStartDateProvider;
const Provider<PostpartumVisitReminderNotifier> postpartumVisitReminderProvider;
