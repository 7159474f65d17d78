/*
 * Asks for a family's name and its baby, with the first baby chosen beforehand, and closes only
 * with a name that is not blank.
 */
#include "features/cloud_family/screens/create_family_dialog_state.h"

#include "core/runtime/composed_word.h"

// Reads the member, as the parameter has already been moved from.
CreateFamilyDialogState::CreateFamilyDialogState(std::vector<CloudBaby> choice)
    : choice(std::move(choice)), baby(this->choice.empty() ? QString() : this->choice.front().id) {}

QVariantList CreateFamilyDialogState::babies() const {
  QVariantList options;
  for (const auto& one : choice) options += QVariantMap{{"value", one.id}, {"label", one.name}};
  return options;
}

void CreateFamilyDialogState::create() {
  takeInComposedWord();
  // The flag stays set, but nameError() also looks at the name, so the message goes once one is
  // typed.
  nameless = !hasName();
  if (nameless)
    emit changed();
  else
    close(QVariant::fromValue(NewFamily{name.trimmed(), baby}));
}
