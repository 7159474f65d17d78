#pragma once
#include "core/state/list_rows.h"
#include "core/state/page_value.h"
#include "features/cloud_import/services/cloud_import_service.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// Copies entries of the local journal to one baby of the account. The user chooses them from all there are,
// and sees of the others why they stay.
class CloudImportScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString babyName MEMBER babyName CONSTANT)
  Q_PROPERTY(ListRows* entries READ entries CONSTANT)
  Q_PROPERTY(int copyable READ copyable NOTIFY changed)
  Q_PROPERTY(int staying READ staying NOTIFY changed)
  Q_PROPERTY(int selected READ selected NOTIFY changed)
  Q_PROPERTY(bool confirmed MEMBER confirmed NOTIFY changed)
  Q_PROPERTY(QString result READ resultText NOTIFY changed)  // of the last copy; may be empty
  Q_PROPERTY(
      int waiting READ waiting NOTIFY changed)  // entries whose photos and videos are not in the cloud yet
  Q_PROPERTY(bool preparing MEMBER preparing NOTIFY changed)     // photos, for their way
  Q_PROPERTY(double progress MEMBER progress NOTIFY progressed)  // of a copy, from 0 to 1

 public:
  CloudImportScreenState(const QString& scope, const QString& babyId, const QString& babyName);

  ListRows* entries() { return &rows; }  // { id, title, details, copyable, selected }
  int copyable();
  int staying() { return int(known().candidates.size()) - copyable(); }
  int selected() const { return int(chosen.size()); }
  QString resultText() const { return result ? result() : QString(); }
  int waiting();

  Q_INVOKABLE void select(const QString& id, bool on);
  Q_INVOKABLE void selectAll(bool on);
  Q_INVOKABLE void reload();
  Q_INVOKABLE Job<> copy();
  Q_INVOKABLE Job<> continueMedia();  // and sends them
  Q_INVOKABLE void stop() { stopped = true; }

 signals:
  void progressed();
  void ended();  // a copy: the result says how

 private:
  std::shared_ptr<CloudImportService> service();
  std::function<bool()> whileWanted();
  Job<CloudImportPlan> preview();
  const CloudImportPlan known() { return watch(plan).valueOr({}); }
  void showRows();
  void show(double part);

  const QString babyId, babyName;
  PageValue<CloudImportPlan> plan{[this] { return preview(); }};
  QSet<QString> chosen;
  bool confirmed = false;
  std::function<QString()> result;
  double progress = 0;
  bool preparing = false, stopped = false;
  ListRows rows;
};
