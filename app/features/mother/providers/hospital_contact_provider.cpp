#include "features/mother/providers/hospital_contact_provider.h"

#include "core/runtime/preferences.h"

HospitalContactNotifier::HospitalContactNotifier()
    : DerivedHolder([](Observer&) {
        const auto& preferences = Preferences::instance();
        return HospitalContact{preferences.string("hospital_name").value_or(QString()),
                               preferences.string("hospital_phone").value_or(QString())};
      }) {}

void HospitalContactNotifier::save(const HospitalContact& contact) {
  const HospitalContact trimmed{contact.name.trimmed(), contact.phone.trimmed()};
  publish(trimmed);
  Preferences::instance().save({{"hospital_name", trimmed.name}, {"hospital_phone", trimmed.phone}});
}
