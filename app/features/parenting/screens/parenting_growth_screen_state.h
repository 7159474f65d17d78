#pragma once
#include "features/parenting/screens/parenting_screen_state.h"
#include "features/parenting/widgets/measurement_trend.h"

// How the baby grows: what was measured, and the moments to remember.
class ParentingGrowthScreenState : public ParentingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString age READ age NOTIFY changed)

  Q_PROPERTY(QVariantList metrics READ metrics NOTIFY changed)
  Q_PROPERTY(int metric READ shownMetric WRITE showMetric NOTIFY changed)
  Q_PROPERTY(QVariantList windows READ windows NOTIFY changed)
  Q_PROPERTY(int window READ shownWindow WRITE showWindow NOTIFY changed)
  Q_PROPERTY(MeasurementTrend trend READ trend NOTIFY trendChanged)

  Q_PROPERTY(ListRows* history READ history CONSTANT)
  Q_PROPERTY(QStringList firsts READ firsts NOTIFY changed)
  Q_PROPERTY(ListRows* moments READ moments CONSTANT)

 public:
  ParentingGrowthScreenState();

  QString age();

  QVariantList metrics() const;  // { value, label }
  int shownMetric() const { return int(metric); }
  void showMetric(int next);
  QVariantList windows() const;  // { value, label }
  int shownWindow() const { return int(window); }
  void showWindow(int next);
  Q_INVOKABLE void showAllTime() { showWindow(int(MeasurementWindow::all)); }

  MeasurementTrend trend() const { return shownTrend; }
  ListRows* history() { return &historyRows; }  // of the metric within the window: { id, title, details }
  QStringList firsts() const;                   // moments that many wait for
  ListRows* moments() { return &momentRows; }   // see ParentingEventGroup

  Q_INVOKABLE Job<> addMeasurement();
  Q_INVOKABLE Job<> changeMeasurement(qint64 id);
  Q_INVOKABLE void addMoment(const QString& title = {});
  Q_INVOKABLE void openMemories();

 signals:
  void trendChanged();  // seldom: a curve of years takes some time to draw

 private:
  void readRecords();
  Job<> editMeasurement(std::optional<ParentingEvent> event);

  BabyMetric metric = BabyMetric::weight;
  MeasurementWindow window = MeasurementWindow::all;
  MeasurementTrend shownTrend;
  ListRows historyRows, momentRows;
};
