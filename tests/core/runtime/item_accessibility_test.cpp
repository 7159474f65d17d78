#include <QAccessible>
#include <QQuickItem>
#include <QQuickView>
#include <QSignalSpy>
#include <QtTest>

#include "support/test_app.h"

class ItemAccessibilityTest : public QObject {
  Q_OBJECT

 private slots:
  void pressClicksUnlessDisabled() {
    TestApp app;
    startScreenReader();
    QQuickView view;
    view.engine()->addImportPath("qrc:/");
    view.setInitialProperties({{"text", "保存"}});
    view.setSource(QUrl("qrc:/Tandri/app/ui/TandriFilledButton.qml"));
    auto* button = view.rootObject();
    auto* heard = QAccessible::queryAccessibleInterface(button);
    QCOMPARE(heard->text(QAccessible::Name), "保存");
    QVERIFY(!heard->state().disabled);

    QSignalSpy clicks(button, SIGNAL(clicked()));
    heard->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    QCOMPARE(clicks.count(), 1);

    button->setEnabled(false);
    QVERIFY(heard->state().disabled);
    heard->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    QCOMPARE(clicks.count(), 1);
  }
};

QTEST_MAIN(ItemAccessibilityTest)
#include "item_accessibility_test.moc"
