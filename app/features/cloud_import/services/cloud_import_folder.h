#pragma once
#include "features/cloud_import/models/cloud_import_backup.h"
#include "features/journal/models/journal_media.h"

// Where the backups of a workspace lie, among the user's documents. It is a diary in plain files: nobody else
// may look into it. Nothing there is ever deleted: beside a damaged database it is all that is left.
//
// Everything here reads and writes files, so it is called beside the UI thread. What cannot be done fails
// with a CloudFailure.
class CloudImportFolder {
 public:
  CloudImportFolder(const QString& documents, const QString& scope) : documents(documents), scope(scope) {}

  CloudImportBackup begin(const QString& id) const;

  // Keeps a photo or video whose file is sound. Where the disk of the documents is another one, it must have
  // room for all that is still to come.
  void keepMedia(const CloudImportBackup& backup, const QString& entryId, int position,
                 const JournalMedia& media, const QString& file, qint64 bytesToCome) const;
  CloudImportBackup finish(CloudImportBackup backup, const QByteArray& document) const;

  QByteArray document(const CloudImportBackup& backup) const;  // as it was written, or not at all

 private:
  QString folder(const QStringList& below = {}) const;
  bool takeFromEarlier(const QString& path, const QString& entryId, const JournalMedia& media) const;

  const QString documents, scope;
};
