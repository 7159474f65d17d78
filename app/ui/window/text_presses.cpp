#include "ui/window/text_presses.h"

#include <QStyleHints>
#include <QTimer>

#include "ui/fields/chinese_word.h"

TextPresses::TextPresses() { connect(&forgotten, &Timer::timeout, this, &TextPresses::handOver); }

bool TextPresses::isThirdClick() const {
  return pressedAt < doubleClickedAt + QGuiApplication::styleHints()->mouseDoubleClickInterval();
}

bool TextPresses::isAtDoubleClick() const {
  if (!doubleClicked || window()->mouseGrabberItem() != doubleClicked) return false;
  const QPointF away = doubleClicked->mapFromScene(pressed) - doubleClickPlace;
  return away.manhattanLength() < QGuiApplication::styleHints()->startDragDistance();
}

// A mouse that has gone sideways, and is back.
void TextPresses::handOver() {
  forgotten.stop();
  auto* const text = window() ? window()->mouseGrabberItem() : nullptr;
  if (!text || !(text->inherits("QQuickTextArea") || text->inherits("QQuickTextField"))) return;
  auto* const hints = QGuiApplication::styleHints();
  const int distance = hints->startDragDistance();
  const QPointF aside(distance + 1, 0);
  if (!isThirdClick()) hints->setStartDragDistance(0);  // else Qt takes it for one beside a double click
  for (const QPointF place : {pressed + aside, pressed}) {
    QMouseEvent move(QEvent::MouseMove, text->mapFromScene(place), place, window()->mapToGlobal(place),
                     Qt::NoButton, Qt::NoButton, Qt::NoModifier);
    QCoreApplication::sendEvent(text, &move);
  }
  hints->setStartDragDistance(distance);
}

// Three clicks also choose the line break behind a line, which nobody sees: what is typed over the line would
// join the next one.
static void leaveLineBreak(QQuickItem* text) {
  const int start = text->property("selectionStart").toInt(),
            end = text->property("selectionEnd").toInt() - 1;
  QString last;
  QMetaObject::invokeMethod(text, "getText", Q_RETURN_ARG(QString, last), Q_ARG(int, end),
                            Q_ARG(int, end + 1));
  if (start <= end && last == "\n")
    QMetaObject::invokeMethod(text, "select", Q_ARG(int, start), Q_ARG(int, end));
}

bool TextPresses::hear(QEvent* event) {
  const auto* const hints = QGuiApplication::styleHints();
  if (event->type() == QEvent::MouseButtonPress) {
    const auto& press = *static_cast<QMouseEvent*>(event);
    pressed = press.scenePosition();
    pressedAt = press.timestamp();
    if (press.button() == Qt::LeftButton)
      forgotten.once(std::chrono::milliseconds(hints->mousePressAndHoldInterval() * 3 / 4));
  } else if (event->type() == QEvent::MouseButtonDblClick) {
    forgotten.stop();  // it has arrived
    doubleClickedAt = static_cast<QMouseEvent*>(event)->timestamp();
    doubleClicked = window()->mouseGrabberItem();
    if (doubleClicked) {
      doubleClickPlace = doubleClicked->mapFromScene(pressed);
      const qreal cursor = doubleClicked->property("cursorRectangle").toRectF().x();
      doubleClickLetter =
          doubleClicked->property("cursorPosition").toInt() - (doubleClickPlace.x() < cursor ? 1 : 0);
    }
  } else if (event->type() == QEvent::MouseButtonRelease) {
    auto* const text = window()->mouseGrabberItem();
    if (forgotten.running() && isAtDoubleClick() && !isThirdClick()) {
      if (text->property("readOnly").toBool())  // a memory would not hear of its next double click
        QTimer::singleShot(0, text, [text] { QMetaObject::invokeMethod(text, "deselect"); });
      else
        handOver();
    }
    if (pressedAt > doubleClickedAt && isThirdClick() && text && text->inherits("QQuickTextArea"))
      QTimer::singleShot(0, text, [text] { leaveLineBreak(text); });  // once it has heard of the click
    const QPointF moved = static_cast<QMouseEvent*>(event)->scenePosition() - pressed;
    if (text && text == doubleClicked && pressedAt == doubleClickedAt &&
        moved.manhattanLength() < hints->startDragDistance())
      QTimer::singleShot(0, text, [text, letter = doubleClickLetter] { leaveChineseWord(text, letter); });
    forgotten.stop();
  } else if (event->type() == QEvent::MouseMove && forgotten.running()) {
    const QPointF moved = static_cast<QMouseEvent*>(event)->scenePosition() - pressed;
    if (moved.manhattanLength() > hints->startDragDistance()) handOver();
  }
  return false;
}
