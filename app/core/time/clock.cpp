/*
 * Supplies the time and timers from the system or from a replacement clock, which is looked up at
 * each call.
 */
#include "core/time/clock.h"

using namespace std::chrono;

Clock& Clock::current() {
  static Clock system;
  return replacement ? *replacement : system;
}

microseconds Clock::now() const {
  return duration_cast<microseconds>(system_clock::now().time_since_epoch());
}
int Clock::startTimer(QObject& target, milliseconds interval) {
  return target.startTimer(interval, Qt::PreciseTimer);
}
void Clock::stopTimer(QObject& target, int id) { target.killTimer(id); }

void Timer::start(milliseconds interval, bool again) {
  stop();
  repeats = again;
  id = Clock::current().startTimer(*this, interval);
}

void Timer::stop() {
  // The id is zeroed before the clock is called, so stopping twice is harmless.
  if (id) Clock::current().stopTimer(*this, std::exchange(id, 0));
}

void Timer::timerEvent(QTimerEvent*) {
  // Stopping comes before the signal, so that a slot can start this timer again without the new
  // run being cancelled.
  if (!repeats) stop();
  emit timeout();
}
