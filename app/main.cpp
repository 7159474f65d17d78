#include "main.h"

#include <QQuickView>

#include "core/navigation/navigator.h"
#include "core/state/provider.h"
#include "features/shell/screens/app_mode_gate_state.h"

// What lives as long as the program, in the order in which it is made.
class Application : public QObject {
  Container container;
  Navigator navigator{nullptr};
};

static void show(QQuickView& view, const char* root) {
  view.engine()->addImportPath("qrc:/");
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.setSource(QUrl(root));
}

QObject* tandriMain(QQuickView& view, const QStringList&) {
  auto* application = new Application;
  Navigator::instance().push(std::make_unique<AppModeGateState>());
  show(view, "qrc:/Tandri/app/KindovaApp.qml");
  return application;
}
