#pragma once
#include "core/navigation/loading_screen_state.h"
#include "features/knowledge/providers/knowledge_providers.h"

// A guide whole. The others of its stage can be chosen; today's is shown first.
class StageGuideScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString notice READ notice NOTIFY changed)
  Q_PROPERTY(bool checking MEMBER checking NOTIFY changed)
  Q_PROPERTY(QVariantList guides READ guides NOTIFY changed)
  Q_PROPERTY(QVariantMap guide READ guide NOTIFY changed)
  Q_PROPERTY(QVariantList checklist READ checklist NOTIFY changed)

 public:
  explicit StageGuideScreenState(const QString& stage, const QString& slug = {});  // none: today's

  QString title();
  QString notice();          // why the guide is not for the baby's age since birth, else empty
  QVariantList guides();     // of the stage, for chips: { value, label, mark }
  QVariantMap guide();       // what is shown, with all its texts; empty when there is none
  QVariantList checklist();  // of what is shown: { label, ticked }

  bool failed() override;
  void retry() override;

  Q_INVOKABLE void choose(const QString& slug);
  Q_INVOKABLE Job<> check();  // for newer guides
  Q_INVOKABLE void tick(int item);
  Q_INVOKABLE void act();  // where the guide leads
  Q_INVOKABLE void openCommunity();
  Q_INVOKABLE Job<> openSource(QString url);

 private:
  std::optional<StageGuide> shown();
  const Provider<StageGuidesNotifier>& provider() const;
  void openMotherCare();

  const QString stage;
  QString slug;
  bool checking = false;
};
