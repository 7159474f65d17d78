#pragma once
#include "core/time/today.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/services/kick_insights_service.h"

inline const DerivedProvider<AsyncValue<KickInsights>> kickInsightsProvider{[](Observer& reader) {
  const QDate today = reader.watch(todayProvider);
  return reader.watch(sessionsProvider).map([&](const Records<KickSession>& sessions) {
    return KickInsightsService::fromSessions(sessions, today);
  });
}};
