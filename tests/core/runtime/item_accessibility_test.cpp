/*
 * Loads one QML control at a time into a shared view and checks what Qt's accessibility interfaces
 * tell a screen reader about it. The screen reader is started once, before the tests. Each open()
 * replaces the root object, so an interface taken from an earlier control must not be used
 * afterwards.
 */
#include <QAccessible>
#include <QQuickItem>
#include <QQuickView>
#include <QSignalSpy>
#include <QtTest>

#include "support/test_app.h"

class ItemAccessibilityTest : public QObject {
  Q_OBJECT

 private slots:
  void initTestCase() { startScreenReader(); }

  void pressClicksUnlessDisabled() {
    auto* heard = open("buttons/TandriFilledButton", {{"text", "保存"}});
    QCOMPARE(heard->text(QAccessible::Name), "保存");
    QVERIFY(!heard->state().disabled);

    // The root's clicked() is declared in QML and known here only by name, hence the string form.
    QSignalSpy clicks(view.rootObject(), SIGNAL(clicked()));
    heard->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    QCOMPARE(clicks.count(), 1);

    view.rootObject()->setEnabled(false);
    QVERIFY(heard->state().disabled);
    // The action can still be asked for, but a disabled button must not click, so the count stays
    // at 1.
    heard->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    QCOMPARE(clicks.count(), 1);
  }

  void rolesAndStates() {
    auto* heard = open("choices/TandriCheckboxListTile", {{"value", true}});
    QCOMPARE(heard->role(), QAccessible::CheckBox);
    QVERIFY(heard->state().checked && !heard->state().checkStateMixed);
    // The value is still true, yet a mixed box must not be announced as checked as well.
    view.rootObject()->setProperty("indeterminate", true);
    QVERIFY(heard->state().checkStateMixed && !heard->state().checked);

    heard = open("buttons/TapArea", {{"unfolded", false}});
    QVERIFY(heard->state().expandable && heard->state().collapsed);
    view.rootObject()->setProperty("unfolded", true);
    QVERIFY(heard->state().expanded && !heard->state().collapsed);

    heard = open("pages/TandriProgress", {{"value", 0.25}});
    QCOMPARE(heard->valueInterface()->currentValue().toDouble(), 0.25);
  }

  void passwordsAreNotReadOut() {
    open("fields/TandriTextField", {{"text", "hush"}, {"label", "密码"}, {"masked", true}});
    // The text lives in the field's inner input, so that item is asked, not the root.
    auto* heard =
        QAccessible::queryAccessibleInterface(view.rootObject()->property("input").value<QObject*>());
    QVERIFY(heard->state().passwordEdit);
    QCOMPARE(heard->text(QAccessible::Name), "密码");
    // The length may be heard, 4 for "hush", but not the letters. A reader can get at them by the
    // value or by the text interface, so both are checked.
    QCOMPARE(heard->text(QAccessible::Value).size(), 4);
    QVERIFY(heard->text(QAccessible::Value) != "hush" && heard->textInterface()->text(0, 4) != "hush");
    view.rootObject()->setProperty("masked", false);
    QCOMPARE(heard->text(QAccessible::Value), "hush");
  }

  void linesAreReadOut() {
    open("fields/TandriTextField", {{"text", "one line"}});
    auto* heard =
        QAccessible::queryAccessibleInterface(view.rootObject()->property("input").value<QObject*>());
    int start = -1, end = -1;
    // The whole text counts as one run, so asking at offset 4 gives its bounds, 0 and 8.
    heard->textInterface()->attributes(4, &start, &end);
    QVERIFY(start == 0 && end == 8);

    const auto at = [&](int offset, QAccessible::TextBoundaryType unit) {
      return heard->textInterface()->textAtOffset(offset, unit, &start, &end);
    };
    QCOMPARE(at(1, QAccessible::WordBoundary), "one");
    // Offset 8 is just past the last letter: it still belongs to the word "line", but there is no
    // character at it.
    QCOMPARE(at(8, QAccessible::WordBoundary), "line");
    QCOMPARE(at(8, QAccessible::CharBoundary), "");
    view.rootObject()->setProperty("text", " ?");
    QCOMPARE(at(0, QAccessible::WordBoundary), " ?");
  }

 private:
  QAccessibleInterface* open(const QString& type, const QVariantMap& properties) {
    view.engine()->addImportPath("qrc:/");
    // Must come before setSource(), which creates the root with these properties.
    view.setInitialProperties(properties);
    view.setSource(QUrl("qrc:/Tandri/app/ui/" + type + ".qml"));
    return QAccessible::queryAccessibleInterface(view.rootObject());
  }

  // Declared before the view, so it is built first and destroyed last.
  TestApp app;
  QQuickView view;
};

QTEST_MAIN(ItemAccessibilityTest)
#include "item_accessibility_test.moc"
