#pragma once
#include <QDate>

#include "core/state/provider.h"
#include "core/time/clock.h"

// Keeps the local date right: at midnight, after sleep, and when the clock was set. A change of the time zone
// is told even when the date stays, since the day then begins at another moment.
class TodayHolder : public Holder<QDate> {
 public:
  TodayHolder();

 private:
  void check();

  Timer minute;
  QByteArray zone;
};

// Watch it wherever something is "today", or listen to it to do something with each new day.
extern const Provider<TodayHolder> todayProvider;
