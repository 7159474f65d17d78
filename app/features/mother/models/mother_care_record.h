/*
 * Defines an entry of the mother's care with its stages and types, and ties each enumerator to a
 * stored word and a label. The database holds the words, not the numbers of the enumerators.
 */
#pragma once
#include "core/db/column_map.h"
#include "core/l10n/enum_words.h"

enum class MotherCareStage { pregnancy, postpartum };
template<>
inline constexpr auto wordsOf<MotherCareStage> =
    std::to_array<EnumWords>({{"pregnancy", QT_TR_NOOP("孕期")}, {"postpartum", QT_TR_NOOP("产后")}});

enum class MotherCareType {
  water,
  meal,
  rest,
  mood,
  discomfort,
  lochia,
  pain,
  temperature,
  bloodPressure,
  breastfeeding
};
// The first word is what rows contain, so changing it would cut off entries already stored; the
// second is the label to translate. The pairs follow the order of the enumerators.
template<>
inline constexpr auto wordsOf<MotherCareType> = std::to_array<EnumWords>({
    {"water", QT_TR_NOOP("补水")},
    {"meal", QT_TR_NOOP("营养餐")},
    {"rest", QT_TR_NOOP("休息")},
    {"mood", QT_TR_NOOP("心情")},
    {"discomfort", QT_TR_NOOP("不适")},
    {"lochia", QT_TR_NOOP("出血观察")},
    {"pain", QT_TR_NOOP("疼痛")},
    {"temperature", QT_TR_NOOP("体温")},
    {"blood_pressure", QT_TR_NOOP("血压")},
    {"breastfeeding", QT_TR_NOOP("哺乳")},
});
// Stands in when a row has no type.
template<>
inline constexpr auto defaultOf<MotherCareType> = MotherCareType::meal;

// One entry of the mother's daily care.
struct MotherCareRecord {
  std::optional<qint64> id;  // none before it is stored
  Instant recordTime;
  MotherCareStage stage = MotherCareStage::pregnancy;
  MotherCareType type = MotherCareType::meal;
  std::optional<QString> value, note;
  Instant createdAt;

  static MotherCareRecord fromMap(const Columns& row);
  ColumnMap toMap() const;

  QString title() const;                           // 补水 · 300 ml
  QString details(const QString& timeForm) const;  // the time, and the note below it
};
