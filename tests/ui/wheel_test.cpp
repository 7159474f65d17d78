/*
 * Sends wheel notches to a shown page and reads from contentY how far it scrolled, once over a
 * long page and once over a text field that has reached its end.
 */
#include <QtTest>

#include "support/test_window.h"

class WheelTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

  // How far the page moves.
  static int turn(TestWindow& w, int notches, QPointF at = {400, 300}) {
    const auto* const page = w.page->property("columnView").value<QQuickItem*>();
    const int from = page->property("contentY").toInt();
    for (int i = 0; i < notches; ++i) {
      // An angle of -120 is one notch downwards.
      QWheelEvent event(at, at, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
      QCoreApplication::sendEvent(&w.view, &event);
      QTest::qWait(10);
    }
    return page->property("contentY").toInt() - from;
  }

 private slots:
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void eachNotchIsAsFarHoweverQuicklyTheyFollow() {
    TestWindow w("TandriPage { property var screen; Item { implicitHeight: 90000 } }");
    const int notch = turn(w, 1);
    QVERIFY(notch > 0);
    // The notches come 10 ms apart, so a scroll still under way must neither swallow nor add to
    // the next.
    QCOMPARE(turn(w, 6), 6 * notch);
  }

  void atTheEndOfALongTextThePageGoesOn() {
    TestWindow w(R"(TandriPage {
      property var screen
      TandriTextField { maxLines: 3; text: 'a\n'.repeat(9) }
      Item { implicitHeight: 9000 }
    })");
    // The text area's grandparent is the item that scrolls.
    auto* const text = TestWindow::find(w.page, [](auto* item) { return item->inherits("QQuickTextArea"); })
                           ->parentItem()
                           ->parentItem();
    const qreal end = text->property("contentHeight").toReal() - text->height();
    for (const qreal glides : {end - 0.3, end}) text->setProperty("contentY", glides);
    // The point lies inside the field, so the notch reaches the field first.
    QVERIFY(turn(w, 1, text->mapToScene({9, 9})) > 0);
  }
};

QTEST_MAIN(WheelTest)
#include "wheel_test.moc"
