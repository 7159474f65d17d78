#pragma once
#include <QDate>
#include <QQmlEngine>

#include "core/async/job.h"
#include "features/pregnancy/models/fetal_growth_record.h"

// What the user types about one exam. Texts stay as they were typed until they are saved.
class GrowthForm : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString examDate READ examDateText NOTIFY changed)
  Q_PROPERTY(QString weeks MEMBER weeks NOTIFY changed)
  Q_PROPERTY(QString days MEMBER days NOTIFY changed)
  Q_PROPERTY(QString bpd MEMBER bpd NOTIFY changed)
  Q_PROPERTY(QString hc MEMBER hc NOTIFY changed)
  Q_PROPERTY(QString ac MEMBER ac NOTIFY changed)
  Q_PROPERTY(QString fl MEMBER fl NOTIFY changed)
  Q_PROPERTY(QString efw MEMBER efw NOTIFY changed)
  Q_PROPERTY(QString note MEMBER note NOTIFY changed)
  Q_PROPERTY(QString estimate READ estimate NOTIFY changed)
  Q_PROPERTY(bool begun READ begun NOTIFY changed)

 public:
  GrowthForm();

  QString examDateText() const;
  QString estimate() const;  // what will be saved as the weight, while none is typed; may be empty
  bool begun() const;        // something was typed that is not saved yet
  Q_INVOKABLE static bool isMeasure(const QString& text);  // or empty

  Q_INVOKABLE Job<> pickExamDate();
  void setDueDate(std::optional<QDate> date);

  FetalGrowthRecord record();  // fails with a UserFailure that says what is missing
  void clear();                // for the next exam of the same day

 signals:
  void changed();
  void refused(const QString& field);  // what is missing or wrong belongs there

 private:
  void setExamDate(QDate date);
  void fillAge();
  QString age() const { return weeks + '+' + days; }
  [[noreturn]] void refuse(const char* field, const QString& reason);

  QDate examDate;
  bool dateChosen = false;  // for an exam that is not saved yet
  std::optional<QDate> dueDate;
  QString weeks, days = "0", bpd, hc, ac, fl, efw, note;
  QString givenAge = age();      // the last one that the due date gave
  QString untouchedAge = age();  // the one of the last exam, or the given one
};
