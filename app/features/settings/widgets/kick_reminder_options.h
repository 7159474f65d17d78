#pragma once
#include "core/navigation/screen_state.h"
#include "features/settings/services/save_settings.h"

// The reminders to count kicks, as a part of the settings page.
class KickReminderOptions : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool available READ available NOTIFY changed)  // the platform can remind
  Q_PROPERTY(bool anyOn READ anyOn NOTIFY changed)
  Q_PROPERTY(bool daily READ daily NOTIFY changed)
  Q_PROPERTY(QString dailyTime READ dailyTime NOTIFY changed)
  Q_PROPERTY(bool afterSession READ afterSession NOTIFY changed)
  Q_PROPERTY(bool fewKicks READ fewKicks NOTIFY changed)
  Q_PROPERTY(int fewKicksHour READ fewKicksHour NOTIFY changed)
  Q_PROPERTY(bool busyHours READ busyHours NOTIFY changed)
  Q_PROPERTY(bool hoursKnown READ hoursKnown NOTIFY changed)
  Q_PROPERTY(QString hours READ hours NOTIFY changed)
  Q_PROPERTY(QString pause READ pause NOTIFY changed)
  Q_PROPERTY(QString kept READ kept NOTIFY changed)

 public:
  using Change = std::function<void(PregnancySettings&)>;

  using ScreenState::ScreenState;

  bool available();
  bool anyOn() const { return stored().anyOn(); }
  bool daily() const { return stored().daily; }
  QString dailyTime() const;
  bool afterSession() const { return stored().afterSession; }
  bool fewKicks() const { return stored().fewKicks; }
  int fewKicksHour() const { return stored().fewKicksHour; }
  bool busyHours() const { return stored().busyHours; }
  bool hoursKnown();
  QString hours();  // when the baby is usually active, or what it takes to know
  QString pause();  // how things are with them once the baby is born
  QString kept();   // those that come back with the next pregnancy, one a line

  Q_INVOKABLE void switchDaily(bool on) { turn(on, &KickReminderSettings::daily); }
  Q_INVOKABLE void switchAfterSession(bool on) { turn(on, &KickReminderSettings::afterSession); }
  Q_INVOKABLE void switchFewKicks(bool on) { turn(on, &KickReminderSettings::fewKicks); }
  Q_INVOKABLE void switchBusyHours(bool on) { turn(on, &KickReminderSettings::busyHours); }
  Q_INVOKABLE Job<> enableBusyHours();
  Q_INVOKABLE Job<> pickDailyTime();
  Q_INVOKABLE Job<> pickFewKicksHour();

  // Stores the change and has the reminders follow it; whether both were done.
  Job<bool> save(Change change);

 private:
  static KickReminderSettings stored() { return KickReminderSettings::stored(); }
  Job<> turn(bool on, bool KickReminderSettings::* reminder);
  Job<bool> mayRemind();
};
