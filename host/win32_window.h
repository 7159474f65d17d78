#pragma once
#include <string>

#include "platform/platform.h"

// A top-level window whose content fills it. Places and sizes are given in logical units, 96 to the inch.
class Win32Window {
 public:
  struct Point {
    int x, y;
  };
  struct Size {
    int width, height;
  };

  Win32Window();
  Win32Window(const Win32Window&) = delete;
  virtual ~Win32Window();

  bool create(const std::wstring& title, Point origin, Size size);  // it stays hidden
  void show();
  void destroy();

  void attachContent(HWND window);
  RECT clientArea() const;
  void setExitOnClose(bool exit) { exitOnClose = exit; }  // ends the message loop with the window

 protected:
  virtual LRESULT handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  virtual bool onWindowCreated() { return true; }
  virtual void onWindowDestroyed() {}

 private:
  static LRESULT windowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  void fillWithContent();

  bool exitOnClose = false;
  HWND handle = nullptr;
  HWND content = nullptr;
};
