// The application library as the host knows it, but it says on the standard output what happens to it.
#include "main.h"

#include <dlfcn.h>

#include <QCoroTimer>
#include <QGuiApplication>
#include <QQuickView>
#include <QTimer>
#include <QtDebug>
#include <thread>

#include "core/navigation/navigator.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "ui/dialogs/unsaved_changes_guard.h"

static void say(const QString& text) {
  std::printf("%s\n", qPrintable(text));
  // Standard output is buffered in blocks when it is a pipe, so without the flush a reader would
  // get the lines late, or lose them if the process dies.
  std::fflush(stdout);
}

class Visitor : public QObject {
 public:
  using QObject::QObject;

  Job<> work() {
    auto* later = new QObject;
    connect(later, &QObject::destroyed, [] { say("deleted later"); });
    // The deletion waits until control is back in the event loop. The sleep below gives it that
    // chance, so "deleted later" is printed before the dialog opens.
    later->deleteLater();
    co_await QCoro::sleepFor(std::chrono::milliseconds(10));
    auto answer = Navigator::instance().showDialog(std::make_unique<AppModeGateState>());
    say("a dialog is open");
    co_await std::move(answer);
    say("the dialog was closed");
  }
};

extern "C" QObject* tandriMain(QQuickView& view, const QStringList& arguments) {
  say("arguments: " + arguments.join('|'));
  // RTLD_NEXT skips this library and finds the next tandriMain in the search order. A plain call
  // would end up in this function again.
  const auto start = reinterpret_cast<decltype(&tandriMain)>(dlsym(RTLD_NEXT, "tandriMain"));
  QObject* application = start(view, arguments);

  auto* visitor = new Visitor(application);
  // The zero timer fires once the event loop runs, after this function has returned. With visitor
  // as its context, nothing fires if the visitor is destroyed first.
  QTimer::singleShot(0, visitor, [visitor] { visitor->work(); });
  if (arguments.contains("unsaved")) {
    auto* unsaved = new UnsavedChangesGuard;
    // The QObject parent owns the item and deletes it with the view; the parent item only puts it
    // into the scene. It needs both.
    unsaved->setParent(&view);
    unsaved->setParentItem(view.contentItem());
    unsaved->setProperty("dirty", true);
  }
  if (arguments.contains("lost"))  // Qt has threads that listen to a Wayland desktop
    QTimer::singleShot(500, [] { std::thread([] { qWarning("The Wayland connection broke."); }).detach(); });
  QObject::connect(qGuiApp, &QGuiApplication::fontDatabaseChanged, visitor, [] { say("other fonts"); });
  QObject::connect(qGuiApp, &QGuiApplication::aboutToQuit, visitor, [] { say("about to quit"); });
  // These two connections have no context object, so they still speak when the visitor, a child of
  // the application, is already deleted.
  QObject::connect(&view, &QObject::destroyed, [] { say("the view is gone"); });
  QObject::connect(application, &QObject::destroyed, [] { say("the application is gone"); });
  // Qt calls this while the application object is being destroyed, after the event loop has ended.
  qAddPostRoutine([] { say("the desktop is left"); });
  return application;
}
