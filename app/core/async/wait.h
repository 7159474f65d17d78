#pragma once
#include "core/async/cancellation.h"
#include "core/async/job.h"
#include "core/time/clock.h"

// Goes on after this time, or as soon as it is cancelled, if the object still lives.
inline Job<> waitFor(QObject&, std::chrono::milliseconds time, Cancellation until) {
  Completer<bool> over;
  const auto end = [&] { over.complete(true); };
  Timer timer;
  QObject::connect(&timer, &Timer::timeout, &timer, end);
  const auto cancelling = until.onCancel(end);
  timer.once(time);
  co_await over.job();
}
