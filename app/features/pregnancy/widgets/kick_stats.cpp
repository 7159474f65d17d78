/*
 * Works out the figures, chart bars, date labels and grid lines afresh at each read, from the
 * watched sessions, the current day and the insights; no result is kept here. Sums, bars and axis
 * all start from the same seven-day array, so they agree with each other. While a provider has no
 * value, an empty list or default insights stand in.
 */
#include "features/pregnancy/widgets/kick_stats.h"

#include "core/l10n/app_text.h"
#include "core/theme/kindova_theme.h"
#include "core/time/today.h"
#include "features/pregnancy/providers/kick_insights_provider.h"

// The theme also changes with the language.
KickStats::KickStats() {
  connect(&KindovaTheme::instance(), &KindovaTheme::changed, this, &KickStats::changed);
}

Records<KickSession> KickStats::sessions() { return watch(sessionsProvider).valueOr({}); }
std::array<KickDay, 7> KickStats::week() { return kickLast7Days(sessions(), watch(todayProvider)); }
KickInsights KickStats::insights() { return watch(kickInsightsProvider).valueOr({}); }

QString KickStats::latest() {
  const auto all = sessions();
  // This has to come before first(), which needs a filled list. The text below calls that first
  // session the latest, so the list must come newest first.
  if (all.isEmpty()) return tr("胎动记录");
  return AppText::translate("最近一次 {0}", {all.first()->startTime.toString("MM/dd HH:mm")});
}

int KickStats::total() {
  int sum = 0;
  for (const KickDay& day : week()) sum += day.count;
  return sum;
}

int KickStats::goalDays() {
  return int(std::ranges::count_if(week(), [](const KickDay& day) { return day.count >= kickTarget; }));
}

// Divides by all seven days, also those without kicks: 24 kicks give "3.4".
QString KickStats::daily() { return QString::number(total() / 7., 'f', 1); }

QVariantList KickStats::bars() {
  const TandriPalette& palette = *KindovaTheme::instance().palette();
  QVariantList bars;
  // The size is taken before the entry is added, so x runs from 0 to 6, the same positions that
  // dates() labels.
  for (const KickDay& day : week())
    bars += QVariantMap{{"x", bars.size()},
                        {"y", day.count},
                        {"tip", AppText::translate("{0} 次", {day.count})},
                        {"color", day.count >= kickTarget ? palette.secondary : palette.primary}};
  return bars;
}

QVariantList KickStats::dates() {
  QVariantList labels;
  for (const KickDay& day : week())
    labels += QVariantMap{{"at", labels.size()}, {"text", day.date.toString("M/d")}};
  return labels;
}

qreal KickStats::top() {
  const int most = std::ranges::max(week(), {}, &KickDay::count).count;
  // Once a day reaches the target, a fifth is left free above the highest bar: 50 becomes 60.
  // Below it the axis stays at 15.
  return most >= kickTarget ? most * 1.2 : 15;
}

QVariantList KickStats::grid() {
  const qreal end = top();
  // Doubles until at most twelve steps fit: for an end of 240, 5 gives 48, 10 gives 24 and 20
  // gives 12, so the lines run 0, 20, 40 up to 240.
  int step = 5;
  while (end / step > 12) step *= 2;  // counts of twelve hours come to hundreds
  QVariantList lines;
  for (int at = 0; at <= end; at += step) lines += QVariantMap{{"at", at}};
  return lines;
}

QString KickStats::timeToTarget() { return KickInsightsService::formatDuration(insights().avgTimeToTarget); }
QString KickStats::strength() { return KickInsightsService::formatStrength(insights().avgStrength); }
QString KickStats::activeHours() { return KickInsightsService::formatHours(insights().activeHours); }
