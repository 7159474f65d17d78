/*
 * Reads name and gender out of the preferences and writes both in one save. No value is set here
 * directly: the holder follows the preferences it watches.
 */
#include "features/profile/providers/baby_profile_provider.h"

#include "core/runtime/preferences_provider.h"

BabyProfileNotifier::BabyProfileNotifier()
    : DerivedHolder([](Observer& reader) {
        reader.watch(preferencesProvider);
        const auto& preferences = Preferences::instance();
        // A missing name reads as empty, for which displayName() has its own word.
        return BabyProfile{preferences.string("baby_name").value_or(QString()),
                           fromStoredOrDefault<BabyGender>(preferences.string("baby_gender"))};
      }) {}

void BabyProfileNotifier::save(const BabyProfile& profile) {
  const BabyProfile trimmed{profile.name.trimmed(), profile.gender};
  Preferences::instance().save({{"baby_name", trimmed.name}, {"baby_gender", storedText(trimmed.gender)}});
}

const Provider<BabyProfileNotifier> babyProfileProvider;
