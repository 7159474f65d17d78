#include "ui/window/press_watcher.h"

#include <QPointerEvent>
#include <QQuickWindow>

void PressWatcher::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
  QQuickItem::itemChange(change, data);
}

bool PressWatcher::eventFilter(QObject* eventWindow, QEvent* event) {
  const bool press = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::TouchBegin;
  if (press && eventWindow == window())
    emit pressed(static_cast<QPointerEvent*>(event)->point(0).scenePosition());
  return false;
}
