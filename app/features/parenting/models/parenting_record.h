#pragma once
#include "core/db/column_map.h"
#include "core/l10n/enum_words.h"

enum class ParentingKind { feeding, diaper, sleep, measurement, care, play, milestone, intake, sleepCheck };
template<>
inline constexpr auto wordsOf<ParentingKind> = std::to_array<EnumWords>({
    {"feeding", QT_TR_NOOP("喂养")},
    {"diaper", QT_TR_NOOP("大小便")},
    {"sleep", QT_TR_NOOP("睡眠")},
    {"measurement", QT_TR_NOOP("生长与体征")},
    {"care", QT_TR_NOOP("日常护理")},
    {"play", QT_TR_NOOP("陪伴互动")},
    {"milestone", QT_TR_NOOP("成长瞬间")},
    {"intake", QT_TR_NOOP("补充与用药")},
    {"sleepCheck", QT_TR_NOOP("安全睡眠检查")},
});
const char* tableOf(ParentingKind kind);

enum class BabyMetric { weight, length, head, temperature };
template<>
inline constexpr auto wordsOf<BabyMetric> = std::to_array<EnumWords>({
    {"weight", QT_TR_NOOP("体重")},
    {"length", QT_TR_NOOP("身长")},
    {"head", QT_TR_NOOP("头围")},
    {"temperature", QT_TR_NOOP("体温")},
});
struct MetricRange {
  const char* unit;
  double min, max;  // what lies outside is hardly possible
};
MetricRange rangeOf(BabyMetric metric);

struct BabySleepRecord {
  std::optional<qint64> id;  // none before it is stored
  Instant startTime;
  std::optional<Instant> endTime;  // none while the baby sleeps
  std::optional<QString> note;

  static BabySleepRecord fromMap(const Columns& row);
  ColumnMap toMap() const;

  Instant::Duration withinDay(QDate day, Instant now) const;  // how much of the sleep falls on the day
};

struct BabyMeasurement {
  std::optional<qint64> id;
  Instant recordTime;
  BabyMetric metric = BabyMetric::weight;
  double value = 0;  // in the metric's unit
  std::optional<QString> note;

  static BabyMeasurement fromMap(const Columns& row);
  ColumnMap toMap() const;
};

// Daily care, play, a milestone or an intake.
struct BabyDailyRecord {
  std::optional<qint64> id;
  Instant recordTime;
  ParentingKind kind = ParentingKind::care;
  QString title;
  std::optional<int> minutes;
  std::optional<double> dose;
  std::optional<QString> unit, note;
  std::optional<qint64> planId;  // the supplement plan that an intake follows

  static BabyDailyRecord fromMap(const Columns& row);
  ColumnMap toMap() const;
};

struct BabySupplementPlan {
  std::optional<qint64> id;
  QString name;
  double dose = 0;
  QString unit;
  std::optional<QString> note;
  bool reminder = false;  // every day at this time
  int hour = 9, minute = 0;

  static BabySupplementPlan fromMap(const Columns& row);
  ColumnMap toMap() const;
};
