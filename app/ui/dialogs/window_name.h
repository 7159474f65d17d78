#pragma once
#include <QString>

struct wl_proxy;

// Names our window to the desktop's portal, so that its dialogs stay above the window. The name holds as long
// as this object; it is empty where a desktop has none.
class WindowName {
 public:
  WindowName();
  WindowName(const WindowName&) = delete;
  ~WindowName();

  operator QString() const { return text; }

 private:
  QString text;
  wl_proxy* exported = nullptr;  // under Wayland
};
