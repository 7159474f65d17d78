/*
 * Presses real keys in a RetainedTabView to check that a tab's page is built when first shown,
 * then hidden and kept instead of rebuilt. QML reads tab and key from the Shell and calls page()
 * for a new state, so the size of pages tells what has been built. The Shell's properties are
 * plain members, so each change needs a changed() emitted by hand before the bindings see it.
 */
#include <QQmlContext>
#include <QQuickView>
#include <QtTest>

#include "core/navigation/screen_view.h"
#include "support/test_app.h"

static const StateProvider<int> news;

class TabState : public ScreenState {
  Q_OBJECT
  Q_PROPERTY(int index MEMBER index CONSTANT)

 public:
  TabState(int i, QObject* parent) : ScreenState(parent), index(i) {
    connect(this, &ScreenState::changed, this, [this] { heard = watch(news); });
    // The value is ignored here, so heard stays 0 until this state is told of a change.
    watch(news);
  }
  const int index;
  int heard = 0;
};

class Shell : public QObject {
  Q_OBJECT
  Q_PROPERTY(int tab MEMBER tab NOTIFY changed)
  Q_PROPERTY(int key MEMBER key NOTIFY changed)

 public:
  // Appends in order of building, not of tabs: tab 1 becomes pages[0], tab 2 pages[1], and the
  // rebuilt tab 1 pages[2].
  Q_INVOKABLE ScreenState* page(int index) { return pages.emplace_back(new TabState(index, this)); }
  int tab = 1, key = 0;
  std::vector<TabState*> pages;

 signals:
  void changed();
};

static void type(QWindow& window, const char* text) {
  for (; *text; ++text) QTest::keyClick(&window, *text);
}

class TabsTest : public QObject {
  Q_OBJECT

 private slots:
  void pagesAreBuiltWhenShownAndKept() {
    const Warnings warnings;
    TestApp app;
    // Declared before the window so that it outlives the bindings that read it.
    Shell shell;
    QQuickView window;
    window.engine()->addImportPath("qrc:/");
    QQmlComponent tab(window.engine(), window.engine());
    tab.setObjectName("Tab");
    tab.setData(
        "import QtQuick\nimport Tandri\nFocusScope { property var screen; width: 100; height: 100\n"
        "TextInput { objectName: 'field' + screen.index; focus: true } }",
        {});
    window.engine()->rootContext()->setContextProperty("shell", &shell);
    QQmlComponent view(window.engine());
    view.setData(
        "import Tandri\nRetainedTabView { focus: true; index: shell.tab; key: shell.key; count: 3; "
        "page: i => shell.page(i) }",
        {});
    auto* root = qobject_cast<QQuickItem*>(view.create());
    window.setContent({}, &view, root);
    window.show();
    QVERIFY(QTest::qWaitForWindowActive(&window));

    QCOMPARE(shell.pages.size(), 1u);
    QCOMPARE(shell.pages[0]->index, 1);
    type(window, "ab");
    auto* first = window.activeFocusItem();
    QCOMPARE(first->property("text"), "ab");
    shell.pages[0]->snackBars()->show("short");

    shell.tab = 2;
    emit shell.changed();
    QCOMPARE(shell.pages.size(), 2u);
    QVERIFY(!shell.pages[0]->snackBars()->shown());
    QVERIFY(!first->isVisible());
    news.set(7);
    // Waiting for the shown page first gives the hidden one time to hear of 7 too, so the 0 below
    // is no matter of being early.
    QTRY_COMPARE(shell.pages[1]->heard, 7);
    QCOMPARE(shell.pages[0]->heard, 0);  // nobody sees it
    type(window, "c");
    QCOMPARE(window.activeFocusItem()->objectName(), "field2");
    QCOMPARE(first->property("text"), "ab");

    shell.tab = 1;
    emit shell.changed();
    QCOMPARE(shell.pages.size(), 2u);
    QCOMPARE(window.activeFocusItem(), first);
    QTRY_COMPARE(shell.pages[0]->heard, 7);

    // The tab stays 1, but another key asks for a new page in place of the kept one.
    shell.key = 1;
    emit shell.changed();
    QCOMPARE(shell.pages.size(), 3u);
    QCOMPARE(shell.pages[2]->index, 1);
    QCOMPARE(Warnings::all(), QStringList());
  }
};

QTEST_MAIN(TabsTest)
#include "tabs_test.moc"
