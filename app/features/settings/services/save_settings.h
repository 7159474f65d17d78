#pragma once
#include <QDate>

#include "features/reminders/services/kick_reminders.h"

class SnackBars;

// Reads the preferences again, with what another process has written. False when they cannot be read.
bool reloadSettings();

// Has a change written over what is stored at this moment: nothing else goes back to what it was when the
// page opened. When the disk does not take it, the user is told, and everything shows again what is stored.
bool saveSettings(SnackBars* messages, const std::function<void()>& change,
                  const char* failure = QT_TR_NOOP("设置未能保存，请重试"));

// The reminders to count kicks, and the due date on which they depend: the settings page stores them at once.
struct PregnancySettings {
  std::optional<QDate> dueDate;
  KickReminderSettings reminders;

  static PregnancySettings stored();
  void save() const;  // fails when the disk does not take it
};
