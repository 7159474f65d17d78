/*
 * Fills two lists from the watched providers, the user's own babies and the import backups, and
 * builds both anew whenever the view state changes. From a baby, open leads on to the import page
 * for it. From a backup, exportBackup asks for consent first, then has the service make the
 * document and hands it over as a JSON file named after the backup's id.
 */
#include "features/cloud_import/widgets/cloud_history.h"

#include "core/cloud/cloud_failure.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_import/screens/cloud_import_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "ui/dialogs/app_file_export.h"
#include "ui/dialogs/message_dialog_state.h"

CloudHistory::CloudHistory() {
  connect(this, &ViewState::changed, this, &CloudHistory::showRows);
  showRows();
}

void CloudHistory::showRows() {
  const auto store = watch(cloudWorkspaceProvider);
  const auto workspace = watch(cloudWorkspaceDataProvider).valueOr({}).value_or(CloudWorkspaceData());
  std::vector<ListRows::Row> babies, backups;
  // Without a store there is no account to compare with, so no baby gets a row. Each row's
  // function keeps its own copy of the baby, because workspace is gone once this method returns.
  for (const auto& [baby, request, error] : workspace.babies)
    if (store && baby.ownerId == store->scope.accountId)
      babies.push_back(
          {baby.id, [baby = baby] { return QVariantMap{{"id", baby.id}, {"name", baby.name}}; }});
  for (const auto& backup : watch(cloudImportsProvider).valueOr({}).backups)
    backups.push_back({backup.id, [backup] {
                         return QVariantMap{{"id", backup.id},
                                            {"entries", backup.entryCount},
                                            {"date", backup.createdAt.toString("yyyy-MM-dd")}};
                       }});
  babyRows.show(std::move(babies));
  backupRows.show(std::move(backups));
}

void CloudHistory::open(const QString& babyId, const QString& name) {
  if (const auto store = read(cloudWorkspaceProvider))
    Navigator::instance().push(std::make_unique<CloudImportScreenState>(store->scope.scope, babyId, name));
}

Job<> CloudHistory::exportBackup(QString id) {
  const bool agreed = co_await confirm([] {
    return Question{tr("导出文字备份？"), tr("文件含私密原文，未加密，请选择可信的保存位置。"), tr("导出")};
  });
  // Looked up only after the answer, so a backup or service that went away while the question was
  // open ends the export quietly. The list is a local of the coroutine, which keeps the iterator
  // into it valid across the next co_await.
  const auto backups = read(cloudImportsProvider).valueOr({}).backups;
  const auto backup = std::ranges::find(backups, id, &CloudImportBackup::id);
  const auto service = read(cloudImportServiceProvider);
  if (!agreed || !service || backup == backups.end()) co_return;
  try {
    const QByteArray document = co_await service->document(*backup);
    co_await AppFileExport::share({AppFileExport::prepare(id + ".json", document)});
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}
