#pragma once
#include "core/l10n/enum_words.h"

enum class BabyGender { unknown, boy, girl };
template<>
inline constexpr auto wordsOf<BabyGender> = std::to_array<EnumWords>({{"unknown"}, {"boy"}, {"girl"}});

struct BabyProfile {
  QString name;  // may be empty
  BabyGender gender = BabyGender::unknown;

  QString displayName() const {
    const QString given = name.trimmed();
    return given.isEmpty() ? AppText::translate("宝宝") : given;
  }

  // Not what stands in until one is told: that may have been stored in any language.
  static bool isName(const QString& text) {
    return !QStringList{"", "宝宝", "寶寶", "Baby"}.contains(text.trimmed());
  }
  bool operator==(const BabyProfile&) const = default;
};
