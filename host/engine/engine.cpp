/*
 * Loads the application library, starts it on a Qt Quick view and wraps that view as a native
 * window. ViewController chooses the way of painting, then makes the view, which the engine and
 * the window both refer to. A failed start throws in Engine and ends here as empty members and a
 * line on the error output.
 */
#include "engine/engine.h"

#include <dlfcn.h>
#include <elf.h>
#include <fontconfig/fontconfig.h>

#include <private/qhighdpiscaling_p.h>
#include <qpa/qplatformfontdatabase.h>
#include <QCoreApplication>
#include <QDir>
#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QQuickView>
#include <fstream>

#include "main.h"
#include "platform/native_window.h"

// --- The engine

// The loader of the system crashes on a library that was only copied in part.
static bool isComplete(const std::filesystem::path& library) {
  // A section table at 1000000 with 30 entries of 64 bytes ends at 1001920; a shorter file was cut
  // off.
  Elf64_Ehdr header{};  // it tells where the last part of the file stands
  std::ifstream(library, std::ios::binary).read(reinterpret_cast<char*>(&header), sizeof header);
  return header.e_shoff + header.e_shnum * header.e_shentsize <= std::filesystem::file_size(library);
}

Engine::Engine(const EngineProject& project, QQuickView& view) : view(view) {
  const auto library =
      std::filesystem::path(QCoreApplication::applicationDirPath().toStdString()) / project.library;
  // A missing library passes this test, so that dlopen gives the reason.
  if (exists(library) && !isComplete(library)) throw std::runtime_error(library.string() + " is damaged");
  // RTLD_NOW looks up the library's functions at once, so a missing one fails here and not in the
  // middle of the work. Nothing closes the library: the application's code stays loaded as long as
  // its objects.
  void* const loaded = dlopen(library.c_str(), RTLD_NOW);
  const auto start =
      loaded ? reinterpret_cast<decltype(&tandriMain)>(dlsym(loaded, project.entryPoint.c_str())) : nullptr;
  if (!start) throw std::runtime_error(dlerror());
  QStringList arguments;
  for (const std::string& argument : project.arguments) arguments += QString::fromStdString(argument);
  application.reset(start(view, arguments));
}

// Stands here because deleting the application needs the whole QObject, which the header only
// declares.
Engine::~Engine() = default;

void Engine::onNextFrame(std::function<void()> callback) {
  QObject::connect(&view, &QQuickWindow::frameSwapped, &view, callback,
                   Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
}

void Engine::reloadSystemFonts() {
  // Fontconfig has to read its folders anew first, or Qt would fill its database from the old
  // list.
  FcInitReinitialize();
  QPlatformFontDatabase::repopulateFontDatabase();
  view.update();
}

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
  // The name can only be asked while a context is current; llvmpipe is Mesa's painting on the
  // processor.
  const QByteArray card = reinterpret_cast<const char*>(context.functions()->glGetString(GL_RENDERER));
  return !card.contains("llvmpipe");
}

ViewController::ViewController(int width, int height, const EngineProject& project) {
  // Qt takes this choice only before the first Quick window is made.
  if (!displayHasOpenGL()) QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
  content = std::make_unique<QQuickView>();
  // The size comes in pixels of the screen: at a scale of 2, a width of 1100 becomes 550.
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
  // There is no window after a failed start, so callers check view() first.
  window->showUnseen();
  content->update();
}

UINT dpiOf(HMONITOR monitor) { return UINT(96 * QHighDpiScaling::factor(monitor)); }
