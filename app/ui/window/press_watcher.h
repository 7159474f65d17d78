#pragma once
#include "core/runtime/window_listener.h"

// Learns of every press of a button or finger in its window, whoever takes it, but for those on a scroll bar.
class PressWatcher : public WindowListener {
  Q_OBJECT
  QML_ELEMENT

 public:
  using WindowListener::WindowListener;

 signals:
  // In the window; `again`: it is the second half of a double click.
  void pressed(const QPointF& place, bool again);

 protected:
  bool hear(QEvent* event) override;

 private:
  QPointF place;  // of the last press
  quint64 time = 0;
};
