#pragma once
#include "cloud/cloud_service.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "support/test_clock.h"
#include "support/test_window.h"

// The program's window for somebody who is signed in to a service of its own. At its end the service must
// have nothing to complain of.
struct CloudWindow {
  static constexpr auto address = "lan@home.example";

  TestClock clock{"2025-03-01T03:30"};
  CloudService service;
  TestWindow window{"Item { property var screen }", {420, 2400}};

  CloudWindow();
  ~CloudWindow();

  CloudSyncStore& store() const;
  std::vector<CloudBabyRecord> babies() const { return CloudBabyStore(store()).babies(); }

  QString begin();  // with sync switched on, one baby, whose id it gives, and the sync centre open
  void sync();
  void settle();

  bool says(const QString& text) const;
  QQuickItem* field(const QString& label) const;
  bool isAt(const QString& label) const {
    return field(label) && field(label) == window.view.activeFocusItem();
  }
  void type(const QString& text) const;           // as an input method does
  QQuickItem* button(const QString& text) const;  // also one that has only a symbol
  void click(const QString& text);
};
