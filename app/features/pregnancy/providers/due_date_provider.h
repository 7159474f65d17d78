/*
 * Derives the due date from the preferences, and anew whenever their provider changes.
 */
#pragma once
#include <QDate>

#include "core/runtime/preferences_provider.h"
#include "core/state/provider.h"

inline const DerivedProvider<std::optional<QDate>> dueDateProvider{[](Observer& reader) {
  reader.watch(preferencesProvider);
  return Preferences::instance().date("due_date");
}};
