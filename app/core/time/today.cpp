#include "core/time/today.h"

#include <QGuiApplication>

#include "core/time/instant.h"

using namespace std::chrono;

TodayHolder::TodayHolder() : Holder(Instant::now().date()) {
  connect(&minute, &Timer::timeout, this, &TodayHolder::check);
  if (qobject_cast<QGuiApplication*>(qApp))
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, &TodayHolder::check);
  check();
}

void TodayHolder::check() {
  Instant::rereadTimeZone();
  const Instant now = Instant::now();
  if (now.date() != current) publish(now.date());
  minute.once(minutes(1) -
              floor<milliseconds>(now.sinceEpoch()) % minutes(1));  // midnight is on a full minute
}
