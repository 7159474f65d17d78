#pragma once
// The UI engine as the host embeds it, carried out by Qt Quick. Where the engine comes with an embedding
// library of its own, that takes the place of this folder.
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/plugins.h"
#include "platform/platform.h"

class QObject;
class QQuickView;

// One start of the engine. The folder lies beside the program.
struct EngineProject {
  explicit EngineProject(const std::filesystem::path& folder)
      : assets(folder / "assets"), icuData(folder / "icudtl.dat"), library(folder / "app.so") {}

  std::filesystem::path assets, icuData;  // Qt asks for neither: the library holds its assets
  std::filesystem::path library;
  std::string entryPoint = "tandriMain";
  std::vector<std::string> arguments;
};

// Runs the application library.
class Engine {
 public:
  Engine(const EngineProject& project, QQuickView& view);  // throws when the library cannot be started
  ~Engine();

  PluginRegistrar registrarFor(const char*) { return {}; }
  void onNextFrame(std::function<void()> callback);  // called once
  void reloadSystemFonts();

 private:
  QQuickView& view;
  std::unique_ptr<QObject> application;
};

// Owns an engine and the view in which it shows the application.
class ViewController {
 public:
  ViewController(int width, int height, const EngineProject& project);
  ~ViewController();

  // Both are missing when the engine could not be started; the error output says why.
  Engine* engine() const { return running.get(); }
  HWND view() const { return window.get(); }

  std::optional<LRESULT> handleMessage(HWND, UINT, WPARAM, LPARAM) { return {}; }  // Qt needs none of them
  void forceRedraw();

 private:
  std::unique_ptr<Engine> running;
  std::unique_ptr<QQuickView> content;  // ends before the application whose objects it shows
  std::unique_ptr<NativeWindow> window;
};

UINT dpiOf(HMONITOR monitor);
inline void resynchroniseOutputStreams() {}  // the engine writes to the standard streams of the process
