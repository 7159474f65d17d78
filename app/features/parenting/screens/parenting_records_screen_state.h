#pragma once
#include "features/parenting/screens/parenting_screen_state.h"

// One day of the baby: its figures, and all that was recorded. It is today, also after midnight, until the
// user chooses another day.
class ParentingRecordsScreenState : public ParentingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool today READ isToday NOTIFY changed)
  Q_PROPERTY(QString dayName READ dayName NOTIFY changed)
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(bool hasPrevious READ hasPrevious NOTIFY changed)
  Q_PROPERTY(bool hasNext READ hasNext NOTIFY changed)

  Q_PROPERTY(int count READ count NOTIFY dayRead)
  Q_PROPERTY(int feedings READ feedings NOTIFY dayRead)
  Q_PROPERTY(int diapers READ diapers NOTIFY dayRead)
  Q_PROPERTY(QString sleep MEMBER sleep NOTIFY dayRead)
  Q_PROPERTY(QStringList weekDates READ weekDates NOTIFY changed)
  Q_PROPERTY(QList<int> weekCounts MEMBER weekCounts NOTIFY dayRead)

  Q_PROPERTY(int kind READ shownKind WRITE showKind NOTIFY changed)
  Q_PROPERTY(QString kindName READ kindName NOTIFY changed)
  Q_PROPERTY(QVariantList kinds READ kinds NOTIFY dayRead)
  Q_PROPERTY(ListRows* timeline READ timeline CONSTANT)
  Q_PROPERTY(ListRows* care READ care CONSTANT)
  Q_PROPERTY(bool exporting MEMBER exporting NOTIFY changed)

 public:
  ParentingRecordsScreenState();
  static QVariantMap optionOf(ParentingKind kind);

  bool isToday();
  QString dayName();
  QString date();
  bool hasPrevious();
  bool hasNext();

  int count() const { return int(events.size()); }
  int feedings() const { return countOf(ParentingKind::feeding); }
  int diapers() const { return countOf(ParentingKind::diaper); }
  QStringList weekDates();  // the last one is the day

  int shownKind() const { return only ? int(*only) : -1; }  // -1: all
  void showKind(int kind);
  QString kindName() const { return only ? label(*only) : QString(); }
  QVariantList kinds() const;                     // { value, label, icon }
  ListRows* timeline() { return &timelineRows; }  // { kind, id, time, date, title, details, dot }
  ListRows* care() { return &careRows; }          // the mother's: { title, details }

  Q_INVOKABLE void goBy(int days);
  Q_INVOKABLE void goToToday();
  Q_INVOKABLE Job<> pickDay();

  Q_INVOKABLE Job<> addRecord();
  Q_INVOKABLE Job<> changeRecord(int kind, qint64 id);
  Q_INVOKABLE void openMotherCare();
  Q_INVOKABLE void copySummary();
  Q_INVOKABLE Job<> exportDay();

 signals:
  void dayRead();  // views hear of `changed` before the day has been read again

 private:
  QDate day();
  void show(QDate next);
  void readDay();
  void showTimeline(Instant now);
  void showCare();
  int countOf(ParentingKind kind) const;

  std::optional<QDate> chosen;        // none: it follows today
  std::optional<ParentingKind> only;  // none: all kinds
  std::vector<ParentingEvent> events;
  QString sleep;
  QList<int> weekCounts;
  ListRows timelineRows, careRows;
  bool exporting = false;
};

// Asks what is to be recorded; closes with a ParentingKind.
class ParentingKindSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString date MEMBER date CONSTANT)
  Q_PROPERTY(QVariantList kinds READ kinds NOTIFY changed)

 public:
  explicit ParentingKindSheetState(const QString& day) : date(day) {}
  QVariantList kinds() const;  // { value, label, icon }

 private:
  const QString date;
};
