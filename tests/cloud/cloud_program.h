#pragma once
#include "cloud/cloud_service.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

// The running program without its window, used in the cloud with one baby.
struct CloudProgram {
  explicit CloudProgram(CloudService& service);

  // Lets it work until it only waits for its next regular pass, and gives how the last one ended. When
  // nothing else happens, time passes.
  CloudAutoSyncState settle();
  CloudAutoSyncState nextPass();  // half a minute later

  static SqliteDatabase& database() { return AppDatabase::instance(); }
  static void feed(const QString& note);

  TestClock clock{"2025-03-01T08:30"};
  CloudService& service;
  TestApp app;
  QString babyId;
};
