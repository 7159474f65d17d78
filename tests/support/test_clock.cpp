/*
 * Replaces the program's clock by one that moves only when a test says so, and fires its timers
 * from within pass. Clocks can be nested: each remembers the one before it and its zone, so they
 * must end in the reverse order.
 */
#include "support/test_clock.h"

#include <QCoreApplication>
#include <QTimerEvent>

using namespace std::chrono;

TestClock::TestClock(const char* localTime, const char* zone)
    : outer(std::exchange(replacement, this)), outerZone(qgetenv("TZ")) {
  // The zone comes first, because jumpTo takes a local time.
  travelTo(zone);
  jumpTo(localTime);
}

TestClock::~TestClock() {
  replacement = outer;
  travelTo(outerZone);
}

void TestClock::pass(milliseconds rest) {
  // Goes from one due timer to the next. With an interval of 300 ms, pass(1000) fires at 300, 600
  // and 900 and then moves on by the last 100.
  while (true) {
    std::erase_if(timers, [](const Waiting& timer) { return !timer.target; });
    const auto next = std::ranges::min_element(timers, {}, &Waiting::left);
    const auto step = next == timers.end() ? rest : std::min(rest, next->left);
    const bool fires = next != timers.end() && next->left <= rest;
    // Taken before the event is sent, as a handler may start or stop timers and so move the list.
    const int id = fires ? next->id : 0;
    QObject* const target = fires ? next->target.get() : nullptr;
    for (auto& timer : timers) timer.left -= step;
    time += step;
    rest -= step;
    if (!fires) return;
    // Set before the event, so a handler that stops its timer has the last word.
    next->left = next->interval;
    QTimerEvent event(id);
    QCoreApplication::sendEvent(target, &event);
  }
}

void TestClock::jumpTo(const char* localTime) { time = Instant::parse(localTime).value().sinceEpoch(); }

void TestClock::travelTo(const char* zone) {
  qputenv("TZ", zone);
  Instant::rereadTimeZone();
}

int TestClock::startTimer(QObject& target, milliseconds interval) {
  timers.push_back({++lastId, &target, interval, interval});
  return lastId;
}

void TestClock::stopTimer(QObject&, int id) {
  std::erase_if(timers, [id](const Waiting& timer) { return timer.id == id; });
}
