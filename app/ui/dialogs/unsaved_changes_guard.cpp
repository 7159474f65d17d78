#include "ui/dialogs/unsaved_changes_guard.h"

#include <QQuickWindow>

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
  setEnabled(false);
  connect(this, &UnsavedChangesGuard::changed, this, [this] { setEnabled(dirty || busy); });
  connect(this, &BackHandler::backRequested, this, &UnsavedChangesGuard::leave);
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

void UnsavedChangesGuard::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
  BackHandler::itemChange(change, data);
}

bool UnsavedChangesGuard::eventFilter(QObject*, QEvent* event) {
  if (event->type() == QEvent::Close) emit windowCloses();
  if (event->type() != QEvent::Close || !(busy || (dirty && !windowMayClose))) return false;
  event->ignore();
  closesWindow = !busy;
  leave({});
  return true;
}
