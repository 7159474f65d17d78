/*
 * Holds the words and the month looked for, and the months on offer.
 */
#include "features/cloud_journal/widgets/cloud_browse.h"

#include "features/journal/models/journal_month.h"

void CloudBrowse::setSearch(const QString& text) {
  search = text;
  query = JournalTextQuery(text);
  emit changed();
}

void CloudBrowse::setMonth(const QString& wanted) {
  month = wanted;
  emit changed();
}

void CloudBrowse::clear() {
  // Cleared first, as the signal from setSearch() serves for both.
  month.clear();
  setSearch({});
}

void CloudBrowse::offerMonths(const QStringList& named) {
  // The chosen month stays on offer even if the list lacks it.
  const auto next = journalMonthOptions(month.isEmpty() ? named : named + QStringList{month});
  if (next == months) return;
  months = next;
  emit monthsChanged();
}
