#pragma once
#include <QPointer>
#include <QWindow>
#include <memory>

#include "platform/platform.h"

// What the handle of a window stands for: a top-level window with its procedure, or the engine's view.
class NativeWindow : public QObject {
 public:
  explicit NativeWindow(QWindow* window) : window(window) {}
  explicit NativeWindow(WNDPROC procedure) : procedure(procedure), own(new QWindow), window(own.get()) {}
  ~NativeWindow() override;

  LRESULT send(UINT message, WPARAM wParam = 0, void* data = nullptr);
  void takeIn(QWindow* content);  // in place of its own window
  void showUnseen();              // so that it can be painted before anybody sees it

 private:
  bool eventFilter(QObject* window, QEvent* event) override;
  void followFonts();
  void followTheme();
  void followScale();
  void resizeForScale(qreal change);

  const WNDPROC procedure = nullptr;
  std::unique_ptr<QWindow> own;
  qreal scale = 1;

 public:
  QPointer<QWindow> window;
  LONG_PTR userData = 0;
};
