#include <QtTest>

#include "support/test_window.h"

class WheelTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

 private slots:
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void oneNotchIsAsFarAfterAQuickTurn() {
    TestWindow w(R"(
      TandriPage {
        property var screen
        SteadyWheel {}
        Item { implicitHeight: 90000 }
      })");
    const auto* const page = w.page->property("columnView").value<QQuickItem*>();
    ulong time = 0;
    const auto turn = [&](int notches) {
      const int from = page->property("contentY").toInt();
      time += 2000;
      for (int i = 0; i < notches; ++i) {
        const QPointF at(400, 300);
        QWheelEvent event(at, at, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        event.setTimestamp(time += 20);
        QCoreApplication::sendEvent(&w.view, &event);
      }
      [&] { QTRY_VERIFY(!page->property("moving").toBool()); }();
      return page->property("contentY").toInt() - from;
    };
    const int notch = turn(1);
    QVERIFY(notch > 0 && turn(6) > 6 * notch);
    QCOMPARE(turn(1), notch);
  }
};

QTEST_MAIN(WheelTest)
#include "wheel_test.moc"
