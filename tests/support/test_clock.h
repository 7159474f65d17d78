#pragma once
#include <QPointer>

#include "core/time/clock.h"
#include "core/time/instant.h"

// The program's clock and time zone, moved by hand.
class TestClock : public Clock {
 public:
  explicit TestClock(const char* localTime, const char* zone = "Asia/Shanghai");
  ~TestClock() override;

  void pass(std::chrono::milliseconds time);  // timers fire on the way
  void jumpTo(const char* localTime);         // the machine slept, or somebody set the clock
  void travelTo(const char* zone);

  std::chrono::microseconds now() const override { return time; }
  int startTimer(QObject& target, std::chrono::milliseconds interval) override;
  void stopTimer(QObject& target, int id) override;

 private:
  struct Waiting {
    int id;
    QPointer<QObject> target;
    std::chrono::milliseconds interval, left;
  };
  std::vector<Waiting> timers;
  std::chrono::microseconds time{};
  int lastId = 0;
  Clock* const outer;
  const QByteArray outerZone;
};
