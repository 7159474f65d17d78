#include "main.h"

#include <QQuickView>

#include "core/l10n/app_locale.h"
#include "core/navigation/navigator.h"
#include "core/runtime/desktop_portal.h"
#include "core/runtime/desktop_runtime_io.h"
#include "core/theme/theme_controller.h"
#include "core/time/zone_history.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/cloud_import/providers/cloud_import_uploads.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/reminders/services/reminder_service.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/writing_help/providers/writing_help_provider.h"

// What lives as long as the program, in the order in which it is made.
class Application : public QObject {
  Container container;
  Navigator navigator{nullptr};
  DesktopPortal portal;
};

void startCloudWork() {
  holderOf(cloudAICancellationsProvider);  // these three have something to do after each sync
  holderOf(cloudImportUploadsProvider);
  holderOf(cloudUploadActivityProvider);

  holderOf(cloudCareAutoSyncProvider);
  holderOf(cloudAutoSyncProvider);
}

// The fixed order of the start; each step is done before the next begins.
static void prepare() {
  initializeDesktopRuntime();
  ZoneHistory::ofThisMachine();
  AppLocaleController::instance().load();
  AppThemeController::instance().load();
  auto& reminders = holderOf(reminderServiceProvider);
  reminders.init();
  AppLocaleController::instance().onLanguageChanged = [&reminders] { return reminders.refreshLanguage(); };
  startCloudWork();
}

static void show(QQuickView& view, const char* root) {
  view.engine()->addImportPath("qrc:/");
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.setSource(QUrl(root));
}

QObject* tandriMain(QQuickView& view, const QStringList&) {
  auto* application = new Application;
  try {
    prepare();
    Navigator::instance().push(std::make_unique<AppModeGateState>());
    show(view, "qrc:/Tandri/app/KindovaApp.qml");
  } catch (const std::exception& failure) {
    qCritical("the start failed: %s", failure.what());
    AppLocaleController::instance().load();  // it may not have come to that
    show(view, "qrc:/Tandri/app/StartFailure.qml");
  }
  return application;
}
