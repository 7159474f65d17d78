/*
 * Gives access to the stored kick sessions by their start time. The recent list draws on the full
 * provider, and removing a session only deletes its row.
 */
#pragma once
#include "core/db/local_records_notifier.h"
#include "features/pregnancy/models/session.h"

class SessionsNotifier : public LocalRecordsNotifier<KickSession> {
 public:
  SessionsNotifier() : LocalRecordsNotifier("session", &KickSession::startTime, "start_time") {}
  void remove(qint64 id);
};
extern const Provider<SessionsNotifier> sessionsProvider;
extern const RecentRecordsProvider<Records<KickSession>> recentSessionsProvider;

// The sessions since the last midnight.
extern const DerivedProvider<AsyncValue<Records<KickSession>>> todaySessionsProvider;
