/*
 * Provides the stored kick sessions, the recent ones among them, and from those the ones of today.
 * Today's list depends on the date as well, so it is renewed when the day changes.
 */
#include "features/pregnancy/providers/sessions_provider.h"

#include "core/time/today.h"

void SessionsNotifier::remove(qint64 id) { AppDatabase::deleteSession(id); }

const DerivedProvider<AsyncValue<Records<KickSession>>> todaySessionsProvider{[](Observer& reader) {
  const QDate today = reader.watch(todayProvider);
  const Instant midnight(today), nextMidnight(today.addDays(1));
  return reader.watch(recentSessionsProvider).map([&](const Records<KickSession>& sessions) {
    Records<KickSession> found;
    for (const auto& session : sessions) {
      if (session->startTime <= midnight) break;
      // A session dated later than today is passed over without ending the search.
      if (session->startTime < nextMidnight) found += session;
    }
    return found;
  });
}};

const Provider<SessionsNotifier> sessionsProvider;
const RecentRecordsProvider<Records<KickSession>> recentSessionsProvider{sessionsProvider};
