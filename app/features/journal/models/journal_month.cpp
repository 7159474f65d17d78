/*
 * Turns days into month keys, and those keys into dates, labels and the options of a menu.
 */
#include "features/journal/models/journal_month.h"

#include <QLocale>

#include "core/l10n/app_text.h"

QString journalMonth(QDate day) { return day.toString("yyyy-MM"); }

QDate firstOfJournalMonth(const QString& month) { return QDate::fromString(month + "-01", Qt::ISODate); }

QString journalMonthLabel(const QString& month) {
  const QDate first = firstOfJournalMonth(month);
  // A key that names no month, such as 2024-13, is shown as it stands.
  if (!first.isValid()) return month;
  if (AppText::language() == AppLanguage::english) return QLocale().toString(first, "MMMM yyyy");
  return AppText::translate("{0}年{1}月", {first.year(), first.month()});
}

QVariantList journalMonthOptions(QStringList months) {
  months.removeDuplicates();
  // Sorting as text gives the order of time because months have two digits: 2024-09 comes before
  // 2024-10.
  months.sort();
  QVariantList options{QVariantMap{{"value", QString()}, {"label", AppText::translate("全部月份")}}};
  for (auto month = months.crbegin(); month != months.crend(); ++month)
    options += QVariantMap{{"value", *month}, {"label", journalMonthLabel(*month)}};
  return options;
}
