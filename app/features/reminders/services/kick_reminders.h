#pragma once
#include "core/db/records.h"
#include "core/json/json.h"
#include "core/runtime/scheduled_notifications.h"
#include "features/pregnancy/models/session.h"

// What the user has chosen for the reminders to count kicks.
struct KickReminderSettings {
  bool pregnancy = false;  // at other times they pause
  bool daily = false, afterSession = false, fewKicks = false, busyHours = false;
  QTime dailyTime;
  int fewKicksHour = 0;

  static KickReminderSettings stored();
  Json toPreferences() const;  // the stage is not among them
  bool anyOn() const { return daily || afterSession || fewKicks || busyHours; }
  bool operator==(const KickReminderSettings&) const = default;
};

inline constexpr int kickReminderIds[] = {0, 1, 2, 10, 11};
inline constexpr int fewKicksReminderId = 2;

// The reminders that there are to be from now on.
std::vector<ScheduledNotification> kickReminders(const KickReminderSettings& settings,
                                                 const Records<KickSession>& newestFirst, Instant now);

// The two hours of the day in which most sessions begin; none before the fifth session.
std::vector<int> detectPeakHours(const Records<KickSession>& newestFirst);

// The next moment with this time of day.
Instant nextAt(QTime time, Instant now);
