#include "ui/window/press_watcher.h"

#include <QPointerEvent>
#include <QQuickWindow>

void PressWatcher::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
  QQuickItem::itemChange(change, data);
}

bool PressWatcher::eventFilter(QObject* eventWindow, QEvent* event) {
  if (eventWindow != window()) return false;
  const auto type = event->type();
  if (type == QEvent::MouseButtonPress || type == QEvent::TouchBegin)
    emit pressed(static_cast<QPointerEvent*>(event)->point(0).scenePosition());
  if (type == QEvent::MouseButtonRelease || type == QEvent::TouchEnd) emit released();
  return false;
}
