// Opens every screen and every page of the gallery, fails on any warning, and leaves a picture of each in
// build/checked/pictures. A new screen joins by one line in pictures/, a new page of the gallery by its file.
#include <QDir>
#include <QQuickView>
#include <QtTest>

#include "core/l10n/app_text.h"
#include "core/runtime/system_looks.h"
#include "core/theme/kindova_theme.h"
#include "features/community/widgets/community_photo.h"
#include "pictures/screens.h"
#include "support/test_app.h"
#include "ui/looks/crisp_image.h"
#include "ui/media/photo.h"
#include "ui/media/video.h"

static const Screens screens = shellScreens() + pregnancyScreens() + motherScreens() + parentingScreens() +
                               journalScreens() + accountScreens() + syncScreens() + cloudCareScreens() +
                               cloudModeScreens() + cloudMediaScreens() + familyScreens() + exportScreens() +
                               writingScreens() + communityScreens();

struct Look {
  const char* name;
  int width;
  bool night;
  AppLanguage language;
  qreal textFactor = 1;
};
// Each width, look and language at least once.
static constexpr Look looks[]{
    {"400-day-hans", 400, false, AppLanguage::simplified},
    {"400-night-en", 400, true, AppLanguage::english},
    {"800-night-hant", 800, true, AppLanguage::traditional},
    {"1300-day-en", 1300, false, AppLanguage::english},
    {"360-large-en", 360, false, AppLanguage::english, 1.6},
};

static bool sticksOut(QQuickItem* item, int width) {
  if (!item->isVisible()) return false;
  if (qobject_cast<CrispImage*>(item) && item->mapRectToScene(item->boundingRect()).right() > width)
    return true;
  return std::ranges::any_of(item->childItems(), [&](auto* child) { return sticksOut(child, width); });
}

// Texts that end in an ellipsis, and words that are longer than their line.
static QStringList cutTexts(const QQuickItem* item) {
  if (!item->isVisible() || item->opacity() == 0) return {};
  QStringList found;
  if (item->inherits("QQuickText") && item->objectName() != "beginning") {
    static const QRegularExpression letters("[A-Za-z]+");
    const QString text = item->property("text").toString();
    const bool shrinks = item->property("fontSizeMode").toInt() != 0;
    const QFontMetricsF metrics(item->property("font").value<QFont>());
    bool cut = item->property("truncated").toBool();
    for (auto word = letters.globalMatch(text); word.hasNext() && !shrinks;)
      cut |= metrics.horizontalAdvance(word.next().captured()) > item->width() + 1;
    if (cut) found += text;
  }
  for (const auto* child : item->childItems()) found += cutTexts(child);
  return found;
}

// Texts of ours that did not follow the language: those of a CONSTANT property, for one.
static QStringList staleTexts(const QQuickItem* item) {
  if (!item->isVisible()) return {};
  QStringList found;
  const QString text = item->inherits("QQuickText") ? item->property("text").toString() : QString();
  if (AppText::translate(text.toUtf8()) != text) found += text;
  for (const auto* child : item->childItems()) found += staleTexts(child);
  return found;
}

// CTest runs this program eight times, each for a part of the pictures. Started by hand it takes all.
static bool isMine(int index) {
  const int part = qEnvironmentVariableIntValue("PICTURES_PART");
  return !part || index % 8 == part - 1;
}

static bool isLoading(const QQuickItem* item) {
  const bool loads = qobject_cast<const Photo*>(item) || qobject_cast<const Video*>(item) ||
                     (qobject_cast<const CommunityPhoto*>(item) && item->property("wanted").toBool());
  return (item->isVisible() && item->width() > 0 && loads && item->property("status").toInt() == 0) ||
         (item->isVisible() && item->property("loading").toBool()) ||
         std::ranges::any_of(item->childItems(), isLoading);
}

// Its records, from the database.
static bool isReading(const QQuickItem* item) {
  const auto* records = item->property("loads").value<QObject*>();
  return item->isVisible() && ((records && records->property("loading").toBool()) ||
                               std::ranges::any_of(item->childItems(), isReading));
}

static bool press(QQuickItem* item, const QVariant& text) {
  if (!item->isVisible()) return false;
  if (item->inherits("QQuickAbstractButton") && item->property("text") == text)
    return QMetaObject::invokeMethod(item, "clicked");
  return std::ranges::any_of(item->childItems(), [&](auto* child) { return press(child, text); });
}

// The window once it stands still. Where something turns for ever, that is after some time.
static QImage settled(QQuickView& view) {
  QImage before, now = view.grabWindow();
  for (int tries = 0; tries < 10 && now != before; ++tries) {
    QTest::qWait(20);
    if (auto* photos = qApp->findChild<QThreadPool*>()) photos->waitForDone();  // it fits them
    QCoreApplication::processEvents();
    before = std::exchange(now, view.grabWindow());
  }
  return now;
}

class PicturesTest : public QObject {
  Q_OBJECT

 private slots:
  void initTestCase() {
    KindovaTheme::instance().duration = 0;
    QVERIFY(QDir().mkpath("pictures"));
  }

  void screen_data() {
    QTest::addColumn<int>("index");
    for (int i = 0; i < screens.size(); ++i)
      if (isMine(i)) QTest::newRow(screens[i].first) << i;
  }
  void screen() {
    QFETCH(const int, index);
    TestApp app;
    auto screen = screens[index].second();
    const QByteArray pressed = screen->property("press").toByteArray();
    app.navigator.push(std::move(screen));
    take(QUrl("qrc:/Tandri/app/KindovaApp.qml"), screens[index].first, 780, pressed);
  }

  void gallery_data() {
    QTest::addColumn<QString>("file");
    const QDir folder(testsFolder() + "/gallery");
    const auto files = folder.entryList({"*.qml"});
    for (int i = 0; i < files.size(); ++i)
      if (isMine(i)) QTest::newRow(qPrintable(QFileInfo(files[i]).baseName())) << folder.filePath(files[i]);
  }
  void gallery() {
    QFETCH(const QString, file);
    TestApp app;
    take(QUrl::fromLocalFile(file), QFileInfo(file).baseName(), 0);
  }

 private:
  // In each look: the open window changes from one to the next. A height of 0 takes the content's own.
  void take(const QUrl& source, const QString& name, int height, const QByteArray& pressed = {}) {
    const Warnings warnings;
    QQuickView view;
    view.engine()->addImportPath("qrc:/");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    for (const Look& look : looks) {
      KindovaTheme::instance().setNight(look.night);
      SystemLooks::instance().setTextFactor(look.textFactor);
      AppText::setLanguage(look.language);
      view.resize(look.width, height ? height : 800);
      if (!view.isVisible()) open(view, source, pressed);
      if (QTest::currentTestFailed()) return;
      if (!height) {
        settled(view);
        view.resize(look.width, int(view.rootObject()->implicitHeight()));
      }
      QTRY_VERIFY(!isLoading(view.rootObject()));
      QVERIFY(settled(view).save(QString("pictures/%1-%2.png").arg(name, look.name)));
      QVERIFY2(!sticksOut(view.rootObject(), look.width), "a picture reaches out of the window");
      if (height) QCOMPARE(cutTexts(view.rootObject()).join(" | "), "");
      if (height) QCOMPARE(staleTexts(view.rootObject()).join(" | "), "");
    }
    QCOMPARE(Warnings::all(), QStringList());
  }

  static void open(QQuickView& view, const QUrl& source, const QByteArray& pressed) {
    view.setSource(source);
    QVERIFY(view.rootObject());
    view.show();
    QVERIFY(QTest::qWaitForWindowExposed(&view));
    QTest::qWait(20);
    std::ignore =
        QTest::qWaitFor([&] { return !isReading(view.rootObject()); }, 500);  // some pages are shown so
    if (!pressed.isEmpty()) QVERIFY(press(view.rootObject(), AppText::translate(pressed)));
  }
};

QTEST_MAIN(PicturesTest)
#include "pictures_test.moc"
