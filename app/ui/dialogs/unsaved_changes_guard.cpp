#include "ui/dialogs/unsaved_changes_guard.h"

#include <QGuiApplication>
#include <QQuickWindow>

#include "core/runtime/composed_word.h"
#include "ui/dialogs/message_dialog_state.h"

Job<bool> confirmDiscard() {
  return ask([] {
    return Message{AppText::translate("放弃未保存的修改？"),
                   AppText::translate("当前填写的内容尚未保存，离开后不会保留。已保存的记录不受影响。"),
                   {{AppText::translate("放弃并离开"), true},
                    {AppText::translate("继续编辑"), false, ButtonVariant::Primary}}};
  });
}

bool UnsavedChangesGuard::anyDirty() { return std::ranges::any_of(all, &UnsavedChangesGuard::dirty); }

UnsavedChangesGuard::UnsavedChangesGuard() {
  all.push_back(this);
  qApp->installEventFilter(this);
  setEnabled(false);
  connect(this, &UnsavedChangesGuard::changed, this, [this] {
    setEnabled((dirty && !onlyWindow) || busy);
    if (!busy) closeAfterwards();
  });
  connect(this, &BackHandler::backRequested, this, &UnsavedChangesGuard::leave);
}

// Many pages close once they have saved.
UnsavedChangesGuard::~UnsavedChangesGuard() {
  std::erase(all, this);
  closeAfterwards();
}

void UnsavedChangesGuard::closeAfterwards() {
  auto* const window = std::exchange(waiting, nullptr).data();
  if (!window) return;
  const auto close = [window, self = QPointer(this)] {  // once the page knows what has become of it
    if (!self || !self->failed) window->close();
  };
  QMetaObject::invokeMethod(window, close, Qt::QueuedConnection);
}

Job<> UnsavedChangesGuard::leave(QVariant result) {
  if (asking || busy) co_return;
  if (!closesWindow && Navigator::routeOf(this)->first()) co_return;  // a tab stays as it is
  asking = true;
  const bool agreed = co_await confirmDiscard();
  asking = false;
  const bool wholeWindow = std::exchange(closesWindow, false);
  if (!agreed || busy) co_return;
  if (!wholeWindow) {
    Navigator::routeOf(this)->close(result);
  } else if (window()) {
    windowMayClose = true;
    window()->close();  // a page that is saving holds it back
    windowMayClose = false;
  }
}

// It hears of it before the host, which closes the window.
bool UnsavedChangesGuard::eventFilter(QObject* closed, QEvent* event) {
  if (event->type() != QEvent::Close || !window() || closed != window()) return false;
  const bool wasComposed = isWordComposed();
  takeInComposedWord();
  if (wasComposed && !isWordComposed()) {  // pages may learn of it in the next turn of the event loop
    event->ignore();
    QMetaObject::invokeMethod(window(), &QWindow::close, Qt::QueuedConnection);
    return true;
  }
  emit windowCloses();
  if (!busy && (!dirty || windowMayClose)) return false;
  event->ignore();
  closesWindow = !busy;
  if (busy) waiting = window();
  leave({});
  return true;
}
