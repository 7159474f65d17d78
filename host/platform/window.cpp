#include <private/qevent_p.h>
#include <private/qhighdpiscaling_p.h>
#include <qpa/qplatformwindow.h>
#include <qpa/qwindowsysteminterface.h>
#include <QGuiApplication>
#include <QIcon>
#include <QScreen>
#include <deque>

#include "platform/native_window.h"

static WNDCLASSW windowClass;
static std::deque<MSG> waiting;
static QPointer<NativeWindow> newest;

void RegisterClassW(const WNDCLASSW* description) { windowClass = *description; }
void UnregisterClassW(LPCWSTR, HINSTANCE) { windowClass = {}; }

// --- Messages

// Ends the run of the application, which hears that it is about to quit while it still stands.
static void post(HWND window, UINT message) {
  waiting.push_back({window, message, 0, 0});
  QCoreApplication::exit();
}

BOOL GetMessageW(MSG* message, HWND, UINT, UINT) {
  while (waiting.empty()) {
    QGuiApplication::exec();
    if (waiting.empty() && newest) post(newest, WM_CLOSE);  // the session ends
  }
  *message = waiting.front();
  waiting.pop_front();
  return message->message != WM_QUIT;
}

LRESULT DispatchMessageW(const MSG* message) { return message->hwnd->send(message->message); }
void PostQuitMessage(int) { post(nullptr, WM_QUIT); }

LRESULT DefWindowProcW(HWND window, UINT message, WPARAM, LPARAM) {
  if (message == WM_CLOSE) DestroyWindow(window);
  return 0;
}

// --- Windows

static QIcon iconOf(HICON resource) {
  QIcon icon;
  for (const int size : {16, 24, 32, 48, 64, 128, 256})
    icon.addFile(QString(":/%1/%2.png").arg(resource).arg(size), {size, size});
  return icon;
}

HWND CreateWindowExW(DWORD, LPCWSTR, LPCWSTR title, DWORD, int x, int y, int width, int height, HWND, void*,
                     HINSTANCE, void* parameter) {
  auto* window = new NativeWindow(windowClass.lpfnWndProc);
  newest = window;
  window->window->setTitle(QString::fromWCharArray(title));
  window->window->setIcon(iconOf(windowClass.hIcon));
  SetWindowPos(window, nullptr, x, y, width, height, 0);
  CREATESTRUCTW creation{parameter};
  window->send(WM_NCCREATE, 0, &creation);
  return window;
}

void DestroyWindow(HWND window) {
  if (window->window) window->window->hide();
  window->send(WM_DESTROY);
  delete window;
}

void SetWindowLongPtrW(HWND window, int, LONG_PTR value) { window->userData = value; }
LONG_PTR GetWindowLongPtrW(HWND window, int) { return window->userData; }

void SetParent(HWND content, HWND window) { window->takeIn(content->window); }

// Qt Quick paints only what is on the screen. Under X11 a window can be there without being seen; under
// Wayland it comes with its first frame anyway.
static void show(QWindow* window, bool seen) {
  if (QGuiApplication::platformName() == "xcb") window->setOpacity(seen);
  window->show();
}

void NativeWindow::showUnseen() {
  if (!window->isVisible()) show(window, false);
}

// The free part of the screen holds the window with its frame, whose size is known once it is there. With a
// large scale on a small screen that can be less than the smallest size of the window.
static void fitIntoScreen(QWindow& window) {
  const QRect free = window.screen()->availableGeometry(), frame = window.frameGeometry();
  if (window.windowStates() != Qt::WindowNoState || free.contains(frame)) return;
  const QSize size = frame.size().boundedTo(free.size()), inside = window.size() - frame.size() + size;
  window.setMinimumSize(window.minimumSize().boundedTo(inside));
  window.resize(inside);
  window.setFramePosition({std::clamp(frame.x(), free.left(), free.right() + 1 - size.width()),
                           std::clamp(frame.y(), free.top(), free.bottom() + 1 - size.height())});
}

void ShowWindow(HWND window, int) {
  fitIntoScreen(*window->window);
  show(window->window, true);
}

void GetClientRect(HWND window, RECT* area) {
  const QSize size = QHighDpi::toNativePixels(window->window->size(), window->window.get());
  *area = {0, 0, size.width(), size.height()};
}

void SetWindowPos(HWND window, HWND, int x, int y, int width, int height, UINT) {
  const QRect place = QHighDpi::fromNativePixels(QRect(x, y, width, height), window->window.get());
  window->window->resize(place.size());
  window->window->setFramePosition(place.topLeft());
}

HMONITOR MonitorFromPoint(POINT point, DWORD) {
  QScreen* screen = QGuiApplication::screenAt({point.x, point.y});
  return screen ? screen : QGuiApplication::primaryScreen();
}

UINT GetDpiForWindow(HWND window) { return UINT(96 * QHighDpiScaling::factor(window->window.get())); }

// --- What happens in a window, told to its procedure

NativeWindow::~NativeWindow() {
  std::erase_if(waiting, [this](const MSG& message) { return message.hwnd == this; });
}

LRESULT NativeWindow::send(UINT message, WPARAM wParam, void* data) {
  return procedure(this, message, wParam, reinterpret_cast<LPARAM>(data));
}

void NativeWindow::takeIn(QWindow* content) {
  content->setTitle(own->title());
  content->setIcon(own->icon());
  content->resize(own->size());
  content->setFramePosition(own->framePosition());
  content->installEventFilter(this);
  connect(content, &QWindow::screenChanged, this, &NativeWindow::followScale);
  window = content;
  own.reset();
  followScale();
  followFonts();
  followTheme();
}

bool NativeWindow::eventFilter(QObject*, QEvent* event) {
  switch (event->type()) {
    case QEvent::Close:
      post(this, WM_CLOSE);
      return true;
    case QEvent::Resize:
      send(WM_SIZE);
      return false;
    case QEvent::FocusIn:
      send(WM_ACTIVATE);
      return false;
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd:
      // Qt 6.4 takes half of this address for the buttons of a mouse. In every other run of the program a
      // TapHandler was deaf to fingers once one was lifted over it that had not pressed it.
      QMutableTouchEvent::from(static_cast<QTouchEvent*>(event))->setTarget(nullptr);
      return false;
    default:
      return false;
  }
}

void NativeWindow::followScale() {
  QScreen* screen = window->screen();
  if (!screen) return;
  // Qt has no signal for the scale itself; this one comes with each change of it.
  connect(screen, &QScreen::physicalDotsPerInchChanged, this, &NativeWindow::followScale,
          Qt::UniqueConnection);
  const qreal before = std::exchange(scale, QHighDpiScaling::factor(screen));
  if (scale != before && window->handle()) resizeForScale(scale / before);

  MINMAXINFO limits{};
  send(WM_GETMINMAXINFO, 0, &limits);
  window->setMinimumSize(
      QHighDpi::fromNativePixels(QSize(limits.ptMinTrackSize.x, limits.ptMinTrackSize.y), window.get()));
}

// The window has kept its pixels, which have another size in logical units now. The content hears of it and
// is painted so; then the window takes the pixels that give it back its logical size.
void NativeWindow::resizeForScale(qreal change) {
  const QRect pixels = window->handle()->geometry();
  QWindowSystemInterface::handleGeometryChange<QWindowSystemInterface::SynchronousDelivery>(window, pixels);
  QEvent paint(QEvent::UpdateRequest);
  QCoreApplication::sendEvent(window, &paint);

  const QPoint corner = QHighDpi::toNativePixels(window->framePosition(), window.get());
  const QSize size = pixels.size() * change;
  RECT place{corner.x(), corner.y(), corner.x() + size.width(), corner.y() + size.height()};
  send(WM_DPICHANGED, GetDpiForWindow(this), &place);
}
