/*
 * Shows the tab in a test window and checks what it offers for a stage, how it stores a choice and
 * how it follows the language. The stage is saved before the screen is pushed, so the tab is built
 * with it. Clicks go through the window, and texts are looked up among its visible items'
 * properties.
 */
#include "features/account_sync/screens/me_screen_state.h"

#include <QStandardPaths>
#include <QtTest>

#include "core/runtime/preferences.h"
#include "features/shell/providers/app_navigation_provider.h"
#include "support/test_window.h"

static constexpr QSize wide{900, 760};

// The tab in a window, above the window's own two pages.
struct MeTab : TestWindow {
  explicit MeTab(CareStage stage) : TestWindow("Item { property var screen }", wide) {
    holderOf(careStageProvider).save(stage);
    app.navigator.push(std::make_unique<MeScreenState>());
    if (!QTest::qWaitFor([this] { return button("回忆"); })) qFatal("no tab");
  }
  bool says(const QString& text) const {
    return find(view.contentItem(), [&](auto* item) { return item->property("text") == text; });
  }
};

class MeScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void theBornBabysPregnancyCanBeReadAgain() {
    QVERIFY(!MeTab(CareStage::pregnancy).button("孕期记录"));

    MeTab me(CareStage::parenting);
    me.click("孕期记录");
    for (const char* page : {"胎动记录", "孕期成长", "孕期妈妈照护"}) {
      QTRY_VERIFY(me.button(page));
      me.click(page);
      // The window's two pages, the tab and the opened list make four routes; the chosen page is
      // the fifth.
      QCOMPARE(me.routes(), 5);
      me.back();
      QTRY_COMPARE(me.routes(), 4);
    }
  }

  void theFirstTabIsOnlyChangedWhenItCanBeStored() {
    MeTab me(CareStage::pregnancy);
    me.click("回忆");
    QCOMPARE(Preferences::instance().integer("tandri_home_destination"), 0);
    QCOMPARE(read(homeDestinationProvider).value, 0);

    const auto file = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) + "/preferences.json";
    // Removing the file also proves that the first choice was stored. A folder with something in
    // it then takes its place, so the next save must fail and the old value must stay.
    QVERIFY(QFile::remove(file) && QDir().mkpath(file + "/in the way"));
    me.click("今天");
    QTRY_VERIFY(me.says("设置未能保存，请重试"));
    QCOMPARE(read(homeDestinationProvider).value, 0);
  }

  void theStageFollowsTheLanguage() {
    MeTab me(CareStage::pregnancy);
    QVERIFY(me.says("孕期"));
    AppText::setLanguage(AppLanguage::english);
    QTRY_VERIFY(me.says("Pregnancy"));
    QVERIFY(!me.says("孕期"));
  }
};

QTEST_MAIN(MeScreenTest)
#include "me_screen_test.moc"
