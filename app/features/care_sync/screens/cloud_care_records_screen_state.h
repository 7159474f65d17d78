#pragma once
#include "core/state/list_rows.h"
#include "features/care_sync/services/cloud_care_sync_service.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The care records that the cloud has of one baby, as they were when the page read them, and those that
// differ from what is on this machine.
class CloudCareRecordsScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString babyName MEMBER babyName CONSTANT)
  Q_PROPERTY(int kept READ kept NOTIFY changed)  // that were not deleted
  Q_PROPERTY(int deleted MEMBER deleted NOTIFY changed)
  Q_PROPERTY(int toCheck READ toCheck NOTIFY changed)  // -1: they could not be read
  Q_PROPERTY(int further READ further NOTIFY changed)  // of them, beyond the conflicts that are listed
  Q_PROPERTY(bool reading MEMBER reading NOTIFY changed)
  Q_PROPERTY(QString notice READ noticeText NOTIFY changed)  // how the last action ended; may be empty
  Q_PROPERTY(ListRows* records READ records CONSTANT)
  Q_PROPERTY(ListRows* conflicts READ conflicts CONSTANT)

 public:
  CloudCareRecordsScreenState(const QString& scope, const QString& babyId, const QString& babyName);
  ~CloudCareRecordsScreenState() override;

  bool loading() override { return reading && !all; }
  bool failed() override { return !reading && !all; }
  void retry() override { refresh(); }

  int kept() const { return all ? int(all->size()) - deleted : 0; }
  int toCheck() const { return conflictCount.value_or(-1); }
  int further() const { return conflictCount ? *conflictCount - int(shown.size()) : 0; }
  QString noticeText() const { return notice ? notice() : QString(); }
  ListRows* records() { return &recordRows; }      // { day, icon, look, title, details, version }
  ListRows* conflicts() { return &conflictRows; }  // the newest: { id, title, details, offer }

  Q_INVOKABLE Job<> refresh();
  Q_INVOKABLE Job<> saveHere();
  Q_INVOKABLE Job<> checkRecovery();
  Q_INVOKABLE Job<> accept(QString id);
  Q_INVOKABLE void keepLocal(const QString& id);

 signals:
  void ended();  // an action: the notice says how

 private:
  CloudCareSyncService& sync();
  void end(std::function<QString()> text);
  void showRecords();
  void readConflicts();
  void showConflicts();
  const CloudCareConflict* find(const QString& id) const;

  const QString babyId, babyName;
  std::unique_ptr<CloudCareSyncService> service;
  std::optional<Records<CloudCareRecord>> all;  // newest first; none: they could not be read
  int deleted = 0;
  std::optional<int> conflictCount;
  std::vector<CloudCareConflict> shown;  // the newest conflicts, as the user sees them
  int newest = 0;                        // the last reading
  bool reading = false;
  std::function<QString()> notice;
  ListRows recordRows, conflictRows;
};
