/*
 * Keeps the detail state of the one selected entry and swaps it whenever another id is selected.
 */
#include "features/cloud_journal/screens/cloud_reading_page_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"

void CloudReadingPageState::select(const QString& id) {
  if (id == selected) return;
  selected = id;
  auto before = std::move(detail);
  if (!id.isEmpty()) {
    Navigator::instance().snackBars()->endOffers();  // as when a page opens
    detail = std::make_unique<CloudJournalDetailScreenState>(scope, id, [this] { select({}); });
  }
  emit changed();
  // Deletion waits for the event loop, since the detail's own callback may be what called
  // select().
  if (before) before.release()->deleteLater();  // after its view
}
