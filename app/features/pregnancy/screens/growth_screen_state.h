#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/state/list_rows.h"
#include "features/pregnancy/widgets/growth_chart.h"
#include "features/pregnancy/widgets/growth_form.h"

// The ultrasound exams: the newest one, a curve of all, the form for the next one, and their list.
class GrowthScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(GrowthForm* form READ form CONSTANT)

  Q_PROPERTY(QString eyebrow READ eyebrow NOTIFY changed)
  Q_PROPERTY(QString subtitle READ subtitle NOTIFY changed)
  Q_PROPERTY(QString age READ age NOTIFY changed)
  Q_PROPERTY(bool weightEstimated READ weightEstimated NOTIFY changed)
  Q_PROPERTY(QString weight READ weight NOTIFY changed)
  Q_PROPERTY(QString percentile READ percentile NOTIFY changed)
  Q_PROPERTY(QString band READ band NOTIFY changed)

  Q_PROPERTY(QVariantList metrics READ metrics CONSTANT)
  Q_PROPERTY(QString metric READ metricKey WRITE setMetric NOTIFY changed)
  Q_PROPERTY(QString metricLabel READ metricLabel NOTIFY changed)
  Q_PROPERTY(GrowthChart chart READ chart NOTIFY changed)

  Q_PROPERTY(ListRows* history READ historyRows CONSTANT)

 public:
  GrowthScreenState();

  bool failed() override;  // an old list would look like the new one that was asked for
  GrowthForm* form() { return &nextExam; }

  // Of the newest exam.
  QString eyebrow();
  QString subtitle();
  QString age();  // empty without exams
  bool weightEstimated();
  QString weight();
  QString percentile();
  QString band();  // empty without a reference

  QVariantList metrics() const;  // { value, label }
  QString metricKey() const { return metric->key; }
  QString metricLabel() const { return metric->label; }
  void setMetric(const QString& key);
  GrowthChart chart();

  ListRows* historyRows() { return &history; }

  Q_INVOKABLE void refresh();
  Q_INVOKABLE void save();
  Q_INVOKABLE Job<> remove(qint64 id);

 signals:
  void saved();  // the exam that was typed

 private:
  Records<FetalGrowthRecord> records();
  std::shared_ptr<const FetalGrowthRecord> newest();
  std::optional<FetalGrowthReference> reference();
  void update();

  GrowthForm nextExam;
  const FetalGrowthMetric* metric = &FetalGrowthMetric::all().back();
  ListRows history;
};
