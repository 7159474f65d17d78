/*
 * Puts durations, times gone by and the baby's age into translated text. Durations first pass
 * through wholeMinutes, so the labels never show a negative time and drop begun minutes. Ages are
 * counted in calendar days and months from the date of birth, and the celebrated days build on the
 * same count of days.
 */
#include "features/parenting/models/parenting_texts.h"

#include "core/l10n/app_text.h"

using namespace std::chrono;

// None for what began later than now: the clock was set back.
static qint64 wholeMinutes(Instant::Duration duration) {
  return std::max<qint64>(0, duration_cast<minutes>(duration).count());
}

// 59 minutes stay minutes, while 60 already read as 1 hour 0 minutes.
QString durationLabel(Instant::Duration duration) {
  const qint64 minutes = wholeMinutes(duration);
  if (minutes < 60) return AppText::translate("{0} 分钟", {minutes});
  return AppText::translate("{0} 小时 {1} 分钟", {minutes / 60, minutes % 60});
}

QString durationShortLabel(Instant::Duration duration) {
  const qint64 minutes = wholeMinutes(duration);
  if (minutes < 60) return AppText::translate("{0} 分钟", {minutes});
  if (minutes % 60 == 0) return AppText::translate("{0} 小时", {minutes / 60});
  // Rounds to the nearest tenth of an hour, which is 6 minutes: 125 minutes give 128 / 6 = 21, so
  // 2.1.
  const qint64 tenths = (minutes + 3) / 6;
  return AppText::translate("{0} 小时", {QString("%1.%2").arg(tenths / 10).arg(tenths % 10)});
}

QString nursingClock(qint64 seconds) {
  return QString("%1:%2").arg(seconds / 60, 2, 10, QChar('0')).arg(seconds % 60, 2, 10, QChar('0'));
}

QString relativeElapsedShort(Instant time, Instant now) {
  const qint64 minutes = wholeMinutes(now - time), hours = minutes / 60;
  if (minutes <= 1) return AppText::translate("刚刚");
  if (hours == 0) return AppText::translate("{0} 分钟前", {minutes});
  // Asked before the whole hours, or 48 hours would read as hours and not as 2 days.
  if (hours >= 24) return AppText::translate("{0} 天前", {hours / 24});
  if (minutes % 60 == 0) return AppText::translate("{0} 小时前", {hours});
  return AppText::translate("{0}小时{1}分前", {hours, minutes % 60});
}

int babyAgeDays(QDate birth, QDate day) { return int(birth.daysTo(day)); }

int babyAgeMonths(QDate birth, QDate day) {
  const int months = 12 * (day.year() - birth.year()) + day.month() - birth.month();
  // In a shorter month the last day stands in: a baby born on the 31st is one month older on 30
  // April, not only in May.
  const int monthlyBirthday = std::min(birth.day(), day.daysInMonth());
  return std::max(0, day.day() < monthlyBirthday ? months - 1 : months);
}

QString babyAgeLabel(std::optional<QDate> birth, QDate day) {
  if (!birth) return AppText::translate("尚未设置出生日期");
  const int days = babyAgeDays(*birth, day), months = babyAgeMonths(*birth, day);
  // This must come before the question for month 0, since babyAgeMonths gives 0 for days before
  // the birth too.
  if (days < 0) return AppText::translate("请核对出生日期");
  if (months == 0) return AppText::translate("出生 {0} 天", {days});
  return AppText::translate("{0} 月龄 · 出生 {1} 天", {months, days});
}

std::optional<BabyMilestoneDay> specialBabyMilestoneDay(QDate birth, QDate today, const QString& name) {
  struct Day {
    int dayOfLife;
    const char *label, *title, *message;
  };
  // The day of birth is day 1, so the first birthday is day 366, or 367 when a 29 February lies
  // between.
  const int firstBirthday = babyAgeDays(birth, birth.addYears(1)) + 1;
  const Day days[] = {
      {30, QT_TR_NOOP("满月纪念"), QT_TR_NOOP("{0}满月啦"),
       QT_TR_NOOP("来到世界的第 30 天，谢谢你岚栖长大，也辛苦这一个月的温柔照护。")},
      {60, QT_TR_NOOP("双满月"), QT_TR_NOOP("陪伴{0}的第 60 天"),
       QT_TR_NOOP("眼神和微笑越来越丰富，把今天的小表情收进回忆吧。")},
      {100, QT_TR_NOOP("百天纪念"), QT_TR_NOOP("{0}百天快乐"),
       QT_TR_NOOP("走过整整一百个昼夜，每一个平凡的小日常都闪闪发光。")},
      {180, QT_TR_NOOP("半岁纪念"), QT_TR_NOOP("{0}半岁啦"),
       QT_TR_NOOP("解锁了更多探索世界的小本领，留下今天的小脚印吧。")},
      {firstBirthday, QT_TR_NOOP("周岁纪念"), QT_TR_NOOP("{0}一周岁快乐"),
       QT_TR_NOOP("春夏秋冬走完第一圈，愿你继续按自己的节奏自在生长。")},
  };
  for (const auto& day : days)
    if (babyAgeDays(birth, today) + 1 == day.dayOfLife)
      return BabyMilestoneDay{AppText::translate(day.label), AppText::translate(day.title, {name}),
                              AppText::translate(day.message)};
  return {};
}
