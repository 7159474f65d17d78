/*
 * Derives the birth date from the preferences and writes it back, together with the mother's date
 * while the two count as one.
 */
#include "features/profile/providers/baby_birth_date_provider.h"

#include "core/runtime/failure.h"
#include "core/runtime/preferences_provider.h"
#include "core/time/instant.h"
#include "features/profile/providers/app_navigation_provider.h"

static constexpr auto key = "baby_birth_date", motherKey = "postpartum_start_date";

BabyBirthDateNotifier::BabyBirthDateNotifier()
    : DerivedHolder([](Observer& reader) {
        reader.watch(preferencesProvider);
        return Preferences::instance().date(key);
      }) {}

void BabyBirthDateNotifier::save(std::optional<QDate> date) {
  // An empty optional sorts before any date, so forgetting passes.
  if (date > Instant::now().date()) throw UserFailure(tr("出生日期不能晚于今天"));
  auto& preferences = Preferences::instance();
  const Json day = date ? Json(Instant(*date).toString()) : Json();
  Json changes{{key, day}};
  const auto before = preferences.date(key), mothers = preferences.date(motherKey);
  // Say both are 5 May and the birth date is cleared outside a pregnancy: hers stays and is kept
  // in `left`. If 7 May is saved next and hers is still 5 May, both become 7 May.
  shared = before ? before == mothers : shared && mothers == left;
  const bool pregnant = read(careStageProvider).value.value_or(std::nullopt) == CareStage::pregnancy;
  const bool both = shared && (date || pregnant);
  if (both) changes[motherKey] = day;
  preferences.save(changes);
  left = both ? date : mothers;
}

const Provider<BabyBirthDateNotifier> babyBirthDateProvider;
