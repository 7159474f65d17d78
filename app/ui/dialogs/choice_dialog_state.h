#pragma once
#include "core/navigation/navigator.h"
#include "ui/dialogs/message_dialog_state.h"

// A message whose answers are the rows of a short list, all with the same symbol.
class ChoiceDialogState : public MessageDialogState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString icon MEMBER icon CONSTANT)

 public:
  ChoiceDialogState(const QString& icon, ComposeMessage message)
      : MessageDialogState(std::move(message)), icon(icon) {}

 private:
  const QString icon;
};

// Lets the user choose one of them; none when the dialog is dismissed.
//   const auto baby = co_await choose<QString>("face", [babies] {
//     return Message{.title = tr("选择宝宝档案"), .answers = babies};
//   });
template<class T>
Job<std::optional<T>> choose(const QString& icon, ComposeMessage message) {
  return Navigator::instance().askDialog<T>(std::make_unique<ChoiceDialogState>(icon, std::move(message)));
}
