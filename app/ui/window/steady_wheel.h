#pragma once
#include <QQuickItem>

// In the window: one notch of the wheel moves a page that rests by the same distance each time. Qt 6.4 goes
// on with the speed of the notches before it, however long ago they were, and leaps by two screens.
class SteadyWheel : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  bool eventFilter(QObject* window, QEvent* event) override;
};
