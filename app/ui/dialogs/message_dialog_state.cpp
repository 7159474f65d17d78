/*
 * Turns a composed message into buttons for the view, and builds the yes-or-no questions ask and
 * confirm on its dialog.
 */
#include "ui/dialogs/message_dialog_state.h"

QVariantList MessageDialogState::answers() const {
  QVariantList buttons;
  // The values are left out: the view answers with an index, which choose looks up in a newly
  // composed message, so the order must be the same each time.
  for (const auto& answer : message().answers)
    buttons += QVariantMap{{"text", answer.text}, {"variant", answer.variant}};
  return buttons;
}

// A dismissed dialog gives an invalid QVariant, which toBool turns into false, the same as a
// refusal.
static Job<bool> isTrue(Navigator&, Job<QVariant> answer) { co_return (co_await std::move(answer)).toBool(); }

Job<bool> ask(ComposeMessage message) {
  auto& navigator = Navigator::instance();
  return isTrue(navigator, navigator.showDialog(std::make_unique<MessageDialogState>(std::move(message))));
}

Job<bool> confirm(std::function<Question()> question) {
  // The question is called anew for each composition, so its texts follow the language.
  return ask([question = std::move(question)] {
    const Question q = question();
    return Message{q.title, q.text, {{q.refuse, false}, {q.agree, true, q.variant}}};
  });
}
