// Lines and edges fall on whole pixels of the screen, wherever an item stands, at a scale factor that makes
// it hard.
#include "ui/looks/crisp_item.h"

#include <QPainter>
#include <QQuickWindow>
#include <QtTest>

class Frame : public CrispItem {
 public:
  using CrispItem::CrispItem;
  qreal rounding = 0;
  int painted = 0;

 protected:
  void paint(QPainter& painter, const QRectF& area) override {
    ++painted;
    painter.fillRect(area, Qt::black);
    const qreal line = lineWidth(1);
    painter.fillRect(area.adjusted(line, line, -line, -line), Qt::white);
  }
  qreal rim() const override { return rounding; }
};

// The colours that follow each other through the middle of the picture, without the red around the item.
static QString line(const QImage& picture, qreal at, bool down) {
  QString runs;
  QColor last = Qt::red;
  int length = 0;
  for (int i = 0; i < (down ? picture.height() : picture.width()); ++i) {
    const QColor colour = down ? picture.pixelColor(int(at), i) : picture.pixelColor(i, int(at));
    if (colour != last && last != Qt::red) runs += QString("%1 %2, ").arg(last.name()).arg(length);
    length = colour == last ? length + 1 : 1;
    last = colour;
  }
  return runs;
}

class CrispItemTest : public QObject {
  Q_OBJECT

 private slots:
  void sharpEverywhere_data() {
    QTest::addColumn<qreal>("rim");
    QTest::newRow("one picture") << 0.;
    QTest::newRow("stretched inside") << 8.;
  }
  void sharpEverywhere() {
    QFETCH(const qreal, rim);
    QQuickWindow window;
    window.setColor(Qt::red);
    window.resize(200, 100);
    QQuickItem page(window.contentItem());
    page.setPosition({30, 30});
    Frame frame(&page);
    frame.rounding = rim;
    frame.setSize({9, 9});  // of fewer parts
    window.show();
    QVERIFY(QTest::qWaitForWindowExposed(&window));
    window.grabWindow();
    frame.setSize({101.3, 41});
    frame.painted = 0;

    for (qreal place = 30; place < 34; place += 0.31) {  // first it only grows
      page.setPosition({place, place});                  // the item itself does not move: a page scrolls
      const QImage picture = window.grabWindow();
      QCOMPARE(picture.width(), 250);
      QCOMPARE(line(picture, (place + 50) * 1.25, true), "#000000 1, #ffffff 49, #000000 1, ");
      QCOMPARE(line(picture, (place + 20) * 1.25, false), "#000000 1, #ffffff 125, #000000 1, ");
    }
    QCOMPARE(frame.painted, 1);
    emit frame.changed();
    window.grabWindow();
    QCOMPARE(frame.painted, 2);
    frame.setSize({9, 9});
    window.grabWindow();
  }
};

int main(int argc, char** argv) {
  qputenv("QT_SCALE_FACTOR", "1.25");
  QGuiApplication application(argc, argv);
  CrispItemTest test;
  return QTest::qExec(&test, argc, argv);
}
#include "crisp_item_test.moc"
