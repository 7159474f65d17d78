#pragma once
#include "core/runtime/scheduled_notifications.h"
#include "core/state/provider.h"

enum class KickReminderPhase {
  idle,         // they have not been looked at yet
  updating,     //
  unavailable,  // this platform cannot remind anybody
  off,          // the user wants none
  paused,       // it is not the time of pregnancy
  scheduled,
  failed,  // there are none, though the user wants some
};

// Has the system remind the user to count kicks, of the two visits after the birth, and of supplement plans.
// Its value is how things are with the first. Where the platform cannot do it, all this does nothing.
class ReminderService : public Holder<KickReminderPhase> {
 public:
  explicit ReminderService(ScheduledNotifications* system = ScheduledNotifications::ofPlatform());

  void init();              // from now on the reminders follow what is recorded
  Job<> refreshLanguage();  // all of them, in the words of the new language

  Job<bool> requestPermissions();
  QString refusal() const;  // why it said no, for the user

  // To be called when their settings were changed. One runs at a time, and of those that wait only the
  // newest; false when it failed or gave way.
  Job<bool> refreshKickReminders();
  Job<> cancelTodayAbnormal();  // enough kicks have been counted today

  Job<> schedulePostpartumVisitReminders(QDate start);
  Job<> cancelPostpartumVisitReminders();

  Job<> scheduleBabyPlan(qint64 plan, int hour, int minute);
  Job<> cancelBabyPlan(qint64 plan);

 private:
  Job<> refreshVisitReminders();
  Job<KickReminderPhase> renewKickReminders();
  Job<> cancelKickReminders();

  ScheduledNotifications* const system;
  int newest = 0;
  bool running = false;
  std::vector<Completer<bool>> waiting;
};
extern const Provider<ReminderService> reminderServiceProvider;
