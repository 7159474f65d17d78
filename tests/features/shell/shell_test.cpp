/*
 * Follows a user from the first start to the tabs: the gate reads the stored mode and gives the
 * choice of a mode, the shell or a failure, and the shell in turn gives the onboarding or its
 * pages. Some tests call the screen states directly with a TestApp, while others click and type in
 * a real window. The pieces meet in the providers and in Preferences, so a test often writes there
 * and then looks at what a screen makes of it. What is stored before a gate or shell is made
 * decides how it starts; later changes have to reach it by themselves.
 */
#include <QQuickView>
#include <QtTest>

#include "core/runtime/preferences.h"
#include "core/theme/kindova_theme.h"
#include "features/account/providers/cloud_providers.h"
#include "features/cloud_mode/screens/cloud_mode_locked_screen_state.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/journal/screens/journal_screen_state.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_growth_screen_state.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/pregnancy/screens/home_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/screens/parenting_transition_screen_state.h"
#include "features/shell/screens/app_mode_choice_screen_state.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/shell/screens/records_hub_screen_state.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"
#include "features/shell/screens/tandri_shell_state.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_window.h"

class ShellTest : public QObject {
  Q_OBJECT

 private slots:
  void aNewUserGetsToTheTabsAndFindsThemAgain() {
    TestApp app;
    {
      // The gate lives in a block of its own, so that it is gone before the restart is played.
      AppModeGateState gate;
      auto* choice = qobject_cast<AppModeChoiceScreenState*>(gate.inner());
      QVERIFY(choice);
      QVERIFY(!choice->cloudAvailable());
      choice->useLocally();
      auto* shell = qobject_cast<TandriShellState*>(gate.inner());
      QVERIFY(shell);
      // There is no tab, hence -1, for as long as the onboarding stands in place of the pages.
      QCOMPARE(shell->tab(), -1);
      auto* onboarding = qobject_cast<StageOnboardingScreenState*>(shell->onboarding());
      onboarding->choose(false);
      onboarding->finish(true);
      QCOMPARE(shell->tab(), 0);
      QVERIFY(!shell->onboarding());
    }
    // With the preferences read again and a new Container, the second gate has to find its way
    // from what was stored, not from what was still in memory.
    Preferences::instance().reload();
    const Container afterARestart;
    AppModeGateState gate;
    QCOMPARE(qobject_cast<TandriShellState*>(gate.inner())->tab(), 0);
  }

  void whoSignsInFirstStillChooses() {
    TestApp app;
    cloudEndpointProvider.set(CloudEndpoint::validate("https://cloud.example", "eu"));
    app.navigator.push(std::make_unique<AppModeGateState>());
    AppModeGateState gate;
    auto* choice = qobject_cast<AppModeChoiceScreenState*>(gate.inner());
    // Asked twice, but the account page may open only once: the gate and that page make 2 routes.
    // The choice stays "working" until the page is left, and as nobody signed in, the gate still
    // holds the same choice.
    choice->signIn();
    choice->signIn();
    QCOMPARE(app.navigator.routes().size(), 2u);
    QCOMPARE(app.navigator.routes()[1]->name, "/cloud/account");
    QVERIFY(choice->property("working").toBool());
    app.navigator.back();
    QTRY_VERIFY(!choice->property("working").toBool());
    QCOMPARE(gate.inner(), choice);
  }

  void whatWasChosenInAnotherWindowStays() {
    TestApp app;
    const AppMode cloud{"scope", "baby"};
    AppModeGateState gate;
    auto* choice = qobject_cast<AppModeChoiceScreenState*>(gate.inner());
    // Written straight to the file after the gate has read its mode, as another window would do
    // it. useLocally() must notice this and take over the stored cloud mode instead of overwriting
    // it. The file is closed first so that the text has really arrived.
    QFile file(Preferences::path());
    QVERIFY(file.open(QFile::WriteOnly));
    file.write(writeJson({{"tandri_app_mode_v1", cloud.encode()}}).toUtf8());
    file.close();
    choice->useLocally();
    QCOMPARE(read(appModeProvider).valueOr({}), cloud);
    QVERIFY(qobject_cast<TandriShellState*>(gate.inner()));
  }

  void cloudMemoriesStayLockedWithoutTheirAccount() {
    TestApp app;
    app.navigator.push(std::make_unique<AppModeGateState>());
    holderOf(careStageProvider).save(CareStage::pregnancy);
    TandriShellState shell;
    QVERIFY(qobject_cast<JournalScreenState*>(shell.page(2)));
    // The mode now names a cloud scope, but nobody is signed in to it. The same tab therefore
    // gives the locked page in place of the journal, and the only step tried from there leads to
    // the account.
    holderOf(appModeProvider).save({"scope", "baby"});
    auto* locked = qobject_cast<CloudModeLockedScreenState*>(shell.page(2));
    QVERIFY(locked);
    locked->openAccount();
    QCOMPARE(app.navigator.routes().back()->name, "/cloud/account");
  }

  void theWayInNeedsNoMouse() {
    // Without animations a page is ready sooner for the keys, which are sent one right after the
    // other.
    KindovaTheme::instance().duration = 0;
    TestApp app;
    app.navigator.push(std::make_unique<AppModeGateState>());
    QQuickView view;
    view.engine()->addImportPath("qrc:/");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
    view.resize(900, 700);
    view.show();
    // Key presses go by the focus, and a window that is not active has none to give.
    QVERIFY(QTest::qWaitForWindowActive(&view));
    const auto press = [&](std::initializer_list<Qt::Key> keys) {
      for (const Qt::Key key : keys) QTest::keyClick(&view, key);
    };
    press({Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Return});  // past the language to "先直接用"
    QTRY_VERIFY(read(appModeProvider).valueOr({}));
    press({Qt::Key_Tab, Qt::Key_Return});  // the pregnancy card
    // Nothing is stored yet that could be waited for, so a fixed wait gives the next page time to
    // take the focus before the Tabs are counted.
    QTest::qWait(50);
    press({Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Return});  // to "先跳过资料，开始使用"
    QTRY_COMPARE(read(careStageProvider).valueOr({}), CareStage::pregnancy);
  }

  void theFirstPageListensToTheKeys() {
    // The window is low on purpose: the page has to be longer than it, or Page Down could not move
    // it by more than 100.
    TestWindow w("Item { property var screen }", {400, 500});
    holderOf(appModeProvider).save({});
    holderOf(careStageProvider).save(CareStage::pregnancy);
    w.app.navigator.push(std::make_unique<AppModeGateState>());
    // Nothing was clicked before, so the page must have taken the focus on its own for the key to
    // reach it.
    const auto* page = TestWindow::find(w.view.rootObject(), [](auto* item) {
      return item->isVisible() && item->objectName() == "scroll" && item->hasActiveFocus();
    });
    QVERIFY(page);
    w.press(Qt::Key_PageDown);
    QTRY_VERIFY(page->property("contentItem").value<QQuickItem*>()->property("contentY").toReal() > 100);
  }

  void aMessageLiesOverNoButtonOfATab() {
    TestWindow w("Item { property var screen }", {400, 780});
    holderOf(appModeProvider).save({});
    holderOf(careStageProvider).save(CareStage::pregnancy);
    w.app.navigator.push(std::make_unique<AppModeGateState>());
    shellTabProvider.set(2);
    QTest::qWait(20);
    const auto* const write = TestWindow::find(
        w.view.contentItem(), [](auto* item) { return item->property("tooltip") == "写成长记录"; });
    w.app.navigator.snackBars()->show(QString("已保存在本机").repeated(15));  // four lines
    QTest::qWait(20);
    // The place is worked out only now, after the wait, so that a button which made room for the
    // message is hit where it stands. If the message lay over it, no editor would open and no text
    // area would have the focus.
    w.clickAt(write->mapToScene({29, 29}).toPoint());
    QVERIFY(w.view.activeFocusItem()->inherits("QQuickTextArea"));
  }

  void everythingOnTheWayMayBeDoubleClicked() {
    TestWindow w("Item { property var screen }", {400, 780});
    w.app.navigator.push(std::make_unique<AppModeGateState>());
    QTest::qWait(20);
    // The second click of each pair falls on the page that has just come up. Here it must not
    // choose a stage there, which would bring up the button to start.
    w.doubleClick("先直接用");
    QVERIFY(!w.button("开始使用"));
    w.doubleClick("孕期");
    QCOMPARE(w.routes(), 3);
    // inherits() goes by the C++ class, so it also finds a field that a QML style has derived from
    // it.
    TestWindow::find(w.view.contentItem(), [](auto* item) {
      return item->inherits("QQuickTextField");
    })->forceActiveFocus();
    w.press(Qt::Key_A);
    w.view.close();  // the name would be lost
    QTRY_VERIFY(w.button("继续编辑"));
    w.click("继续编辑");
    w.doubleClick("开始使用");
    QVERIFY(w.button("孕期"));  // the first tab, which alone has this button
    w.doubleClick("孕期");
    QCOMPARE(w.routes(), 4);
    // The count stays at 4, and the button to confirm is still there to be pressed: the second
    // click has not confirmed anything.
    w.doubleClick("育儿");
    QCOMPARE(w.routes(), 4);
    QVERIFY(w.button("确认，进入育儿"));
  }

  void thePointerShowsWhereATextCanBeTyped() {
    TestWindow w("Item { property var screen }", {400, 780});
    // Moves the mouse anew at each call, so QTRY_COMPARE can repeat it until the page has come.
    // Without a field it gives the blank cursor, which is never the one expected, and the waiting
    // goes on.
    const auto overAField = [&] {
      const auto* field = TestWindow::find(
          w.view.contentItem(), [](QQuickItem* item) { return item->inherits("QQuickTextField"); });
      if (!field) return Qt::BlankCursor;
      QTest::mouseMove(&w.view, field->mapToScene({5, 5}).toPoint());
      return w.view.cursor().shape();
    };
    w.app.navigator.push(std::make_unique<AppModeGateState>());
    QTest::qWait(20);
    w.click("先直接用");
    w.click("孕期");
    QTRY_COMPARE(overAField(), Qt::IBeamCursor);
    w.click("开始使用");
    shellTabProvider.set(2);  // where memories are searched
    QTRY_COMPARE(overAField(), Qt::IBeamCursor);
  }

  void theShellFollowsRequestsAndKeepsItsPages() {
    TestApp app;
    // A stored destination of 0 starts the shell on tab 2, the journal; with nothing stored it
    // starts on tab 0.
    QVERIFY(Preferences::instance().set("tandri_home_destination", 0));
    holderOf(careStageProvider).save(CareStage::pregnancy);
    TandriShellState shell;
    QCOMPARE(shell.tab(), 2);
    const QPointer journal = shell.page(2);
    app.navigator.snackBars()->showWithAction("已保存", "查看", [] {});
    // The shell empties the request once it has followed it. Otherwise the second 1 would be no
    // change for the provider, and the shell would stay on tab 0, where selectTab(0) had put it.
    for (const int wanted : {1, 1, 4}) {
      shellTabProvider.set(wanted);
      QCOMPARE(shell.tab(), wanted);
      QVERIFY(!read(shellTabProvider));
      shell.selectTab(0);
    }
    QVERIFY(!app.navigator.snackBars()->shown());  // the user has gone on
    QCOMPARE(shell.page(2), journal);

    // A QPointer becomes null when its page is deleted, which tells a page that was kept from one
    // made anew. The old pages may go a little later than the change, hence the QTRY_VERIFY.
    const QPointer home = shell.page(0), community = shell.page(3);
    holderOf(careStageProvider).save(CareStage::parenting);
    QVERIFY(shell.page(0) != home);
    QTRY_VERIFY(!home && !journal);
    QCOMPARE(shell.page(3), community);  // the same change comes with a sign-in that it has asked for
    QCOMPARE(shell.tab(), 0);
  }

  void theRecordPagesOpenWhereTheyAreAskedFor() {
    TestApp app;
    RecordsHubScreenState hub(CareStage::pregnancy);
    QCOMPARE(hub.tab(), 0);
    recordsSubTabProvider.set(1);
    QCOMPARE(hub.tab(), 1);
    const QPointer growth = hub.page(1);
    QVERIFY(qobject_cast<GrowthScreenState*>(growth));
    // There are only the pages 0 and 1, so a request for 2 falls back to 0.
    recordsSubTabProvider.set(2);
    QCOMPARE(hub.tab(), 0);
    hub.selectTab(1);
    QCOMPARE(read(recordsSubTabProvider), 1);
    QCOMPARE(hub.page(1), growth);
    // This HomeScreenState knows nothing of the hub; its wish gets there through
    // recordsSubTabProvider. The same provider gives the later hub its first tab, 1.
    HomeScreenState().openRecords();  // today's counts are on the other page
    QCOMPARE(hub.tab(), 0);
    HomeScreenState().openGrowth();
    QCOMPARE(hub.tab(), 1);

    RecordsHubScreenState later(CareStage::parenting);
    QCOMPARE(later.tab(), 1);
    QVERIFY(qobject_cast<ParentingGrowthScreenState*>(later.page(1)));
  }

  void shortcutsFollowTheStageAndDoWhatTheySay() {
    TestClock clock("2025-03-01T10:00");
    TestApp app;
    const auto& routes = app.navigator.routes();
    app.navigator.push(std::make_unique<AppModeGateState>());
    TandriShellState shell;
    ShellShortcuts shortcuts(&shell);
    const auto ids = [&] {
      QStringList found;
      for (const auto& item : shortcuts.items()) found += item.id;
      return found.join(' ');
    };
    // Without a stage there are no shortcuts, and running one by its id anyway must do nothing.
    shortcuts.run("new_memory");
    QVERIFY(ids().isEmpty() && routes.size() == 1);

    holderOf(careStageProvider).save(CareStage::pregnancy);
    QCOMPARE(ids(), "count_ten mother_care new_memory");
    // Tab 3 is chosen to show which shortcuts move the shell: mother_care leaves it there, while
    // count_ten goes to tab 0 and new_memory to tab 2.
    shell.selectTab(3);
    shortcuts.run("mother_care");
    QVERIFY(qobject_cast<MotherCareScreenState*>(routes.back()->screen()) && shell.tab() == 3);
    shortcuts.run("count_ten");
    QVERIFY(qobject_cast<CountingScreenState*>(routes.back()->screen()) && shell.tab() == 0);
    shortcuts.run("new_memory");
    QVERIFY(qobject_cast<JournalEditorScreenState*>(routes.back()->screen()) && shell.tab() == 2);

    holderOf(careStageProvider).save(CareStage::parenting);
    QCOMPARE(ids(), "quick_feed quick_diaper toggle_sleep new_memory");
    QCOMPARE(shortcuts.items()[2].title, "记录宝宝入睡");
    shortcuts.run("toggle_sleep");
    QCOMPARE(shortcuts.items()[2].title, "记录宝宝醒来");
    clock.pass(std::chrono::minutes(30));
    shortcuts.run("toggle_sleep");
    const auto sleeps = read(parentingDataProvider).value.value().sleeps;
    QCOMPARE(sleeps.size(), 1);
    QCOMPARE(sleeps[0]->endTime, Instant::now());
    clock.pass(std::chrono::seconds(1));
    shortcuts.run("quick_diaper");
    QVERIFY(qobject_cast<QuickDiaperSheetState*>(routes.back()->screen()) && shell.tab() == 0);
    shortcuts.run("anything");
    // The gate, mother care, counting, the editor and the diaper sheet make 5. The sleep shortcut
    // opens no page, and an unknown id does nothing.
    QCOMPARE(routes.size(), 5u);
  }

  // Qt Test runs the slot without "_data" once for each of these rows. A row that is not valid
  // must make the gate fail, and not pass for a first start.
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
    // Compared as text, so the order of the keys has to survive decoding and encoding too.
    QCOMPARE(AppMode::decode(stored).encode(), stored);

    QVERIFY(Preferences::instance().set("tandri_app_mode_v1", "broken"));
    gate.retry();
    QVERIFY(gate.failed());
  }

  void settingsThatCannotBeReadAreNoFirstStart() {
    TestWindow w("Item { property var screen }", {400, 780});
    AppText::setLanguage(AppLanguage::simplified);
    const QString path = Preferences::path();
    // Puts a link to /proc/self/mem in place of the settings: on Linux it can be opened, but
    // reading from its start fails. So the file is there and yet unreadable, which is not the same
    // as missing. The QVERIFY leaves only the lambda when it fails.
    const auto hide = [&] {
      QFile::rename(path, path + ".away");
      QVERIFY(QFile::link("/proc/self/mem", path));
      Preferences::instance().reload();
    };
    // The link has to go first, as QFile::rename does not overwrite. Nothing is reloaded here, so
    // the click on the retry button has to read the file again by itself.
    const auto show = [&] { QVERIFY(QFile::remove(path) && QFile::rename(path + ".away", path)); };
    Preferences::instance().save(
        {{"tandri_app_mode_v1", AppMode{}.encode()}, {"app_language", "zh-Hans"}, {"baby_name", "豆豆"}});
    hide();
    w.app.navigator.push(std::make_unique<AppModeGateState>());
    QTRY_VERIFY(w.button("模式设置未能读取，重试") && !w.button("先直接用"));
    w.click("模式设置未能读取，重试");
    QVERIFY(w.button("模式设置未能读取，重试"));
    show();
    w.click("模式设置未能读取，重试");

    QTRY_VERIFY(w.button("育儿"));
    hide();
    w.app.navigator.push(std::make_unique<StageOnboardingScreenState>());
    QTRY_VERIFY(w.button("育儿"));
    w.click("育儿");
    QTRY_VERIFY(w.button("资料未能读取，点此重试") && !w.button("开始使用"));
    show();
    w.click("资料未能读取，点此重试");
    QTRY_VERIFY(w.button("开始使用"));

    hide();
    w.app.navigator.push(std::make_unique<ParentingTransitionScreenState>());
    QTRY_VERIFY(w.button("资料未能读取，点此重试") && !w.button("确认，进入育儿"));
    show();
    w.click("资料未能读取，点此重试");
    QTRY_VERIFY(w.button("确认，进入育儿"));
    // The name is still there, so no page has written empty settings over those it could not read.
    QCOMPARE(Preferences::instance().string("baby_name"), "豆豆");
  }

  void theNextChildIsNotTakenForTheOneBefore() {
    TestApp app;
    for (const char* key : {"baby_birth_date", "postpartum_start_date"})
      QVERIFY(Preferences::instance().set(key, "2025-03-02T00:00:00.000"));
    // A birth on 2025-03-02 is 18 days before the first due date and belongs to that child. It is
    // 673 days before the second, so there it is left out and appears only as the mother's
    // previous delivery.
    for (const auto& [due, earlier] : {std::pair("2025-03-20", false), {"2027-01-04", true}}) {
      QVERIFY(Preferences::instance().set("due_date", QString(due) + "T00:00:00.000"));
      const ParentingTransitionScreenState page;
      QCOMPARE(page.birthDateText(), earlier ? "" : "2025/3/2");
      QCOMPARE(page.motherDateText().contains("上一次分娩"), earlier);
    }
  }

  void aBirthDateIsReadTheSameInEveryCountry() {
    TestApp app;
    QVERIFY(Preferences::instance().set("baby_birth_date", "2025-03-02T00:00:00.000"));
    AppText::setLanguage(AppLanguage::english);
    QCOMPARE(ParentingTransitionScreenState().birthDateText(), "March 2, 2025");
    // The language outlives this test, and others compare Chinese texts.
    AppText::setLanguage(AppLanguage::simplified);
  }

  void aDamagedFileOfSettingsIsToldOnce() {
    TestWindow w("Item { property var screen }");
    QFile file(Preferences::path());
    // Flushed because reload() reads the file on its own while this handle is still open.
    QVERIFY(file.open(QFile::WriteOnly) && file.write("{") && file.flush());
    Preferences::instance().reload();
    w.app.navigator.push(std::make_unique<AppModeGateState>());
    QTRY_VERIFY(w.button("知道了"));
    w.click("知道了");
    Preferences::instance().reload();
    QTest::qWait(20);
    QVERIFY(!w.button("知道了") && w.button("先直接用"));
  }

  void whatCannotBeStoredIsSaidAndNotTakenAsDone() {
    TestApp app;
    // No directory can be made below /dev/null, so saving has to fail. The choice must then say so
    // and stay, instead of letting the user on with a mode that was not stored.
    qputenv("XDG_DATA_HOME", "/dev/null");
    AppModeGateState gate;
    auto* choice = qobject_cast<AppModeChoiceScreenState*>(gate.inner());
    choice->useLocally();
    QCOMPARE(choice->snackBars()->text(), "操作未完成，原记录仍保留，请重试。");
    QCOMPARE(gate.inner(), choice);
  }

  void theStartPageIsOneOfTwo() {
    TestApp app;
    // Only 0 and 1 are destinations. A stored 2 is brought down to 1 and written back, whereas
    // saving a 3 is an error of the caller and throws.
    QVERIFY(Preferences::instance().set("tandri_home_destination", 2));
    QCOMPARE(read(homeDestinationProvider).value, 1);
    QCOMPARE(Preferences::instance().integer("tandri_home_destination"), 1);
    QVERIFY_THROWS_EXCEPTION(std::invalid_argument, holderOf(homeDestinationProvider).save(3));
    QVERIFY(Preferences::instance().set("tandri_care_stage", "Pregnancy"));
    // The spelling has to match exactly: with a capital letter this counts as no stage chosen, not
    // as a failed read.
    QVERIFY(!*read(careStageProvider).value);
  }
};

QTEST_MAIN(ShellTest)
#include "shell_test.moc"
