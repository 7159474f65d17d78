/*
 * Shares the stored due date for reading, empty when there is none.
 */
#pragma once
#include <QDate>

#include "core/state/provider.h"

extern const DerivedProvider<std::optional<QDate>> dueDateProvider;
