/*
 * Asks the user, then marks the entry as deleted. Declining gives false and leaves the entry
 * alone; a failure is shown in the screen's snack bar and gives false too, so true means that
 * setDeleted() returned normally.
 */
#include "features/journal/screens/move_to_recycle_bin.h"

#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"
#include "ui/dialogs/message_dialog_state.h"

Job<bool> moveToRecycleBin(ScreenState& screen, JournalEntry entry) {
  const bool agreed = co_await confirm([] {
    return Question{.title = AppText::translate("移入回收站？"),
                    .text = AppText::translate("记录与附件仍可从回收站恢复。"),
                    .agree = AppText::translate("移入回收站")};
  });
  if (!agreed) co_return false;
  try {
    read(journalRepositoryProvider)->setDeleted(entry, true);
    co_return true;
  } catch (const std::exception& failure) {
    screen.snackBars()->show(messageOf(failure, AppText::translate("未能删除，请刷新后重试")));
  }
  co_return false;
}
