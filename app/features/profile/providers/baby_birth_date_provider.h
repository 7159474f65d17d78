#pragma once
#include <QDate>

#include "core/state/provider.h"

class BabyBirthDateNotifier : public DerivedHolder<std::optional<QDate>> {
 public:
  BabyBirthDateNotifier();
  void save(std::optional<QDate> date);  // none forgets it; a day to come fails with a UserFailure
};
extern const Provider<BabyBirthDateNotifier> babyBirthDateProvider;
