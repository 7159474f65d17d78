#pragma once
#include <QCoroTask>

// Local reminders. This platform cannot schedule notifications, so there is nothing to prepare or to renew.
class ReminderService {
 public:
  static void init() {}
  static QCoro::Task<> refreshLanguage() { co_return; }
};
