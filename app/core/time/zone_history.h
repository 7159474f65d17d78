#pragma once
#include "core/time/instant.h"

// The time zones in which this machine has been. What is recorded here is stored with the time on the clock;
// this says which moment that was, also after a journey.
class ZoneHistory {
 public:
  struct Stay {
    QByteArray zone;
    Instant since;  // the first has always been
  };
  explicit ZoneHistory(std::vector<Stay> stays) : stays(std::move(stays)) {}  // the last is the system's zone

  // A preference. To be asked now and then, so that it hears of a journey.
  static ZoneHistory ofThisMachine();

  // The moment of a stored text, in UTC. West of the last zone the clock shows some hours twice: then it is
  // the moment that is known from elsewhere, or else the later one that is not still to come.
  std::optional<Instant> read(const QString& text, std::optional<Instant> known = {}) const;

  // The texts under which the times of one record are stored, all in the same form: with the time on the
  // clock of that day, or in UTC when that would not say which moments they are.
  std::vector<QString> write(const std::vector<Instant>& times) const;

 private:
  size_t stayAt(Instant time) const;
  Instant::Duration offset(size_t stay, Instant::Duration utc) const;

  std::vector<Stay> stays;
};
