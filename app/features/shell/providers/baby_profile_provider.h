#pragma once
#include "core/state/provider.h"
#include "features/shell/models/baby_profile.h"

class BabyProfileNotifier : public DerivedHolder<BabyProfile> {
 public:
  BabyProfileNotifier();
  void save(const BabyProfile& profile);  // in force at once; fails when the disk does not take it
};
extern const Provider<BabyProfileNotifier> babyProfileProvider;
