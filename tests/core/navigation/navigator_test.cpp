/*
 * Drives the navigation stack the way program code and a user would, with sample screens that can
 * open more of their kind. `SampleState` holds the state and `sampleView` is the QML shown for it
 * inside the app's real root, which `StackWindow` loads. Tests reach a screen by its place in the
 * stack through `state`, and name the focus by place and object, so "1field" is the field of the
 * second route. The theme's shared duration decides whether animations run: `init` sets it to 0,
 * and tests that need them raise it.
 */
#include <QtGui/private/qguiapplication_p.h>
#include <QtGui/qpa/qplatformaccessibility.h>
#include <QtGui/qpa/qplatformintegration.h>
#include <QAccessible>
#include <QQuickView>
#include <QRandomGenerator>
#include <QtTest>

#include "core/theme/kindova_theme.h"
#include "support/test_app.h"

// Opens further routes and goes on when they close. Its view is `sampleView`.
class SampleState : public ScreenState {
  Q_OBJECT
  Q_PROPERTY(QString text MEMBER text NOTIFY changed)
  Q_PROPERTY(bool guarded MEMBER guarded NOTIFY changed)

 public:
  // The count of living states lets `cleanup` notice one that is never released.
  SampleState() { ++alive; }
  ~SampleState() override { --alive; }

  // Opens another sample and is suspended until that one closes. The rest runs later from the
  // event loop, so tests wait for `answer` instead of reading it at once.
  Q_INVOKABLE Job<> open(int kind) {
    auto& navigator = Navigator::instance();
    auto next = std::make_unique<SampleState>();
    answer = co_await (kind == Route::Dialog  ? navigator.showDialog(std::move(next))
                       : kind == Route::Sheet ? navigator.showSheet(std::move(next))
                                              : navigator.push(std::move(next)));
    // The star makes it visible in the view that this screen has gone on.
    text += "*";
    emit changed();
    // Passes "all" down the stack: each opener closes with it in turn, so a chain of routes opened
    // from one another folds up.
    if (answer == "all") close(answer);
  }

  inline static int alive = 0;
  QString text = "sample";
  bool guarded = false;
  // `answer` is the result of the route opened from here, `asked` the result that came with a
  // request to go back while guarded.
  QVariant answer, asked;

 public slots:
  void backRequested(const QVariant& result) { asked = result; }
};

// Tests click by coordinates, so the layout is part of them: first covers y 0 to 50, field 60 to
// 110, last 120 to 170, sheet 180 to 230 and menu 240 to 290, with the slider to their right from
// x 150. The slider takes focus by click only and is missing from the Tab chain. The back handler
// sits in a disabled item and has to work there too.
static const char* const sampleView = R"(
import QtQuick
import QtQuick.Templates as T
import Tandri

FocusScope {
    id: root
    required property var screen
    TapArea { objectName: "first"; width: 100; height: 50; text: screen.text; focus: true; onClicked: screen.open(0) }
    T.TextField { objectName: "field"; y: 60; width: 100; height: 50 }
    TapArea { objectName: "last"; y: 120; width: 100; height: 50; onClicked: screen.close("last") }
    TapArea { objectName: "sheet"; y: 180; width: 100; height: 50; onClicked: Navigator.openSheet(part, root, { caption: "hello" }) }
    TapArea { objectName: "menu"; y: 240; width: 100; height: 50; onClicked: menu.open() }
    T.Slider { objectName: "slider"; x: 150; width: 100; height: 50; focusPolicy: Qt.ClickFocus }
    Component {
        id: part
        TapArea { property string caption; text: caption + root.screen.text; onClicked: ScreenView.route.close(text) }
    }
    T.Popup {
        id: menu
        focus: true
        closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
        contentItem: TapArea { implicitWidth: 50; implicitHeight: 50; onClicked: menu.close() }
    }
    PageMessages { anchors.bottom: parent.bottom }
    Item {
        enabled: false
        BackHandler { enabled: screen.guarded; onBackRequested: result => screen.backRequested(result) }
    }
}
)";

// Tests create it after `TestApp`, so it is destroyed before the app.
struct StackWindow : QQuickView {
  StackWindow() {
    engine()->addImportPath("qrc:/");
    // Belongs to the engine and is ready before the root is loaded.
    auto* component = new QQmlComponent(engine(), engine());
    component->setObjectName("Sample");
    component->setData(sampleView, QUrl("qrc:/Sample"));
    setResizeMode(SizeRootObjectToView);
    setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
    resize(400, 600);
    show();
    // Keys and focus only reach an active window.
    QVERIFY(QTest::qWaitForWindowActive(this));
  }

  // Gives "none" when the focus is in no route of the stack, as while a menu is open. The place is
  // checked first, so the focused item is only asked for its name when it belongs to a route.
  QString focused() const {
    auto* route = Navigator::routeOf(activeFocusItem());
    const auto& routes = Navigator::instance().routes();
    const auto place = std::ranges::find(routes, route);
    return place == routes.end() ? "none"
                                 : QString::number(place - routes.begin()) + activeFocusItem()->objectName();
  }
  void click(QPoint point, Qt::MouseButton button = Qt::LeftButton) {
    QTest::mouseClick(this, button, {}, point);
  }
};

// Collects the message texts on display. A message is recognised as a rectangle with a `pill`
// property, and its own children aren't searched; an invisible item rules out everything inside
// it.
static QStringList visibleMessages(QQuickItem* item) {
  if (!item->isVisible()) return {};
  if (item->inherits("QQuickRectangle") && item->property("pill").isValid())
    return {item->property("text").toString()};
  QStringList all;
  for (QQuickItem* child : item->childItems()) all += visibleMessages(child);
  return all;
}

// The texts of all buttons that a screen reader finds.
static QStringList read(QAccessibleInterface* part) {
  // An invisible part hides its children from the reader as well.
  if (part->state().invisible) return {};
  QStringList all;
  if (part->role() == QAccessible::Button) all += part->text(QAccessible::Name);
  for (int i = 0; i < part->childCount(); ++i) all += read(part->child(i));
  return all;
}

// Only for routes that show a `SampleState`. A sheet made from a QML component has none, which is
// why `randomWalks` looks at `screen()` first.
static SampleState& state(size_t place) {
  return static_cast<SampleState&>(*Navigator::instance().routes().at(place)->screen());
}
static size_t depth() { return Navigator::instance().routes().size(); }

class NavigatorTest : public QObject {
  Q_OBJECT

 private slots:
  void init() { KindovaTheme::instance().duration = 0; }
  // Waits, because closed routes release their states only later from the event loop.
  void cleanup() { QTRY_COMPARE(SampleState::alive, 0); }

  void stackAndResultsChangeAtOnce() {
    TestApp app;
    QStringList seen;
    const auto& navigator = app.navigator;
    connect(&navigator, &Navigator::pushed, this, [&](Route* route) { seen += "+" + route->name; });
    connect(&navigator, &Navigator::removed, this, [&](Route* route) { seen += "-" + route->name; });
    connect(&navigator, &Navigator::replaced, this,
            [&](Route* before, Route* now) { seen += before->name + ">" + now->name; });
    for (const char* name : {"/", "a", "b", "c"})
      app.navigator.push(std::make_unique<SampleState>(), {.name = name});
    // A copy, so the places 0 to 3 go on meaning "/", "a", "b" and "c" while the stack changes.
    const auto routes = navigator.routes();
    routes[2]->close();
    app.navigator.replace(routes[1], std::make_unique<SampleState>(), {.name = "d"});
    routes[3]->close();
    // Closing twice must do nothing more: "-c" appears once below. What remains is "/" and "d".
    routes[3]->close();
    routes[0]->close();  // there is always a page
    QCOMPARE(seen, (QStringList{"+/", "+a", "+b", "+c", "-b", "a>d", "-c"}));
    QCOMPARE(depth(), 2u);

    state(1).open(Route::Dialog);
    // The dialog leaves the page under it in view, so that page is not covered, though no longer
    // on top. The first page is covered by the second.
    QVERIFY(routes[0]->covered() && state(1).route()->covered() == false && !state(1).route()->top());
    state(2).open(Route::Sheet);
    state(3).close("chosen");
    QCOMPARE(depth(), 3u);
    QVERIFY(!state(2).answer.isValid());  // goes on from the event loop
    QTRY_COMPARE(state(2).answer, "chosen");
  }

  void aPageThatFollowsAnotherHidesWhatLiesBelow() {
    const TestApp app;
    auto& navigator = Navigator::instance();
    navigator.push(std::make_unique<SampleState>());
    for (const bool follows : {false, true}) {
      navigator.push(std::make_unique<SampleState>(), {.follows = follows});
      // Only a page pushed with `follows` hides the one below at once; there is no window here
      // whose animation could do it.
      QCOMPARE(navigator.routes()[0]->hidden(), follows);
      navigator.routes()[1]->close();
    }
  }

  void onlyTheUserIsAskedBeforeLeaving() {
    TestApp app;
    StackWindow window;
    app.navigator.push(std::make_unique<SampleState>());
    app.navigator.push(std::make_unique<SampleState>());
    SampleState& guarded = state(1);
    guarded.guarded = true;
    // The member was set directly, so the view's binding needs the signal to learn of it.
    emit guarded.changed();
    // Going back asks the guard and leaves the route open, whereas `close` below goes through
    // unasked.
    guarded.route()->back("kept");
    QCOMPARE(guarded.asked, "kept");
    QCOMPARE(depth(), 2u);
    guarded.close();
    QCOMPARE(depth(), 1u);
    // The last page stays, even when asked to go back.
    app.navigator.back();
    QCOMPARE(depth(), 1u);
  }

  void theUsersWaysBack() {
    TestApp app;
    StackWindow window;
    app.navigator.push(std::make_unique<SampleState>());
    // Tells whether the action led back to the first page, then closes whatever is left so that
    // the next case starts from one page again.
    const auto leaves = [&](const std::function<void()>& action) {
      action();
      const bool left = depth() == 1;
      while (depth() > 1) app.navigator.routes().back()->close();
      return left;
    };
    const auto open = [&](Route::Kind kind, bool dismissible = true) {
      auto next = std::make_unique<SampleState>();
      if (kind == Route::Page)
        app.navigator.push(std::move(next));
      else
        app.navigator.showDialog(std::move(next), {.dismissible = dismissible});
    };
    for (const auto kind : {Route::Page, Route::Dialog}) {
      open(kind);
      QVERIFY(leaves([&] { QTest::keyClick(&window, Qt::Key_Escape); }));
      open(kind);
      QVERIFY(leaves([&] { QTest::keyClick(&window, Qt::Key_Left, Qt::AltModifier); }));
      open(kind);
      QVERIFY(leaves([&] { window.click({50, 20}, Qt::BackButton); }));
    }
    open(Route::Page);
    QVERIFY(leaves([&] {
      QTest::mousePress(&window, Qt::BackButton, {}, {50, 20});
      // Puts a second between press and release, which must still count as going back.
      QTest::lastMouseTimestamp += 1000;  // by a slow hand
      QTest::mouseRelease(&window, Qt::BackButton, {}, {50, 20});
    }));
    open(Route::Page);
    open(Route::Page);
    // Both presses of a double click count: two pages are open and both have to go.
    QVERIFY(leaves([&] { QTest::mouseDClick(&window, Qt::BackButton, {}, {50, 20}); }));
    open(Route::Page);
    // The first press closes the page, which brings up a dialog under the second press. Without
    // the single shot, each route that `leaves` closes while tidying up would open another dialog
    // and its loop would not end.
    connect(
        &app.navigator, &Navigator::removed, &window, [&] { open(Route::Dialog); }, Qt::SingleShotConnection);
    QVERIFY(
        !leaves([&] { QTest::mouseDClick(&window, Qt::BackButton, {}, {50, 20}); }));  // nobody has read it
    open(Route::Dialog);
    QVERIFY(leaves([&] { window.click({300, 500}); }));
    // With animations this long, the next dialog is still coming in when it is clicked.
    KindovaTheme::instance().duration = 5000;
    open(Route::Dialog);  // which the last click has opened: one more closes nothing that nobody has read
    QVERIFY(!leaves([&] { window.click({300, 500}); }));
    open(Route::Dialog);
    // Twenty pixels away from the last click this is a new one, not a repetition, and may close
    // the dialog.
    QVERIFY(leaves([&] { window.click({300, 520}); }));
    open(Route::Page);
    window.click({50, 80});
    QTest::mousePress(&window, Qt::LeftButton, {}, {50, 80});  // also one more, where nothing has come up
    // An item holding the mouse shows that the press got through.
    QVERIFY(window.mouseGrabberItem());
    QTest::mouseRelease(&window, Qt::LeftButton, {}, {50, 80});
    QVERIFY(leaves([&] { QTest::keyClick(&window, Qt::Key_Left, Qt::AltModifier); }));
    KindovaTheme::instance().duration = 0;
    for (const auto kind : {Route::Page, Route::Dialog}) {
      open(Route::Page);
      open(kind);  // its button lies above one of the page: one more click on it does not press that
      KindovaTheme::instance().duration = 5000;
      // The point lies on the button "last". The first click closes the upper route, and the
      // second falls where the page below has the same button. Had it been pressed, only one page
      // would be left.
      QVERIFY(!leaves([&] { window.click({50, 155}), window.click({50, 155}); }));
      KindovaTheme::instance().duration = 0;
    }
    open(Route::Dialog);
    // Raised after opening, so the dialog is there at once but takes its time to go. The press
    // that follows comes while it is still going out.
    KindovaTheme::instance().duration = 5000;
    QVERIFY(leaves([&] { window.click({300, 500}); }));  // beside it: the next click is meant for the page
    QTest::mousePress(&window, Qt::LeftButton, {}, {300, 500});
    QVERIFY(window.mouseGrabberItem());
    QTest::mouseRelease(&window, Qt::LeftButton, {}, {300, 500});
    KindovaTheme::instance().duration = 0;
    open(Route::Dialog, false);
    QVERIFY(!leaves([&] {
      window.click({300, 500});
      QTest::keyClick(&window, Qt::Key_Escape);
    }));

    // Both have a use for the Left key themselves, but with Alt it must still go back.
    for (const QPoint inUse : {QPoint(50, 80), QPoint(200, 25)}) {  // a field, a slider
      open(Route::Page);
      window.click(inUse);
      QVERIFY(leaves([&] { QTest::keyClick(&window, Qt::Key_Left, Qt::AltModifier); }));
    }
    open(Route::Page);  // a field has a use for Escape: it is left first
    window.click({50, 80});
    QCOMPARE(window.focused(), "1field");
    QVERIFY(!leaves([&] { QTest::keyClick(&window, Qt::Key_Escape); }));
    open(Route::Page);
    window.click({50, 80});
    // While a word is being composed, Escape belongs to the input and the field keeps the focus.
    // Once the text is committed, the first Escape leaves the field and the second the page.
    QInputMethodEvent composing("ni", {});
    QCoreApplication::sendEvent(window.activeFocusItem(), &composing);
    QTest::keyClick(&window, Qt::Key_Escape);
    QCOMPARE(window.focused(), "1field");
    QInputMethodEvent composed;
    composed.setCommitString("你");
    QCoreApplication::sendEvent(window.activeFocusItem(), &composed);
    QTest::keyClick(&window, Qt::Key_Escape);
    QVERIFY(leaves([&] { QTest::keyClick(&window, Qt::Key_Escape); }));
  }

  void theTopRouteHoldsTheFocusAndGivesItBack() {
    TestApp app;
    StackWindow window;
    app.navigator.push(std::make_unique<SampleState>());
    QCOMPARE(window.focused(), "0first");
    QTest::keyClick(&window, Qt::Key_Tab);
    QTest::keyClick(&window, Qt::Key_Tab);
    QCOMPARE(window.focused(), "0last");
    QVERIFY(window.activeFocusItem()->property("visualFocus").toBool());
    for (const auto kind : {Route::Page, Route::Dialog, Route::Sheet}) {
      state(0).open(kind);
      QStringList chain;
      // Six steps show that the chain closes on itself: after the menu button comes the first item
      // again, never one of the page below.
      for (int i = 0; i < 6; ++i) {
        chain += window.focused();
        QTest::keyClick(&window, Qt::Key_Tab);
      }
      QCOMPARE(chain, (QStringList{"1first", "1field", "1last", "1sheet", "1menu", "1first"}));
      // The loop above ended with one more Tab, so the focus is on the field. Four steps back lead
      // over first, menu and sheet to last.
      for (int i = 0; i < 4; ++i) QTest::keyClick(&window, Qt::Key_Backtab, Qt::ShiftModifier);
      QCOMPARE(window.focused(), "1last");
      QTest::keyClick(&window, Qt::Key_Return);
      // The focus returns to the very item that had it, still marked as reached by keyboard.
      QCOMPARE(window.focused(), "0last");
      QVERIFY(window.activeFocusItem()->property("visualFocus").toBool());
      QTRY_COMPARE(state(0).answer, "last");
    }
  }

  void menusGoWithTheirRoute() {
    TestApp app;
    StackWindow window;
    app.navigator.push(std::make_unique<SampleState>());
    app.navigator.push(std::make_unique<SampleState>());
    // Walks to the menu button of the second route and presses it. An open menu takes the focus
    // out of the routes, hence "none".
    const auto openMenu = [&] {
      while (window.focused() != "1menu") QTest::keyClick(&window, Qt::Key_Tab);
      QTest::keyClick(&window, Qt::Key_Return);
      return window.focused() == "none";
    };
    QVERIFY(openMenu());
    QTest::keyClick(&window, Qt::Key_Escape);
    QCOMPARE(window.focused(), "1menu");
    QVERIFY(window.activeFocusItem()->property("visualFocus").toBool());

    // The third page gets a menu of its own, opened by mouse. Closing the second page beneath it
    // must leave that menu open.
    app.navigator.push(std::make_unique<SampleState>());
    window.click({50, 260});
    QCOMPARE(window.focused(), "none");
    state(1).close();  // no concern of the menu
    QCOMPARE(window.focused(), "none");
    QTest::keyClick(&window, Qt::Key_Escape);

    QVERIFY(openMenu());
    // A new route closes the menu below it, so when the dialog goes the focus falls back to the
    // button and not into the menu.
    state(1).open(Route::Dialog);
    QCOMPARE(window.focused(), "2first");
    state(2).close();
    QCOMPARE(window.focused(), "1menu");

    QVERIFY(openMenu());
    state(1).close();
    QCOMPARE(window.focused(), "0first");
  }

  void messagesOutliveTheirPage() {
    TestApp app;
    StackWindow window;
    app.navigator.push(std::make_unique<SampleState>());
    app.navigator.push(std::make_unique<SampleState>());
    state(1).snackBars()->show("saved");
    state(1).close();
    // The message has to move to the page below, then to a page opened above that, then to a
    // sheet. Comparing with a list of one also rules out that two routes show it at the same time.
    for (const auto kind : {Route::Page, Route::Sheet}) {
      QTRY_COMPARE(visibleMessages(window.contentItem()), QStringList("saved"));
      state(0).open(kind);
    }
    QTRY_COMPARE(visibleMessages(window.contentItem()), QStringList("saved"));
  }

  void aScreenReaderFindsTheTopRouteOnly() {
    // No screen reader runs during the test, so the support for one is switched on by hand.
    QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true);
    TestApp app;
    StackWindow window;
    const auto buttons = [&] {
      auto all = read(QAccessible::queryAccessibleInterface(&window));
      // The other buttons of the sample have no text; without them one name per readable route
      // remains.
      all.removeAll({});
      return all;
    };
    app.navigator.push(std::make_unique<SampleState>());
    QCOMPARE(buttons(), QStringList("sample"));
    for (const auto kind : {Route::Page, Route::Dialog}) {
      state(0).open(kind);
      state(1).text = "above";
      emit state(1).changed();
      QCOMPARE(buttons(), QStringList("above"));
      state(1).close();
      // Compared with the current text, because the opener adds a star to it as soon as it goes
      // on.
      QCOMPARE(buttons(), QStringList(state(0).text));
    }
  }

  void animationsHideNothingAndBlockNothing() {
    KindovaTheme::instance().duration = 100;
    TestApp app;
    StackWindow window;
    app.navigator.push(std::make_unique<SampleState>());
    // Kept as a pointer, since the focus moves on while this item is still to be watched.
    auto* const below = window.activeFocusItem();
    for (const auto kind : {Route::Page, Route::Dialog, Route::Sheet}) {
      const bool page = kind == Route::Page;
      state(0).open(kind);
      auto* const above = window.activeFocusItem();
      QVERIFY(below->isVisible());
      QTRY_COMPARE(above->mapToScene({}), QPointF(0, 0));
      // Once it has come in, a page hides the one below, while a dialog or sheet leaves it in
      // view.
      QTRY_COMPARE(below->isVisible(), !page);  // its timers and animations stand still
      QVERIFY(below->isEnabled());
      // Presses "last" of the upper route. It leaves the stack at once, although its view is still
      // going out.
      window.click({50, 140});
      QCOMPARE(depth(), 1u);
      QVERIFY(below->isVisible() && above->isVisible());
      window.click({50, 80});  // reaches the field below, through what is still going out
      QCOMPARE(window.focused(), "0field");
      QVERIFY(above->isVisible() && above->isEnabled());

      state(0).open(kind);  // closed before it has come in
      state(1).close();
      QTRY_COMPARE(SampleState::alive, 1);
      state(0).open(kind);
      // About a third of the animation, so the route is closed half way in.
      QTest::qWait(30);
      state(1).close();
      QTRY_COMPARE(SampleState::alive, 1);
    }
  }

  void randomWalks() {
    // The fixed seed yields the same numbers in each run.
    QRandomGenerator random(1);
    // Once without animations and once with very short ones, so that steps also fall into their
    // middle.
    for (const int duration : {0, 5}) {
      KindovaTheme::instance().duration = duration;
      const Warnings warnings;
      TestApp app;
      StackWindow window;
      app.navigator.push(std::make_unique<SampleState>());
      // Changes the stack from inside its own signal: of twenty removals, on average one opens a
      // dialog and one closes the top route.
      connect(&app.navigator, &Navigator::removed, &app.navigator, [&] {  // some close or open more
        if (const int choice = random.bounded(20); choice == 0)
          state(0).open(Route::Dialog);
        else if (choice == 1)
          app.navigator.routes().back()->close();
      });
      connect(&app.navigator, &Navigator::pushed, &app.navigator, [&](Route* route) {
        if (!random.bounded(20)) route->close();
      });
      for (int step = 0; step < 1000; ++step) {
        const size_t place = size_t(random.bounded(int(depth())));
        if (!app.navigator.routes()[place]->screen()) {
          app.navigator.routes()[place]->close("part");
          continue;
        }
        // Beyond twelve routes it only goes back, which keeps the stack from growing without end.
        switch (depth() > 12 ? 3 : random.bounded(8)) {
          case 0:
          case 1:
          case 2:
            state(place).open(Route::Kind(random.bounded(3)));
            break;
          case 3:
            app.navigator.back();
            break;
          case 4:
            // "all" lets the openers below close as well, once they go on.
            state(place).close(random.bounded(2) ? "all" : "one");
            break;
          case 5:
            app.navigator.replace(state(place).route(), std::make_unique<SampleState>());
            break;
          case 6:
            QTest::keyClick(&window, random.bounded(2) ? Qt::Key_Escape : Qt::Key_Tab);
            break;
          case 7:
            // The range covers the column of buttons, among them the one for the sheet without a
            // state.
            window.click({random.bounded(120), random.bounded(300)});
        }
        Route* const focused = Navigator::routeOf(window.activeFocusItem());
        // The focus must be in the top route. Outside all routes it may be in a menu, but never
        // lost to the window's bare content item.
        QVERIFY(focused ? focused->top() : window.activeFocusItem() != window.contentItem());  // else a menu
        // Lets the event loop run after about one step in four, so waiting results, releases and
        // animations mix with the steps at changing moments.
        if (!random.bounded(4)) QTest::qWait(random.bounded(3));
      }
      QCOMPARE(Warnings::all(), QStringList());
    }
  }
};

QTEST_MAIN(NavigatorTest)
#include "navigator_test.moc"
