#pragma once
#include <QDate>
#include <optional>

// Where the family stands today, in days that begin with 0.
struct StageCoordinate {
  std::optional<int> pregnancyDay;   // the due date is day 280; none from 15 days after it on
  std::optional<int> babyDay;        // of its life, or of its corrected age
  bool corrected = false;            // the baby came early, and is seen as if born on the due date
  std::optional<int> postpartumDay;  // the mother's, never corrected

  static StageCoordinate compute(std::optional<QDate> birth, std::optional<QDate> due, QDate today,
                                 std::optional<QDate> postpartumStart, bool useCorrectedAge);
  bool operator==(const StageCoordinate&) const = default;
};
