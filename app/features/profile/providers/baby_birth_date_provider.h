#pragma once
#include <QDate>

#include "core/state/provider.h"

class BabyBirthDateNotifier : public DerivedHolder<std::optional<QDate>> {
 public:
  BabyBirthDateNotifier();
  // None forgets it; a day to come fails with a UserFailure. The mother's delivery date goes along with one
  // that is corrected, where both were the same day.
  void save(std::optional<QDate> date);

 private:
  std::optional<QDate> before;  // also once it was cleared: many correct a date by clearing it first
};
extern const Provider<BabyBirthDateNotifier> babyBirthDateProvider;
