#pragma once
#include "core/time/instant.h"

// Durations, times gone by and the baby's age, in the words of the user's language.

QString durationLabel(Instant::Duration duration);       // 2 小时 5 分钟
QString durationShortLabel(Instant::Duration duration);  // 2.1 小时
QString nursingClock(qint64 seconds);                    // 75:03, never hours
QString relativeElapsedShort(Instant time, Instant now);

int babyAgeDays(QDate birth, QDate day);  // 0 on the day of birth, negative before it
int babyAgeMonths(QDate birth, QDate day);
QString babyAgeLabel(std::optional<QDate> birth, QDate day);

// A day that is celebrated: the 30th, 60th, 100th and 180th of life, and the first birthday.
struct BabyMilestoneDay {
  QString label, title, message;
};
std::optional<BabyMilestoneDay> specialBabyMilestoneDay(QDate birth, QDate today, const QString& name);
