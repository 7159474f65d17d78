#pragma once
#include <QDate>

#include "core/state/provider.h"

class BabyBirthDateNotifier : public DerivedHolder<std::optional<QDate>> {
 public:
  BabyBirthDateNotifier();
  // None forgets it; a day to come fails with a UserFailure. Where the mother's delivery date was the same
  // day, it goes along with one that is corrected, and in a pregnancy also with one that is forgotten: the
  // parenting had begun too early.
  void save(std::optional<QDate> date);

 private:
  bool shared = false;        // with the mother; also once it was cleared, which many do to correct it
  std::optional<QDate> left;  // hers, after the last change: who has changed it since means that day
};
extern const Provider<BabyBirthDateNotifier> babyBirthDateProvider;
