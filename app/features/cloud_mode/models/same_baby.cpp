/*
 * Looks for what speaks against one and the same baby: two names that differ, or two dates too far
 * apart. A missing name or date speaks against nothing.
 */
#include "features/cloud_mode/models/same_baby.h"

#include <QDate>

#include "features/profile/models/baby_profile.h"

static std::optional<QDate> dateOf(const std::optional<QString>& text) {
  return text ? std::optional(QDate::fromString(*text, Qt::ISODate)) : std::nullopt;
}

static bool apart(std::optional<QDate> a, std::optional<QDate> b, int days) {
  return a && b && qAbs(a->daysTo(*b)) > days;
}

static bool differ(const QString& a, const QString& b) {
  return BabyProfile::isName(a) && BabyProfile::isName(b) && a.compare(b, Qt::CaseInsensitive) != 0;
}

bool canBeSameBaby(const CloudBaby& baby, const QString& name, std::optional<QDate> birthDate,
                   std::optional<QDate> dueDate) {
  const auto birth = dateOf(baby.birthDate), due = dateOf(baby.dueDate);
  // Without two births or two due dates to compare, a birth is held against a due date: 1 March
  // and 1 June are 92 days apart and pass, 1 March and 1 August are 153 and do not.
  const bool compared = (birth && birthDate) || (due && dueDate);
  return !differ(baby.name.trimmed(), name.trimmed()) && !apart(birth, birthDate, 31) &&
         !apart(due, dueDate, 31) &&
         (compared || (!apart(birth, dueDate, 130) && !apart(due, birthDate, 130)));
}
