#pragma once
#include <QObject>
#include <chrono>

// Where the time comes from: the system, or in tests a clock that is moved by hand (support/test_clock.h).
class Clock {
 public:
  static Clock& current();
  virtual ~Clock() = default;

  virtual std::chrono::microseconds now() const;  // since 1970, UTC
  virtual int startTimer(QObject& target, std::chrono::milliseconds interval);
  virtual void stopTimer(QObject& target, int id);

 protected:
  inline static Clock* replacement = nullptr;
};

// Takes the place of QTimer wherever a test must not wait.
class Timer : public QObject {
  Q_OBJECT

 public:
  using QObject::QObject;

  void once(std::chrono::milliseconds delay) { start(delay, false); }
  void every(std::chrono::milliseconds interval) { start(interval, true); }
  void stop();
  bool running() const { return id; }

 signals:
  void timeout();

 protected:
  void timerEvent(QTimerEvent* event) override;

 private:
  void start(std::chrono::milliseconds interval, bool again);

  int id = 0;
  bool repeats = false;
};
