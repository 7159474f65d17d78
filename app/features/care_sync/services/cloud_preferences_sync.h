#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/care_sync/models/cloud_care_record.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"

// Keeps the settings that a family has on all its machines in step with one record in the cloud. What was
// changed both here and there waits for the user.
class CloudPreferencesSync : public QObject {
  Q_OBJECT

 public:
  CloudPreferencesSync(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud,
                       QString babyId);

  // The two sets of settings between which the user has to choose.
  struct Conflict {
    QString cloud;  // its record; "null": it has none; historyMissing: it had one
    QString local;  // as they are now

    bool operator==(const Conflict&) const = default;
  };
  static constexpr auto historyMissing = "history_missing";
  std::optional<Conflict> conflict();

  struct Choice {
    bool useRemote;
    Conflict shown;  // what the user saw: he has settled nothing else
  };
  Job<bool> run(std::optional<Choice> choice = {});  // whether it has changed the settings here

  void bringBack();  // what was lost here with the preferences: else it would be removed in the cloud too

  void updateBabyProjection();  // the baby's profile in the cloud follows the settings here

 private:
  using Record = std::optional<CloudCareRecord>;
  struct Row;
  enum class Direction { none, toCloud, fromCloud };

  void guard() const;
  QString recordId() const;
  CloudCareRecord checked(CloudCareRecord record) const;

  void begin(const std::optional<Choice>& choice);
  Job<> sendAgain();
  Job<Record> fetch();
  bool seed();
  Direction compare(const Record& cloud, const Json& local, const std::optional<Choice>& choice);
  bool take(const CloudCareRecord& cloud, const Json& local);
  void prepare(const Record& cloud, const Json& local);
  Job<> send();

  Row row();
  std::optional<CloudBabyRecord> baby();
  void agree(const CloudCareRecord& record, std::optional<qint64> generation);
  void forgetRecord();  // as if there had never been one
  void setConflict(const QString& cloud);

  const std::shared_ptr<CloudSyncStore> store;
  const std::shared_ptr<CloudSignIn> cloud;
  const QString babyId;
};
