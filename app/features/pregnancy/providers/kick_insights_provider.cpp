/*
 * Derives the kick insights from the recent sessions and today's date, so a new day alone renews
 * them.
 */
#include "features/pregnancy/providers/kick_insights_provider.h"

#include "core/time/today.h"

const DerivedProvider<AsyncValue<KickInsights>> kickInsightsProvider{[](Observer& reader) {
  const QDate today = reader.watch(todayProvider);
  return reader.watch(recentSessionsProvider).map([&](const Records<KickSession>& sessions) {
    return KickInsightsService::fromSessions(sessions, today);
  });
}};
