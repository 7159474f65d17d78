#pragma once
#include <QAbstractListModel>
#include <QDate>
#include <QQmlEngine>

// One day in the grid of a month.
struct CalendarDay {
  Q_GADGET
  QML_VALUE_TYPE(calendarDay)
  Q_PROPERTY(QString number MEMBER number)
  Q_PROPERTY(QString name MEMBER name)  // for a screen reader
  Q_PROPERTY(bool shown MEMBER shown)   // belongs to the month
  Q_PROPERTY(bool open MEMBER open)     // can be chosen
  Q_PROPERTY(bool today MEMBER today)
  Q_PROPERTY(bool chosen MEMBER chosen)
  Q_PROPERTY(bool begins MEMBER begins)  // the first of the chosen days
  Q_PROPERTY(bool ends MEMBER ends)

 public:
  QString number, name;
  bool shown, open, today, chosen, begins, ends;
};

// The month that a calendar shows, in the user's language, with one chosen day or all from one to another. It
// reports what is clicked and where the keys go; its owner decides what that chooses.
class CalendarMonth : public QAbstractListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the state of a picker")
  Q_PROPERTY(int year READ year NOTIFY changed)
  Q_PROPERTY(int month READ month NOTIFY changed)
  Q_PROPERTY(QString yearText READ yearText NOTIFY changed)
  Q_PROPERTY(QString monthText READ monthText NOTIFY changed)
  Q_PROPERTY(bool yearFirst READ yearFirst NOTIFY changed)
  Q_PROPERTY(QVariantList years READ years NOTIFY changed)    // { value, label }
  Q_PROPERTY(QVariantList months READ months NOTIFY changed)  // { value, label, enabled }
  Q_PROPERTY(QStringList weekdays READ weekdays NOTIFY changed)
  Q_PROPERTY(bool hasPrevious READ hasPrevious NOTIFY changed)
  Q_PROPERTY(bool hasNext READ hasNext NOTIFY changed)
  Q_PROPERTY(bool showsChosen READ showsChosen NOTIFY changed)  // the first of the chosen days
  Q_PROPERTY(int entry READ entry NOTIFY changed)               // the cell where the keyboard comes in

 public:
  CalendarMonth(QDate first, QDate last, QDate chosen);  // or the nearest day that can be

  QDate from() const { return chosenFrom; }
  QDate to() const { return chosenTo; }
  void choose(QDate from, QDate to);

  Q_INVOKABLE void show(int year, int month);  // or the nearest month that has open days
  Q_INVOKABLE void turn(int months);
  Q_INVOKABLE void pick(int cell);
  Q_INVOKABLE int move(int cell, int key);  // gives the cell where the key leads, or -1 for another key

  int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : 42; }
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "day"}}; }

 signals:
  void changed();
  void picked(QDate day);   // with a click or the space bar
  void reached(QDate day);  // with the keys that move

 private:
  int year() const { return shown.year(); }
  int month() const { return shown.month(); }
  QString yearText() const;
  QString monthText() const;
  bool yearFirst() const;
  QVariantList years() const;
  QVariantList months() const;
  QStringList weekdays() const;
  bool hasPrevious() const { return shown > first; }
  bool hasNext() const { return shown.addMonths(1) <= last; }
  bool showsChosen() const { return chosenFrom.year() == year() && chosenFrom.month() == month(); }
  int entry() const;
  QDate dayIn(int cell) const;
  int cellOf(QDate day) const;
  void update();

  const QDate first, last;  // the days that can be chosen
  QDate shown;              // the first of the month
  QDate chosenFrom, chosenTo;
};
