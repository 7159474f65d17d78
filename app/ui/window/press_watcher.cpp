/*
 * Emits pressed() for a button or finger that goes down, unless it does so on a visible,
 * interactive scroll bar. The time and place of the press before decide whether it counts as a
 * repeat.
 */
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

bool PressWatcher::hear(QEvent* event) {
  if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::TouchBegin) return false;
  const auto& press = *static_cast<QPointerEvent*>(event);
  const QPointF now = press.points().first().scenePosition();
  if (isOnScrollBar(window()->contentItem(), now)) return false;
  const auto* const hints = QGuiApplication::styleHints();
  // The new press replaces the remembered one at once, so a third quick click is measured against
  // the second and counts as `again` too. One on a scroll bar has returned above and is not
  // remembered.
  const auto since = press.timestamp() - std::exchange(time, press.timestamp());
  const QPointF moved = now - std::exchange(place, now);
  emit pressed(now, since < quint64(hints->mouseDoubleClickInterval()) &&
                        moved.manhattanLength() < hints->mouseDoubleClickDistance());
  return false;
}
