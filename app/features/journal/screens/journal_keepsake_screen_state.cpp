/*
 * Turns one month of entries into list rows and, on request, into a file that is written and then
 * shared. The constructor fixes the month and the entries; showEntries() rebuilds the rows from
 * them at once and again on each changed(). A row carries its place in the entries, which
 * openMedia() takes back to find the entry.
 */
#include "features/journal/screens/journal_keepsake_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/journal/models/journal_month.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/journal_media_screen_state.h"
#include "features/journal/services/journal_keepsake_page.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "ui/dialogs/app_file_export.h"
#include "ui/dialogs/progress_dialog_state.h"

// The entries arrive newest first and are reversed here, so place 0 is the oldest entry of the
// month.
JournalKeepsakeScreenState::JournalKeepsakeScreenState(const QString& month,
                                                       const Records<JournalEntry>& entries)
    : month(month), entries(entries.rbegin(), entries.rend()) {
  connect(this, &ScreenState::changed, this, &JournalKeepsakeScreenState::showEntries);
  showEntries();
}

JournalKeepsake JournalKeepsakeScreenState::keepsake() {
  return {.month = month,
          .name = watch(babyProfileProvider).displayName(),
          .birth = watch(babyBirthDateProvider),
          .entries = entries};
}

QString JournalKeepsakeScreenState::title() { return journalMonthLabel(month) + " · " + tr("月度纪念册"); }

void JournalKeepsakeScreenState::showEntries() {
  const auto birth = watch(babyBirthDateProvider);
  std::vector<ListRows::Row> next;
  // The size is read before the row is added, so the first entry gets place 0 and the second 1.
  // The closure keeps its own copies of what it needs, as it can run after this loop.
  for (const auto& entry : entries)
    next.push_back({entry->id, [entry, birth, place = int(next.size())] {
                      return QVariantMap{{"place", place},
                                         {"date", journalDate(entry->eventDate)},
                                         {"about", entry->about(birth)},
                                         {"milestone", entry->milestone.value_or(QString())},
                                         {"body", entry->body},
                                         {"media", JournalAttachment::listOf(entry->media)}};
                    }});
  list.show(std::move(next));
}

Job<> JournalKeepsakeScreenState::exportPrintable() {
  // The flag is set before the first wait, so a second call during an export returns here.
  if (exporting || entries.isEmpty()) co_return;
  exporting = true;
  emit changed();
  try {
    const auto page = co_await withProgress<QString>(
        *this, QT_TR_NOOP("正在准备导出文件，请稍候"), [this](std::stop_token cancelled, Progress progress) {
          return JournalKeepsakePage::write(keepsake(), *read(journalMediaStoreProvider), cancelled,
                                            progress);
        });
    // Without a page there is nothing to share, and the export ends with no message.
    if (page) co_await AppFileExport::share({*page});
  } catch (const std::exception& failure) {
    qWarning("the keepsake was not exported: %s", typeid(failure).name());
    snackBars()->show(tr("导出失败，请检查剩余空间后重试"));
  }
  exporting = false;
  emit changed();
}

// The place must come from a row, as it is not checked here; the index counts within that entry's
// media.
void JournalKeepsakeScreenState::openMedia(int place, int index) {
  Navigator::instance().push(std::make_unique<JournalMediaScreenState>(entries[place]->media, index));
}
