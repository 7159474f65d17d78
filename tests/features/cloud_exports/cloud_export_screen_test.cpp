/*
 * Drives the export page in a test window against a service, a clock and a home directory that
 * belong to the test. The fixture writes entries first, opens the page and waits until it is idle;
 * its helpers then press, click, let time pass and look into folders. Work on the page goes on in
 * the event loop, so results are mostly waited for instead of being read at once. A reply that is
 * to be late or lost has to be arranged before the step that sends its request. The foreground
 * state and the language outlive a fixture, so a test that changes one must put it back.
 */
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/test_account.h"
#include "core/files/private_folder.h"
#include "core/runtime/app_lifecycle.h"
#include "features/cloud_exports/screens/cloud_export_screen_state.h"

using namespace std::chrono_literals;

// The page of exports, for somebody with entries in the cloud.
struct ExportPage : CloudWindow {
  // HOME has to change before begin() and before the page opens, so that Downloads is looked for
  // in the temporary directory and not in that of whoever runs the test.
  explicit ExportPage(int entries = 2) {
    qputenv("HOME", QFile::encodeName(home.path()));
    QDir(home.path()).mkpath("Downloads");
    begin();
    for (int i = 0; i < entries; ++i) service.writeEntry(address, QString::number(i));
    CloudExportScreenState::open(store().scope.scope);
    waitForPage();
  }
  // The lifecycle is one object for the whole program. A test that fails while in the background
  // returns early, and without this the next one would begin there.
  ~ExportPage() { AppLifecycle::instance().setForeground(true); }

  // Searches the open routes anew at each call instead of keeping a pointer, so a closed page
  // gives null. Tests use that to see that it has gone; whoever dereferences the result needs the
  // page to be open.
  CloudExportScreenState* page() const {
    for (const auto* route : window.app.navigator.routes())
      if (auto* found = qobject_cast<CloudExportScreenState*>(route->screen())) return found;
    return nullptr;
  }
  // One qWaitFor() gives up after five seconds by default. The loop then leaves a note and waits
  // again, so a slow machine fails nothing here, and the page must stay open meanwhile.
  void waitForPage() const {
    while (!QTest::qWaitFor([&] { return !page()->working(); })) qInfo("it has not ended yet");
  }

  // The number of routes is taken before the key is pressed, and a higher one afterwards shows
  // that the question has opened. qFatal() ends the program, since a QVERIFY in a helper would
  // return only from the helper and let the test go on.
  void press(const QString& text) {  // with the keyboard alone; it asks a question
    if (!QTest::qWaitFor([&] { return button(text); })) qFatal("nothing says %s", qPrintable(text));
    const size_t before = window.routes();
    button(text)->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    if (!QTest::qWaitFor([&] { return window.routes() > before; }))
      qFatal("%s asks nothing", qPrintable(text));
  }
  void create() {
    press("生成导出包");
    window.press(Qt::Key_Return);
    waitForPage();
  }
  // Each poll moves the test clock ten seconds on, so that the page's next look at the service
  // falls due without real waiting. How much time passes in all depends on the number of polls.
  void follow() {
    const auto ready = [&] {
      clock.pass(10s);
      return button("下载并分享") != nullptr;
    };
    if (!QTest::qWaitFor(ready)) qFatal("it is never ready");
  }
  // Takes the first key of the service's map, so there must be an export already, and it is a sure
  // choice only while there is just one.
  QString id() const { return service.state.exports.begin()->first; }
  void delayFile() { service.next("GET /v1/exports/" + id().toUtf8() + "/volumes/1/content").delay(5s); }

  // The delay is set before the clicks, or the request could be answered at once. It returns
  // without waiting for the request; tests that need it to be under way wait for isFetching().
  void beginDownload() {  // of a new export, whose file takes a while
    create();
    follow();
    delayFile();
    click("下载并分享");
    click("下载文件");
  }

  // Goes through the whole record of requests, so it says that a file was asked for at some time,
  // not that it is still coming.
  bool isFetching() const {
    return std::ranges::any_of(service.requests,
                               [](const auto& one) { return one.path.endsWith("/content"); });
  }

  // Hidden entries and directories count too, so that a leftover with a dot in front or an empty
  // folder is noticed.
  static QStringList temporaryFiles() {
    return QDir(PrivateFolder::path()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
  }
  QStringList saved() const { return QDir(home.path() + "/Downloads").entryList(QDir::Files); }

  QTemporaryDir home;
};

class CloudExportScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void allOfItByKeyboardAlone() {
    const Warnings warnings;
    ExportPage all;
    auto& window = all.window;
    QVERIFY(all.page()->limits().startsWith("每次最多 5000 条"));  // in ten volumes
    // With one entry to a volume the two entries make two volumes, and so two files to save
    // further down.
    all.service.state.exportVolumeEntries = 1;
    all.press("2025.01.31 至 2025.03.01");
    // The start goes from 01.31 to 02.21, which is what a month forward, cut to 28 February, and a
    // week back come to. The end is still 03.01 afterwards.
    for (const auto key : {Qt::Key_PageDown, Qt::Key_Up, Qt::Key_Return, Qt::Key_PageDown, Qt::Key_Return})
      window.press(key);
    QTRY_VERIFY(window.button("2025.02.21 至 2025.03.01"));
    // Whoever uses the keyboard alone would lose their place if the focus did not return to the
    // button that opened the question.
    QCOMPARE(window.view.activeFocusItem(), window.button("2025.02.21 至 2025.03.01"));

    all.press("生成导出包");
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("等待打包"));
    QCOMPARE(all.service.state.exports.begin()->second.selection.fromDate, "2025-02-21");
    all.follow();

    all.delayFile();
    all.press("下载并分享");
    window.press(Qt::Key_Return);
    QTRY_VERIFY(window.button("停止下载"));
    QTRY_COMPARE(window.view.activeFocusItem(), window.button("停止下载"));
    QVERIFY(all.says("0.0 / 0.0 MiB"));
    // The request must have arrived before the clock moves by the five seconds of delayFile(), so
    // that it is this reply which falls due.
    QTRY_VERIFY(all.isFetching());
    all.clock.pass(5s);
    // Each volume is saved in a question of its own, and Return takes the name that is offered.
    // The count in Downloads shows that one file is there before the next is dealt with.
    for (int i = 1; i <= 2; ++i) {
      QTRY_VERIFY(all.says(QString("保存文件 · ZIP · %1/2").arg(i)));
      window.press(Qt::Key_Return);
      QTRY_COMPARE(all.saved().size(), i);
    }
    QTRY_COMPARE(window.view.activeFocusItem(), window.button("下载并分享"));
    QCOMPARE(all.saved(), (QStringList{"tandri-growth-v1.zip", "tandri-growth-v2.zip"}));
    QCOMPARE(ExportPage::temporaryFiles(), QStringList());
    QCOMPARE(Warnings::all(), QStringList());
  }

  // Each row holds a way to end a download under way and the message expected if the page is still
  // there afterwards. Rows with an empty message end it without a failure to tell.
  void howeverADownloadEndsNothingIsLeft_data() {
    QTest::addColumn<std::function<void(ExportPage&)>>("end");
    QTest::addColumn<QString>("told");
    const auto add = [](const char* name, const char* told, std::function<void(ExportPage&)> end) {
      QTest::newRow(name) << end << told;
    };
    const char* const stopped = "已停止本次导出操作，原记录未删除。";
    add("stopped", stopped, [](auto& all) { all.click("停止下载"); });
    add("page closed", "", [](auto& all) { all.window.back(); });
    add("signed out", "", [](auto&) { holderOf(cloudAccountProvider).logout(); });
    // The erased id is a new one that no entry here has. The download stops all the same, so the
    // erasure need not match anything in the export.
    add("an entry was erased", stopped, [](auto& all) {
      all.store().database().run(
          "INSERT INTO cloud_journal_erasure (scope, id, observed_at) VALUES (?, ?, ?)",
          all.store().scope.scope, newCloudID(), Instant::now());
    });
    // Here the file has arrived in full and waits for a place. Turning down the question must
    // remove it as well, and counts as no failure.
    add("nowhere to keep it", "", [](auto& all) {
      all.clock.pass(5s);
      QTRY_VERIFY(all.says("保存文件"));
      QCOMPARE(ExportPage::temporaryFiles().size(), 1);
      all.click("取消");
    });
    add("signed out while it is kept", "", [](auto& all) {
      all.clock.pass(5s);
      QTRY_VERIFY(all.says("保存文件"));
      holderOf(cloudAccountProvider).logout();
    });
  }
  void howeverADownloadEndsNothingIsLeft() {
    QFETCH(std::function<void(ExportPage&)>, end);
    QFETCH(const QString, told);
    const Warnings warnings;
    ExportPage all;
    all.beginDownload();
    QTRY_VERIFY(all.button("停止下载"));
    // Both are waited for, so that there is a request to break off and a temporary file to remove;
    // otherwise the checks below could pass with nothing to clean up.
    QTRY_VERIFY(all.isFetching() && ExportPage::temporaryFiles().size() == 1);
    end(all);
    QTRY_COMPARE(ExportPage::temporaryFiles(), QStringList());
    // Some endings close the page, so null is accepted here and the message is compared only if
    // the page remains. A locked page is not expected to offer the download.
    QTRY_VERIFY(!all.page() || !all.page()->working());
    if (auto* page = all.page()) {
      QCOMPARE(page->failureText(), told);
      if (!page->locked()) QTRY_VERIFY(all.button("下载并分享"));
    }
    QCOMPARE(all.saved(), QStringList());
    QCOMPARE(Warnings::all(), QStringList());
  }

  void whoeverHasLeftGoesOnWhereItStopped() {
    const Warnings warnings;
    ExportPage all;
    all.beginDownload();
    QTRY_VERIFY(all.isFetching());
    AppLifecycle::instance().setForeground(false);
    // The pause must have taken effect before the window comes back, or the test might see a
    // download that was never interrupted.
    QTRY_VERIFY(!all.page()->working());
    AppLifecycle::instance().setForeground(true);
    QVERIFY(all.says("请留在此页。离开窗口时下载会暂停，回来后可以继续。"));
    QCOMPARE(all.page()->failureText(), "");
    // press() cannot be used, as it waits for a question and ends the program when none opens.
    all.button("继续下载")->forceActiveFocus(Qt::TabFocusReason);
    all.window.press(Qt::Key_Return);  // asks nothing
    QTRY_VERIFY(all.says("保存文件"));
    auto* const page = TestWindow::find(all.window.view.contentItem(), [&](QQuickItem* item) {
      return item->property("shows").value<QObject*>() == all.page();
    });
    for (const bool there : {false, true}) page->setVisible(there);  // while the account is checked
    // The letter reaches the name field only if hiding and showing the page has left the focus in
    // the question. It replaces the offered name, and the file becomes a.zip.
    all.window.press(Qt::Key_A);
    all.window.press(Qt::Key_Return);
    QTRY_COMPARE(all.saved(), QStringList("a.zip"));
    QTRY_COMPARE(ExportPage::temporaryFiles(), QStringList());

    // What can no longer be had, or may hold what was erased, does not wait for that.
    for (const char* end : {"cancelled", "erased"}) {
      all.delayFile();
      all.press("下载并分享");
      all.window.press(Qt::Key_Return);
      QTRY_COMPARE(ExportPage::temporaryFiles().size(), 1);
      AppLifecycle::instance().setForeground(false);
      QTRY_VERIFY(!all.page()->working());
      AppLifecycle::instance().setForeground(true);
      QTRY_VERIFY(all.button("继续下载"));
      // A pause keeps the temporary file for going on later. This must hold first, or its
      // disappearance below would prove nothing.
      QCOMPARE(ExportPage::temporaryFiles().size(), 1);
      // The comparison with a QString compares the text; two char pointers would be compared by
      // address. The erasure carries the time at which the export was created, so even one as old
      // as that is enough.
      all.store().database().run(end == QString("erased")
                                     ? "INSERT INTO cloud_journal_erasure (scope, id, observed_at) "
                                       "SELECT scope, id, created_at FROM cloud_export_task"
                                     : "UPDATE cloud_export_task SET cancel_requested = 1");
      QTRY_COMPARE(ExportPage::temporaryFiles(), QStringList());
      // Takes back the change of the first round, so that the download is offered again for the
      // second.
      all.store().database().run("UPDATE cloud_export_task SET cancel_requested = 0");
      QTRY_VERIFY(all.button("下载并分享"));
    }
    QCOMPARE(Warnings::all(), QStringList());
  }

  void missingAttachmentsAreToldBeforeAnythingIsKept() {
    ExportPage all(1);
    const QString entry = all.service.state.entries.begin()->first;
    // The service has no file for this new id, so the export counts one attachment as missing.
    all.service.changeEntry(entry, {{"media_ids", Json::array({newCloudID()})}});
    all.click("包含照片和视频");
    all.create();
    all.follow();
    QVERIFY(all.says("1 条记录 · 0.0 MiB\n照片/视频\n1 个附件未包含\n有效至 03.02 03:30"));
    AppText::setLanguage(AppLanguage::english);
    // The answer is kept and checked only after the language is back, since a failing QVERIFY
    // returns at once and would leave English to the tests that follow.
    const bool said = all.says(
        "Entries: 1 · 0.0 MiB\nPhotos and videos\nPhotos and videos left out: 1\n"
        "Available until Mar 2, 03:30");
    AppText::setLanguage(AppLanguage::simplified);
    QVERIFY(said);
    all.click("下载并分享");
    all.click("下载文件");
    QTRY_VERIFY(all.says("有 1 个附件未包含"));
    all.click("取消");
    QTRY_COMPARE(ExportPage::temporaryFiles(), QStringList());
    all.waitForPage();
    QCOMPARE(all.page()->failureText(), "");

    // By the clock here the export has now run out, so it is no longer offered. Once the transport
    // knows that this clock is 25 hours ahead, the next look at the service brings the button
    // back.
    all.clock.pass(25h);
    QTRY_VERIFY(!all.button("下载并分享"));
    holderOf(cloudTransportProvider).ahead = 25h;  // it was only the clock here
    all.clock.pass(10s);
    QTRY_VERIFY(all.button("下载并分享"));
  }

  void aRefusalIsToldAndTheNextOneMayBeSmaller() {
    ExportPage all(3);
    all.service.state.exportVolumeEntries = 0;  // none fits
    all.create();
    QTRY_VERIFY(all.says("所选记录超过本次导出上限，请缩小日期范围。"));
    QVERIFY(all.says("已取消"));
    all.service.state.exportVolumeEntries = 500;
    all.create();
    QTRY_VERIFY(all.says("等待打包"));
    QVERIFY(!all.says("所选记录超过本次导出上限，请缩小日期范围。"));

    // The connection is gone for a while: that is told, and goes with the next answer.
    all.service.next("GET /v1/exports/").loseReply();
    all.clock.pass(10s);
    QTRY_VERIFY(all.says("暂时无法连接，请检查网络后重试。"));
    all.clock.pass(10s);
    QTRY_VERIFY(!all.says("暂时无法连接，请检查网络后重试。"));

    // Whoever was at the end of the page sees why.
    all.window.view.resize(420, 500);
    all.service.next("POST /v1/exports/").loseRequest();
    all.press("取消导出");
    all.window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("暂时无法连接，请检查网络后重试。"));
    const auto* notice = TestWindow::find(all.window.view.contentItem(), [&](auto* item) {
      return item->property("text") == all.page()->failureText();
    });
    QTRY_VERIFY(notice->mapToScene({}).y() > 0);
    // Looks again after a moment, so that a position passed through while the page still scrolls
    // is not enough.
    QTest::qWait(300);
    QVERIFY(notice->mapToScene({}).y() > 0);
    QVERIFY(all.button("继续取消"));
  }

  // The program has just started, and the keyring still waits for its password.
  void openedBeforeTheAccountIsKnownItCatchesUp() {
    ExportPage all;
    // Copied while the page is open, because the account is being checked again when it is needed
    // to open the page a second time.
    const QString scope = all.store().scope.scope;
    all.window.back();
    QTRY_VERIFY(!all.page());
    holderOf(cloudAccountProvider).verify();
    CloudExportScreenState::open(scope);
    QCOMPARE(all.page()->failureText(), "");
    QTRY_VERIFY(all.page()->offered());
    // Not knowing the account yet must show no failure, neither at the start nor once the page has
    // caught up.
    QCOMPARE(all.page()->failureText(), "");
  }

  void earlierOnesAreListedOnRequest() {
    ExportPage all;
    const ServiceExport job{
        .ownerId = all.store().scope.accountId,
        .selection = {.babyId = all.babies().at(0).baby.id, .fromDate = "2025-01-01", .toDate = "2025-01-02"},
        .entries = std::vector<CloudJournal>(3),
        .volumeCount = 1,
        .state = "cancelled"};
    for (int i = 0; i < 70; ++i) {
      ServiceExport& one = all.service.state.exports[newCloudID()] = job;
      // An hour between them gives each its own place in the order, from now back to 69 hours ago.
      // The first page then takes 50 and the second the other 20.
      one.createdAt = one.updatedAt = Instant::now() - i * 1h;
    }
    all.click("刷新导出状态");
    QTRY_VERIFY(all.button("更早的导出"));
    QCOMPARE(all.page()->exports()->count(), 50);
    all.page()->showEarlier();
    QTRY_COMPARE(all.page()->exports()->count(), 70);
    QTRY_VERIFY(!all.page()->hasEarlier());
  }
};

// The class with Q_OBJECT is defined in this source file, so the moc output has to be included
// after it.
QTEST_MAIN(CloudExportScreenTest)
#include "cloud_export_screen_test.moc"
