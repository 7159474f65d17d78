#pragma once
#include "core/state/provider.h"
#include "features/mother/models/hospital_contact.h"

class HospitalContactNotifier : public DerivedHolder<HospitalContact> {
 public:
  HospitalContactNotifier();
  void save(const HospitalContact& contact);  // in force at once; fails when the disk does not take it
};
extern const Provider<HospitalContactNotifier> hospitalContactProvider;
