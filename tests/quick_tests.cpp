/*
 * Runs the QML tests with one TestApp, made before the QML engine and destroyed after the last
 * test, with the theme's duration at zero so nothing waits for it.
 */
#include <QStyleHints>
#include <QtQuickTest>

#include "core/theme/kindova_theme.h"
#include "support/test_app.h"

class Setup : public QObject {
  Q_OBJECT

 public slots:
  void applicationAvailable() { app = std::make_unique<TestApp>(); }
  void qmlEngineAvailable(QQmlEngine* engine) {
    engine->addImportPath("qrc:/");
    KindovaTheme::instance().duration = 0;
    QGuiApplication::styleHints()->setUseHoverEffects(true);  // as on a desktop
  }
  void cleanupTestCase() { app.reset(); }

 private:
  std::unique_ptr<TestApp> app;
};

QUICK_TEST_MAIN_WITH_SETUP(quick_tests, Setup)
#include "quick_tests.moc"
