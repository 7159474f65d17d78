/*
 * Declares the baby's feeding, diaper and sleep-check records together with the words under which
 * their enums are stored and shown. The records are plain values: fromMap builds them from a row,
 * toMap gives the columns back, and an empty optional means that nothing was entered.
 */
#pragma once
#include "core/db/column_map.h"
#include "core/l10n/enum_words.h"

// wordsOf below lists its entries in this same order. The nursing timer accepts only the two
// breast values as a side.
enum class FeedingType { breastLeft, breastRight, bottle, expressedMilk, formula, solid, water };
template<>
inline constexpr auto wordsOf<FeedingType> = std::to_array<EnumWords>({
    {"breast_left", QT_TR_NOOP("亲喂左侧")},
    {"breast_right", QT_TR_NOOP("亲喂右侧")},
    {"bottle", QT_TR_NOOP("瓶喂（未分类）")},
    {"expressed_milk", QT_TR_NOOP("瓶喂母乳")},
    {"formula", QT_TR_NOOP("配方奶")},
    {"solid", QT_TR_NOOP("辅食")},
    {"water", QT_TR_NOOP("饮水")},
});
// The bottle marked 未分类, so a feeding that falls back to it claims neither breast milk nor
// formula.
template<>
inline constexpr auto defaultOf<FeedingType> = FeedingType::bottle;

enum class DiaperType { pee, poop, both };
template<>
inline constexpr auto wordsOf<DiaperType> = std::to_array<EnumWords>({
    {"pee", QT_TR_NOOP("小便")},
    {"poop", QT_TR_NOOP("大便")},
    {"both", QT_TR_NOOP("大小便")},
});
// Chinese has one word for both and for any change of diapers, English has two.
template<>
inline QString label(DiaperType type) {
  if (type == DiaperType::both) return AppText::tr("大小便", "both");
  // The number of the enum is the index: poop is 1 and gives 大便. A value without an entry makes
  // at() throw.
  return AppText::translate(wordsOf<DiaperType>.at(size_t(type)).label);
}

struct BabyFeedingRecord {
  std::optional<qint64> id;  // none before it is stored
  Instant feedTime;
  FeedingType type = FeedingType::bottle;
  std::optional<double> amountMl;
  std::optional<int> durationMinutes;
  std::optional<QString> note;
  Instant createdAt;

  static BabyFeedingRecord fromMap(const Columns& row);
  ColumnMap toMap() const;

  QString summary() const;  // one line, without the note
};

struct BabyDiaperRecord {
  std::optional<qint64> id;
  Instant recordTime;
  DiaperType type = DiaperType::pee;
  // Kept as text, not as enums; eventOf passes each through stoolLabel to show it.
  std::optional<QString> stoolColor, stoolTexture, stoolAmount;
  std::optional<QString> note;
  Instant createdAt;

  static BabyDiaperRecord fromMap(const Columns& row);
  ColumnMap toMap() const;
};

// A look at how safely the baby sleeps.
struct BabySleepCheckRecord {
  std::optional<qint64> id;
  Instant recordTime;
  bool backSleep = false;
  bool firmFlatSurface = false;
  bool noLooseItems = false;
  bool separateSleepSpace = false;
  std::optional<QString> note;
  Instant createdAt;

  static BabySleepCheckRecord fromMap(const Columns& row);
  ColumnMap toMap() const;

  QString summary() const;  // one line
};
