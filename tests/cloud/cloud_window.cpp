/*
 * Drives the program's window as a user would, against a service in memory. The constructor signs
 * in, begin() prepares a synced baby and opens the sync centre, and the other methods look up
 * items by their text or label and send them input. Each lookup searches the window afresh, so
 * nothing is remembered between calls.
 */
#include "cloud/cloud_window.h"

#include <QtQuick/private/qquickwindow_p.h>
#include <QtTest>

#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

CloudWindow::CloudWindow() {
  goOnline(service);
  if (!signIn(service, address).usable()) qFatal("not signed in");
}
CloudWindow::~CloudWindow() {
  if (!service.complaints().isEmpty()) qFatal("%s", qPrintable(service.complaints().join('\n')));
}

CloudSyncStore& CloudWindow::store() const { return *read(cloudWorkspaceProvider); }

QString CloudWindow::begin() {
  store().configure(true, false);
  const auto baby = CloudBabyStore(store()).createBaby({.name = "豆豆", .gender = "girl"});
  sync();
  CloudSyncScreenState::open();
  return baby.baby.id;
}
void CloudWindow::sync() {
  holderOf(cloudSyncProvider).run();
  settle();
}
// When qWaitFor runs out of time, a line is logged and the wait starts again. It returns only once
// no sync is busy.
void CloudWindow::settle() {
  while (!QTest::qWaitFor([] { return !read(cloudSyncProvider).busy; })) qInfo("it has not ended yet");
}

bool CloudWindow::says(const QString& text) const {
  return TestWindow::find(window.view.contentItem(),
                          [&](QQuickItem* item) { return item->property("text") == text; });
}
QQuickItem* CloudWindow::field(const QString& label) const {
  auto* found = TestWindow::find(window.view.contentItem(), [&](QQuickItem* item) {
    // Other items may bear the same label; only one with an input inside counts, and that input is
    // what takes the focus.
    return item->property("label") == label && item->property("input").isValid();
  });
  return found ? found->property("input").value<QQuickItem*>() : nullptr;
}
void CloudWindow::type(const QString& text) const {
  QInputMethodEvent event;
  event.setCommitString(text);
  // The text goes to whatever has the focus, so a field must have it before.
  QCoreApplication::sendEvent(window.view.activeFocusItem(), &event);
}
QQuickItem* CloudWindow::button(const QString& text) const {
  return TestWindow::find(window.view.contentItem(), [&](QQuickItem* item) {
    // A disabled button isn't found, so click() waits until it can be pressed.
    return item->inherits("QQuickAbstractButton") && item->isEnabled() &&
           (item->property("text") == text || item->property("tooltip") == text);
  });
}
void CloudWindow::click(const QString& text) {
  if (!QTest::qWaitFor([&] { return button(text); })) qFatal("nothing to press says %s", qPrintable(text));
  QQuickWindowPrivate::get(&window.view)->polishItems();  // what has just opened has no place yet
  // Looked up again, since the wait tells only that there was one.
  auto* item = button(text);
  window.clickAt(item->mapToScene({item->width() / 2, item->height() / 2}).toPoint());
}
