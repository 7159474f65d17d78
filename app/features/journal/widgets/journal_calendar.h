#pragma once
#include <QDate>
#include <QHash>

#include "core/state/list_rows.h"
#include "features/journal/models/journal_media.h"

// What a journal has of one day.
struct JournalCalendarDaySummary {
  int entries = 0;
  bool milestone = false;
  std::optional<JournalMedia> preview;  // a photo
  QString entryId;                      // which a tap opens
};

// A month of a journal for JournalCalendarWall. The state of a page keeps one and says what it shows.
class JournalCalendar : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the state of a page")
  Q_PROPERTY(QString month READ month NOTIFY changed)      // 2024-03
  Q_PROPERTY(int daysKept MEMBER daysKept NOTIFY changed)  // with entries
  Q_PROPERTY(int blanks READ blanks NOTIFY changed)        // before the first day: a week begins on Monday
  Q_PROPERTY(bool hasNext READ hasNext NOTIFY changed)
  Q_PROPERTY(ListRows* days READ days CONSTANT)

 public:
  using Days = QHash<QDate, JournalCalendarDaySummary>;
  void show(const QString& month, const Days& summaries);  // what is no month shows the present one

  Q_INVOKABLE QString turned(int months) const;  // the month that lies there

 signals:
  void changed();

 private:
  QString month() const;
  int blanks() const { return first.isValid() ? first.dayOfWeek() - 1 : 0; }
  bool hasNext() const;
  ListRows* days() { return &rows; }

  QDate first;
  int daysKept = 0;
  ListRows rows;
};
