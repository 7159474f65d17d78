#pragma once
#include <array>

#include "core/db/records.h"
#include "features/pregnancy/models/session.h"

// What the last 14 days say of the baby's rhythm.
struct KickInsights {
  int targetCount = 0;  // sessions that came to ten kicks
  std::optional<std::chrono::seconds> avgTimeToTarget;
  std::optional<int> avgStrength;
  std::vector<int> activeHours;  // in which most sessions begin, at most two

  bool operator==(const KickInsights&) const = default;
};

class KickInsightsService {
 public:
  static KickInsights fromSessions(const Records<KickSession>& newestFirst, QDate today);
  static std::vector<int> activeHours(const Records<KickSession>& sessions);  // none before the fifth session

  static QString formatHours(const std::vector<int>& hours);
  static QString formatDuration(std::optional<std::chrono::seconds> duration);
  static QString formatStrength(std::optional<int> strength);
};

struct KickDay {
  QDate date;
  int count = 0;
};
// The kicks of each of the last seven days; the last is today.
std::array<KickDay, 7> kickLast7Days(const Records<KickSession>& newestFirst, QDate today);
