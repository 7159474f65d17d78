#pragma once
#include <QDate>

#include "core/state/provider.h"
#include "core/time/clock.h"

// Keeps the local date right: at midnight, after sleep, and when the clock or the time zone was changed.
class TodayHolder : public Holder<QDate> {
 public:
  TodayHolder();

 private:
  void check();

  Timer minute;
};

// Watch it wherever something is "today", or listen to it to do something with each new day.
inline const Provider<TodayHolder> todayProvider;
