/*
 * Derives the hospital contact from two stored strings, either of which may be absent and then
 * reads as empty. Because the holder watches preferencesProvider, save() writes only to
 * Preferences and sets no value of its own.
 */
#include "features/mother/providers/hospital_contact_provider.h"

#include "core/runtime/preferences_provider.h"

HospitalContactNotifier::HospitalContactNotifier()
    : DerivedHolder([](Observer& reader) {
        reader.watch(preferencesProvider);
        const auto& preferences = Preferences::instance();
        return HospitalContact{preferences.string("hospital_name").value_or(QString()),
                               preferences.string("hospital_phone").value_or(QString())};
      }) {}

void HospitalContactNotifier::save(const HospitalContact& contact) {
  // A name or phone made only of blanks becomes empty here.
  const HospitalContact trimmed{contact.name.trimmed(), contact.phone.trimmed()};
  Preferences::instance().save({{"hospital_name", trimmed.name}, {"hospital_phone", trimmed.phone}});
}

const Provider<HospitalContactNotifier> hospitalContactProvider;
