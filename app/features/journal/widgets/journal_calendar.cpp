/*
 * Turns the summaries of a month into one list row for each of its days. Showing a month sets its
 * first day, from which the name, the neighbouring months and the leading blanks are worked out on
 * demand, counts the days with entries, replaces the rows and then announces the change.
 */
#include "features/journal/widgets/journal_calendar.h"

#include <QLocale>

#include "core/l10n/app_text.h"
#include "core/time/instant.h"
#include "features/journal/models/journal_month.h"
#include "features/journal/widgets/journal_attachment.h"

static QVariantMap dayRow(QDate day, QDate today, const JournalCalendarDaySummary& summary) {
  QStringList spoken{QLocale().toString(day, QLocale::LongFormat)};
  if (summary.entries) spoken += AppText::fill(AppText::tr("{0} 篇", "a day"), {summary.entries});
  if (summary.milestone) spoken += AppText::tr("里程碑", "a day");
  return {{"day", day},
          {"number", day.day()},
          {"name", spoken.join(' ')},
          {"isToday", day == today},
          {"isFuture", day > today},
          {"entryId", summary.entryId},
          {"hasEntries", summary.entries > 0},
          {"hasMilestone", summary.milestone},
          {"photo", summary.preview ? QVariant::fromValue(JournalAttachment(*summary.preview)) : QVariant()}};
}

void JournalCalendar::show(const QString& month, const Days& summaries) {
  const QDate today = Instant::now().date(), wanted = firstOfJournalMonth(month);
  // The fallback keeps this date valid, as turned() and hasNext() count from it.
  first = wanted.isValid() ? wanted : QDate(today.year(), today.month(), 1);
  daysKept = 0;
  std::vector<ListRows::Row> next;
  for (int i = 0; i < first.daysInMonth(); ++i) {
    const QDate day = first.addDays(i);
    const auto summary = summaries.value(day);
    if (summary.entries) ++daysKept;
    // The row holds copies, so it can be built after this call has ended.
    next.push_back({i, [=] { return dayRow(day, today, summary); }});
  }
  rows.show(std::move(next));
  emit changed();
}

QString JournalCalendar::month() const { return journalMonth(first); }
QString JournalCalendar::turned(int months) const { return journalMonth(first.addMonths(months)); }
// With March 2024 shown this stays false until 1 April.
bool JournalCalendar::hasNext() const { return first.addMonths(1) <= Instant::now().date(); }
