/*
 * Opens the file chooser with the texts and MIME types that suit the kind. Only the photo chooser
 * is told to take several files, and it also serves every kind that is not video.
 */
#include "features/journal/services/choose_journal_media.h"

#include "ui/dialogs/choose_files.h"

Job<QStringList> chooseJournalMedia(JournalMediaKind kind) {
  if (kind == JournalMediaKind::video)
    return chooseFiles({.title = QT_TR_NOOP("选择视频"),
                        .kind = QT_TR_NOOP("视频"),
                        .mimeTypes = {"video/mp4", "video/quicktime"}});
  return chooseFiles({.title = QT_TR_NOOP("选择照片"),
                      .kind = QT_TR_NOOP("照片"),
                      .mimeTypes = {"image/jpeg", "image/png", "image/heif", "image/heic", "image/avif",
                                    "image/webp", "image/tiff", "image/bmp"},
                      .several = true});
}
