/*
 * Leads the user from a choice to a shared archive in one job. The dialog asks first, the archive
 * is made under a progress display, a second question follows if attachments are missing, and then
 * the result is shared. A refusal at either question ends the job quietly; an exception while
 * making or sharing the archive ends in a snack bar.
 */
#include "features/journal/screens/export_journal.h"

#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/services/journal_export_service.h"
#include "ui/dialogs/app_file_export.h"
#include "ui/dialogs/message_dialog_state.h"
#include "ui/dialogs/progress_dialog_state.h"

static bool hasEditedPhoto(const std::shared_ptr<const JournalEntry>& entry) {
  return std::ranges::any_of(entry->media, [](const auto& media) { return media.source != nullptr; });
}

// In the parentheses `entries` is the parameter, not the int member of that name.
JournalExportDialogState::JournalExportDialogState(const Records<JournalEntry>& entries)
    : entries(int(entries.size())), hasSources(std::ranges::any_of(entries, hasEditedPhoto)) {}

static Job<bool> agreesToTheRest(int missing) {
  return confirm([missing] {
    return Question{
        .title = AppText::translate("部分附件未能导出"),
        .text = AppText::translate("{0} 个附件缺失或损坏。文字仍在导出包中，缺失清单已写入索引。", {missing}),
        .agree = AppText::translate("导出其余内容")};
  });
}

Job<> exportJournal(ScreenState& screen, Records<JournalEntry> entries) {
  if (entries.isEmpty()) co_return;
  const auto photoSources =
      co_await Navigator::instance().askDialog<bool>(std::make_unique<JournalExportDialogState>(entries));
  // Asks whether there is an answer, not what it is: a false goes on to the export.
  if (!photoSources) co_return;
  try {
    const auto made = co_await withProgress<JournalExportResult>(
        screen, QT_TR_NOOP("正在准备导出文件，请稍候"), [=](std::stop_token cancelled, Progress progress) {
          const auto store = read(journalMediaStoreProvider);
          return JournalExportService::exportEntries(entries, *photoSources, *store, cancelled, progress);
        });
    if (!made || (made->missingCount > 0 && !co_await agreesToTheRest(made->missingCount))) co_return;
    co_await AppFileExport::share({made->archive});
  } catch (const std::exception& failure) {
    qWarning("the journal was not exported: %s", typeid(failure).name());
    screen.snackBars()->show(AppText::translate("导出失败，原记录仍在，请检查剩余空间后重试"));
  }
}
