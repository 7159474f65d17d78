/*
 * Gathers the text of each choice, in order, into the rows of the list.
 */
#include "ui/dialogs/choice_dialog_state.h"

QStringList ChoiceDialogState::texts() const {
  QStringList rows;
  for (const auto& choice : choices().choices) rows += choice.text;
  return rows;
}
