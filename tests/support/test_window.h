#pragma once
#include <qtesttouch.h>
#include <QQuickView>

#include "support/test_app.h"

class TestPageState : public ScreenState {
  Q_OBJECT
};

// The program's window with one page above the first, whose view is written in QML. Animations take no time.
class TestWindow {
 public:
  explicit TestWindow(const QByteArray& page, QSize size = {800, 600});

  TestApp app;
  QQuickView view;
  TestPageState* state;
  QQuickItem* page;

  size_t routes() const { return app.navigator.routes().size(); }
  QQuickItem* button(const QString& text) const;  // none when nothing visible says so
  void click(const QString& text);
  void clickAt(QPoint place);
  void doubleClick(const QString& text);
  void doubleClickAt(QPoint place);
  void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {});
  void compose(const QString& word);     // by an input method, which gives it to a field that is left
  QTest::QTouchEventSequence touch();    // what each finger does next: touch().press(0, place)
  void swipe(QPoint start, QPoint way);  // with one, which rests before it is lifted
  void back() { press(Qt::Key_Left, Qt::AltModifier); }

  static QQuickItem* find(QQuickItem* item, const std::function<bool(QQuickItem*)>& test);

 private:
  QPoint placeOf(const QString& text) const;
};
