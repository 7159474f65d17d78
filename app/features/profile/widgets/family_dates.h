#pragma once
#include <QDate>

#include "core/async/job.h"

// The calendars for the dates of the family; none when the user chooses nothing. What is known can always
// be chosen: to look at it must not change it. The due date of a baby that was born long ago counts too: its
// corrected age goes by it.
Job<std::optional<QDate>> pickDueDate(std::optional<QDate> known, std::optional<QDate> birth = {});
Job<std::optional<QDate>> pickBirthDate(std::optional<QDate> known);
Job<std::optional<QDate>> pickPostpartumStart(std::optional<QDate> known);
