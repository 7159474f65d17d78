#pragma once
#include "core/state/provider.h"
#include "features/mother/models/hospital_contact.h"

class HospitalContactNotifier : public DerivedHolder<HospitalContact> {
 public:
  HospitalContactNotifier();
  void save(const HospitalContact& contact);  // fails, and changes nothing, when the disk refuses it
};
extern const Provider<HospitalContactNotifier> hospitalContactProvider;
