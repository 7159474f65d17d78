#pragma once
#include <QtTest>

#include "cloud/synced_devices.h"
#include "core/runtime/preferences.h"
#include "features/care_sync/services/cloud_care_sync_service.h"
#include "support/test_app.h"
#include "support/test_clock.h"

// A machine that keeps care records. Only one at a time has the process' time zone and preferences.
struct CareDevice : SyncedDevice {
  using SyncedDevice::SyncedDevice;
  ~CareDevice() {
    if (current == this) current = nullptr;
  }

  std::unique_ptr<CloudCareSyncService> sync() {
    const auto cloud = disk.signIn(session, [this] { return wanted; });
    return std::make_unique<CloudCareSyncService>(cloud, babyId, disk.opener());
  }
  SqliteDatabase& database() { return store->database(); }

  void use(TestClock& clock) {
    if (current) current->zones = Preferences::instance().value("time_zones");
    current = this;
    clock.travelTo(zone);
    (void)Preferences::instance().set("time_zones", zones);
  }

  static constexpr auto babyId = "b0000000-0000-4000-8000-000000000001";
  QByteArray zone = "Asia/Shanghai";
  Json zones;
  bool wanted = true;
  inline static CareDevice* current = nullptr;
};

// Two of them, and the service, which must have nothing to complain of.
struct CareFamily {
  TestClock clock{"2024-11-01T12:00"};
  TestApp app;
  CloudService cloud;
  CareDevice first{cloud}, second{cloud};

  CareFamily() {
    const QString baby = CareDevice::babyId;
    cloud.state.babies[baby] = {baby, first.session.accountId, "岚岚", "girl", 1, {}, {}};
  }
  ~CareFamily() {
    const QStringList none;
    if (!std::uncaught_exceptions()) QCOMPARE(cloud.complaints(), none);
  }
};
