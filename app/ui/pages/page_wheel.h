#pragma once
#include <QQuickItem>

// The wheel of the mouse over a ScrollView: each notch moves it by as much, however quickly they follow. By
// itself Qt 6.4 leaps by three screens then, and Qt 6.8 forgets half of them. What moves nothing here is left
// to the page around, and a touchpad to Qt.
class PageWheel : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* view READ view WRITE setView)
  Q_PROPERTY(QQuickItem* page READ page WRITE setPage)  // the Flickable in it

 public:
  QQuickItem* view() const { return scrollView; }
  void setView(QQuickItem* item);
  QQuickItem* page() const { return flickable; }
  void setPage(QQuickItem* item);

 signals:
  void turned(double notches);  // downwards

 protected:
  bool eventFilter(QObject* item, QEvent* event) override;

 private:
  bool canMove(bool down) const;

  QPointer<QQuickItem> scrollView, flickable;
};
