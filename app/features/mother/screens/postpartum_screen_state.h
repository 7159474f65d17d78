#pragma once
#include <QDate>

#include "core/navigation/screen_state.h"

// The mother's weeks after the birth: which day it is, and the two check-ups that are due.
class PostpartumScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString day READ day NOTIFY changed)
  Q_PROPERTY(QString date READ date NOTIFY changed)  // of the birth; empty while there is none
  Q_PROPERTY(QVariantList visits READ visits NOTIFY changed)
  Q_PROPERTY(bool reminds READ reminds NOTIFY changed)

 public:
  QString day();
  QString date();
  QVariantList visits();  // { title, details, due, late }
  bool reminds();

  Q_INVOKABLE Job<> pickDate();
  Q_INVOKABLE Job<> clearDate();
  Q_INVOKABLE Job<> remind(bool on);
  Q_INVOKABLE void openMotherCare();
  Q_INVOKABLE void openSafety();

 private:
  Job<bool> setReminders(bool on);
};
