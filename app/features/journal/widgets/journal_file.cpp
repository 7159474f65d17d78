/*
 * Clears the path whenever the attachment changes, has the store check the file and publishes
 * either its path or that it is missing.
 */
#include "features/journal/widgets/journal_file.h"

#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"

JournalFile::JournalFile(QObject* parent) : ViewState(parent) {
  connect(this, &JournalFile::mediaChanged, this, [this] { verify(media); });
}

Job<> JournalFile::verify(JournalAttachment wanted) {
  path.clear();
  missing = false;
  emit changed();
  bool sound = true;
  try {
    co_await read(journalMediaStoreProvider)->verify(wanted.record());
  } catch (const UserFailure&) {
    sound = false;
  }
  // The attachment may have changed during the wait; then a later check answers.
  if (wanted != media) co_return;
  missing = !sound;
  if (sound) path = media.file();
  emit changed();
}
