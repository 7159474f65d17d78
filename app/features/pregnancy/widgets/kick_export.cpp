#include "features/pregnancy/widgets/kick_export.h"

#include "core/runtime/failure.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/services/export_service.h"

bool KickExport::possible() { return !watch(sessionsProvider).valueOr({}).isEmpty(); }

void KickExport::workOut() {
  if (sourcesChanged()) emit changed();
}

Job<> KickExport::run(SnackBars* messages) {
  if (running || !possible()) co_return;
  const QPointer place = messages;
  QString failed;
  running = true;
  emit changed();
  try {
    co_await ExportService::shareSessions(read(sessionsProvider).valueOr({}));
  } catch (const UserFailure& failure) {
    failed = failure.message();
  } catch (const std::exception& failure) {
    qWarning("the sessions were not exported: %s", typeid(failure).name());
    failed = tr("文件未能生成，请重试");
  }
  running = false;
  emit changed();
  if (!failed.isEmpty() && place) place->show(AppText::translate("导出失败：{0}", {failed}));
}
