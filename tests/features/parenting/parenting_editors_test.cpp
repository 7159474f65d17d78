/*
 * Drives the record and supplement plan editors against a test database and checks what ends up in
 * it. A test sets up a TestApp or TestWindow, opens an editor empty or from a stored event,
 * changes fields through Qt properties, saves, and reads the records back through the parenting
 * data provider. Several tests change the stored record behind an open editor: the first save is
 * then refused and refreshes the editor, and the second one writes. The clock is fixed wherever a
 * result depends on the present time, and it has to be set before the app is created.
 */
#include <QtTest>

#include "core/db/database.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_record_editor_state.h"
#include "features/parenting/screens/supplement_plan_editor_state.h"
#include "features/parenting/services/parenting_export_service.h"
#include "features/parenting/services/parenting_insights.h"
#include "support/test_clock.h"
#include "support/test_window.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/time_picker_state.h"

using namespace std::chrono_literals;

static Instant at(const QString& text) { return Instant::parse(text).value(); }
static ParentingData data() { return read(parentingDataProvider).value.value(); }
static qint64 save(ParentingKind kind, const ColumnMap& record) {
  return holderOf(parentingDataProvider).save(kind, record);
}
// Saves and reads back, so that the event carries the id and the values as the database holds
// them. An editor opened on it can then recognize a later change of the same record.
static ParentingEvent stored(ParentingKind kind, const ColumnMap& record) {
  const qint64 id = save(kind, record);
  return ParentingInsights::find(data(), kind, id).value();
}

using Answer = Job<std::optional<ParentingEditorResult>>;
// The editor must be the topmost route when this is called: the cast gives null for another kind
// of screen, and the result is dereferenced unchecked. The reference lasts no longer than the
// route.
static ParentingRecordEditorState& newest() {
  return *qobject_cast<ParentingRecordEditorState*>(Navigator::instance().routes().back()->screen());
}

class ParentingEditorsTest : public QObject {
  Q_OBJECT

 private slots:
  // Qt Test runs this before every test function. The expected messages and button texts below are
  // the simplified Chinese ones.
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  // Each row is one attempt to save. An empty message stands for an accepted record, any other for
  // a refusal with that text.
  void numbersAreCheckedWhenTheRecordIsSaved_data() {
    QTest::addColumn<int>("kind");
    QTest::addColumn<int>("type");
    QTest::addColumn<QString>("number");
    QTest::addColumn<QString>("minutes");
    QTest::addColumn<QString>("message");
    const auto row = [](ParentingKind kind, int type, const char* number, const char* minutes,
                        const char* message) {
      // The name is built from the whole input, so a failing row can be told from its neighbours.
      const auto name = storedText(kind) + QString::number(type) + ' ' + number + ' ' + minutes;
      QTest::newRow(qPrintable(name)) << int(kind) << type << number << minutes << message;
    };
    using enum ParentingKind;
    const char *positive = "请输入大于 0 的数值", *whole = "请输入正整数";
    row(measurement, 0, "", "", "请填写数值");
    row(measurement, 0, "0", "", positive);
    row(measurement, 0, "3,5", "", positive);
    // For weight the limits are inclusive at 0.1 and exceeded at 100.01. A positive number out of
    // range names the unit, while zero or something unreadable gets the message about positive
    // numbers.
    row(measurement, 0, "0.09", "", "请核对数值与单位 kg");
    row(measurement, 0, "100.01", "", "请核对数值与单位 kg");
    row(measurement, 0, "0.1", "", "");
    // Spaces around the number, a full-width digit and a Chinese full stop as decimal point are
    // accepted, as an input method may produce them. The comma in "3,5" above is not.
    row(measurement, 0, " ３。5 ", "", "");
    row(measurement, 3, "19.9", "", "请核对数值与单位 °C");
    // A feeding may be saved without an amount, unlike a measurement, but an amount that is given
    // has to be a number.
    row(feeding, int(FeedingType::formula), "", "", "");
    row(feeding, int(FeedingType::formula), "nan", "", positive);
    row(feeding, int(FeedingType::solid), "nan", "", "");  // it is not asked for
    // Minutes must be whole in value, not in spelling: 15.0 passes and 15.5 does not. 9999999999
    // is whole too, but does not fit into 32 bits and is refused with the same message.
    row(feeding, int(FeedingType::formula), "", "15.5", whole);
    row(feeding, int(FeedingType::formula), "", "15.0", "");
    row(feeding, int(FeedingType::formula), "", "9999999999", whole);
  }
  void numbersAreCheckedWhenTheRecordIsSaved() {
    QFETCH(const int, kind);
    QFETCH(const int, type);
    QFETCH(const QString, number);
    QFETCH(const QString, minutes);
    QFETCH(const QString, message);
    // A new app for each row, so the count of records further down starts from zero.
    const TestApp app;
    ParentingRecordEditorState editor(ParentingKind(kind), {});
    QSignalSpy refused(&editor, &CareEditorState::refused);
    editor.setType(type);
    editor.setProperty("number", number);
    editor.setProperty("minutes", minutes);
    editor.save();
    const auto errors = editor.errors().values();
    // For an accepted row the list is empty and value(0) gives an invalid QVariant, whose text is
    // empty like the expected message.
    QCOMPARE(errors.value(0).toString(), message);
    QCOMPARE(refused.size(), message.isEmpty() ? 0 : 1);
    QCOMPARE(ParentingInsights::latest(data(), 9).size(), message.isEmpty() ? 1 : 0);
    // Correcting the fields clears the errors at once, without another save. 5 is valid as a
    // number and as minutes, so both can be set whichever of them was wrong.
    if (!errors.isEmpty()) {
      editor.setProperty("number", "5");
      editor.setProperty("minutes", "5");
      QVERIFY(editor.errors().isEmpty());
    }
  }

  // A value entered for one type must not reach the database once another type has hidden its
  // field, because nobody would see it while saving.
  void whatIsHiddenIsNotSaved() {
    const TestApp app;
    ParentingRecordEditorState diaper(ParentingKind::diaper, {});
    diaper.setType(int(DiaperType::both));
    // Group 0 is the colour and group 1 the texture. Going from both to pee drops the choice.
    diaper.chooseStool(0, "黄色");
    diaper.setType(int(DiaperType::pee));
    QVERIFY(diaper.stool().isEmpty());
    diaper.save();
    QVERIFY(!data().diapers.first()->stoolColor);
    // Saving again on an editor that has already saved must not add another record.
    diaper.save();  // the second tap of two
    QCOMPARE(data().diapers.size(), 1);

    ParentingRecordEditorState feeding(ParentingKind::feeding, {});
    // The 90 is typed while the amount is still shown. Breastfeeding has no amount, so the column
    // stays null.
    feeding.setProperty("number", "90");
    feeding.setType(int(FeedingType::breastLeft));
    feeding.save();
    QVERIFY(!data().feedings.first()->amountMl);
  }

  // Runs over the whole enum, so a kind added later is tested too. It must then be savable with
  // the three fields filled in here.
  void everyKindIsFoundAgain() {
    const TestApp app;
    for (size_t i = 0; i < wordsOf<ParentingKind>.size(); ++i) {
      const auto kind = ParentingKind(i);
      ParentingRecordEditorState editor(kind, {});
      // "5" is good enough as name, number and unit. A kind that lacks one of these merely gets an
      // unused dynamic property, since setProperty does not fail on unknown names.
      for (const char* field : {"name", "number", "unit"}) editor.setProperty(field, "5");
      editor.save();
      QVERIFY2(ParentingInsights::ofKind(data(), kind).size() == 1, qPrintable(storedText(kind)));
    }
  }

  // Opening a record and changing its note must leave every other column as it was, including
  // those that the editor does not show.
  void everyKindIsWrittenBackAsItWas() {
    TestClock clock("2025-03-02T12:00");
    const TestApp app;
    // Seconds and microseconds are there on purpose: an editor that rebuilt the time from hour and
    // minute would lose them. The Z makes it UTC, unlike the local times elsewhere.
    const Instant time = at("2025-03-01T00:30:05.000123Z");
    const std::pair<ParentingKind, ColumnMap> records[]{
        {ParentingKind::feeding,
         BabyFeedingRecord{{}, time, FeedingType::bottle, 60.5, 12, "a", time}.toMap()},
        {ParentingKind::diaper,
         BabyDiaperRecord{{}, time, DiaperType::poop, "黄色", "像粥", {}, {}, time}.toMap()},
        {ParentingKind::sleep, BabySleepRecord{{}, time, time + 3h, "b"}.toMap()},
        {ParentingKind::measurement, BabyMeasurement{{}, time, BabyMetric::head, 40, {}}.toMap()},
        {ParentingKind::milestone,
         BabyDailyRecord{{}, time, ParentingKind::milestone, "笑了", 0, {}, {}, {}, {}}.toMap()},
        {ParentingKind::intake,
         BabyDailyRecord{{}, time, ParentingKind::intake, "D3", {}, 0.5, "ml", {}, 7}.toMap()},
        {ParentingKind::sleepCheck,
         BabySleepCheckRecord{{}, time, true, false, true, false, {}, time}.toMap()},
    };
    for (const auto& [kind, record] : records) {
      const auto before = stored(kind, record);
      ParentingRecordEditorState editor(kind, {.event = before});
      // Filling the fields from the record must not count as a change by the user.
      QVERIFY(!editor.dirty());
      editor.setProperty("note", "c");
      QVERIFY(editor.dirty());
      editor.save();
      QCOMPARE(editor.property("message").toString(), "");
      auto after = ParentingInsights::find(data(), kind, before.id).value().values, expected = before.values;
      expected.set("note", "c");
      // The editor writes local times, whereas the record was given in UTC. The moment is the same
      // but the stored form is not, so the expected columns are converted before the maps are
      // compared. Columns that are empty or that the kind does not have are skipped.
      for (const char* column : {"feed_time", "record_time", "start_time", "end_time"})
        if (const auto moment = expected.get<std::optional<Instant>>(column))
          expected.set(column, moment->toLocal());
      QVERIFY2(after == expected, qPrintable(storedText(kind)));
    }
  }

  // Follows the rules for times through one day: nothing begins in the future, a sleep ends after
  // it began, and two sleeps do not overlap.
  void sleepsBeginAndEndInOrder() {
    TestClock clock("2025-03-02T12:00");
    const TestApp app;
    const auto messageOf = [](ParentingRecordEditorState& editor) {
      editor.save();
      return editor.property("message").toString();
    };
    const QString order = "记录不能晚于当前时间；醒来时间需要晚于入睡时间";
    // A start on the day before is opened as a finished sleep, which cannot be saved as it stands.
    // Saying that the baby is still asleep takes the message away before the next save.
    ParentingRecordEditorState yesterday(ParentingKind::sleep, {.initialTime = at("2025-03-01T20:00")});
    QVERIFY(!yesterday.property("asleep").toBool());
    QCOMPARE(messageOf(yesterday), order);
    yesterday.setProperty("asleep", true);
    QCOMPARE(yesterday.message(), "");  // it may be right now
    // One minute after the fixed clock is already too late, and this holds for kinds without an
    // end as well.
    ParentingRecordEditorState later(ParentingKind::play,
                                     {.initialTime = at("2025-03-02T12:01"), .title = "躲猫猫"});
    QCOMPARE(messageOf(later), order);

    clock.pass(40s);  // they are not shown, and would be missing in its length
    ParentingRecordEditorState now(ParentingKind::sleep, {});
    QCOMPARE(messageOf(now), "");
    // The clock stands at 12:00:40, but the start is stored as the full minute that the editor
    // shows.
    QCOMPARE(data().activeSleep()->startTime, at("2025-03-02T12:00"));
    // This one would begin at 11:00 and run into the open sleep that began at 12:00.
    ParentingRecordEditorState second(ParentingKind::sleep, {.initialTime = at("2025-03-02T11:00")});
    QCOMPARE(messageOf(second), "这段时间已有睡眠记录，请先修改原记录");
    ParentingRecordEditorState awake(ParentingKind::sleep, {.event = eventOf(*data().activeSleep())});
    clock.pass(2h);
    // The time of waking is taken when this is set, so the clock has to pass first. At 14:00:40 it
    // becomes 14:00.
    awake.setProperty("asleep", false);
    QCOMPARE(messageOf(awake), "");
    QVERIFY(data().sleeps.first()->endTime == at("2025-03-02T14:00"));
  }

  // In New York the clocks go back from 02:00 to 01:00 on this day. Asleep at the first 01:50 and
  // awake at 01:10 is possible if the second 01:10 is meant, which is 20 minutes later. The first
  // one would lie 40 minutes before the start.
  void aSleepMayEndInTheHourThatComesTwice() {
    const TestClock clock("2026-11-01T03:00", "America/New_York");
    TestApp app;
    writeParentingRecord(ParentingKind::sleep, {.initialTime = at("2026-11-01T01:50")});
    auto& editor = newest();
    editor.setProperty("asleep", false);
    // Looked up anew at each call, because the date picker gives way to the time picker.
    const auto top = [&] { return app.navigator.routes().back()->screen(); };
    editor.pickTime(true);
    qobject_cast<DatePickerState*>(top())->confirm();
    // The time picker comes after the event loop has run, so the test has to wait before it takes
    // the pointer.
    QTRY_VERIFY(qobject_cast<TimePickerState*>(top()));
    auto* picker = qobject_cast<TimePickerState*>(top());
    for (const auto& [part, number] : {std::pair("hour", "1"), {"minute", "10"}})
      picker->setProperty(part, number);
    picker->submit();
    QTRY_COMPARE(editor.endTimeText(), "今天 01:10");
    editor.save();
    QTRY_COMPARE(data().sleeps.size(), 1);
    QCOMPARE(*data().sleeps.first()->endTime - data().sleeps.first()->startTime, 20min);
  }

  // The first save is refused and leaves both sides alone: the database keeps the other title, the
  // editor the user's own. A second save, made after the message was seen, overwrites.
  void aRecordThatChangedMeanwhileIsNotOverwrittenUnasked() {
    const TestApp app;
    auto event =
        stored(ParentingKind::care, BabyDailyRecord{.recordTime = Instant::now(), .title = "洗澡"}.toMap());
    ParentingRecordEditorState editor(ParentingKind::care, {.event = event});
    editor.setProperty("name", "抚触");
    // The values still contain the id, so this changes the stored record and does not add one.
    event.values.set("title", "剪指甲");
    save(ParentingKind::care, event.values);
    editor.save();
    QCOMPARE(editor.property("message").toString(), "记录已变化，请刷新后重试。");
    QCOMPARE(data().dailies.first()->title, "剪指甲");
    QCOMPARE(editor.property("name").toString(), "抚触");
    editor.save();
    QCOMPARE(data().dailies.first()->title, "抚触");
  }

  // The note is written here while somebody else wakes the baby up. Who says here, too, that it is awake, but
  // not since when, knows no better.
  void whatChangedMeanwhileIsShownWhereTheUserHasChangedNothing() {
    for (const bool wakes : {false, true}) {
      const TestClock clock("2025-03-02T12:00");
      const TestApp app;
      BabySleepRecord sleep{.startTime = at("2025-03-02T09:00")};
      auto event = stored(ParentingKind::sleep, sleep.toMap());
      ParentingRecordEditorState editor(ParentingKind::sleep, {.event = event});
      editor.setProperty("note", "沙发上");
      if (wakes) editor.setProperty("asleep", false);
      // The wake time of 10:00 comes from elsewhere. In the second round the user has also said
      // awake at 12:00, and the known 10:00 still wins over that.
      event.values.set("end_time", at("2025-03-02T10:00"));
      save(ParentingKind::sleep, event.values);
      editor.save();
      QCOMPARE(editor.property("message").toString(), "记录已变化，请刷新后重试。");
      QVERIFY(!editor.property("asleep").toBool());
      QCOMPARE(editor.endTimeText(), "今天 10:00");
      // The refused save has taken over the end time but kept the user's note, so there is still
      // something to save.
      QVERIFY(editor.dirty());
      editor.save();
      QCOMPARE(data().sleeps.first()->endTime, at("2025-03-02T10:00"));
      QCOMPARE(data().sleeps.first()->note, "沙发上");
    }
  }

  // The baby is said to be awake at 12:00 and the save comes at 12:10, so the end must be 12:00.
  // The note changed elsewhere must not move it when the editor is refreshed.
  void theBabyWokeUpWhenThatWasSaidAndNotWhenItWasSaved() {
    TestClock clock("2025-03-02T12:00");
    const TestApp app;
    auto event = stored(ParentingKind::sleep, BabySleepRecord{.startTime = at("2025-03-02T09:00")}.toMap());
    ParentingRecordEditorState editor(ParentingKind::sleep, {.event = event});
    editor.setProperty("asleep", false);
    clock.pass(10min);
    event.values.set("note", QString("沙发上"));  // elsewhere
    save(ParentingKind::sleep, event.values);
    // The first save is refused because the note has changed, the second one writes.
    for (int click = 0; click < 2; ++click) editor.save();
    QCOMPARE(data().sleeps.first()->endTime, at("2025-03-02T12:00"));
    QCOMPARE(data().sleeps.first()->note, "沙发上");
  }

  // Two editors start from the same record and change different fields. The later one is refused
  // once, takes over the colour it had not touched, and then adds its texture.
  void whatTwoHaveChangedOfARecordStays() {
    const TestApp app;
    const auto event =
        stored(ParentingKind::diaper,
               BabyDiaperRecord{.recordTime = Instant::now(), .type = DiaperType::poop}.toMap());
    ParentingRecordEditorState here(ParentingKind::diaper, {.event = event}),
        there(ParentingKind::diaper, {.event = event});
    there.chooseStool(0, "绿色");
    there.save();
    here.chooseStool(1, "像粥");
    for (int click = 0; click < 2; ++click) here.save();
    QCOMPARE(data().diapers.first()->stoolColor, "绿色");
    QCOMPARE(data().diapers.first()->stoolTexture, "像粥");
  }

  // Number and metric are merged as a pair. Taken one by one, the weight from there and the 41
  // from here would make a record that nobody has entered.
  void aMeasureIsThatOfOneOfTheTwo() {
    const TestApp app;
    const BabyMeasurement measured{.recordTime = Instant::now(), .metric = BabyMetric::head, .value = 40};
    const auto event = stored(ParentingKind::measurement, measured.toMap());
    ParentingRecordEditorState here(ParentingKind::measurement, {.event = event}),
        there(ParentingKind::measurement, {.event = event});
    there.setType(int(BabyMetric::weight));
    there.setProperty("number", "4");
    there.save();
    here.setProperty("number", "41");
    for (int click = 0; click < 2; ++click) here.save();
    const auto now = data().measurements.first();
    QVERIFY(now->metric == BabyMetric::head && now->value == 41);  // and no 41 kg
  }

  // Counts doses by plan. Three records remain: the renamed one, the first dose saved unasked and
  // the confirmed second one. Going back to check saves nothing.
  void aSecondDoseOfTheSamePlanIsAskedAbout() {
    TestWindow w("Item { property var screen }");
    holderOf(parentingDataProvider).savePlan({.name = "D3", .dose = 1, .unit = "滴"});
    ParentingRecordEditorState other(ParentingKind::intake, {.plan = *data().plans.first()});
    // With another name it no longer counts as a dose of the plan, which is why the first round
    // below is not asked about.
    other.setProperty("name", "布洛芬");  // written over the plan's
    other.save();
    QTRY_COMPARE(data().dailies.size(), 1);
    for (const char* answer : {"", "返回核对", "确认另一次"}) {
      openParentingEditor(ParentingKind::intake, {.plan = *data().plans.first()});
      auto& editor = newest();
      // What the plan has filled in is not a change by the user.
      QVERIFY(!editor.dirty());
      QCOMPARE(editor.property("number").toString(), "1.0");
      w.click("保存记录");
      if (*answer) w.click(answer);
      // Comparing with a QString compares the texts. Two char pointers would be compared by
      // address.
      if (answer == QString("返回核对")) {
        // The save is still waiting for the answer. The editor may be closed when that has come to
        // its end.
        QTRY_VERIFY(!editor.property("saving").toBool());
        editor.close();
      }
      QTRY_VERIFY(w.routes() == 2 && !w.button("保存记录"));
    }
    QCOMPARE(data().dailies.size(), 3);
  }

  void aRecordIsWrittenAndDeletedByKeyboard() {
    TestWindow w("Item { property var screen }");
    const Answer written = openParentingEditor(ParentingKind::play);
    QTRY_VERIFY(w.button("保存记录"));
    newest().save();  // the cursor comes to what is missing
    // Return leads from the name to the minutes and on to the note, where it begins a new line
    // instead. Tab leaves the note for the save button, which the last Return presses.
    for (const auto key : {Qt::Key_A, Qt::Key_Return, Qt::Key_5, Qt::Key_Return, Qt::Key_B, Qt::Key_Return,
                           Qt::Key_C, Qt::Key_Tab, Qt::Key_Return})
      w.press(key);
    QTRY_VERIFY(written.done());
    QCOMPARE(w.routes(), 2);
    const auto play = *data().dailies.first();
    QCOMPARE(play.title + QString::number(play.minutes.value()) + *play.note, "a5b\nc");

    const Answer deleted = openParentingEditor(ParentingKind::play, {.event = eventOf(play)});
    // Removing asks first, and the click answers that question.
    newest().remove();
    w.click("删除");
    QTRY_VERIFY(deleted.done());
    QVERIFY(data().dailies.isEmpty());
  }

  // Choosing something with the mouse must not take the focus from the note. If it did, the space
  // would press a button instead of being typed.
  void aNoteIsWrittenOnAfterAClickBesideIt() {
    using enum ParentingKind;
    for (const auto& [kind, beside] : {std::pair(diaper, "大便"), std::pair(sleepCheck, "仰卧入睡")}) {
      TestWindow w("Item { property var screen }");
      openParentingEditor(kind);
      QTRY_VERIFY(w.button("保存记录"));
      TestWindow::find(w.view.contentItem(), [](auto* item) {
        return item->property("name") == "note";
      })->forceActiveFocus();
      w.press(Qt::Key_A);
      w.click(beside);
      // The colours belong to the stool, so one can be clicked after stool has been chosen.
      if (kind == diaper) w.click("绿色");
      for (const auto key : {Qt::Key_Space, Qt::Key_B}) w.press(key);
      QCOMPARE(newest().property("note"), "a b");
      newest().save();
      QTRY_COMPARE(w.routes(), 2);
      // Besides leaving the focus alone, the clicks must have had their effect.
      if (kind == diaper)
        QCOMPARE(data().diapers.first()->stoolColor, "绿色");
      else
        QVERIFY(data().sleepChecks.first()->backSleep);
    }
  }

  void aPlanIsKeptWithItsReminderTime() {
    const TestApp app;
    SupplementPlanEditorState editor;
    editor.setProperty("name", " D3 ");
    editor.setProperty("number", "-1");
    editor.save();
    // Both errors are reported at once, under the names of their fields. The name is not among
    // them, as it is valid once trimmed.
    QCOMPARE(editor.errors(), (QVariantMap{{"number", "请输入大于 0 的数值"}, {"unit", "请填写剂量单位"}}));
    editor.setProperty("number", "0.5");
    editor.setProperty("unit", "ml");
    editor.save();
    QTRY_COMPARE(data().plans.size(), 1);
    auto plan = *data().plans.first();
    QVERIFY(plan.name == "D3" && plan.note == "" && plan.hour == 9 && !plan.reminder);

    SupplementPlanEditorState second(plan);
    second.setProperty("unit", "滴");
    // Elsewhere the dose becomes 2 ml with a new note, while here the unit becomes drops. Dose and
    // unit go together, so both come from this editor, and the untouched note is taken over.
    plan.dose = 2;
    plan.note = "饭后";
    holderOf(parentingDataProvider).savePlan(plan);
    second.save();
    QCOMPARE(second.property("message").toString(), "记录已变化，请刷新后重试。");
    second.save();
    QTRY_COMPARE(data().plans.first()->unit, "滴");
    QCOMPARE(data().plans.first()->dose, 0.5);  // nobody has written 2 drops
    QCOMPARE(data().plans.first()->note, "饭后");
  }

  void aDayIsHandedOverAsTableAndText() {
    const TestClock clock("2025-03-02T12:00");
    TestWindow w("Item { property var screen }");
    save(ParentingKind::diaper,
         BabyDiaperRecord{.recordTime = at("2025-03-02T08:00"), .note = "多", .createdAt = Instant::now()}
             .toMap());
    QTemporaryDir home;
    // The export finds its folder through the home directory, so this is redirected and Downloads
    // created before anything is shared.
    qputenv("HOME", QFile::encodeName(home.path()));
    QVERIFY(QDir(home.path()).mkpath("Downloads"));
    const auto shared = ParentingExportService::share(data(), QDate(2025, 3, 2), "岚岚");
    const QDir folder(home.filePath("Downloads"));
    for (int saved = 0; saved < 2; ++saved) {
      // There is one dialog for each file. Waiting for the count of files makes sure that the
      // second click meets the second dialog and not the first one on its way out.
      QTRY_VERIFY(folder.entryList(QDir::Files).size() == saved && w.button("保存"));
      w.click("保存");
    }
    QTRY_VERIFY(shared.done());
    QCOMPARE(folder.entryList(QDir::Files), (QStringList{"tandri_daily_20250302_1740888000000000.csv",
                                                         "tandri_daily_20250302_1740888000000000.txt"}));
    // The entries are sorted by name, so the last one is the .txt. It ends with the summary, an
    // empty line, and then the record with its note on a line of its own.
    QFile text(folder.filePath(folder.entryList(QDir::Files).last()));
    QVERIFY(text.open(QFile::ReadOnly) && text.readAll().endsWith("医学判断。\n\n03/02 08:00 小便\n多"));
  }
};

QTEST_MAIN(ParentingEditorsTest)
#include "parenting_editors_test.moc"
