/*
 * Shows messages through SnackBars in a real window whose QML card is given the same object, then
 * checks what is seen, spoken and clicked. All tests share that window and those bars, so a test
 * must leave no message behind for the next. Spoken alerts are gathered in a global list, as Qt
 * takes a plain function for its handler. Animations last no time except where a test is about the
 * time they take.
 */
#include <QAccessible>
#include <QQuickItem>
#include <QQuickView>
#include <QtTest>

#include "core/navigation/snack_bars.h"
#include "core/theme/kindova_theme.h"
#include "support/test_app.h"

static QStringList said;

static void hear(QAccessibleEvent* event) {
  if (event->type() == QAccessible::Alert) said += event->accessibleInterface()->text(QAccessible::Name);
}

class SnackBarTest : public QObject {
  Q_OBJECT

 private slots:
  void initTestCase() {
    KindovaTheme::instance().duration = 0;
    startScreenReader();
    QAccessible::installUpdateHandler(hear);
    view.engine()->addImportPath("qrc:/");
    view.setInitialProperties({{"bars", QVariant::fromValue(&bars)}});
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.resize(400, 120);
    view.setSource(QUrl("qrc:/Tandri/app/ui/pages/TandriSnackBar.qml"));
    view.show();
    QVERIFY(QTest::qWaitForWindowExposed(&view));
  }

  void showsSaysAndRuns() {
    auto* card = view.rootObject()->childItems().last();
    QVERIFY(!card->isEnabled());
    bool undone = false;
    bars.showWithPill("已保存", "撤销", [&] { undone = true; });
    QVERIFY(card->isEnabled());
    QTRY_COMPARE(said, QStringList("已保存"));

    QTest::mouseClick(&view, Qt::LeftButton, {}, card->mapToScene({card->width() - 40, 32}).toPoint());
    QVERIFY(undone);
    QVERIFY(!card->isEnabled());
  }

  void aClickThatComesTooLateMeansNothingBelow() {
    // Tells whether an item took the press, by asking for the mouse grabber before the button is
    // let go.
    const auto taken = [this] {
      QTest::mousePress(&view, Qt::LeftButton, {}, {100, 40});
      const bool grabbed = view.mouseGrabberItem();
      QTest::mouseRelease(&view, Qt::LeftButton, {}, {100, 40});
      return grabbed;
    };
    KindovaTheme::instance().duration = 50;
    bars.showWithPill("已保存", "撤销", {});
    bars.hide();
    // While the bar fades for 50 ms it still catches clicks; afterwards they pass through.
    QVERIFY(taken());
    QTRY_VERIFY(!taken());
    KindovaTheme::instance().duration = 0;
  }

  // What was offered before must not cover the next page, nor keep a newer message from being seen.
  void anOfferGoesWhenTheUserGoesOn() {
    bars.showWithAction("已保存", "查看", [] {});
    auto* card = view.rootObject()->childItems().last();
    QTest::mouseClick(&view, Qt::LeftButton, {}, card->mapToScene({card->width() - 20, 26}).toPoint());
    QVERIFY(!bars.shown());

    bars.showWithAction("已保存", "查看", [] {});
    // A message with an action to run gives way at once instead of making the new one wait.
    bars.show("已复制");
    QCOMPARE(bars.text(), "已复制");
    bars.clear();
    bars.showWithAction("原文件保存在：/tmp", "知道了", {});
    // This message has a button but nothing to run, so it is no offer and stays.
    bars.endOffers();
    QCOMPARE(bars.text(), "原文件保存在：/tmp");
    bars.hide();
  }

  void theSameAgainDoesNotQueueUp() {
    // Four calls leave two messages: a repeat of the one on view or of the one waiting is dropped.
    for (const char* text : {"已保存", "已保存", "已复制", "已复制"}) bars.show(text);
    QCOMPARE(bars.text(), "已保存");
    bars.hide();
    QCOMPARE(bars.text(), "已复制");
    bars.hide();
    QVERIFY(!bars.shown());
  }

  void isPulledAway() {
    bars.showWithAction("已保存", "查看", [] {});
    QTest::qWait(20);
    QTest::mousePress(&view, Qt::LeftButton, {}, {100, 20});
    for (int y = 20; y <= 80; y += 10) QTest::mouseMove(&view, {100, y});
    QTest::mouseRelease(&view, Qt::LeftButton, {}, {100, 80});
    QVERIFY(!bars.shown());
  }

 private:
  TestApp app;
  SnackBars bars;
  QQuickView view;
};

QTEST_MAIN(SnackBarTest)
#include "snack_bar_test.moc"
