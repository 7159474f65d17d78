#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/pregnancy/providers/sessions_provider.h"

// All sessions, by day.
class KickHistory : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ListRows* days READ days CONSTANT)

 public:
  KickHistory();

  // Each is { day, kicks, sessions }, the sessions being a ListRows of { id, time, details, kicks }.
  ListRows* days() { return &shownDays; }
  Q_INVOKABLE void remove(qint64 session);
  Q_INVOKABLE Job<> askToRemove(qint64 session);

 private:
  void show();
  QVariantMap content(QDate day, const Records<KickSession>& sessions);

  ListRows shownDays;
  QHash<QDate, ListRows*> sessionsOfDay;  // of the days that have been in view
};
