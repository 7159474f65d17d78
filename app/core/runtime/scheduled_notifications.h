#pragma once
#include "core/async/job.h"
#include "core/time/instant.h"

struct ScheduledNotification {
  int id = 0;
  Instant time;
  bool daily = false;  // from then on, every day at this time
  QString title, text;
};

// Notifications that the system shows at their time, whether the program runs or not. A platform that has
// them implements this.
class ScheduledNotifications : public QObject {
 public:
  static ScheduledNotifications* ofPlatform() { return nullptr; }  // Linux desktops have none

  virtual Job<bool> requestPermission() = 0;
  virtual Job<> schedule(ScheduledNotification notification) = 0;  // in place of one with the same id
  virtual Job<> cancel(int id) = 0;                                // if there is one
};
