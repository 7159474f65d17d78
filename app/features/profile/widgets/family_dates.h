#pragma once
#include <QDate>

#include "core/async/job.h"

// The calendars for the dates of the family; none when the user chooses nothing. What is known can always
// be chosen: to look at it must not change it.
Job<std::optional<QDate>> pickDueDate(std::optional<QDate> known);
Job<std::optional<QDate>> pickBirthDate(std::optional<QDate> known);
Job<std::optional<QDate>> pickPostpartumStart(std::optional<QDate> known);
