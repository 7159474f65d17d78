/*
 * Reads the due date from the preferences it watches; nothing is written here.
 */
#include "features/profile/providers/due_date_provider.h"

#include "core/runtime/preferences_provider.h"

const DerivedProvider<std::optional<QDate>> dueDateProvider{[](Observer& reader) {
  reader.watch(preferencesProvider);
  return Preferences::instance().date("due_date");
}};
