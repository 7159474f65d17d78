#pragma once
#include "core/l10n/app_text.h"
#include "core/navigation/navigator.h"
#include "core/theme/looks.h"

// A title, a text and buttons. The value of the chosen button is the dialog's result; there is none when the
// dialog is dismissed.
struct Message {
  struct Answer {
    QString text;
    QVariant value;
    ButtonVariant::Name variant = ButtonVariant::Ghost;
  };
  QString title, text;
  std::vector<Answer> answers;
};

// A message is composed again when the language changes, so its function must capture values only.
using ComposeMessage = std::function<Message()>;

class MessageDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString text READ text NOTIFY changed)
  Q_PROPERTY(QVariantList answers READ answers NOTIFY changed)

 public:
  explicit MessageDialogState(ComposeMessage message) : message(std::move(message)) {}

  QString title() const { return message().title; }
  QString text() const { return message().text; }
  QVariantList answers() const;
  Q_INVOKABLE void choose(int answer) { close(message().answers.at(size_t(answer)).value); }

 private:
  const ComposeMessage message;
};

// Shows the message; whether the answer `true` was chosen.
Job<bool> ask(ComposeMessage message);

struct Question {
  QString title, text;
  QString agree = AppText::translate("确认");
  QString refuse = AppText::translate("取消");
  ButtonVariant::Name variant = ButtonVariant::Primary;  // Ghost: the Enter key does not agree at once
};

// Whether the user agrees:
//   const bool agreed = co_await confirm([] {
//     return Question{tr("删除这条记录？"), tr("删除后无法恢复。"), tr("删除")};
//   });
Job<bool> confirm(std::function<Question()> question);
