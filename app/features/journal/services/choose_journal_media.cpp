#include "features/journal/services/choose_journal_media.h"

#include "core/l10n/app_text.h"
#include "ui/dialogs/choose_files.h"

Job<QStringList> chooseJournalMedia(JournalMediaKind kind) {
  if (kind == JournalMediaKind::video)
    return chooseFiles({.title = AppText::translate("选择视频"),
                        .kind = AppText::translate("视频"),
                        .mimeTypes = {"video/mp4", "video/quicktime"}});
  return chooseFiles({.title = AppText::translate("选择照片"),
                      .kind = AppText::translate("照片"),
                      .mimeTypes = {"image/jpeg", "image/png", "image/heif", "image/heic", "image/avif",
                                    "image/webp", "image/tiff", "image/bmp"},
                      .several = true});
}
