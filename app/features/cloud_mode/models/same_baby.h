#pragma once
#include "core/cloud/cloud_baby.h"

// Whether a profile in the cloud can be that of the baby who is known here. Brothers and sisters are many
// months apart, but for twins, who have names; a baby may be born months before its due date.
bool canBeSameBaby(const CloudBaby& baby, const QString& name, std::optional<QDate> birthDate,
                   std::optional<QDate> dueDate);
