#pragma once
#include "core/time/clock.h"

// Says when to try again what is out of reach: soon at first, as a machine that has slept is soon online, and
// then less and less often.
class RetryTimer : public Timer {
 public:
  void beginAnew() { delay = first; }
  void again() {
    delay = std::min(2 * delay, most);
    once(delay);
  }

 private:
  static constexpr std::chrono::seconds first{5}, most{60};
  std::chrono::seconds delay = first;
};
