#pragma once
#include <QQuickItem>

// Makes a screen reader say an item's accessible name at once, though the focus is elsewhere. The item's
// role is Accessible.Notification. One that is hidden and shown again is said without asking.
class Announcer : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  Q_INVOKABLE static void say(QQuickItem* item);
};
