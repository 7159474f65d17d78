#pragma once
#include "core/db/local_records_notifier.h"
#include "features/pregnancy/models/session.h"

class SessionsNotifier : public LocalRecordsNotifier<KickSession> {
 public:
  SessionsNotifier() : LocalRecordsNotifier("session", &KickSession::startTime) {}
  void remove(qint64 id);
};
extern const Provider<SessionsNotifier> sessionsProvider;

// The sessions since the last midnight.
extern const DerivedProvider<AsyncValue<Records<KickSession>>> todaySessionsProvider;
