#include "ui/window/settled_layouts.h"

#include <QtQuick/private/qquickwindow_p.h>

SettledLayouts::SettledLayouts(QQuickItem* parent) : QQuickItem(parent) { qApp->installEventFilter(this); }

bool SettledLayouts::eventFilter(QObject* object, QEvent* event) {
  if (event->type() == QEvent::DeferredDelete && window() && qobject_cast<QQuickItem*>(object))
    QQuickWindowPrivate::get(window())->polishItems();
  return false;
}
