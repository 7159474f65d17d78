/*
 * Ties the engine's life to the window's: it is made once the window exists and dropped when that
 * is destroyed. Messages go to the controller first, then to the cases here, then to the base
 * class.
 */
#include "engine_view_window.h"

#include "plugins.h"

static constexpr int minimumWidth = 360, minimumHeight = 480;

bool EngineViewWindow::onWindowCreated() {
  if (!Win32Window::onWindowCreated()) return false;
  const RECT area = clientArea();
  controller = std::make_unique<ViewController>(area.right - area.left, area.bottom - area.top, project);
  if (!controller->engine() || !controller->view()) return false;
  registerPlugins(*controller->engine());
  attachContent(controller->view());
  // Asked for before the redraw below, so that the frame it brings shows the window.
  controller->engine()->onNextFrame([this] { show(); });
  controller->forceRedraw();  // also when the first frame has been before
  return true;
}

void EngineViewWindow::onWindowDestroyed() { controller.reset(); }

LRESULT EngineViewWindow::handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Messages can also come before the controller is made or after it has gone.
  if (controller)
    if (const auto result = controller->handleMessage(window, message, wParam, lParam)) return *result;

  switch (message) {
    case WM_FONTCHANGE:
      if (controller) controller->engine()->reloadSystemFonts();
      break;
    case WM_GETMINMAXINFO: {
      // At 144 dpi the scale is 1.5, and the smallest size 540 by 720 pixels.
      const double scale = GetDpiForWindow(window) / 96.0;
      reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {LONG(scale * minimumWidth),
                                                               LONG(scale * minimumHeight)};
      return 0;
    }
  }
  return Win32Window::handleMessage(window, message, wParam, lParam);
}
