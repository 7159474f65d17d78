#pragma once
// The calls of the desktop platform that the host makes, under the platform's own names, each only as far as
// the host needs it and carried out by Qt. On the platform itself its headers take the place of this folder.
#include <cstdint>

class QScreen;
class NativeWindow;

using BOOL = int;
using UINT = unsigned;
using LONG = std::int32_t;
using DWORD = std::uint32_t;
using LPWSTR = wchar_t*;
using LPCWSTR = const wchar_t*;
using HINSTANCE = const void*;
using HMODULE = const void*;
using HMONITOR = QScreen*;
using HWND = NativeWindow*;
using WPARAM = std::uintptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;
using LONG_PTR = std::intptr_t;

struct POINT {
  LONG x, y;
};
struct RECT {
  LONG left, top, right, bottom;
};

// --- The program: its entry, console, command line and connection to the desktop

int wWinMain(HINSTANCE instance, HINSTANCE previous, LPWSTR commandLine, int show);  // the host's entry

enum : DWORD { ATTACH_PARENT_PROCESS };
inline BOOL AttachConsole(DWORD) {
  return true;
}  // the streams of the parent process are ours from the start
inline BOOL IsDebuggerPresent() { return false; }
inline BOOL AllocConsole() { return false; }

enum : DWORD { COINIT_APARTMENTTHREADED };
void CoInitializeEx(void* reserved, DWORD threading);
void CoUninitialize();

LPCWSTR GetCommandLineW();
LPWSTR* CommandLineToArgvW(LPCWSTR commandLine, int* count);
void LocalFree(void* memory);

enum : UINT { CP_UTF8 };
enum : DWORD { WC_ERR_INVALID_CHARS };
// Gives the text's length in UTF-8, or 0 when it is no valid text, and writes it where there is a buffer.
// With a length of -1 the text's end is included.
int WideCharToMultiByte(UINT encoding, DWORD flags, LPCWSTR text, int length, char* buffer, int size,
                        const char* replacement, BOOL* replaced);

// --- What the user has set

std::uint16_t GetUserDefaultUILanguage();  // its low 10 bits tell the language; 4 is Chinese

enum HKEY { HKEY_CURRENT_USER };
enum : DWORD { RRF_RT_REG_DWORD };
enum : LONG { ERROR_SUCCESS, ERROR_FILE_NOT_FOUND };
LONG RegGetValueW(HKEY root, LPCWSTR key, LPCWSTR name, DWORD wanted, DWORD* type, void* value, DWORD* size);

// --- Messages

enum : UINT {
  WM_NCCREATE,
  WM_DESTROY,
  WM_CLOSE,
  WM_QUIT,
  WM_SIZE,
  WM_ACTIVATE,
  WM_GETMINMAXINFO,
  WM_DPICHANGED,
  WM_FONTCHANGE,
  WM_DWMCOLORIZATIONCOLORCHANGED,
};
struct CREATESTRUCTW {
  void* lpCreateParams;
};
struct MINMAXINFO {
  POINT ptMinTrackSize;
};
struct MSG {
  HWND hwnd;
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
};

// Runs the program until there is a message to dispatch. Most reach their window's procedure straight from
// Qt; only the closing of a window comes this way, when no work of the application is under way any more.
BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last);
inline BOOL TranslateMessage(const MSG*) { return false; }  // keys reach the application through Qt
LRESULT DispatchMessageW(const MSG* message);
void PostQuitMessage(int code);

// --- Windows. Places and sizes are in pixels of the screen.

using WNDPROC = LRESULT (*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
using HICON = int;
using HCURSOR = int;
enum : int { IDC_ARROW };
inline HCURSOR LoadCursorW(HINSTANCE, int cursor) { return cursor; }
inline int MAKEINTRESOURCEW(int id) { return id; }
inline HICON LoadIconW(HINSTANCE, int icon) { return icon; }
inline HMODULE GetModuleHandleW(LPCWSTR) { return nullptr; }

enum : UINT { CS_HREDRAW, CS_VREDRAW };
struct WNDCLASSW {
  UINT style;
  WNDPROC lpfnWndProc;
  HINSTANCE hInstance;
  HICON hIcon;
  HCURSOR hCursor;
  LPCWSTR lpszClassName;
};
void RegisterClassW(const WNDCLASSW* description);
void UnregisterClassW(LPCWSTR name, HINSTANCE instance);

enum : DWORD { WS_OVERLAPPEDWINDOW };
HWND CreateWindowExW(DWORD extendedStyle, LPCWSTR className, LPCWSTR title, DWORD style, int x, int y,
                     int width, int height, HWND parent, void* menu, HINSTANCE instance, void* parameter);
void DestroyWindow(HWND window);
LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

enum : int { GWLP_USERDATA };
void SetWindowLongPtrW(HWND window, int field, LONG_PTR value);
LONG_PTR GetWindowLongPtrW(HWND window, int field);

enum : int { SW_SHOWNORMAL };
void ShowWindow(HWND window, int how);
void GetClientRect(HWND window, RECT* area);
enum : UINT { SWP_NOZORDER = 1, SWP_NOACTIVATE = 2 };
void SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, UINT flags);

// The content becomes the window itself: as one window on the screen it always fills it and has its focus,
// the input method and the screen reader find it, and it works under Wayland.
void SetParent(HWND content, HWND window);
inline void MoveWindow(HWND, int, int, int, int, BOOL) {}
inline void SetFocus(HWND) {}

enum : DWORD { MONITOR_DEFAULTTONEAREST };
HMONITOR MonitorFromPoint(POINT point, DWORD otherwise);
UINT GetDpiForWindow(HWND window);

// The frames of all windows follow the scale of the screen here: there is no library to ask for it.
inline HMODULE LoadLibraryA(const char*) { return nullptr; }
inline void* GetProcAddress(HMODULE, const char*) { return nullptr; }
inline void FreeLibrary(HMODULE) {}

void DwmSetWindowAttribute(HWND window, DWORD attribute, const void* value, DWORD size);
