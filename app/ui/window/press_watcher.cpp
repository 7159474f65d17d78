#include "ui/window/press_watcher.h"

#include <QGuiApplication>
#include <QPointerEvent>
#include <QQuickWindow>
#include <QStyleHints>

void PressWatcher::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
  QQuickItem::itemChange(change, data);
}

void PressWatcher::press(const QPointerEvent& event) {
  const auto* const hints = QGuiApplication::styleHints();
  const auto before = std::exchange(time, event.timestamp());
  const QPointF moved = event.points().first().scenePosition() - place;
  place += moved;
  emit pressed(place, time - before < quint64(hints->mouseDoubleClickInterval()) &&
                          moved.manhattanLength() < hints->mouseDoubleClickDistance());
}

bool PressWatcher::eventFilter(QObject* eventWindow, QEvent* event) {
  if (eventWindow != window()) return false;
  const auto type = event->type();
  if (type == QEvent::MouseButtonPress || type == QEvent::TouchBegin)
    press(*static_cast<QPointerEvent*>(event));
  if (type == QEvent::MouseButtonRelease || type == QEvent::TouchEnd) emit released();
  return false;
}
