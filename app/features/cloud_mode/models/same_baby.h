#pragma once
#include "core/cloud/cloud_baby.h"

// Whether a profile in the cloud can be that of the baby whose dates are known here. Brothers and sisters are
// many months apart; a baby may be born months before its due date.
bool canBeSameBaby(const CloudBaby& baby, std::optional<QDate> birthDate, std::optional<QDate> dueDate);
