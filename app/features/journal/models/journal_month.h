#pragma once
#include <QDate>
#include <QVariant>

// Lists of a journal name a month as in 2024-03.
QString journalMonth(QDate day);
QDate firstOfJournalMonth(const QString& month);  // invalid for what is no month
QString journalMonthLabel(const QString& month);

// What a menu of months offers: all of them, then each from the newest on.
QVariantList journalMonthOptions(QStringList months);
