/*
 * Works the page of the day's records through its state object: records are saved through the
 * provider, the clock is moved, and the rows, counts and day name are read back. Where the page
 * opens an editor or a dialog, a test can close the top route with the answer it would give. The
 * page takes up changes later, in the event loop, hence the QTRY macros and short waits. The last
 * two tests draw the page and look for its texts and buttons.
 */
#include "features/parenting/screens/parenting_records_screen_state.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QtTest>

#include "features/mother/providers/mother_care_records_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "support/test_clock.h"
#include "support/test_window.h"
#include "ui/dialogs/save_file_dialog_state.h"

using namespace std::chrono_literals;

static Instant at(const char* text) { return Instant::parse(text).value(); }

template<class T>
static qint64 save(ParentingKind kind, const T& record) {
  return holderOf(parentingDataProvider).save(kind, record.toMap());
}
static qint64 feed(const char* time) {
  return save(ParentingKind::feeding, BabyFeedingRecord{.feedTime = at(time)});
}
static qint64 sleep(const char* start, const char* end = nullptr, const char* note = nullptr) {
  return save(ParentingKind::sleep,
              BabySleepRecord{.startTime = at(start),
                              .endTime = end ? std::optional(at(end)) : std::nullopt,
                              .note = note ? std::optional<QString>(note) : std::nullopt});
}

static QVariantMap row(ListRows* rows, int index) {
  return rows->data(rows->index(index), Qt::UserRole).toMap();
}
// What the timeline says, a word for each column.
static QStringList told(ParentingRecordsScreenState& screen, const char* column) {
  // Numbers come out as text too, which is why kinds and ids are compared as words.
  QStringList lines;
  for (int i = 0; i < screen.timeline()->count(); ++i) lines += row(screen.timeline(), i)[column].toString();
  return lines;
}

static ScreenState* top() { return Navigator::instance().routes().back()->screen(); }

class ParentingRecordsScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void thePageFollowsTodayUntilADayIsChosen() {
    TestClock clock("2026-03-01T23:59");
    TestApp app;
    ParentingRecordsScreenState screen;
    QCOMPARE(screen.dayName(), "今天 · 03/01");
    clock.pass(2min);
    QTRY_COMPARE(screen.dayName(), "今天 · 03/02");
    QVERIFY(!screen.hasNext());

    screen.goBy(-2);
    QCOMPARE(screen.dayName(), "2026/02/28");
    clock.pass(24h);
    // Gives a wrong change time to arrive before the day is checked again.
    QTest::qWait(20);
    QCOMPARE(screen.dayName(), "2026/02/28");
    // The week ends with the shown day: 22 to 28 February.
    QCOMPARE(screen.weekDates().first(), "02/22");

    screen.goBy(3);  // which is today, and is followed again
    QVERIFY(screen.isToday());
    clock.pass(24h);
    QTRY_COMPARE(screen.dayName(), "今天 · 03/04");
    while (screen.hasPrevious()) screen.goBy(-1000);
    QVERIFY(screen.date() <= "2000/01/01");
    // Setting the tab must give up both this choice and the day from long ago.
    screen.showKind(int(ParentingKind::diaper));
    shellTabProvider.set(1);  // by "See all" on the first page
    QVERIFY(screen.isToday() && screen.shownKind() == -1);
  }

  void aSleepBelongsToEachDayThatItTouches_data() {
    QTest::addColumn<QByteArray>("zone");
    QTest::addColumn<QStringList>("told");
    // From 22:30 in the evening to 06:10 in the morning, there.
    const auto row = [](const char* zone, const char* morning, const char* shown) {
      QTest::newRow(zone) << QByteArray(zone)
                          << QStringList{QString("03/28 22:30 → 03/29 06:10\n抱睡\n当天计入 ") + morning,
                                         shown};
    };
    // Just the part after midnight counts for the 29th: 6 hours 10 minutes, told short as 6.2, and
    // an hour less where the clocks skip one.
    row("Asia/Shanghai", "6 小时 10 分钟", "6.2 小时");
    row("Europe/Berlin", "5 小时 10 分钟", "5.2 小时");  // the clocks go forward in this night
  }
  void aSleepBelongsToEachDayThatItTouches() {
    QFETCH(const QByteArray, zone);
    QFETCH(const QStringList, told);
    TestClock clock("2026-03-29T12:00", zone);
    TestApp app;
    sleep("2026-03-28T22:30", "2026-03-29T06:10", "抱睡");
    ParentingRecordsScreenState screen;
    // The colons are needed because the fetched column hides the function of the same name.
    QCOMPARE(::told(screen, "details"), QStringList(told[0]));
    // The row goes by the start, which lies on the day before, and so it bears a date. On the day
    // of the start itself the date is empty.
    QCOMPARE(::told(screen, "time") + ::told(screen, "date"), QStringList({"22:30", "03/28"}));
    QCOMPARE(screen.property("sleep"), told[1]);
    screen.goBy(-1);
    QCOMPARE(screen.property("sleep"), "1.5 小时");
    QCOMPARE(::told(screen, "date"), QStringList(""));
    // Seven days up to the shown one, so the night stands last.
    QCOMPARE(screen.property("weekCounts").value<QList<int>>(), QList<int>({0, 0, 0, 0, 0, 0, 1}));
  }

  void aJourneyMovesTheRecords() {
    TestClock clock("2026-05-02T09:00");
    TestApp app;
    holderOf(parentingDataProvider)
        .save(ParentingKind::feeding,
              BabyFeedingRecord{.feedTime = at("2026-05-01T20:00Z"), .createdAt = at("2026-05-01T20:00Z")}
                  .toMap());
    ParentingRecordsScreenState screen;
    // 20:00Z is 04:00 on 2 May at first but 22:00 on 1 May in Berlin, so the record leaves today's
    // page for the one before.
    QCOMPARE(told(screen, "time"), QStringList("04:00"));
    clock.travelTo("Europe/Berlin");
    clock.pass(1min);
    QTRY_COMPARE(told(screen, "time"), QStringList());
    screen.goBy(-1);
    QCOMPARE(told(screen, "time"), QStringList("22:00"));
  }

  void theDayIsToldInOrderAndByKind() {
    TestClock clock("2026-05-02T12:00");
    TestApp app;
    const Instant noon = at("2026-05-02T11:00");
    save(ParentingKind::diaper, BabyDiaperRecord{.recordTime = noon, .type = DiaperType::both});
    save(ParentingKind::diaper, BabyDiaperRecord{.recordTime = noon});
    feed("2026-05-02T11:00");
    feed("2026-05-02T11:00");
    feed("2026-05-01T23:59");
    sleep("2026-05-02T11:30");
    holderOf(motherCareRecordsProvider)
        .add({.recordTime = noon, .stage = MotherCareStage::postpartum, .value = "粥", .note = " "});
    holderOf(motherCareRecordsProvider).add({.recordTime = noon, .stage = MotherCareStage::pregnancy});

    ParentingRecordsScreenState screen;
    // Newest first. At the same time feedings (0) stand before diapers (1), and within a kind the
    // higher id leads. The feeding of 23:59 belongs to the day before.
    QCOMPARE(told(screen, "kind"), QStringList({"2", "0", "0", "1", "1"}));
    QCOMPARE(told(screen, "id"), QStringList({"1", "2", "1", "2", "1"}));
    QCOMPARE(told(screen, "dot"), QStringList({"day", "day", "day", "body", "stool"}));
    QCOMPARE(row(screen.timeline(), 0)["details"], "05/02 11:30 → 尚未醒来\n当天计入 30 分钟");
    QCOMPARE(std::pair(screen.feedings(), screen.diapers()), std::pair(2, 2));
    // Sleep, feeding and diaper occur on this day, and the choice of all of them makes four.
    QCOMPARE(screen.kinds().size(), 4);
    // Care from the pregnancy is left out, and the blank note adds nothing to the details.
    QCOMPARE(screen.care()->count(), 1);
    QCOMPARE(row(screen.care(), 0), QVariantMap({{"title", "营养餐 · 粥"}, {"details", "11:00"}}));

    screen.showKind(int(ParentingKind::diaper));
    QCOMPARE(told(screen, "kind"), QStringList({"1", "1"}));
    // The count is for the whole day, not for the kind shown.
    QCOMPARE(screen.count(), 5);
    screen.goBy(-1);  // the choice stays, and can be left
    QCOMPARE(screen.timeline()->count(), 0);
    QCOMPARE(screen.kindName(), "大小便");
    // The chosen kind stays in the list though this day has no such record, beside feeding and the
    // choice of all.
    QCOMPARE(screen.kinds().size(), 3);
    screen.showKind(-1);
    QCOMPARE(told(screen, "time"), QStringList("23:59"));

    screen.copySummary();
    QVERIFY(QGuiApplication::clipboard()->text().contains("2026-05-01\n喂养/饮食记录 1 次"));
  }

  void thePageFollowsARecordToItsDay() {
    TestClock clock("2026-05-02T12:34");
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    const qint64 id = feed("2026-05-02T11:00");
    ParentingRecordsScreenState screen;
    // Closes the top route with what an editor would return. The wait lets the page take the
    // answer before the test goes on.
    const auto answer = [](const char* time, bool deleted = false) {
      top()->close(QVariant::fromValue(ParentingEditorResult{ParentingKind::feeding, at(time), {}, deleted}));
      QTest::qWait(20);
    };
    const auto change = [&](const char* time) {
      BabyFeedingRecord record{.id = id, .feedTime = at(time)};
      // Opens the editor, but the test itself stores the change that would be made there.
      screen.changeRecord(int(ParentingKind::feeding), id);
      QTest::qWait(20);
      save(ParentingKind::feeding, record);
      answer(time);
    };
    change("2026-05-02T10:00");
    QTRY_COMPARE(screen.snackBars()->text(), "已保存喂养记录");
    QVERIFY(screen.isToday());
    change("2026-04-30T10:00");
    QTRY_COMPARE(screen.date(), "2026/04/30");

    screen.addRecord();
    QTest::qWait(20);
    QVERIFY(qobject_cast<ParentingKindSheetState*>(top()));
    // The chosen kind leads on to the editor. No record is saved for 29 April: the page goes by
    // the time in the answer.
    top()->close(int(ParentingKind::feeding));
    QTest::qWait(20);
    answer("2026-04-29T12:34");
    QTRY_COMPARE(screen.date(), "2026/04/29");

    const size_t routes = app.navigator.routes().size();
    holderOf(parentingDataProvider).remove(ParentingKind::feeding, id);
    // The record is gone, so a message takes the place of the editor and no route is added.
    screen.changeRecord(int(ParentingKind::feeding), id);
    QCOMPARE(screen.snackBars()->text(), "记录已变化，请刷新后重试。");
    QCOMPARE(app.navigator.routes().size(), routes);
  }

  void thePageCountsWhatHasJustBeenStored() {
    TestWindow w("Item { property var screen }", {400, 780});
    auto shown = std::make_unique<ParentingRecordsScreenState>();
    // Taken before the move, after which the navigator owns the screen.
    auto& screen = *shown;
    w.app.navigator.push(std::move(shown));
    const auto says = [&](const char* words) {
      return TestWindow::find(w.view.rootObject(), [words](QQuickItem* item) {
        return item->isVisible() && item->property("text") == words;
      });
    };
    QTRY_VERIFY(says("0 条"));
    feed(Instant::now().toString().toUtf8());
    QTRY_VERIFY(says("1 次") && says("1 条") && !says("0 条") && w.button("喂养"));  // the pill
    screen.goBy(-1);
    QTRY_VERIFY(says("0 条") && !says("1 次"));
  }

  void aRecordIsAddedToAnEarlierDay() {
    TestWindow w("Item { property var screen }", {400, 780});
    auto shown = std::make_unique<ParentingRecordsScreenState>();
    auto& screen = *shown;
    w.app.navigator.push(std::move(shown));
    screen.goBy(-3);
    const QString day = screen.date();
    QTest::qWait(50);
    const size_t before = w.routes();
    w.doubleClick("补记这一天");  // a double tap is one
    QCOMPARE(w.routes(), before + 1);
    // The sheet goes and one editor comes, so the number of routes is unchanged; a second editor
    // would raise it.
    w.doubleClick("大小便");
    QTRY_VERIFY(w.button("保存记录"));
    QCOMPARE(w.routes(), before + 1);
    w.click("保存记录");
    QTRY_COMPARE(screen.snackBars()->text(), "已保存大小便记录");
    // The record must land on the day shown, three days ago, and the page must stay there.
    QCOMPARE(told(screen, "title"), QStringList("小便"));
    QCOMPARE(screen.date(), day);

    screen.exportDay();
    QTRY_VERIFY(qobject_cast<SaveFileDialogState*>(top()));
    // Closing the dialog without a file has to end the export too, or the page would go on saying
    // that it exports.
    QCOMPARE(screen.property("exporting"), true);
    top()->close();
    QTRY_COMPARE(screen.property("exporting"), false);
  }
};

QTEST_MAIN(ParentingRecordsScreenTest)
#include "parenting_records_screen_test.moc"
