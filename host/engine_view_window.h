#pragma once
#include "engine/engine.h"
#include "win32_window.h"

// The window of the application: it owns the engine and with it the application, from its creation to its
// end.
class EngineViewWindow : public Win32Window {
 public:
  explicit EngineViewWindow(const EngineProject& project) : project(project) {}

 protected:
  LRESULT handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override;
  bool onWindowCreated() override;
  void onWindowDestroyed() override;

 private:
  const EngineProject project;
  std::unique_ptr<ViewController> controller;
};
