/*
 * Models one month as 42 cells, six whole weeks, that run over into the months beside it. The
 * first day of the shown month and the locale's first weekday fix which date a cell stands for,
 * and dayIn and cellOf convert between the two. Clicks and keys come in as cells and go out as the
 * signals picked and reached; the chosen days change only through choose. Every change of month or
 * choice ends in update, which makes the views read again.
 */
#include "ui/dialogs/calendar_month.h"

#include <QLocale>

#include "core/l10n/app_text.h"
#include "core/time/instant.h"

// Raising last to at least first keeps the bounds in order, which std::clamp needs here and in the
// other methods.
CalendarMonth::CalendarMonth(QDate f, QDate l, QDate chosen) : first(f), last(std::max(f, l)) {
  chosenFrom = chosenTo = std::clamp(chosen, first, last);
  shown = QDate(chosenFrom.year(), chosenFrom.month(), 1);
  // Texts are composed when they are read, so after a change of language the views only have to
  // read them again.
  connect(&AppText::instance(), &AppText::languageChanged, this, &CalendarMonth::update);
}

void CalendarMonth::choose(QDate from, QDate to) {
  chosenFrom = from;
  chosenTo = to;
  update();
}

void CalendarMonth::show(int year, int month) {
  // The lower bound is the first of the month, not first itself: with first on 15 March, asking
  // for March must not be moved on to the 15th, and February becomes March.
  const QDate day = std::clamp(QDate(year, month, 1), QDate(first.year(), first.month(), 1), last);
  shown = QDate(day.year(), day.month(), 1);
  update();
}

void CalendarMonth::turn(int months) {
  const QDate there = shown.addMonths(months);
  show(there.year(), there.month());
}

void CalendarMonth::pick(int cell) { emit picked(dayIn(cell)); }

static QDate goal(QDate day, int key) {
  switch (key) {
    case Qt::Key_Left:
      return day.addDays(-1);
    case Qt::Key_Right:
      return day.addDays(1);
    case Qt::Key_Up:
      return day.addDays(-7);
    case Qt::Key_Down:
      return day.addDays(7);
    case Qt::Key_PageUp:
      // addMonths falls back to the end of a shorter month: 31 March leads to the last day of
      // February.
      return day.addMonths(-1);
    case Qt::Key_PageDown:
      return day.addMonths(1);
    case Qt::Key_Home:
      // On the 18th this adds -17 days and lands on the 1st.
      return day.addDays(1 - day.day());
    case Qt::Key_End:
      return day.addDays(day.daysInMonth() - day.day());
    default:
      // An invalid date tells move that the key is not one of its own.
      return {};
  }
}

int CalendarMonth::move(int cell, int key) {
  const QDate wanted = goal(dayIn(cell), key);
  if (!wanted.isValid()) return -1;
  const QDate there = std::clamp(wanted, first, last);
  // The month must be turned before cellOf, which counts from the month that is shown. The same
  // date has another cell number in another month.
  show(there.year(), there.month());
  emit reached(there);
  return cellOf(there);
}

QVariant CalendarMonth::data(const QModelIndex& index, int) const {
  const QDate day = dayIn(index.row());
  return QVariant::fromValue(CalendarDay{
      .number = QString::number(day.day()),
      .name = QLocale().toString(day, QLocale::LongFormat),
      .shown = day.year() == year() && day.month() == month(),
      .open = day >= first && day <= last,
      .today = day == Instant::now().date(),
      .chosen = day >= chosenFrom && day <= chosenTo,
      .begins = day == chosenFrom,
      .ends = day == chosenTo,
  });
}

bool CalendarMonth::yearFirst() const { return AppText::language() != AppLanguage::english; }

QString CalendarMonth::yearText() const { return AppText::translate("{0}年", {year()}); }

QString CalendarMonth::monthText() const {
  return QLocale().standaloneMonthName(month(), yearFirst() ? QLocale::ShortFormat : QLocale::LongFormat);
}

QVariantList CalendarMonth::years() const {
  QVariantList options;
  for (int year = first.year(); year <= last.year(); ++year)
    options += QVariantMap{{"value", year}, {"label", QString::number(year)}};
  return options;
}

QVariantList CalendarMonth::months() const {
  QVariantList options;
  for (int month = 1; month <= 12; ++month) {
    const QDate begin(year(), month, 1);
    // A month is open if it overlaps the range: with first on 15 March, March passes as 1 April
    // lies after it, while February fails.
    options += QVariantMap{{"value", month},
                           {"label", QLocale().standaloneMonthName(month, QLocale::ShortFormat)},
                           {"enabled", begin <= last && begin.addMonths(1) > first}};
  }
  return options;
}

QStringList CalendarMonth::weekdays() const {
  QStringList names;
  for (int i = 0; i < 7; ++i)
    names += QLocale().standaloneDayName((QLocale().firstDayOfWeek() + i - 1) % 7 + 1, QLocale::NarrowFormat);
  return names;
}

// The keyboard enters at the chosen day if it is in view, otherwise at the month's first day that
// is not before first.
int CalendarMonth::entry() const { return cellOf(showsChosen() ? chosenFrom : std::max(shown, first)); }

QDate CalendarMonth::dayIn(int cell) const {
  // Counts the cells before the 1st. If the 1st is a Wednesday (3) and weeks begin on Sunday (7),
  // that is 3, so cell 3 holds the 1st; adding 7 keeps the remainder from being negative.
  const int before = (shown.dayOfWeek() - QLocale().firstDayOfWeek() + 7) % 7;
  return shown.addDays(cell - before);
}

int CalendarMonth::cellOf(QDate day) const { return int(dayIn(0).daysTo(day)); }

void CalendarMonth::update() {
  // The cells are read through the model and the rest through properties, so both signals are
  // needed.
  emit dataChanged(index(0), index(rowCount() - 1));
  emit changed();
}
