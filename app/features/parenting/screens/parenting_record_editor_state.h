#pragma once
#include <QColor>

#include "features/parenting/models/parenting_event.h"
#include "features/parenting/screens/care_editor_state.h"

// What happened in the editor.
struct ParentingEditorResult {
  ParentingKind kind;
  Instant time;                      // of the record as it was saved; of a sleep, its start
  std::optional<BabyMetric> metric;  // of a measurement
  bool deleted = false;
};

// What the editor begins with.
struct ParentingEditorStart {
  std::optional<ParentingEvent> event = {};  // the record to edit; none for a new one
  std::optional<Instant> initialTime = {};   // else now
  std::optional<ColumnMap> chosen = {};      // of a new record, as it would be stored
  std::optional<BabyMetric> metric = {};
  std::optional<BabySupplementPlan> plan = {};
  std::optional<QString> title = {};
};

// Lets the user write, change or delete one record; none when nothing came of it.
Job<std::optional<ParentingEditorResult>> openParentingEditor(ParentingKind kind,
                                                              ParentingEditorStart start = {});
// The same, and tells the user afterwards what came of it.
Job<std::optional<ParentingEditorResult>> writeParentingRecord(ParentingKind kind,
                                                               ParentingEditorStart start = {});

// One editor for all kinds. Each has its details in a view of its own; what they hide is kept until the page
// closes, and not saved.
class ParentingRecordEditorState : public CareEditorState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString kindName READ kindName NOTIFY changed)
  Q_PROPERTY(QString hint READ hint NOTIFY changed)
  Q_PROPERTY(QString icon READ icon CONSTANT)
  Q_PROPERTY(QColor tint READ tint CONSTANT)
  Q_PROPERTY(QColor foreground READ foreground CONSTANT)
  Q_PROPERTY(QString details READ details CONSTANT)  // the file of their view; may be empty
  Q_PROPERTY(QString time READ timeText NOTIFY changed)
  Q_PROPERTY(QString endTime READ endTimeText NOTIFY changed)
  Q_PROPERTY(bool isSleep READ isSleep CONSTANT)
  Q_PROPERTY(bool asleep MEMBER asleep WRITE setAsleep NOTIFY changed)

  Q_PROPERTY(
      QVariantList types READ types NOTIFY changed)  // { value, label } of the feeding, diaper or metric
  Q_PROPERTY(int type READ type WRITE setType NOTIFY changed)
  Q_PROPERTY(bool hasAmount READ hasAmount NOTIFY changed)  // of what was drunk
  Q_PROPERTY(bool isWater READ isWater NOTIFY changed)
  Q_PROPERTY(QVariantList stool READ stool NOTIFY changed)  // { label, options, chosen }; none for pee
  Q_PROPERTY(bool isTemperature READ isTemperature NOTIFY changed)
  Q_PROPERTY(bool isIntake READ isIntake CONSTANT)
  Q_PROPERTY(bool hasMinutes READ hasMinutes CONSTANT)
  Q_PROPERTY(QVariantList plans READ plans NOTIFY changed)  // { value, label } to choose from
  Q_PROPERTY(QVariant plan READ plan WRITE setPlan NOTIFY changed)
  Q_PROPERTY(QVariantList safety READ safety NOTIFY changed)  // { label, value } of the baby's bed

 public:
  ParentingRecordEditorState(ParentingKind kind, ParentingEditorStart start);

  QString title() const;
  QString kindName() const { return label(kind); }
  QString hint() const;
  QString icon() const;
  QColor tint() const;
  QColor foreground() const;
  QString details() const;
  QString timeText() { return textOf(time); }
  QString endTimeText() { return textOf(endTime); }
  bool isSleep() const { return kind == ParentingKind::sleep; }
  void setAsleep(bool still);

  QVariantList types() const;
  int type() const;
  void setType(int type);
  bool hasAmount() const;
  bool isWater() const { return feedingType == FeedingType::water; }
  QVariantList stool() const;
  bool isTemperature() const { return metric == BabyMetric::temperature; }
  bool isIntake() const { return kind == ParentingKind::intake; }
  bool hasMinutes() const { return kind == ParentingKind::care || kind == ParentingKind::play; }
  QVariantList plans();
  QVariant plan() const { return followedPlan() ? QVariant(*followedPlan()) : QVariant(); }
  void setPlan(const QVariant& id);
  QVariantList safety() const;

  Q_INVOKABLE Job<> pickTime(bool end);
  Q_INVOKABLE void chooseStool(int what, const QString& word);  // an empty one clears it
  Q_INVOKABLE void setSafety(int what, bool right);

 private:
  QString textOf(Instant moment);

  QVariantList choices() const override;
  bool check() override;
  Job<bool> store() override;
  Job<> removeStored() override;
  RemoveQuestion removeQuestion() const override {
    return {QT_TR_NOOP("删除这条记录？"), QT_TR_NOOP("删除后无法恢复。")};
  }

  void checkUnchanged(const ParentingEvent& stored);
  ColumnMap readForm();
  double readMeasure();
  Job<bool> isMeant();
  std::optional<qint64> followedPlan() const;
  void finish(ParentingEditorResult result);

  const ParentingKind kind;
  std::optional<ParentingEvent> event;  // as it was stored when the user last heard of it
  ColumnMap record;                     // what the form says

  Instant time, endTime;
  bool asleep = false, endChosen = false;
  FeedingType feedingType = FeedingType::expressedMilk;
  DiaperType diaperType = DiaperType::pee;
  BabyMetric metric = BabyMetric::weight;
  std::array<QString, 3> stoolWords;  // colour, texture, amount
  std::optional<qint64> planId;       // see followedPlan()
  QString plannedName;
  std::array<bool, 4> safetyMarks{};
};
