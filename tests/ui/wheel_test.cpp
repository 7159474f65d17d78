#include <QtTest>

#include "support/test_window.h"

class WheelTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

 private slots:
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void eachNotchIsAsFarHoweverQuicklyTheyFollow() {
    TestWindow w("TandriPage { property var screen; Item { implicitHeight: 90000 } }");
    const auto* const page = w.page->property("columnView").value<QQuickItem*>();
    const auto turn = [&](int notches) {
      const int from = page->property("contentY").toInt();
      for (int i = 0; i < notches; ++i) {
        const QPointF at(400, 300);
        QWheelEvent event(at, at, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&w.view, &event);
        QTest::qWait(10);
      }
      return page->property("contentY").toInt() - from;
    };
    const int notch = turn(1);
    QVERIFY(notch > 0);
    QCOMPARE(turn(6), 6 * notch);
  }
};

QTEST_MAIN(WheelTest)
#include "wheel_test.moc"
