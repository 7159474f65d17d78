#pragma once
#include <QCoreApplication>
#include <QPointer>
#include <functional>

// Tells a page how far work beside the UI thread has come, from 0 to 1, as long as the page lives:
//   store.importVideo(path, stop.get_token(), Progress(this, [this](double part) { ... }));
class Progress {
 public:
  Progress() = default;
  Progress(QObject* owner, std::function<void(double part)> show) : owner(owner), show(std::move(show)) {}

  void operator()(double part) const {  // from any thread
    if (!show) return;
    QMetaObject::invokeMethod(
        qApp,
        [owner = owner, show = show, part] {
          if (owner) show(part);
        },
        Qt::QueuedConnection);
  }

 private:
  QPointer<QObject> owner;
  std::function<void(double part)> show;
};
