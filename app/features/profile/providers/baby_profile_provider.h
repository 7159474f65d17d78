#pragma once
#include "core/state/provider.h"
#include "features/profile/models/baby_profile.h"

class BabyProfileNotifier : public DerivedHolder<BabyProfile> {
 public:
  BabyProfileNotifier();
  void save(const BabyProfile& profile);  // fails, and changes nothing, when the disk refuses it
};
extern const Provider<BabyProfileNotifier> babyProfileProvider;
