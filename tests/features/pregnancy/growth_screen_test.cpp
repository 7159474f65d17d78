/*
 * Tests the growth screen from its form to the stored exam, the history list and the chart. The
 * first tests work on the screen state, the form or the chart alone, with a test clock where the
 * day matters; the later ones open a window and use real keys and clicks. What is typed goes
 * through the form's record(), which either builds an exam or throws a message for the user, and
 * save() then stores it and lets the list reload. The list follows later, so its checks wait.
 * Questions and pickers are routes on the navigator, and closing one with a value is the user's
 * answer.
 */
#include "features/pregnancy/screens/growth_screen_state.h"

#include <QtTest>

#include "core/db/database.h"
#include "core/runtime/failure.h"
#include "core/runtime/preferences.h"
#include "features/cloud_mode/screens/open_cloud_mode_setup.h"
#include "features/pregnancy/providers/growth_records_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "features/profile/widgets/stage_switch.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using Fields = QList<std::pair<const char*, QString>>;

// setProperty returns true only for a property that the class declares; a misspelt name would
// become a dynamic property and return false. QVERIFY leaves only this helper, so the test is
// marked as failed but runs on.
static void type(GrowthForm* form, const Fields& fields) {
  for (const auto& [name, text] : fields) QVERIFY(form->setProperty(name, text));
}
// Without an age the weeks are empty and the days are 0, which reads "+0".
static QString age(GrowthForm* form) {
  return form->property("weeks").toString() + "+" + form->property("days").toString();
}
// Turns both outcomes into text for the data table. "saved" means only that record() accepted the
// fields; nothing is stored here. Other exceptions pass through and fail the test.
static QString refusal(GrowthForm* form) {
  try {
    form->record();
    return "saved";
  } catch (const UserFailure& failure) {
    return failure.message();
  }
}
// The provider keeps the value that it has read, so it is invalidated after the preference is
// written. The other way round it could read the old date again.
static void setDueDate(const QString& date) {
  QVERIFY(Preferences::instance().set("due_date", date));
  invalidate(dueDateProvider);
}

// Ages are given in weeks and rounded to whole days, so 42 + 6 / 7.0 becomes exactly 300 days.
static Records<FetalGrowthRecord> exams(const QList<std::pair<double, double>>& weights) {
  Records<FetalGrowthRecord> records;
  for (const auto& [weeks, grams] : weights)
    records += std::make_shared<FetalGrowthRecord>(
        FetalGrowthRecord{.gestationalAgeDays = qRound(weeks * 7), .efwGrams = grams});
  return records;
}
// The last metric is the estimated weight, the only value that exams() fills in besides the age.
static GrowthChart chart(const QList<std::pair<double, double>>& weights) {
  return GrowthChart::of(exams(weights), FetalGrowthMetric::all().back());
}
static QStringList texts(const QVariantList& labels) {
  QStringList texts;
  for (const auto& label : labels) texts += label.toMap()["text"].toString();
  return texts;
}

// Finds the input by its QML property "name", the same names that type() uses for the form. It
// gives null if no such item is shown.
static QQuickItem* field(const TestWindow& window, const char* name) {
  return TestWindow::find(window.view.contentItem(),
                          [name](QQuickItem* item) { return item->property("name") == name; });
}

class GrowthScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void theDueDateSaysTheAge_data() {
    QTest::addColumn<QString>("due");
    QTest::addColumn<QString>("age");
    QTest::newRow("none") << "" << "+0";
    // The due date stands for day 280. From 1 March to 1 June are 92 days, and 280 - 92 = 188 is
    // 26 weeks and 6 days. Summer time makes this stretch an hour shorter, so days have to be
    // counted by the calendar and not by hours.
    QTest::newRow("26+6") << "2026-06-01" << "26+6";  // the clocks change in between
    // 210 days are left, which gives 70, the first age that the form accepts. One day later gives
    // 69, and the age stays empty.
    QTest::newRow("first") << "2026-09-27" << "10+0";
    QTest::newRow("too early") << "2026-09-28" << "+0";
    // 14 days past the due date is day 294, exactly 42 weeks; day 295 is no longer suggested.
    QTest::newRow("last") << "2026-02-15" << "42+0";
    QTest::newRow("too late") << "2026-02-14" << "+0";
  }
  void theDueDateSaysTheAge() {
    QFETCH(const QString, due);
    TestClock clock("2026-03-01T23:30", "Europe/Berlin");
    TestApp app;
    if (!due.isEmpty()) setDueDate(due);
    GrowthScreenState screen;
    QTEST(age(screen.form()), "age");
  }

  void anAgeThatIsNotTypedFollowsTheDueDate() {
    TestClock clock("2026-03-01T10:00");
    TestApp app;
    GrowthScreenState screen;
    screen.loading();
    // 2027-01-08 is more than 280 days away and must clear the age, not leave the one before. The
    // last entry shows that the form still follows after that.
    const QList<std::pair<QString, QString>> corrections{
        {"2026-06-01", "26+6"}, {"2026-06-08", "25+6"}, {"2027-01-08", "+0"}, {"2026-06-01", "26+6"}};
    for (const auto& [due, expected] : corrections) {
      setDueDate(due);
      QTRY_COMPARE(age(screen.form()), expected);
    }
    // Only the weeks are typed, so the 6 days from the due date remain. After saving, the typed
    // age stands, even when the due date changes.
    type(screen.form(), {{"weeks", "28"}, {"bpd", "70"}});
    screen.save();
    setDueDate("2026-06-08");
    // There is no change to wait for, so a wrong update gets some time to arrive before the check.
    // The other short waits before an unchanged value do the same.
    QTest::qWait(20);
    QCOMPARE(age(screen.form()), "28+6");
  }

  void aFormLeftOpenFollowsTheDay() {
    TestClock clock("2026-03-01T23:59");
    TestApp app;
    setDueDate("2026-06-01");
    GrowthScreenState screen;
    // Two minutes lead past midnight. Date and age move on together, from 26+6 to 27+0.
    clock.pass(std::chrono::minutes(2));
    QTRY_COMPARE(screen.form()->examDateText(), "2026年03月02日");
    QCOMPARE(age(screen.form()), "27+0");
    // Once something is typed the form belongs to its day, and the next midnight must not change
    // the date.
    type(screen.form(), {{"weeks", "26"}});
    clock.pass(std::chrono::hours(24));
    QTest::qWait(20);
    QCOMPARE(screen.form()->examDateText(), "2026年03月02日");
  }

  void theNextExamIsOfToday() {
    TestClock clock("2026-03-01T23:59");
    TestApp app;
    GrowthScreenState screen;
    screen.form()->pickExamDate();
    // The picker is the topmost route; closing it with a date is the choice.
    app.navigator.routes().back()->close(QDate(2026, 2, 27));
    clock.pass(std::chrono::minutes(2));
    QTest::qWait(20);
    QCOMPARE(screen.form()->examDateText(), "2026年02月27日");  // chosen for what will be typed
    type(screen.form(), {{"weeks", "26"}, {"bpd", "70"}});
    screen.save();
    QCOMPARE(screen.form()->examDateText(), "2026年02月27日");
    // The clock stood at 00:01 on 2 March, so 14 days later it is 16 March. The saved exam no
    // longer holds the form: the picked date gives way to today, and the typed weeks are gone as
    // no due date is set.
    clock.pass(std::chrono::hours(14 * 24));
    QTRY_COMPARE(screen.form()->examDateText(), "2026年03月16日");
    QCOMPARE(age(screen.form()), "+0");
  }

  void whatIsTypedIsSavedOrRefused_data() {
    QTest::addColumn<Fields>("fields");
    QTest::addColumn<QString>("answer");
    const QString age = "请填写 10-42 周之间的孕周，天数为 0-6 天";
    const QString nothing = "至少填写一项检查数据，或填写 HC/AC/FL 后自动估重";
    const QString number = "请输入大于 0 的数值";
    const auto row = [](const char* name, const Fields& fields, const QString& answer) {
      QTest::newRow(name) << fields << answer;
    };
    row("no age", {{"weeks", ""}, {"bpd", "70"}}, age);
    row("9 weeks", {{"weeks", "9"}, {"bpd", "70"}}, age);
    row("43 weeks", {{"weeks", "43"}, {"bpd", "70"}}, age);
    // The age is checked before the measures, so the bad BPD is not what is reported.
    row("7 days", {{"days", "7"}, {"bpd", "x"}}, age);
    row("endless weeks", {{"weeks", "99999999999"}}, age);
    row("nothing", {}, nothing);
    // Zero, negative and blank fields count as not filled in, so the answer is that nothing was
    // given, not that a number is wrong.
    row("zeros", {{"bpd", "0"}, {"hc", "-3"}, {"efw", " "}}, nothing);
    row("no number", {{"bpd", "70"}, {"fl", "5o"}}, number);
    row("no digit", {{"bpd", ","}}, number);
    // A comma is taken only as a thousands separator: "1,750" is accepted further down, but "80,5"
    // is refused and read neither as 80.5 nor as 805.
    row("a comma for a point", {{"hc", "80,5"}}, number);
    row("not finite", {{"efw", "inf"}}, number);
    row("too large", {{"efw", "1e999"}}, number);
    row("a digit too many", {{"bpd", "70"}, {"hc", "3100"}}, "请核对数值与单位 mm");
    // Values that look like another unit are refused: 31 for HC is likely in centimetres and 2.1
    // for a weight in kilograms. An HC of 38 mm at 10 weeks still passes.
    row("centimetres", {{"hc", "31"}}, "请核对数值与单位 mm");
    row("kilograms", {{"efw", "2.1"}}, "请核对数值与单位 g");
    row("a small baby", {{"weeks", "10"}, {"hc", "38"}}, "saved");
    row("one measure", {{"bpd", "70"}}, "saved");
  }
  void whatIsTypedIsSavedOrRefused() {
    QFETCH(const Fields, fields);
    TestApp app;
    GrowthForm form;
    // Gives every row a valid age first, so a row lists only what it changes.
    type(&form, {{"weeks", "30"}});
    type(&form, fields);
    QTEST(refusal(&form), "answer");
  }

  void theWeightIsTypedOrFollows() {
    TestApp app;
    GrowthForm form;
    // Empty days count as 0, so 10 weeks make 70 days. Full-width digits and the Chinese full
    // stop, as a Chinese keyboard types them, are read as 270 and 60.0.
    type(&form, {{"weeks", "10"}, {"days", ""}, {"hc", "290"}, {"ac", "２７０"}, {"fl", "60。0"}});
    auto exam = form.record();
    QCOMPARE(exam.gestationalAgeDays, 70);
    QCOMPARE(exam.acMm, 270.0);
    QCOMPARE(exam.efwSource, "hadlock3");
    // The estimate is kept unrounded; only the text shows whole grams.
    QVERIFY(*exam.efwGrams != std::round(*exam.efwGrams));
    QCOMPARE(form.estimate(), "将保存为 1733g · Hadlock 3参数估算");
    type(&form, {{"bpd", "80"}});
    QCOMPARE(form.estimate(), "将保存为 1740g · Hadlock 4参数估算");
    // A BPD that cannot be read takes the estimate away. Falling back to three measures would hide
    // the typing error.
    type(&form, {{"bpd", "8o"}});
    QCOMPARE(form.estimate(), "");
    // A typed weight goes before the calculated one, so there is no estimate to announce and the
    // source is "manual". The spaces around the note are cut off.
    type(&form, {{"bpd", ""}, {"efw", "1,750"}, {"note", " 岚 "}});
    QCOMPARE(form.estimate(), "");
    exam = form.record();
    QCOMPARE(exam.efwGrams, 1750.0);
    QCOMPARE(exam.efwSource, "manual");
    QCOMPARE(exam.note, "岚");
    // Without HC and without a typed weight nothing can be estimated, yet the other measures are
    // enough for an exam to be recorded.
    type(&form, {{"efw", ""}, {"hc", ""}});
    QCOMPARE(form.record().efwSource, "none");
    QVERIFY(!form.record().efwGrams);
  }

  void theChartHoldsEveryExam() {
    QVERIFY(chart({}).points.isEmpty());

    // A single exam gets a week on each side, so the axis has a width and the P50 curve has the
    // three points 29, 30 and 31.
    auto seen = chart({{30, 1600}});
    QCOMPARE(std::pair(seen.xFrom, seen.xTo), std::pair(29.0, 31.0));
    QCOMPARE(texts(seen.bottomLabels), QStringList({"29w", "30w", "31w"}));
    QCOMPARE(seen.p50.size(), 3);
    QCOMPARE(seen.points[0].toMap()["tip"], "1600g");

    // Between 20 and 40 weeks the margin is half a week, and a label at every sixth week keeps the
    // axis readable. The later exam is given first, but the points start with the earlier one.
    seen = chart({{40, 3500}, {20, 330}});
    QCOMPARE(std::pair(seen.xFrom, seen.xTo), std::pair(19.5, 40.5));
    QCOMPARE(texts(seen.bottomLabels), QStringList({"20w", "26w", "32w", "38w"}));
    QCOMPARE(seen.points[0].toMap()["x"], 20.0);
    QCOMPARE(seen.yFrom, 0.0);

    // No margin goes beyond the ages that the form accepts, 10 weeks to 42 weeks and 6 days.
    seen = chart({{10, 40}, {42 + 6 / 7.0, 3900}});
    QCOMPARE(seen.xFrom, 10.0);
    QCOMPARE(seen.xTo, 42 + 6 / 7.0);
  }

  void aMistypedWeightLeavesAReadableChart() {
    // The step between labels has to grow with the weight, or there would be far too many. At the
    // largest double, rounding the top of the axis up must not reach infinity.
    for (const double grams : {17500000.0, 1e300, std::numeric_limits<double>::max()}) {
      const auto seen = chart({{30, 1600}, {32, grams}});
      QVERIFY(seen.yTo >= grams && std::isfinite(seen.yTo));
      QVERIFY(seen.leftLabels.size() > 5 && seen.leftLabels.size() < 15);
      QVERIFY(texts(seen.leftLabels).last().size() < 12);
      // With one value and no reference the axis has nothing else to span. A fixed margin would
      // vanish beside 1e300, so both ends would coincide.
      const auto alone = chart({{60, grams}});  // where there is no reference either
      QVERIFY(alone.leftLabels.size() > 5 && alone.leftLabels.size() < 15);
      QVERIFY(alone.yFrom < grams && alone.yTo >= grams);
    }
  }

  void anExamIsSavedShownAndDeleted() {
    TestClock clock("2026-03-01T10:00");
    TestApp app;
    GrowthScreenState screen;
    QCOMPARE(screen.eyebrow(), "产检数据");
    // 1210 g is the P50 of week 28, which gives the z-score 0.00 and the percentile P50 expected
    // below.
    type(screen.form(), {{"weeks", "28"}, {"bpd", "80"}, {"efw", "1210"}, {"note", "岚"}});
    screen.save();
    QCOMPARE(screen.snackBars()->text(), "已保存这次生长记录");
    // Saving empties the measures but keeps the age.
    QCOMPARE(screen.form()->property("efw"), "");
    QCOMPARE(age(screen.form()), "28+0");
    QTRY_COMPARE(screen.historyRows()->count(), 1);
    QCOMPARE(screen.eyebrow(), "最近产检 03/01");
    QCOMPARE(screen.subtitle(), "位于参考带内，继续观察宝宝趋势");
    QCOMPARE(screen.band(), "Z-score 0.00 · 参考带 P10 1005g / P50 1210g / P90 1460g");
    const auto row = screen.historyRows()->data(screen.historyRows()->index(0), Qt::UserRole).toMap();
    QCOMPARE(row["title"], "03/01 · 28周+0天");
    QCOMPARE(row["percentile"], "P50");
    // No-break spaces hold each name and its value together when the line wraps; a measure that is
    // missing shows as "-".
    QCOMPARE(row["measures"], "BPD\u00a080.0mm · HC\u00a0- · AC\u00a0- · FL\u00a0-");
    QCOMPARE(row["weight"], "EFW 1210g · 岚");
    // The question is first declined and the row must stay, then accepted and the row must go.
    for (const bool agreed : {false, true}) {  // one click must not lose it
      screen.remove(row["id"].toLongLong());
      app.navigator.routes().back()->close(agreed);
      QTRY_COMPARE(screen.historyRows()->count(), agreed ? 0 : 1);
    }
  }

  void aFailureIsSaidAndNothingIsLost() {
    TestApp app;
    auto& database = AppDatabase::instance();
    // Without its table the exams cannot be read. This comes before the screen is made, because
    // the screen reads as soon as it exists.
    database.execute("ALTER TABLE fetal_growth_record RENAME TO away");
    GrowthScreenState screen;
    QVERIFY(screen.failed() && !screen.loading());
    database.execute("ALTER TABLE away RENAME TO fetal_growth_record");
    screen.refresh();
    QVERIFY(!screen.failed() && !screen.loading());

    type(screen.form(), {{"weeks", "28"}, {"bpd", "80"}});
    screen.save();
    QTRY_COMPARE(screen.historyRows()->count(), 1);
    // The triggers abort inserts and deletes while reading still works, so only saving and
    // removing fail from here on.
    database.execute(
        "CREATE TRIGGER full BEFORE INSERT ON fetal_growth_record BEGIN SELECT RAISE(ABORT, ''); END");
    database.execute(
        "CREATE TRIGGER kept BEFORE DELETE ON fetal_growth_record BEGIN SELECT RAISE(ABORT, ''); END");
    type(screen.form(), {{"bpd", "81"}});
    screen.save();
    QCOMPARE(screen.snackBars()->text(), "保存失败：记录未能写入，请重试");
    // The typed value stays in the form after a failed save, so the user can try again.
    QCOMPARE(screen.form()->property("bpd"), "81");
    screen.remove(*read(growthRecordsProvider).value->first()->id);
    app.navigator.routes().back()->close(true);
    QTRY_COMPARE(screen.snackBars()->text(), "删除失败，请重试");
    QCOMPARE(screen.historyRows()->count(), 1);
  }

  void theFormNeedsNoMouse() {
    TestWindow w("Item { property var screen }", {400, 780});
    auto shown = std::make_unique<GrowthScreenState>();
    auto* screen = shown.get();
    w.app.navigator.push(std::move(shown));
    QTest::qWait(20);
    // Sends key events to the window, so each character goes to whatever has the focus, not to a
    // field chosen by the test.
    const auto typeHere = [&](const char* text) {
      for (; *text; ++text) QTest::keyClick(&w.view, *text);
    };
    field(w, "weeks")->forceActiveFocus(Qt::TabFocusReason);
    // Return moves on in the order weeks, days, BPD, HC, AC, FL and ends in the weight field,
    // where the next text is typed.
    for (const char* text : {"30", "2", "80", "290", "270", "60"}) {
      typeHere(text);
      w.press(Qt::Key_Return);
    }
    QCOMPARE(screen->form()->estimate(), "将保存为 1740g · Hadlock 4参数估算");
    // The error appears while typing, before anything is saved, and Backspace takes away the
    // letter that caused it.
    typeHere("1750x");
    QVERIFY(!field(w, "efw")->property("error").toString().isEmpty());
    w.press(Qt::Key_Backspace);
    w.press(Qt::Key_Return);
    typeHere("ok");
    // From the note Tab leads to the save button, and Space presses it.
    w.press(Qt::Key_Tab);
    w.press(Qt::Key_Space);
    QTRY_COMPARE(screen->historyRows()->count(), 1);
    QCOMPARE(screen->weight(), "1750g");
    QCOMPARE(field(w, "efw")->property("text"), "");
    QCOMPARE(field(w, "weeks")->property("text"), "30");
  }

  void anExamThatWasBegunIsNotLostWithTheWindow() {
    TestWindow w("Item { property var screen }");
    auto shown = std::make_unique<GrowthScreenState>();
    // The pointer is taken before the screen moves into the navigator, which owns it from then on.
    auto* form = shown->form();
    w.app.navigator.push(std::move(shown));
    QTest::qWait(20);
    type(form, {{"bpd", "80"}});
    // Closing is refused while a field holds unsaved text, and a question opens instead; the click
    // chooses to go on editing.
    QVERIFY(!w.view.close());
    w.click("继续编辑");
    // Counted after the first question has gone, so an equal number later means that neither way
    // out closed the screen or left anything open.
    const size_t before = w.routes();
    ScreenState page;
    for (const bool toTheCloud : {false, true}) {
      if (toTheCloud)
        openCloudModeSetup(page);
      else
        StageSwitch::openParentingTransition();  // there the tabs are others
      QTest::qWait(20);
      w.click("继续编辑");
      QTest::qWait(20);
      QCOMPARE(w.routes(), before);
    }
    // With the field empty again there is nothing to lose, and the window closes without asking.
    type(form, {{"bpd", ""}});
    QVERIFY(w.view.close());
  }

  void aRefusedExamLeadsToTheFieldThatItMeans() {
    TestWindow w("Item { property var screen }", {400, 600});
    auto shown = std::make_unique<GrowthScreenState>();
    auto* screen = shown.get();
    w.app.navigator.push(std::move(shown));
    QTest::qWait(20);
    // Focuses the save button first, so the view may have scrolled away from the field. After the
    // refused save the field must have the focus and lie wholly within the window, which is 600
    // high, below its top 50 pixels.
    const auto leadsTo = [&](const char* name) {
      w.button("保存生长记录")->forceActiveFocus(Qt::TabFocusReason);
      QTest::qWait(20);
      w.press(Qt::Key_Space);
      QTest::qWait(20);
      const auto* wanted = field(w, name);
      const qreal y = wanted->mapToScene({0, 0}).y();
      return wanted->hasActiveFocus() && y > 50 && y + wanted->height() < 600;
    };
    // The form is empty at first, so weeks is refused. Days out of range lead to days, a valid age
    // without measures to BPD as the first of them, and an unreadable AC to that field itself.
    QVERIFY(leadsTo("weeks"));
    type(screen->form(), {{"weeks", "30"}, {"days", "7"}});
    QVERIFY(leadsTo("days"));
    type(screen->form(), {{"days", "6"}});
    QVERIFY(leadsTo("bpd"));
    type(screen->form(), {{"ac", "27o"}});
    QVERIFY(leadsTo("ac"));
  }

  void aLongNoteIsReadWhole() {
    // Narrow, so that the note of 129 characters has to wrap, and tall, so that the whole page
    // fits without scrolling.
    TestWindow w("Item { property var screen }", {360, 2000});
    const QString note = QString("another scan in two weeks ").repeated(5).trimmed();
    AppDatabase::insertGrowthRecord(FetalGrowthRecord{
        .gestationalAgeDays = 200, .bpdMm = 80, .hcMm = 290, .acMm = 270, .flMm = 60, .note = note}
                                        .toMap());
    w.app.navigator.push(std::make_unique<GrowthScreenState>());
    QTest::qWait(50);
    for (const QString& text : {note, QString("BPD\u00a0")}) {
      // Only text items have a "truncated" property; the check for validity skips other items that
      // happen to hold the same text.
      const auto* shown = TestWindow::find(w.view.contentItem(), [&](QQuickItem* item) {
        return item->property("truncated").isValid() && item->property("text").toString().contains(text);
      });
      QVERIFY(shown && !shown->property("truncated").toBool());
    }
  }

  void deletingGoesOnWithTheNextExam() {
    TestWindow w("Item { property var screen }", {800, 2000});
    for (int day = 1; day <= 5; ++day)
      AppDatabase::insertGrowthRecord(FetalGrowthRecord{
          .examDate = Instant(QDate(2026, 3, day)), .gestationalAgeDays = 200 + day, .bpdMm = 70 + day}
                                          .toMap());
    auto shown = std::make_unique<GrowthScreenState>();
    auto* screen = shown.get();
    w.app.navigator.push(std::move(shown));
    QTest::qWait(50);
    // A title starts with month and day, as in "03/05", so the character at index 4 is the last
    // digit of the day. Five rows, newest first, read "54321".
    const auto left = [&] {
      QString days;
      for (int i = 0; i < screen->historyRows()->count(); ++i)
        days += screen->historyRows()
                    ->data(screen->historyRows()->index(i), Qt::UserRole)
                    .toMap()["title"]
                    .toString()
                    .mid(4, 1);
      return days;
    };
    const auto isDelete = [](QQuickItem* item) { return item->property("tooltip") == "删除"; };
    auto* first = TestWindow::find(w.view.contentItem(), isDelete);
    QVERIFY(first);
    const QPoint place = first->mapToScene({20, 20}).toPoint();
    // The topmost route, unless it is the growth screen itself; null means that no question is
    // open.
    const auto question = [&] {
      auto* const top = w.app.navigator.routes().back();
      return top->screen() == screen ? nullptr : top;
    };
    w.clickAt(place);
    // QTest moves its mouse time forward after a release, so that two clicks are not taken for a
    // double click. Moving it back makes these two one, and still only one exam may go.
    QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
    w.clickAt(place);
    QTRY_VERIFY(question());
    QCOMPARE(left(), "54321");  // it is asked first
    question()->close(true);
    QTRY_COMPARE(left(), "4321");
    for (const char* rest : {"321", "21", "1", ""}) {
      // After a deletion the focus has to land on the delete button of a remaining exam, so Space
      // alone can go on. Each string is what must be left after that round, down to an empty list.
      QTRY_VERIFY(isDelete(w.view.activeFocusItem()));
      w.press(Qt::Key_Space);
      QTRY_VERIFY(question());
      question()->close(true);
      QTRY_COMPARE(left(), rest);
    }
  }
};

QTEST_MAIN(GrowthScreenTest)
#include "growth_screen_test.moc"
