#include "engine/engine.h"

#include <private/qhighdpiscaling_p.h>
#include <qpa/qplatformfontdatabase.h>
#include <QCoreApplication>
#include <QDir>
#include <QLibrary>
#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QQuickView>

#include "main.h"
#include "platform/native_window.h"

// --- The engine

Engine::Engine(const EngineProject& project, QQuickView& view) : view(view) {
  QLibrary library(QDir(QCoreApplication::applicationDirPath()).filePath(project.library.c_str()));
  library.setLoadHints(QLibrary::ResolveAllSymbolsHint);  // a broken library is found out here
  const auto start = reinterpret_cast<decltype(&tandriMain)>(library.resolve(project.entryPoint.c_str()));
  if (!start) throw std::runtime_error(library.errorString().toStdString());
  QStringList arguments;
  for (const std::string& argument : project.arguments) arguments += QString::fromStdString(argument);
  application.reset(start(view, arguments));
}

Engine::~Engine() = default;

void Engine::onNextFrame(std::function<void()> callback) {
  QObject::connect(&view, &QQuickWindow::frameSwapped, &view, callback,
                   Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
}

void Engine::reloadSystemFonts() { QPlatformFontDatabase::repopulateFontDatabase(); }

// --- The view

// Qt Quick paints by itself where the display has no graphics card: an imitated one would cost time and
// memory.
static bool displayHasOpenGL() {
  if (QDir("/dev/dri").entryList({"renderD*"}, QDir::System).isEmpty() && !QFile::exists("/dev/nvidiactl"))
    return false;
  QOffscreenSurface surface;
  surface.create();
  QOpenGLContext context;
  if (!context.create() || !context.makeCurrent(&surface)) return false;
  const QByteArray renderer = reinterpret_cast<const char*>(context.functions()->glGetString(GL_RENDERER));
  return !renderer.contains("llvmpipe") && !renderer.contains("softpipe");
}

ViewController::ViewController(int width, int height, const EngineProject& project) {
  if (!displayHasOpenGL()) QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
  content = std::make_unique<QQuickView>();
  content->resize(QHighDpi::fromNativePixels(QSize(width, height), content.get()));
  try {
    running = std::make_unique<Engine>(project, *content);
    window = std::make_unique<NativeWindow>(content.get());
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "tandri: the application could not be started: %s\n", failure.what());
  }
}

ViewController::~ViewController() = default;

void ViewController::forceRedraw() {
  content->show();
  content->update();
}

UINT dpiOf(HMONITOR monitor) { return UINT(96 * QHighDpiScaling::factor(monitor)); }
