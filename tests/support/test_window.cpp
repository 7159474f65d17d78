/*
 * Opens the program's real window on a page that a test writes in QML, and works it with mouse,
 * keys and fingers. The constructor pushes two pages, shows the window and looks for the item of
 * the upper one. Later steps find buttons by the text they show and click on their middle, so a
 * button has to be visible by then.
 */
#include "support/test_window.h"

#include <QtQuick/private/qquickwindow_p.h>
#include <QtTest>

#include "core/theme/kindova_theme.h"

TestWindow::TestWindow(const QByteArray& source, QSize size) {
  // The theme is shared by the whole program, so this also undoes what a test before has set.
  KindovaTheme::instance().duration = 0;
  view.engine()->addImportPath("qrc:/");
  auto* component = new QQmlComponent(view.engine(), view.engine());
  component->setObjectName("TestPage");
  component->setData("import QtQuick\nimport Tandri\n" + source, {});
  // A page below the shown one, so that there is somewhere to go back to. routes() therefore
  // starts at 2.
  app.navigator.push(std::make_unique<TestPageState>());
  auto shown = std::make_unique<TestPageState>();
  state = shown.get();
  app.navigator.push(std::move(shown));
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
  view.resize(size);
  view.show();
  if (!QTest::qWaitForWindowActive(&view)) qFatal("no window");
  page = find(view.rootObject(), [this](QQuickItem* item) {
    // The ScreenView around the page has the same screen and would be found first, so it is passed
    // over. The test's root item must declare a screen property to be found at all.
    return item->property("screen").value<QObject*>() == state && item->inherits("ScreenView") == false;
  });
}

QQuickItem* TestWindow::find(QQuickItem* item, const std::function<bool(QQuickItem*)>& test) {
  // Nothing inside a hidden item is looked at. Otherwise an item is tested before its children, so
  // the outermost match wins.
  if (!item->isVisible()) return nullptr;
  if (test(item)) return item;
  for (auto* child : item->childItems())
    if (auto* found = find(child, test)) return found;
  return nullptr;
}

QQuickItem* TestWindow::button(const QString& text) const {
  return find(view.contentItem(), [&](QQuickItem* item) {
    return item->inherits("QQuickAbstractButton") && item->property("text") == text;
  });
}

QPoint TestWindow::placeOf(const QString& text) const {
  QQuickWindowPrivate::get(const_cast<QQuickView*>(&view))
      ->polishItems();  // what has just opened has no place yet
  auto* item = button(text);
  if (!item) qFatal("no button says %s", qPrintable(text));
  return item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
}

void TestWindow::click(const QString& text) { clickAt(placeOf(text)); }

void TestWindow::doubleClick(const QString& text) { doubleClickAt(placeOf(text)); }

void TestWindow::doubleClickAt(QPoint place) {
  clickAt(place);
  QTest::qWait(20);
  // Without this the second click would come too late to make a double click with the first.
  QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;  // which keeps the clicks of tests apart
  clickAt(place);
  QTest::qWait(20);
}

void TestWindow::clickAt(QPoint place) { QTest::mouseClick(&view, Qt::LeftButton, {}, place); }

QTest::QTouchEventSequence TestWindow::touch() {
  // One device for the whole run, shared by all windows.
  static auto* const hand = QTest::createTouchDevice();
  return QTest::touchEvent(&view, hand);
}

void TestWindow::swipe(QPoint start, QPoint way) {
  // The event is sent when the sequence that touch() returns is destroyed, at the end of the
  // statement.
  touch().press(0, start);
  for (int step = 1; step <= 10; ++step) {
    QTest::qWait(20);
    touch().move(0, start + way * step / 10);
  }
  // The finger rests, so that lifting it does not set the content flying.
  QTest::qWait(100);
  touch().release(0, start + way);
}

void TestWindow::compose(const QString& word) {
  auto* const field = view.activeFocusItem();
  QInputMethodEvent composing("...", {});
  QCoreApplication::sendEvent(field, &composing);
  const auto commit = [=] {
    QInputMethodEvent composed;
    composed.setCommitString(word);
    QCoreApplication::sendEvent(field, &composed);
  };
  // The word arrives while the field is losing the focus, once only. Until then the field shows
  // the unfinished text. Some field must have the focus when this is called.
  QObject::connect(field, &QQuickItem::activeFocusChanged, field, commit, Qt::SingleShotConnection);
}

void TestWindow::press(Qt::Key key, Qt::KeyboardModifiers modifiers) {
  QTest::keyClick(&view, key, modifiers);
}
