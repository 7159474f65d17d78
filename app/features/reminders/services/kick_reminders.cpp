/*
 * Decides which kick reminders there should be, without scheduling them itself. The settings are
 * read from the preferences, and kickReminders() turns them, the sessions and the given moment
 * into a list of notifications. The sessions must come newest first, since both the reminder after
 * a session and the choice between equally busy hours rely on that order.
 */
#include "features/reminders/services/kick_reminders.h"

#include "core/l10n/app_text.h"
#include "core/runtime/preferences.h"

using namespace std::chrono_literals;

KickReminderSettings KickReminderSettings::stored() {
  const auto& preferences = Preferences::instance();
  const auto on = [&](const char* key) { return preferences.boolean(key).value_or(false); };
  const auto number = [&](const char* key, int end, int other) {
    const auto stored = preferences.integer(key);
    // A missing number fails the first comparison, so it gets the fallback just as one out of
    // range does: a stored hour of 24 becomes 20.
    return stored >= 0 && stored < end ? int(*stored) : other;
  };
  return {
      .pregnancy = preferences.string("tandri_care_stage") == "pregnancy",
      .daily = on("reminder_enabled"),
      .afterSession = on("smart_enabled"),
      .fewKicks = on("abnormal_enabled"),
      .busyHours = on("pattern_enabled"),
      .dailyTime = QTime(number("reminder_hour", 24, 20), number("reminder_minute", 60, 0)),
      .fewKicksHour = number("abnormal_hour", 24, 21),
  };
}

// The keys must stay the same as those read in stored(), or a saved choice would not come back.
Json KickReminderSettings::toPreferences() const {
  return {{"reminder_enabled", daily},
          {"reminder_hour", dailyTime.hour()},
          {"reminder_minute", dailyTime.minute()},
          {"smart_enabled", afterSession},
          {"abnormal_enabled", fewKicks},
          {"abnormal_hour", fewKicksHour},
          {"pattern_enabled", busyHours}};
}

Instant nextAt(QTime time, Instant now) {
  const Instant today(now.date(), time);
  // A time equal to now counts as past: asked at 20:00 sharp for 20:00, it gives tomorrow.
  return today > now ? today : Instant(now.date().addDays(1), time);
}

std::vector<int> detectPeakHours(const Records<KickSession>& newestFirst) {
  if (newestFirst.size() < 5) return {};
  std::vector<int> hours;  // that of the newest session first
  std::array<int, 24> sessions{};
  for (const auto& session : newestFirst) {
    const int hour = session->startTime.time().hour();
    // Adds an hour only at its first session, so each stands in the list once.
    if (sessions[size_t(hour)]++ == 0) hours.push_back(hour);
  }
  std::vector<int> busiest;
  while (busiest.size() < 2 && !hours.empty()) {
    // max_element takes the first of equals, so a tie goes to the hour used most recently.
    // Sessions at 21, 9, 9, 21 and 14 give 21, then 9.
    const auto next = std::ranges::max_element(hours, {}, [&](int hour) { return sessions[size_t(hour)]; });
    busiest.push_back(*next);
    hours.erase(next);
  }
  return busiest;
}

static int kicksToday(const Records<KickSession>& sessions, Instant now) {
  int kicks = 0;
  // A session counts by its start, so one begun before midnight adds nothing to today.
  for (const auto& session : sessions)
    if (session->startTime > Instant(now.date())) kicks += session->kickCount;
  return kicks;
}

std::vector<ScheduledNotification> kickReminders(const KickReminderSettings& settings,
                                                 const Records<KickSession>& newestFirst, Instant now) {
  std::vector<ScheduledNotification> reminders;
  // The reference points into the vector and holds only until the next add, so use it at once.
  const auto add = [&](int id, Instant time, const char* text) -> auto& {
    return reminders.emplace_back(id, time, false, AppText::translate("岚栖 提醒"), AppText::translate(text));
  };
  if (settings.daily)
    add(0, nextAt(settings.dailyTime, now), QT_TR_NOOP("可以记录一下宝宝今天的胎动节奏")).daily = true;
  // A session begun at 10:00 is due at 14:00; when this runs at 15:00, nothing is added.
  if (settings.afterSession && !newestFirst.isEmpty())
    if (const auto due = newestFirst.first()->startTime + 4h; due > now)
      add(1, due, QT_TR_NOOP("已经过了一段时间，可以看看宝宝有没有动静"));
  if (settings.fewKicks && kicksToday(newestFirst, now) < kickTarget)
    add(fewKicksReminderId, nextAt(QTime(settings.fewKicksHour, 0), now),
        QT_TR_NOOP("今天记录不多，如果你觉得宝宝和平时不一样，请联系医生"));
  // At most two hours come back, so the ids are 10 and 11. Both must stay in kickReminderIds,
  // which is the list that cancelling goes through.
  if (settings.busyHours)
    for (int id = 10; const int hour : detectPeakHours(newestFirst))
      add(id++, nextAt(QTime(hour, 0), now), QT_TR_NOOP("根据你的记录，现在可能是宝宝比较活跃的时间"));
  return reminders;
}
