#pragma once
#include "core/l10n/enum_words.h"

enum class BabyGender { unknown, boy, girl };
template<>
inline constexpr auto wordsOf<BabyGender> = std::to_array<EnumWords>({{"unknown"}, {"boy"}, {"girl"}});

struct BabyProfile {
  QString name;  // may be empty
  BabyGender gender = BabyGender::unknown;

  static QString noName() { return AppText::translate("宝宝"); }  // stands in until one is told
  QString displayName() const {
    const QString given = name.trimmed();
    return given.isEmpty() ? noName() : given;
  }
  bool operator==(const BabyProfile&) const = default;
};
