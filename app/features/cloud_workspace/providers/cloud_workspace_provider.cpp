#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

#include "core/cloud/cloud_failure.h"
#include "core/l10n/app_text.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/providers/cloud_providers.h"

void CloudWorkspaceHolder::make() {
  const auto account = watch(cloudAccountProvider).valueOr({});
  const auto endpoint = watch(cloudEndpointProvider);
  std::shared_ptr<CloudSyncStore> next;
  if (!account.session) {
    last.reset();
  } else if (account.usable() && endpoint && account.session->belongsTo(*endpoint)) {
    const CloudScope scope(*endpoint, *account.session);
    if (!last || last->scope.scope != scope.scope)
      last = std::make_shared<CloudSyncStore>(&AppDatabase::instance, scope);
    next = last;
  }
  if (next != current) publish(next);
}
const Provider<CloudWorkspaceHolder> cloudWorkspaceProvider;

// --- For screens

static int count(const Records<CloudReplica>& entries, bool (*condition)(const CloudReplica&)) {
  return int(std::ranges::count_if(entries, [&](const auto& entry) { return condition(*entry); }));
}
std::optional<CloudBabyRecord> CloudWorkspaceData::baby(const QString& id) const {
  const auto found = std::ranges::find_if(babies, [&](const auto& one) { return one.baby.id == id; });
  return found == babies.end() ? std::nullopt : std::optional(*found);
}

int CloudWorkspaceData::pending() const {
  return count(entries,
               [](const CloudReplica& entry) { return entry.dirty && !entry.conflict && !entry.blocked; });
}
int CloudWorkspaceData::conflicts() const {
  return count(entries, [](const CloudReplica& entry) { return entry.conflict.has_value(); });
}
int CloudWorkspaceData::blocked() const {
  return count(entries, [](const CloudReplica& entry) { return entry.isBlocked(); });
}

CloudWorkspaceDataNotifier::CloudWorkspaceDataNotifier()
    : DatabaseNotifier({"cloud_journal", "cloud_draft", "cloud_baby", "cloud_recovery"}) {}

// The row of the settings also holds the lease, which a pass renews all the time.
template<class T>
static bool hasOtherSettings(const std::optional<std::optional<T>>& known) {
  const auto store = read(cloudWorkspaceProvider);
  if (!store || !known || !*known) return true;
  try {
    return (*known)->status != store->status();
  } catch (const DatabaseError&) {
    return true;  // whoever reads it again can say so
  }
}

bool CloudWorkspaceDataNotifier::concerns(const ChangedRows& rows) {
  return DatabaseNotifier::concerns(rows) ||
         (rows.contains("cloud_sync_scope") && hasOtherSettings(current.value));
}

bool CloudWorkspaceDataNotifier::readAhead() {
  const auto store = watch(cloudWorkspaceProvider);
  return store && store->readAhead();
}

std::optional<CloudWorkspaceData> CloudWorkspaceDataNotifier::readDatabase() {
  const auto store = watch(cloudWorkspaceProvider);
  if (!store) return {};
  return CloudWorkspaceData{.status = store->status(),
                            .babies = CloudBabyStore(*store).babies(),
                            .entries = store->entries(),
                            .drafts = store->drafts()};
}
const Provider<CloudWorkspaceDataNotifier> cloudWorkspaceDataProvider;

CloudWorkspaceCountsNotifier::CloudWorkspaceCountsNotifier()
    : DatabaseNotifier({"cloud_journal", "cloud_baby", "cloud_recovery"}) {}

bool CloudWorkspaceCountsNotifier::concerns(const ChangedRows& rows) {
  return DatabaseNotifier::concerns(rows) ||
         (rows.contains("cloud_sync_scope") && hasOtherSettings(current.value));
}

std::optional<CloudWorkspaceCounts> CloudWorkspaceCountsNotifier::readDatabase() {
  const auto store = watch(cloudWorkspaceProvider);
  if (!store) return {};
  const auto count = [&](const char* rows) {
    return store->database().read<int>(std::string("SELECT count(*) FROM ") + rows, store->scope.scope);
  };
  return CloudWorkspaceCounts{
      .status = store->status(),
      .unsent = count("cloud_journal WHERE scope = ? AND dirty = 1 AND conflict IS NULL AND blocked IS NULL"),
      .toReview = count("cloud_journal WHERE scope = ? AND (conflict IS NOT NULL OR blocked IS NOT NULL) AND "
                        "(conflict IS NOT NULL OR json_extract(desired, '$.deleted_at') IS NULL)") +
                  count("cloud_baby WHERE scope = ? AND error IS NOT NULL")};
}
const Provider<CloudWorkspaceCountsNotifier> cloudWorkspaceCountsProvider;

CloudErasedIdsNotifier::CloudErasedIdsNotifier(QString scope)
    : DatabaseNotifier({"cloud_journal_erasure"}), scope(std::move(scope)) {}

QSet<QString> CloudErasedIdsNotifier::readDatabase() {
  QSet<QString> ids;
  Statement row(AppDatabase::instance(), "SELECT id FROM cloud_journal_erasure WHERE scope = ?", scope);
  while (row.next()) ids += row.get<QString>("id");
  return ids;
}
const ProviderFamily<CloudErasedIdsNotifier, QString> cloudErasedIdsProvider;

QString cloudRecordStatus(const CloudReplica& replica, const CloudSyncStatus& status) {
  if (status.recovering) return AppText::translate("云端重新核对中 · 本机内容已保留");
  if (replica.conflict == "cloud_history_changed" || replica.asksForReaders())
    return CloudFailure(*replica.conflict).message();
  if (replica.conflict) return AppText::translate("有两份修改，待确认");
  if (replica.blocked) return CloudFailure(*replica.blocked).message();
  if (!replica.dirty)
    return replica.remote ? AppText::translate("已同步到云端") : AppText::translate("仅保存在此设备");
  if (replica.requiresMotherConsent() && !status.motherConsent) return AppText::translate("妈妈日记待授权");
  return status.enabled ? AppText::translate("已保存 · 待同步") : AppText::translate("已保存 · 同步暂停");
}
