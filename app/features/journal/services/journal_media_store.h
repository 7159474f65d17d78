#pragma once
#include <QHash>
#include <QImage>
#include <QObject>
#include <stop_token>

#include "core/async/job.h"
#include "core/async/progress.h"
#include "features/journal/models/journal_media.h"

// The private folder with the photos and videos of the journal; nothing else writes into it. A file is
// written whole under another name, and is on the disk under its own before any record names it. A finished
// file is never deleted: earlier versions, drafts and uploads still name it.
//
// What cannot be done fails with a UserFailure. Long work runs beside the UI thread.
class JournalMediaStore : public QObject {
 public:
  explicit JournalMediaStore(const QString& baseFolder) : folder(baseFolder + "/growth_media") {}

  QString root() const;                              // made when it is missing
  QString fileFor(const JournalMedia& media) const;  // the file need not be there

  // Fails unless the file is there as it was recorded. It is read again only when it was touched.
  Job<> verify(JournalMedia media);

  // Private copies of what the user has chosen, as new files and records: of a photo its pixels alone, as
  // they are seen, of a video every byte. The chosen file stays as it is. A cancelled import fails too: ask
  // the token before you show its failure.
  Job<JournalMedia> importPhoto(QString path, std::stop_token cancelled = {}, Progress progress = {});
  Job<JournalMedia> importVideo(QString path, std::stop_token cancelled = {}, Progress progress = {});

  // A copy of a photo that another store holds as `record`.
  Job<JournalMedia> importVerifiedPhoto(QString path, JournalMedia record);

  // An edited copy of the photo, as a new file and record.
  virtual Job<JournalMedia> editPhoto(JournalMedia media, PhotoEditRecipe recipe, std::stop_token cancelled);
  Job<QImage> photoPreview(JournalMedia media);  // reduced, to be edited on

 private:
  static constexpr int previewSide = 1600;

  void removeLeftBehind();                   // what an import could not finish
  JournalMedia written(JournalMedia media);  // completes the record of a file that was just written

  const QString folder;
  bool tidied = false;
  QHash<QString, QByteArray> verified;  // the state of each file when it was last found sound
};
