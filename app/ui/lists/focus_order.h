#pragma once
#include <QPointer>
#include <QQuickItem>

// Tab goes through a list from top to bottom. Without this it goes in the order in which rows were made,
// which is another one as soon as the list has been scrolled.
class FocusOrder : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* rows READ rows WRITE setRows NOTIFY changed)

 public:
  QQuickItem* rows() const { return parent; }
  void setRows(QQuickItem* item);  // the parent of the rows

 signals:
  void changed();

 private:
  void sort();

  QPointer<QQuickItem> parent;
  bool waiting = false;
};
