// The window is dragged from phone to desktop width and back, with a half-filled form open.
#include <QtTest>

#include "core/runtime/system_looks.h"
#include "support/test_window.h"
#include "ui/dialogs/message_dialog_state.h"

// The rows before and after the field make the form longer than the window, so the field stays in
// view only if the form scrolls along.
static const char* const page = R"(
AdaptiveScaffold {
    property var screen
    destinations: [{ label: "a", icon: "add" }, { label: "b", icon: "edit" }]

    TandriMasterDetail {
        anchors.fill: parent
        selected: true
        onClose: selected = false
        master: TandriPage {
            title: "list"
            Repeater { model: 40; TandriRow { title: index } }
        }
        detail: TandriPage {
            title: "form"
            Repeater { model: 20; TandriRow { title: index } }
            TandriAdaptiveColumns {
                Layout.fillWidth: true
                primary: TandriTextField { objectName: "field" }
                secondary: TandriTextField {}
            }
            Repeater { model: 20; TandriRow { title: index } }
        }
    }
})";

class WindowWidthTest : public QObject {
  Q_OBJECT

 private slots:
  void nothingIsLostOnTheWay() {
    const Warnings warnings;
    TestWindow w(QByteArray("import QtQuick.Layouts\n") + page, {360, 700});
    const auto find = [&](auto test) { return TestWindow::find(w.view.contentItem(), test); };
    find([](QQuickItem* item) { return item->objectName() == "field"; })->forceActiveFocus();
    w.press(Qt::Key_1);
    w.press(Qt::Key_2);
    // This pointer is compared at each width, so the field has to survive every change of layout
    // as the same item, not as a new one with the same text.
    auto* const field = w.view.activeFocusItem();
    // Composed text is not yet part of `text`: the field holds "12" while "ni" stands in
    // preeditText, and a reset of the input method would lose it.
    QInputMethodEvent composing("ni", {});
    QCoreApplication::sendEvent(field, &composing);

    const auto resize = [&](int width) {
      w.view.resize(width, 700);
      QTest::qWait(1);
      QCOMPARE(w.view.activeFocusItem(), field);
      QCOMPARE(field->property("text"), "12");
      QCOMPARE(field->property("preeditText"), "ni");
      const qreal top = field->mapToScene({}).y();
      // The whole field must lie between 56 and the window's lower edge at 700. The width is
      // printed on failure.
      QVERIFY2(top >= 56 && top + field->height() <= 700, qPrintable(QString::number(width)));
    };
    for (int width = 360; width <= 1600; width += 31) resize(width);
    // The steps differ from those upwards, so nearly all widths are new ones. The last is 379, as
    // the next would be below 360.
    for (int width = 1600; width >= 360; width -= 37) resize(width);

    w.back();  // closes the form first
    // The first back only ends the selection, so the page's route stays and the field is hidden
    // but still exists.
    QCOMPARE(w.routes(), 2u);
    QVERIFY(!field->isVisible());
    w.back();
    QCOMPARE(w.routes(), 1u);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void allOfAWideWindowLiesBehindAQuestion() {
    TestWindow w("Item { property var screen }", {1920, 700});
    const size_t before = w.routes();
    confirm([] { return Question{.title = "?"}; });
    QCOMPARE(w.routes(), before + 1);
    // The click is far left of the middle of 1920, where only a backdrop over the full width can
    // catch it and close the question.
    w.clickAt({10, 300});
    QTRY_COMPARE(w.routes(), before);
  }

  void largerTextsNeedMoreRoom() {
    SystemLooks::instance().setTextFactor(2);
    // SystemLooks is shared by all tests, and a failing QCOMPARE returns early, so a guard puts
    // the factor back.
    const auto normal = qScopeGuard([] { SystemLooks::instance().setTextFactor(1); });
    TestWindow w("TandriAdaptiveColumns { property var screen }", {991, 700});
    QCOMPARE(w.page->property("split"), false);
    // With texts twice as large the columns split from 992 on. The same page must notice this when
    // its window grows by one pixel.
    w.view.resize(992, 700);
    QTRY_COMPARE(w.page->property("split"), true);
  }
};

QTEST_MAIN(WindowWidthTest)
#include "window_width_test.moc"
