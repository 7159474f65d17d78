/*
 * Wraps one native top-level window in an object and routes the window's messages to it. Creation
 * passes the object along as a parameter, and the procedure stores it in the window at
 * WM_NCCREATE, so later messages reach handleMessage. The windows share one window class, which is
 * registered by the first create and given up when no object is left. Content is attached after
 * creation and then follows the client area.
 */
#include "win32_window.h"

#include <utility>

#include "engine/engine.h"

static constexpr auto className = L"TandriWindow";
static constexpr int programIcon = 101;
static constexpr DWORD darkTitleBar = 20;

static int liveWindows = 0;
static bool classRegistered = false;

static void registerWindowClass(WNDPROC procedure) {
  if (std::exchange(classRegistered, true)) return;
  WNDCLASSW description{};
  description.style = CS_HREDRAW | CS_VREDRAW;
  description.lpfnWndProc = procedure;
  description.hInstance = GetModuleHandleW(nullptr);
  description.hIcon = LoadIconW(description.hInstance, MAKEINTRESOURCEW(programIcon));
  description.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  description.lpszClassName = className;
  RegisterClassW(&description);
}

// The title bar is light or dark as the user has set it for programs.
static void applySystemTheme(HWND window) {
  // The setting is 0 for dark programs, so a value of 0 becomes dark = true. If it can't be read,
  // the title bar keeps the look it has.
  DWORD light = 0, size = sizeof light;
  if (RegGetValueW(HKEY_CURRENT_USER, L"Software\\Microsoft\\Windows\\CurrentVersion\\Themes\\Personalize",
                   L"AppsUseLightTheme", RRF_RT_REG_DWORD, nullptr, &light, &size) != ERROR_SUCCESS)
    return;
  const BOOL dark = light == 0;
  DwmSetWindowAttribute(window, darkTitleBar, &dark, sizeof dark);
}

// Lets the title bar and the frame grow with the scale of the screen, where the platform can do it.
static void scaleFrame(HWND window) {
  // The function is looked up at run time, so a system without it can still start the program.
  // FreeLibrary balances the reference taken here.
  const HMODULE library = LoadLibraryA("User32.dll");
  if (!library) return;
  if (auto enable = reinterpret_cast<BOOL (*)(HWND)>(GetProcAddress(library, "EnableNonClientDpiScaling")))
    enable(window);
  FreeLibrary(library);
}

Win32Window::Win32Window() { ++liveWindows; }

Win32Window::~Win32Window() {
  // The count must drop before destroy, which gives up the window class when it finds no object
  // left. During destruction the call to onWindowDestroyed reaches this class's own version, not
  // that of a subclass.
  --liveWindows;
  destroy();
}

bool Win32Window::create(const std::wstring& title, Point origin, Size size) {
  destroy();
  registerWindowClass(windowProcedure);
  // The scale is that of the screen at the origin: at 144 dpi it is 1.5, so a width of 800 becomes
  // 1200 pixels.
  const double scale = dpiOf(MonitorFromPoint({origin.x, origin.y}, MONITOR_DEFAULTTONEAREST)) / 96.0;
  const HWND window = CreateWindowExW(
      0, className, title.c_str(), WS_OVERLAPPEDWINDOW, int(origin.x * scale), int(origin.y * scale),
      int(size.width * scale), int(size.height * scale), nullptr, nullptr, GetModuleHandleW(nullptr), this);
  if (!window) return false;
  applySystemTheme(window);
  return onWindowCreated();
}

void Win32Window::show() { ShowWindow(handle, SW_SHOWNORMAL); }

void Win32Window::destroy() {
  // Destroying a live window sends WM_DESTROY, whose handler calls destroy again. An override of
  // onWindowDestroyed must therefore bear being called more than once, also before the first
  // window exists. The handle is cleared before DestroyWindow runs, so the inner call doesn't
  // destroy the window twice.
  onWindowDestroyed();
  if (handle) DestroyWindow(std::exchange(handle, nullptr));
  content = nullptr;
  if (liveWindows > 0) return;
  UnregisterClassW(className, GetModuleHandleW(nullptr));
  classRegistered = false;
}

void Win32Window::attachContent(HWND window) {
  content = window;
  SetParent(content, handle);
  fillWithContent();
  SetFocus(content);
}

void Win32Window::fillWithContent() {
  const RECT area = clientArea();
  MoveWindow(content, area.left, area.top, area.right - area.left, area.bottom - area.top, true);
}

RECT Win32Window::clientArea() const {
  RECT area{};
  GetClientRect(handle, &area);
  return area;
}

LRESULT Win32Window::windowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Messages that come before this one find no stored object and get the default treatment. The
  // handle is set here because messages can arrive before CreateWindowExW has returned.
  if (message == WM_NCCREATE) {
    auto* self = static_cast<Win32Window*>(reinterpret_cast<CREATESTRUCTW*>(lParam)->lpCreateParams);
    SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(self));
    scaleFrame(window);
    self->handle = window;
  } else if (auto* self = reinterpret_cast<Win32Window*>(GetWindowLongPtrW(window, GWLP_USERDATA))) {
    return self->handleMessage(window, message, wParam, lParam);
  }
  return DefWindowProcW(window, message, wParam, lParam);
}

LRESULT Win32Window::handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_DESTROY:
      // The system is already destroying the window, so destroy must find no handle and only tidy
      // up the rest.
      handle = nullptr;
      destroy();
      if (exitOnClose) PostQuitMessage(0);
      return 0;
    case WM_SIZE:
      if (content) fillWithContent();
      return 0;
    case WM_ACTIVATE:
      if (content) SetFocus(content);
      return 0;
    case WM_DPICHANGED: {
      // The message brings the place that suits the new scale, as edges: left 100 and right 900
      // give a width of 800.
      const RECT& place = *reinterpret_cast<const RECT*>(lParam);
      SetWindowPos(window, nullptr, place.left, place.top, place.right - place.left, place.bottom - place.top,
                   SWP_NOZORDER | SWP_NOACTIVATE);
      return 0;
    }
    case WM_DWMCOLORIZATIONCOLORCHANGED:
      applySystemTheme(window);
      return 0;
    default:
      return DefWindowProcW(window, message, wParam, lParam);
  }
}
