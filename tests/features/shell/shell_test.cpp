#include <QQuickView>
#include <QtTest>

#include "core/runtime/preferences.h"
#include "features/shell/providers/app_mode_provider.h"
#include "features/shell/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_choice_screen_state.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"
#include "features/shell/screens/tandri_shell_state.h"
#include "support/test_app.h"

class ShellTest : public QObject {
  Q_OBJECT

 private slots:
  void aNewUserGetsToTheTabsAndFindsThemAgain() {
    TestApp app;
    {
      AppModeGateState gate;
      auto* choice = qobject_cast<AppModeChoiceScreenState*>(gate.inner());
      QVERIFY(choice);
      QVERIFY(!choice->cloudAvailable());
      choice->useLocally();
      auto* shell = qobject_cast<TandriShellState*>(gate.inner());
      QVERIFY(shell);
      QCOMPARE(shell->tab(), -1);
      qobject_cast<StageOnboardingScreenState*>(shell->onboarding())->choosePregnancy();
      QCOMPARE(shell->tab(), 0);
      QVERIFY(!shell->onboarding());
    }
    Preferences::instance().reload();
    const Container afterARestart;
    AppModeGateState gate;
    QCOMPARE(qobject_cast<TandriShellState*>(gate.inner())->tab(), 0);
  }

  void theWayInNeedsNoMouse() {
    TestApp app;
    app.navigator.push(std::make_unique<AppModeGateState>());
    QQuickView view;
    view.engine()->addImportPath("qrc:/");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
    view.resize(900, 700);
    view.show();
    QVERIFY(QTest::qWaitForWindowActive(&view));
    const auto press = [&](std::initializer_list<Qt::Key> keys) {
      for (const Qt::Key key : keys) QTest::keyClick(&view, key);
    };
    press({Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Return});  // past the language to "先直接用"
    QTRY_VERIFY(read(appModeProvider).valueOr({}));
    press({Qt::Key_Tab, Qt::Key_Return});
    QTRY_COMPARE(read(careStageProvider).valueOr({}), CareStage::pregnancy);
  }

  void theShellFollowsRequestsAndKeepsItsPages() {
    TestApp app;
    QVERIFY(Preferences::instance().set("tandri_home_destination", 0));
    holderOf(careStageProvider).save(CareStage::pregnancy);
    TandriShellState shell;
    QCOMPARE(shell.tab(), 2);
    const QPointer journal = shell.page(2);
    for (const int wanted : {1, 1, 4}) {
      shellTabProvider.set(wanted);
      QCOMPARE(shell.tab(), wanted);
      QVERIFY(!read(shellTabProvider));
      shell.selectTab(0);
    }
    QCOMPARE(shell.page(2), journal);

    const QPointer home = shell.page(0);
    holderOf(careStageProvider).save(CareStage::parenting);
    QVERIFY(shell.page(0) != home);
    QTRY_VERIFY(!home && !journal);
    QCOMPARE(shell.tab(), 0);
  }

  void onlyAModeIsReadAsAMode_data() {
    QTest::addColumn<QString>("stored");
    QTest::addColumn<bool>("valid");
    QTest::newRow("local") << R"({"version":1,"mode":"local"})" << true;
    QTest::newRow("cloud") << R"({"version":1,"mode":"cloud","scope":"s","baby":"b"})" << true;
    QTest::newRow("empty scope") << R"({"version":1,"mode":"cloud","scope":"","baby":"b"})" << false;
    QTest::newRow("no baby") << R"({"version":1,"mode":"cloud","scope":"s"})" << false;
    QTest::newRow("newer version") << R"({"version":2,"mode":"local"})" << false;
    QTest::newRow("a list") << "[1]" << false;
    QTest::newRow("no JSON") << "local" << false;
  }
  void onlyAModeIsReadAsAMode() {
    QFETCH(const QString, stored);
    QFETCH(const bool, valid);
    TestApp app;
    QVERIFY(Preferences::instance().set("tandri_app_mode_v1", stored));
    AppModeGateState gate;
    QCOMPARE(gate.failed(), !valid);
    QCOMPARE(gate.inner() != nullptr, valid);
    if (!valid) return;
    QCOMPARE(AppMode::decode(stored).encode(), stored);

    QVERIFY(Preferences::instance().set("tandri_app_mode_v1", "broken"));
    gate.retry();
    QVERIFY(gate.failed());
  }

  void whatCannotBeStoredIsSaidAndNotTakenAsDone() {
    TestApp app;
    qputenv("XDG_DATA_HOME", "/dev/null");
    AppModeGateState gate;
    auto* choice = qobject_cast<AppModeChoiceScreenState*>(gate.inner());
    choice->useLocally();
    QCOMPARE(choice->snackBars()->text(), "操作未完成，原记录仍保留，请重试。");
    QCOMPARE(gate.inner(), choice);
  }

  void theStartPageIsOneOfTwo() {
    TestApp app;
    QVERIFY(Preferences::instance().set("tandri_home_destination", 2));
    QCOMPARE(read(homeDestinationProvider).value, 1);
    QCOMPARE(Preferences::instance().integer("tandri_home_destination"), 1);
    QVERIFY_THROWS_EXCEPTION(std::invalid_argument, holderOf(homeDestinationProvider).save(3));
    QVERIFY(Preferences::instance().set("tandri_care_stage", "Pregnancy"));
    QVERIFY(!*read(careStageProvider).value);
  }
};

QTEST_MAIN(ShellTest)
#include "shell_test.moc"
