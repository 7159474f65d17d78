#include "ui/window/press_watcher.h"

#include <QPointerEvent>
#include <QStyleHints>
#include <algorithm>

// Who pulls a scroll bar only wants to look further.
static bool isOnScrollBar(const QQuickItem* item, QPointF place) {
  if (!item->isVisible()) return false;
  if (item->inherits("QQuickScrollBar"))
    return item->property("interactive").toBool() && item->contains(item->mapFromScene(place));
  return std::ranges::any_of(item->childItems(),
                             [place](const auto* child) { return isOnScrollBar(child, place); });
}

void PressWatcher::press(const QPointerEvent& event) {
  const auto* const hints = QGuiApplication::styleHints();
  const auto before = std::exchange(time, event.timestamp());
  const QPointF moved = event.points().first().scenePosition() - place;
  place += moved;
  emit pressed(place, time - before < quint64(hints->mouseDoubleClickInterval()) &&
                          moved.manhattanLength() < hints->mouseDoubleClickDistance());
}

bool PressWatcher::hear(QEvent* event) {
  const auto type = event->type();
  if (type == QEvent::MouseButtonPress || type == QEvent::TouchBegin) {
    const auto& pointer = *static_cast<QPointerEvent*>(event);
    scrolls = isOnScrollBar(window()->contentItem(), pointer.points().first().scenePosition());
    if (!scrolls) press(pointer);
  }
  if (!scrolls && (type == QEvent::MouseButtonRelease || type == QEvent::TouchEnd)) emit released();
  return false;
}
