#include "features/pregnancy/services/kick_insights_service.h"

#include <numeric>

#include "core/l10n/app_text.h"

using std::chrono::seconds;

static std::optional<qint64> average(const std::vector<qint64>& values) {
  if (values.empty()) return {};
  return qRound64(double(std::accumulate(values.begin(), values.end(), qint64(0))) / double(values.size()));
}

KickInsights KickInsightsService::fromSessions(const Records<KickSession>& newestFirst, QDate today) {
  const Instant from(today.addDays(-13));
  Records<KickSession> recent;
  std::vector<qint64> times, strengths;
  KickInsights insights;
  for (const auto& session : newestFirst) {
    if (session->startTime < from) break;
    recent += session;
    if (const auto duration = session->targetDuration()) {
      ++insights.targetCount;
      if (*duration >= seconds(1)) times.push_back(*duration / seconds(1));
    }
    const int strength = session->kickStrength.value_or(0);
    if (strength >= 1 && strength <= 5) strengths.push_back(strength);
  }
  if (const auto time = average(times)) insights.avgTimeToTarget = seconds(*time);
  if (const auto strength = average(strengths)) insights.avgStrength = int(*strength);
  insights.activeHours = activeHours(recent);
  return insights;
}

std::vector<int> KickInsightsService::activeHours(const Records<KickSession>& sessions) {
  if (sessions.size() < 5) return {};
  std::array<int, 24> counts{};
  for (const auto& session : sessions) ++counts[size_t(session->startTime.time().hour())];
  std::vector<int> hours;
  for (int rank = 0; rank < 2; ++rank) {
    const auto busiest = std::ranges::max_element(counts);  // the earlier of two equal ones
    if (*busiest > 0) hours.push_back(int(busiest - counts.begin()));
    *busiest = 0;
  }
  return hours;
}

QString KickInsightsService::formatHours(const std::vector<int>& hours) {
  if (hours.empty()) return AppText::translate("记录满 5 次后生成");
  QStringList parts;
  for (const int hour : hours) parts += QString("%1:00-%2:00").arg(hour).arg(hour + 1);
  return parts.join(AppText::translate("、"));
}

QString KickInsightsService::formatDuration(std::optional<seconds> duration) {
  if (!duration) return AppText::translate("暂无数据");
  const int total = int(duration->count());
  if (total < 3600) return AppText::translate("{0}分{1}秒", {total / 60, total % 60});
  return AppText::translate("{0}小时{1}分", {total / 3600, total / 60 % 60});
}

QString KickInsightsService::formatStrength(std::optional<int> strength) {
  static constexpr const char* words[]{QT_TR_NOOP("很轻"), QT_TR_NOOP("偏轻"), QT_TR_NOOP("平常"),
                                       QT_TR_NOOP("有力"), QT_TR_NOOP("很有力")};
  if (!strength || *strength < 1 || *strength > 5) return AppText::translate("未记录");
  return AppText::translate(words[*strength - 1]);
}

std::array<KickDay, 7> kickLast7Days(const Records<KickSession>& newestFirst, QDate today) {
  const Instant from(today.addDays(-6));
  std::array<KickDay, 7> days;
  for (int i = 0; i < 7; ++i) days[size_t(i)].date = today.addDays(i - 6);
  for (const auto& session : newestFirst) {
    if (session->startTime < from) break;
    const qint64 ago = session->startTime.date().daysTo(today);
    if (ago >= 0 && ago < 7) days[size_t(6 - ago)].count += session->kickCount;
  }
  return days;
}
