#pragma once
#include <QQmlEngine>

#include "features/reminders/services/reminder_service.h"

// For views: whether the user must be told about the reminders to count kicks.
class KickReminderStatus : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool failed READ failed NOTIFY changed)

 public:
  KickReminderStatus() {
    listen(this, reminderServiceProvider, [this](auto, auto) { emit changed(); });
  }
  static bool failed() { return read(reminderServiceProvider) == KickReminderPhase::failed; }
  Q_INVOKABLE static void retry() { holderOf(reminderServiceProvider).refreshKickReminders(); }

 signals:
  void changed();
};
