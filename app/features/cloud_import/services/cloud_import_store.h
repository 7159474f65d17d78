#pragma once
#include "features/cloud_import/models/cloud_import_backup.h"
#include "features/cloud_import/models/cloud_import_plan.h"
#include "features/cloud_workspace/services/cloud_sync_store.h"
#include "features/journal/models/journal_media.h"

// An entry on its way into the cloud.
struct CloudImportSource {
  Json row;  // as the journal has it, with "media", the rows of its photos and videos
  QList<JournalMedia> media;
  CloudJournal copy;  // what it becomes

  QString id() const { return row.at("id").get<QString>(); }
  qint64 version() const { return row.at("version").get<qint64>(); }
};

// A photo of a copied entry.
struct CloudImportMedia {
  QString draftId, taskId;
  JournalMedia media;
  CloudImportBackup backup;  // which has it as this one of an entry's:
  QString entryId;
  int position;
};

// Which entries and drafts of the local journal have gone into a workspace, and what became of them there.
// The entries themselves never change, and none goes twice.
class CloudImportStore {
 public:
  explicit CloudImportStore(CloudSyncStore& store) : store(store) {}

  CloudImportPlan previewImport(const QString& babyId);
  void requireConsent(const CloudImportPlan& plan);
  std::vector<CloudImportBackup> importBackups();  // the newest first

  // Those of the plan that are still as they were seen, and as the cloud takes them.
  Records<CloudImportSource> sources(const CloudImportPlan& plan);
  // Copies them and gives their number. What was changed or copied meanwhile is left out. An entry with
  // photos or videos becomes a draft, which is published by itself once they are in the cloud.
  int commitImport(const CloudImportPlan& plan, const CloudImportBackup& backup,
                   const Records<CloudImportSource>& sources);

  // The copied entries whose photos and videos are not in the cloud yet, with the uploads of these.
  struct Waiting {
    QSet<QString> entries;  // the ids of their drafts
    QStringList taskIds;
  };
  Waiting waiting();
  std::vector<CloudImportMedia> pendingImportMedia();  // that the uploads do not have yet
  // For one whose upload was cancelled, and will be begun anew. Fails with "media_cleanup_required" until
  // that has been tidied up.
  QString renewCancelledImportMedia(const QString& draftId, const QString& taskId);

  // Moves drafts to those of the cloud, and gives the number of those that are new there. One with photos or
  // videos stays, and so does what the cloud does not take.
  int importLocalDrafts(const QString& babyId);

 private:
  bool isToBeCopied(const QString& id, qint64 version);
  bool isKnown(const QString& copyId);  // it came from the cloud, or was erased there
  void storeWaiting(const CloudImportSource& source, const CloudImportBackup& backup);
  bool wasEdited(const CloudJournal& copy, const QString& sourceId);
  std::optional<QString> targetOfDraft(const QString& id, const QString& babyId);
  std::optional<CloudDraft> asCloudDraft(const QString& id, const Json& local, const QString& babyId);
  bool moveDraft(const CloudDraft& draft, int& begun);

  CloudSyncStore& store;
};
