#include "main.h"

#include <QGuiApplication>
#include <QQuickView>

#include "core/navigation/navigator.h"
#include "core/state/provider.h"
#include "features/shell/screens/app_mode_gate_state.h"

int tandriMain(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  QGuiApplication::setOrganizationName("Tandri Care");
  QGuiApplication::setApplicationName("Tandri");

  Container container;
  Navigator navigator(nullptr);
  navigator.push(std::make_unique<AppModeGateState>());

  QQuickView view;
  view.engine()->addImportPath("qrc:/");
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
  view.resize(1100, 780);
  view.show();
  return QGuiApplication::exec();
}
