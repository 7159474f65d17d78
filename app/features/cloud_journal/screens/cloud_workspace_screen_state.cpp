#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_journal/models/cloud_journal_title.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"

CloudWorkspaceScreenState::CloudWorkspaceScreenState(const QString& scope, const QString& babyId)
    : CloudPageState(scope), babyId(babyId) {
  connect(this, &ScreenState::changed, this, &CloudWorkspaceScreenState::showRows);
  showRows();
}

bool CloudWorkspaceScreenState::loading() {
  return CloudPageState::loading() || (locked() && rows.count() == 0);
}

static QVariantMap memoryRow(const CloudJournal& entry, const QString& status, bool draft) {
  return {{"id", entry.id},
          {"draft", draft},
          {"title", cloudJournalTitle(entry)},
          {"details", entry.eventDate + " · " + status}};
}

void CloudWorkspaceScreenState::showRows() {
  if (locked()) return;  // what is there stays until it is known whose it is
  const auto known = data();
  std::vector<std::pair<std::pair<QString, Instant>, ListRows::Row>> all;
  const auto add = [&](const CloudJournal& entry, const QString& key, std::function<QVariant()> row) {
    all.push_back({{entry.eventDate, entry.createdAt}, {key, std::move(row)}});
  };
  for (const auto& entry : known.entries)
    if (!entry->desired.deletedAt)
      add(entry->desired, entry->desired.id, [entry, status = known.status] {
        return memoryRow(entry->desired, cloudRecordStatus(*entry, status), false);
      });
  for (const auto& draft : known.drafts)
    add(draft->journal, "draft " + draft->journal.id,
        [draft] { return memoryRow(draft->journal, AppText::translate("草稿"), true); });
  std::ranges::sort(all, std::greater(), [](const auto& one) { return std::pair(one.first, one.second.key.text); });
  std::vector<ListRows::Row> next;
  for (auto& [time, row] : all) next.push_back(std::move(row));
  rows.show(std::move(next));
}

void CloudWorkspaceScreenState::write() {
  if (const auto workspace = store()) openCloudEditor(*this, workspace, babyId);
}

void CloudWorkspaceScreenState::open(const QString& id, bool draft) {
  const auto workspace = store();
  if (draft && workspace)
    openCloudEditor(*this, workspace, babyId, {.entryId = id});
  else
    Navigator::instance().push(std::make_unique<CloudJournalDetailScreenState>(scope, id));
}
