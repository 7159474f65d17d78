#include "core/time/today.h"

#include <QFileSystemWatcher>

#include "core/runtime/app_lifecycle.h"
#include "core/time/instant.h"
#include "core/time/zone_history.h"

using namespace std::chrono;

TodayHolder::TodayHolder() : Holder(Instant::now().date()) {
  connect(&minute, &Timer::timeout, this, &TodayHolder::check);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, &TodayHolder::check);
  // There the desktop changes the time zone. What is recorded just then must not wait for the next minute: it
  // would be stored with the time of the zone before.
  const auto* settings = new QFileSystemWatcher({"/etc"}, this);
  connect(settings, &QFileSystemWatcher::directoryChanged, this, &TodayHolder::check);
  check();
}

void TodayHolder::check() {
  Instant::rereadTimeZone();
  const Instant now = Instant::now();
  const QByteArray zoneNow = Instant::timeZone();
  const QByteArray zoneBefore = std::exchange(zone, zoneNow);
  if (!zoneBefore.isEmpty() && zoneBefore != zoneNow) ZoneHistory::ofThisMachine();
  if (zoneBefore != zoneNow || now.date() != current) publish(now.date());
  minute.once(minutes(1) -
              floor<milliseconds>(now.sinceEpoch()) % minutes(1));  // midnight is on a full minute
}

const Provider<TodayHolder> todayProvider;
