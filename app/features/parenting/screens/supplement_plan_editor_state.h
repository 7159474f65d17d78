#pragma once
#include "features/parenting/models/parenting_record.h"
#include "features/parenting/screens/care_editor_state.h"

void openSupplementPlanEditor(std::optional<BabySupplementPlan> plan = {});  // none for a new one

// What is given regularly, and the daily reminder of it.
class SupplementPlanEditorState : public CareEditorState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool reminder MEMBER reminder NOTIFY changed)
  Q_PROPERTY(QString time READ time NOTIFY changed)

 public:
  explicit SupplementPlanEditorState(std::optional<BabySupplementPlan> plan = {});

  QString time() const;
  Q_INVOKABLE Job<> pickTime();

 private:
  QVariantList choices() const override { return {reminder, reminderTime}; }
  bool check() override;
  Job<bool> store() override;
  Job<> removeStored() override;
  RemoveQuestion removeQuestion() const override {
    return {QT_TR_NOOP("删除计划？"), QT_TR_NOOP("停止该计划的提醒，实际服用记录仍会保留。")};
  }
  const char* saveFailure() const override { return QT_TR_NOOP("计划保存失败，请重试"); }

  BabySupplementPlan plan;
  std::optional<BabySupplementPlan> stored;  // when the user last heard of it
  bool reminder;
  QTime reminderTime;
};
