#pragma once
#include <stop_token>

#include "core/async/progress.h"
#include "core/navigation/navigator.h"

// Shows how far work is that takes long. Closing it stops the work.
class ProgressDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(double part MEMBER part NOTIFY changed)  // from 0 to 1

 public:
  explicit ProgressDialogState(const char* title) : source(title) {}
  QString title() const { return AppText::translate(source); }
  void show(double now);

 private:
  const char* const source;
  double part = 0;
};

// The dialog for as long as it lives. When it goes, the work is stopped.
class ProgressDialog {
 public:
  explicit ProgressDialog(const char* title);
  ProgressDialog(const ProgressDialog&) = delete;
  ~ProgressDialog();

  std::stop_token cancelled() const { return stop.get_token(); }
  Progress progress() const;

 private:
  std::stop_source stop;
  QPointer<ProgressDialogState> state;
};

template<class T>
using LongWork = std::function<QCoro::Task<T>(std::stop_token cancelled, Progress progress)>;

// Runs work beside the UI thread under such a dialog, and gives its result; none when the user has stopped
// it:
//   const auto made = co_await withProgress<QString>(
//       *this, QT_TR_NOOP("正在准备导出文件，请稍候"),
//       [&](std::stop_token cancelled, Progress progress) { return write(…, cancelled, progress); });
template<class T>
Job<std::optional<T>> withProgress(ScreenState&, const char* title, LongWork<T> work) {
  const ProgressDialog dialog(title);
  try {
    T result = co_await work(dialog.cancelled(), dialog.progress());
    if (!dialog.cancelled().stop_requested()) co_return result;
  } catch (const std::exception&) {
    if (!dialog.cancelled().stop_requested()) throw;
  }
  co_return std::nullopt;
}
