/*
 * Stands in for the platform's notifications and keeps them in a map that tests can read.
 * Scheduling and cancelling both go through pass, where a test can hold them with gate or let them
 * fail. The map changes only after that, so a held or failed call leaves it as it was.
 */
#pragma once
#include "features/reminders/services/reminder_service.h"
#include "support/test_app.h"

// A platform that can remind.
class TestNotifications : public ScheduledNotifications {
 public:
  std::map<int, ScheduledNotification> scheduled;
  bool allowed = true;  // by the user
  bool fails = false;
  int calls = 0;
  // It holds calls for as long as it is set; once completed, it lets them through.
  std::optional<Completer<bool>> gate;  // holds the next call

  ReminderService& remindWith(TestApp& app) {
    app.container.override(reminderServiceProvider,
                           [this] { return std::make_unique<ReminderService>(this); });
    return holderOf(reminderServiceProvider);
  }

  Job<bool> requestPermission() override { co_return allowed; }
  Job<> schedule(ScheduledNotification notification) override {
    co_await pass();
    scheduled[notification.id] = notification;
  }
  Job<> cancel(int id) override {
    co_await pass();
    scheduled.erase(id);
  }

  // In the order of the ids, with a plus behind those that come daily.
  QStringList times() const {
    QStringList times;
    for (const auto& [id, notification] : scheduled)
      times +=
          QString::number(id) + notification.time.toString().mid(4, 12) + (notification.daily ? "+" : "");
    return times;
  }

 private:
  Job<> pass() {
    // Counted before the wait, so calls that are held or fail count too.
    ++calls;
    if (gate) {
      co_await gate->job();
    }
    if (fails) throw std::runtime_error("no notifications today");
  }
};
