#include "ui/window/text_presses.h"

#include <QtGui/private/qevent_p.h>
#include <QtGui/private/qeventpoint_p.h>
#include <QGuiApplication>
#include <QPointingDevice>
#include <QStyleHints>
#include <QTimer>

#include "ui/fields/chinese_word.h"
#include "ui/fields/text_entry.h"

// Qt's texts keep a press back until the mouse has gone sideways, forget it after 0.8 seconds, and take it
// for a third click where a word was once double clicked. But they do so only as long as a button is said to
// be held. For a finger, which may be about to scroll, that is right.
bool TextPresses::press(QQuickItem& text, QSinglePointEvent& event) {
  place = event.scenePosition();
  pulls = event.pointingDevice()->type() == QInputDevice::DeviceType::TouchScreen;
  text.setKeepMouseGrab(false);
  if (!event.buttons() || pulls) return false;
  QMutableSinglePointEvent now(event.type(), event.pointingDevice(), event.point(0), event.button(),
                               Qt::NoButton, event.modifiers(), Qt::MouseEventNotSynthesized);
  now.setTimestamp(event.timestamp());
  QCoreApplication::sendEvent(&text, &now);
  text.setKeepMouseGrab(true);  // else the page takes a mouse that is pulled steeply
  event.setAccepted(now.isAccepted());
  const bool selects = !text.property("selectedText").toString().isEmpty();
  clicks = selects && !(event.modifiers() & Qt::ShiftModifier) ? 3 : 1;
  return true;
}

// What is typed over a line that was chosen with its break would join the next one.
static void leaveLineBreak(QQuickItem* text) {
  const int start = text->property("selectionStart").toInt(),
            end = text->property("selectionEnd").toInt() - 1;
  QString last;
  QMetaObject::invokeMethod(text, "getText", Q_RETURN_ARG(QString, last), Q_ARG(int, end),
                            Q_ARG(int, end + 1));
  if (start <= end && last == "\n")
    QMetaObject::invokeMethod(text, "select", Q_ARG(int, start), Q_ARG(int, end));
}

bool TextPresses::slips(const QSinglePointEvent& event) const {
  const QPointF moved = event.scenePosition() - place;
  return moved.manhattanLength() < QGuiApplication::styleHints()->startDragDistance();
}

// Before, the text would select all of it again with the next move.
void TextPresses::release(QQuickItem& text, const QSinglePointEvent& event) {
  const int last = std::exchange(clicks, 0);
  if (last == 3 && text.inherits("QQuickTextArea"))
    QTimer::singleShot(0, &text, [&text] { leaveLineBreak(&text); });
  else if (last == 2 && slips(event))
    QTimer::singleShot(0, &text, [&text, letter = letter] { leaveChineseWord(&text, letter); });
}

bool TextPresses::eventFilter(QObject* receiver, QEvent* event) {
  const auto type = event->type();
  if (type < QEvent::MouseButtonPress || type > QEvent::MouseMove) return false;
  if (!receiver->inherits("QQuickTextArea") && !receiver->inherits("QQuickTextField")) return false;
  auto& text = *static_cast<QQuickItem*>(receiver);
  auto& mouse = *static_cast<QSinglePointEvent*>(event);
  if (type != QEvent::MouseButtonRelease)
    QMutableEventPoint::setPosition(mouse.point(0), TextEntry::lettersAt(&text, mouse.position()));
  switch (type) {
    case QEvent::MouseButtonPress:
      return press(text, mouse);
    case QEvent::MouseButtonDblClick: {
      clicks = 2;
      const qreal cursor = text.property("cursorRectangle").toRectF().x();
      letter = text.property("cursorPosition").toInt() - (mouse.position().x() < cursor ? 1 : 0);
      return false;
    }
    case QEvent::MouseMove:  // a click that slips selects no letter
      pulls = pulls || !slips(mouse);
      return !pulls;
    default:
      release(text, mouse);
      return false;
  }
}
