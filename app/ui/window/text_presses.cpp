#include "ui/window/text_presses.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>

TextPresses::TextPresses() { connect(&forgotten, &Timer::timeout, this, &TextPresses::handOver); }

void TextPresses::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
  QQuickItem::itemChange(change, data);
}

// A mouse that has gone sideways, and is back.
void TextPresses::handOver() {
  forgotten.stop();
  auto* const text = window() ? window()->mouseGrabberItem() : nullptr;
  if (!text || !(text->inherits("QQuickTextArea") || text->inherits("QQuickTextField"))) return;
  const QPointF aside(QGuiApplication::styleHints()->startDragDistance() + 1, 0);
  for (const QPointF place : {pressed + aside, pressed}) {
    QMouseEvent move(QEvent::MouseMove, text->mapFromScene(place), place, window()->mapToGlobal(place),
                     Qt::NoButton, Qt::NoButton, Qt::NoModifier);
    QCoreApplication::sendEvent(text, &move);
  }
}

bool TextPresses::eventFilter(QObject* eventWindow, QEvent* event) {
  if (eventWindow != window()) return false;
  const auto* const hints = QGuiApplication::styleHints();
  if (event->type() == QEvent::MouseButtonPress) {
    const auto& press = *static_cast<QMouseEvent*>(event);
    pressed = press.scenePosition();
    if (press.button() == Qt::LeftButton)
      forgotten.once(std::chrono::milliseconds(hints->mousePressAndHoldInterval() * 3 / 4));
  } else if (event->type() == QEvent::MouseButtonRelease || event->type() == QEvent::MouseButtonDblClick) {
    forgotten.stop();  // it has arrived
  } else if (event->type() == QEvent::MouseMove && forgotten.running()) {
    const QPointF moved = static_cast<QMouseEvent*>(event)->scenePosition() - pressed;
    if (moved.manhattanLength() > hints->startDragDistance()) handOver();
  }
  return false;
}
