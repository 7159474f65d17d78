#pragma once
#include "core/async/progress.h"
#include "core/async/turns.h"
#include "features/cloud_import/services/cloud_import_folder.h"
#include "features/cloud_import/services/cloud_import_store.h"
#include "features/cloud_uploads/services/cloud_upload_preparation.h"
#include "features/journal/services/journal_media_store.h"

// Copies entries of the local journal into a workspace, behind a backup that was read again. What is cut off
// at any point is simply copied the next time; nothing goes twice.
class CloudImportService : public QObject {
 public:
  using Uploads = std::function<std::shared_ptr<CloudUploadPreparation>()>;  // none while there is no account
  CloudImportService(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<JournalMediaStore> media,
                     const QString& documents, Uploads uploads);

  const std::shared_ptr<CloudSyncStore> store;

  CloudImportPlan preview(const QString& babyId);  // knows also what copy() has left out since the last look
  void lookAgain();                                // the user may have brought back a photo

  // Gives the number of entries that were copied. One that was changed meanwhile, or has a damaged photo,
  // stays and holds up no other. Fails with "sync_paused" once `isWanted` says no: what was copied by then
  // is.
  Job<int> copy(CloudImportPlan plan, std::function<bool()> isWanted, Progress progress = {});

  // Hands the photos of copied entries to the uploads, and says how many these were. One that cannot be
  // prepared holds up no other: the first failure comes at the end. It is left out until the next start, or
  // lookAgain(). While nothing has changed since the last time, this costs nothing, however many wait.
  Job<int> resumeMedia(std::function<bool()> isWanted);

  Job<QByteArray> document(CloudImportBackup backup);  // "backup_failed" unless it is as it was written

 private:
  class Course;
  Job<Records<CloudImportSource>> soundSources(CloudImportPlan plan, std::shared_ptr<Course> course);
  Job<bool> hasSoundFiles(std::shared_ptr<const CloudImportSource> source, std::shared_ptr<Course> course);
  Job<CloudImportBackup> backUp(QString babyId, Records<CloudImportSource> sources,
                                std::shared_ptr<Course> course);

  Job<bool> handOver(CloudImportMedia photo, std::function<void()> guard);
  void followMedia();
  void forgetMedia() { ++mediaChanges; }

  const std::shared_ptr<JournalMediaStore> media;
  const Uploads uploads;
  const CloudImportFolder folder;
  Turns turns;
  QHash<QString, std::pair<qint64, const char*>> staying;  // entries that cannot go: their version, and why
  QSet<QString> unprepared;                                // tasks whose photo could not be
  QPointer<SqliteDatabase> followed;
  int mediaChanges = 1, mediaSeen = 0;  // the same: all was done that can be
};
