#pragma once
#include <QDate>

#include "core/runtime/preferences.h"
#include "core/state/provider.h"

// Whoever writes the preference invalidates this.
inline const DerivedProvider<std::optional<QDate>> dueDateProvider{
    [](Observer&) { return Preferences::instance().date("due_date"); }};
