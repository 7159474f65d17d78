/*
 * These tests drive two devices of one family against a simulated cloud and check that care
 * records travel between them without being doubled, lost or silently overwritten. A test changes
 * rows directly in a device's database, runs an upload or a download, and compares the counts of
 * that pass as a short string. Both devices share one cloud and one clock, so the order of the
 * calls decides which side knows what. Faults are scripted on the cloud before the call that is to
 * meet them, and a restore puts an earlier state of the cloud back. Conflicts stay with the device
 * until a test accepts the remote side or keeps the local one.
 */
#include "cloud/care_family.h"
#include "core/db/cloud_care_schema.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

using Device = CareDevice;

// The signs are + uploaded, - deleted, = unchanged and ? needs review, after the number of records
// checked. "14: +0 -1 =13 ?0" thus means that of 14 records one was deleted in the cloud and 13
// were left alone.
static QString summaryOf(const CloudCareUploadSummary& summary) {
  return QString::asprintf("%d: +%d -%d =%d ?%d", summary.checked, summary.uploaded, summary.deleted,
                           summary.unchanged, summary.needsReview);
}
// A download has neither a total nor a deletion count, so "+2 =11 ?1" has to be added up by hand:
// 14 records looked at.
static QString summaryOf(const CloudCareImportSummary& summary) {
  return QString::asprintf("+%d =%d ?%d", summary.saved, summary.unchanged, summary.needsReview);
}

// One row of each kind, with times around the moment at which Europe's clocks go back.
static constexpr auto rowsOfAllKinds = R"(
  INSERT INTO session (start_time, end_time, kick_count, hiccup_count, mode, note, target_reached_at, kick_strength)
    VALUES ('2024-10-27T08:30:00.000123', '2024-10-27T09:00:00.000', 10, 1, 'twelve', '', '2024-10-27T08:50:00.000', 3),
           ('2024-10-28T08:30:00.000', NULL, 4, 0, 'ten', NULL, '2024-10-28T08:40:00.000', NULL);
  INSERT INTO fetal_growth_record (exam_date, gestational_age_days, bpd_mm, efw_source, created_at)
    VALUES ('2024-10-27', 200, 80.0, 'none', '2024-10-27T10:00:00.000');
  INSERT INTO baby_feeding_record (feed_time, type, amount_ml, note, created_at)
    VALUES ('2024-10-27T08:10:00.000', 'formula', 120.0, '夜里 "醒" 了', '2024-10-27T08:11:00.000');
  INSERT INTO baby_diaper_record (record_time, type, stool_color, created_at)
    VALUES ('2024-10-27T08:20:00.000', 'both', 'yellow', '2024-10-27T08:21:00.000');
  INSERT INTO baby_sleep_check_record (record_time, back_sleep, created_at)
    VALUES ('2024-10-27T08:25:00.000', 1, '2024-10-27T08:25:00.000');
  INSERT INTO mother_care_record (record_time, stage, type, value, created_at)
    VALUES ('2024-10-27T08:26:00.000', 'postpartum', 'water', '300', '2024-10-27T08:26:00.000');
  INSERT INTO baby_sleep_record (start_time, end_time) VALUES ('2024-10-27T07:50:00.000', '2024-10-27T08:10:00.000'),
    ('2024-10-27T08:40:00.000', '2024-10-27T09:10:00.000'), ('2024-10-27T20:00:00.000', NULL);
  INSERT INTO baby_measurement_record (record_time, metric, value) VALUES ('2024-10-27T08:27:00.000', 'weight', 3.0);
  INSERT INTO baby_supplement_plan (name, dose, unit, reminder, hour) VALUES ('维生素 D', 400, 'IU', 1, 8);
  INSERT INTO baby_daily_record (record_time, kind, title, dose, unit, plan_id)
    VALUES ('2024-10-27T08:28:00.000', 'intake', '维生素 D', 400.5, 'IU', 1),
           ('2024-10-27T08:29:00.000', 'play', '', NULL, NULL, NULL);)";

// Qt Test runs each private slot as a test, and a slot whose name ends in _data first fills the
// table that QFETCH reads. Each test builds its own Family, so no cloud or database state passes
// from one to the next.
class CloudCareSyncTest : public QObject {
  Q_OBJECT

  struct Family : CareFamily {
    // The device is given the shared clock before each pass. Tests that go to sync() directly on a
    // device not used so far have to call use() themselves. The helper expects success; where an
    // error code is wanted, the tests use codeOf instead.
    QString upload(Device& device) {
      device.use(clock);
      return summaryOf(resultOf(device.sync()->uploadAll()));
    }
    QString download(Device& device) {
      device.use(clock);
      return summaryOf(resultOf(device.sync()->downloadChanges()));
    }
    // This counts requests and not records: a PUT that was refused or whose reply was lost is in
    // it as well, and so is its repetition.
    qsizetype writes() const { return std::ranges::count(cloud.requests, "PUT", &ServiceRequest::method); }
    void copyFolder() {  // the same records on both, before they have been in the cloud
      for (Device* device : {&first, &second}) device->database().execute(rowsOfAllKinds);
    }
    // With several rows this is the greatest note in text order. "none" stands for no feeding with
    // a note, while a feeding with an empty note gives "", so the two tell whether a row is still
    // there.
    QString feeding(Device& device) {
      return device.database().read<QString>("SELECT COALESCE(MAX(note), 'none') FROM baby_feeding_record");
    }
    void feed(Device& device, const QString& note = "") {
      device.database().run(
          "INSERT INTO baby_feeding_record (feed_time, type, note, created_at) VALUES (?, 'water', ?, ?)",
          Instant::now(), note, Instant::now());
    }
    // There is no WHERE, so every feeding on the device changes. After five calls of feed, one
    // call of note makes five records to upload.
    void note(Device& device, const QString& note) {
      device.database().run("UPDATE baby_feeding_record SET note = ?", note);
    }
  };

 private slots:
  // The zones matter because the rows hold local times without an offset. Read in Shanghai, the
  // session from 08:30 to 09:00 on 27 October runs from 00:30 to 01:00 UTC. In Berlin that is
  // 02:30 in summer time to 02:00 in winter time, so by the wall clock it ends before it starts.
  void allKindsTravelThereAndBack_data() {
    QTest::addColumn<QByteArray>("zone");
    for (const char* zone : {"Asia/Shanghai", "Europe/Berlin", "America/New_York"})
      QTest::newRow(zone) << QByteArray(zone);
  }
  void allKindsTravelThereAndBack() {
    QFETCH(QByteArray, zone);
    Family all;
    all.second.zone = zone;
    all.first.database().execute(rowsOfAllKinds);
    QCOMPARE(all.upload(all.first), "14: +14 -0 =0 ?0");
    // A copy, taken before the second device writes, so that the later loop can compare what came
    // back with what was first sent.
    const auto sent = all.cloud.state.careRecords;
    QCOMPARE(all.download(all.second), "+14 =0 ?0");
    QCOMPARE(all.second.database().read<QString>("SELECT exam_date FROM fetal_growth_record"),
             "2024-10-27T00:00:00.000");  // a day is the same day everywhere

    // Nothing is sent back, neither at once nor by programs that have just started.
    for (Device* device : {&all.second, &all.first}) {
      // Each device is asked before and after kill(), since the knowledge of what is already in
      // the cloud must be in the database and not just in memory. A time that changed by its trip
      // through another zone would show up here as an upload.
      QCOMPARE(all.upload(*device), "14: +0 -0 =14 ?0");
      QCOMPARE(all.download(*device), "+0 =14 ?0");
      device->kill();
      QCOMPARE(all.upload(*device), "14: +0 -0 =14 ?0");
    }
    // What only the note changes keeps the rest.
    for (const auto& [table, kind] : cloudCareTableKinds) {
      // The table names come from the program's own list, so a kind that is added there without a
      // row in rowsOfAllKinds fails here instead of going untested.
      const int changed = all.second.database().run("UPDATE " + std::string(table) + " SET note = 'changed'");
      QVERIFY2(changed > 0, qPrintable(QString("rowsOfAllKinds has none of ") + table));
    }
    QCOMPARE(all.upload(all.second), "14: +14 -0 =0 ?0");
    for (const auto& [id, record] : all.cloud.state.careRecords) {
      // The note is taken out of both sides because it is the one field meant to differ. What
      // remains must be the same text, which also covers values this device may not show, such as
      // the microseconds in the first session's start.
      Json before = sent.at(id).payload, after = record.payload;
      before.erase("note");
      after.erase("note");
      QCOMPARE(writeJson(after), writeJson(before));
      QCOMPARE(record.recordTime, sent.at(id).recordTime);
    }
    QCOMPARE(all.download(all.first), "+14 =0 ?0");
    QCOMPARE(all.upload(all.first), "14: +0 -0 =14 ?0");
  }

  // A new computer with the folder of the old one, or a backup from before the cloud.
  void whatACopiedFolderHasIsNotDoubled_data() {
    QTest::addColumn<bool>("readsFirst");
    QTest::newRow("sends first") << false;
    QTest::newRow("reads first") << true;
  }
  void whatACopiedFolderHasIsNotDoubled() {
    QFETCH(bool, readsFirst);
    Family all;
    all.copyFolder();
    // The reminder differs between the copies, yet the uploads below still count 14 unchanged, so
    // it must not make the plan another record. That matters beyond the plan itself, because the
    // intake in baby_daily_record points to it by plan_id.
    all.second.database().execute("UPDATE baby_supplement_plan SET reminder = 0");  // a record names it
    QCOMPARE(all.upload(all.first), "14: +14 -0 =0 ?0");
    if (readsFirst) QCOMPARE(all.download(all.second), "+0 =14 ?0");
    QCOMPARE(all.upload(all.second), "14: +0 -0 =14 ?0");
    QCOMPARE(all.download(all.second), "+0 =14 ?0");
    QCOMPARE(all.download(all.first), "+0 =14 ?0");
  }

  // The cloud has a later version of just what is here. Without the history of zones the times differ too.
  void whatWasChangedSinceTheCopyIsTakenOver_data() { whatACopiedFolderHasIsNotDoubled_data(); }
  // Both devices hold the same local times but read them in different zones, so the same row means
  // different moments. The second device has no change of its own, and so its upload must bring
  // "changed" here, not send the old note over it and not ask.
  void whatWasChangedSinceTheCopyIsTakenOver() {
    QFETCH(bool, readsFirst);
    Family all;
    all.second.zone = "Europe/Berlin";
    all.copyFolder();
    all.upload(all.first);
    all.note(all.first, "changed");
    all.upload(all.first);
    if (readsFirst) QVERIFY(all.download(all.second).endsWith(" ?0"));
    QCOMPARE(all.upload(all.second), "14: +0 -0 =14 ?0");
    QCOMPARE(all.feeding(all.second), "changed");
    QCOMPARE(all.download(all.first), "+0 =14 ?0");
  }

  void whatIsDeletedWhileACopyJoinsIsDeletedInTheCloud_data() {
    QTest::addColumn<bool>("isChangedThere");
    QTest::addColumn<QString>("result");
    QTest::newRow("as it was") << false << "14: +0 -1 =13 ?0";
    QTest::newRow("changed there since") << true << "14: +0 -0 =13 ?1";
  }
  // The lost PUT leaves the second device halfway through joining: it has prepared its records but
  // not heard of all of them. A row deleted at that point was still a known one, so the deletion
  // goes to the cloud. If the first device has changed the record since, the deletion would
  // discard that change, and it waits for the user instead.
  void whatIsDeletedWhileACopyJoinsIsDeletedInTheCloud() {
    QFETCH(bool, isChangedThere);
    Family all;
    all.copyFolder();
    all.upload(all.first);
    if (isChangedThere) all.note(all.first, "changed");
    all.upload(all.first);
    all.cloud.next("PUT").loseRequest();
    all.second.use(all.clock);
    QCOMPARE(codeOf(all.second.sync()->uploadAll()), "network_unavailable");
    all.second.database().execute("DELETE FROM baby_feeding_record");
    all.download(all.second);
    QTEST(all.upload(all.second), "result");
  }

  void whatTheUserIsAskedAboutAndTheCloudHasLostGoesThereAgain() {
    Family all;
    // An upload with no rows still makes contact with the cloud, so the empty state saved next is
    // one that the second device has already met.
    all.upload(all.second);
    const ServiceState backup = all.cloud.state;
    all.copyFolder();
    all.upload(all.first);
    all.second.use(all.clock);
    // The empty import comes before the note is changed. The device then differs from the cloud in
    // one record, which gives 13 unchanged and one to ask about.
    resultOf(all.second.sync()->importRecords({}));
    all.note(all.second, "changed before anything was sent");
    QCOMPARE(all.download(all.second), "+0 =13 ?1");
    all.cloud.restore(backup);
    // The restored cloud is empty, so nothing is left there to disagree with. The open question
    // must go away by itself and all 14 records, the disputed one too, must be sent from here.
    QVERIFY(resultOf(all.second.sync()->uploadUnseen()));
    QCOMPARE(all.second.sync()->conflictCount(), 0);
    QCOMPARE(all.cloud.state.careRecords.size(), 14);
  }

  // A copied folder has sent it again.
  void whatWasDeletedAndTheCloudHadLostIsAskedAboutWhenItIsBack() {
    Family all;
    const ServiceState backup = all.cloud.state;
    all.copyFolder();
    all.upload(all.first);
    all.first.database().execute("DELETE FROM baby_feeding_record");
    all.cloud.restore(backup);
    QVERIFY(resultOf(all.first.sync()->uploadUnseen()));
    // The second device still has the feeding that the first one deleted, and its copy brings the
    // record back into the cloud. The first device must not take it in as new, nor delete it
    // unasked.
    all.upload(all.second);
    QCOMPARE(all.download(all.first), "+0 =13 ?1");
    // Where the row is already gone here, accepting settles the question but does not bring the
    // row back: the next upload deletes the record in the cloud.
    resultOf(all.first.sync()->acceptRemote(all.first.sync()->conflicts().at(0)));
    QCOMPARE(all.upload(all.first), "14: +0 -1 =13 ?0");
  }

  // The first plan on a new machine may be just like one that was deleted.
  void whatIsRecordedAgainIsAnotherRecord() {
    Family all;
    const auto plan = "INSERT INTO baby_supplement_plan (name, dose, unit) VALUES ('维生素 D', 400, 'IU')";
    all.first.database().execute(plan);
    all.upload(all.first);
    all.first.database().execute("DELETE FROM baby_supplement_plan");
    all.upload(all.first);
    all.download(all.second);
    // The plan has the same content as the deleted one, which the second device has heard of by
    // its download. Matching by content alone would tie the new row to the deleted record, and the
    // plan would not reach the cloud.
    all.second.database().execute(plan);
    QCOMPARE(all.upload(all.second), "1: +1 -0 =0 ?0");
  }

  void whatWasOnlyTakenOverIsNotSentBack() {
    Family all;
    all.first.database().execute(rowsOfAllKinds);
    all.upload(all.first);
    for (auto& [id, record] : all.cloud.state.careRecords)
      if (record.payload.contains("target_reached_at"))  // as the family's phones write it
        record.payload["target_reached_at"] = "2024-10-28T08:40:00.000";
    // The first reply leaves out the plan, so the intake arrives with a reference to something not
    // yet here. It must be saved all the same, giving 13, and the plan alone follows in the next
    // download.
    all.cloud.next("GET /v1/care-records").change([](Json& reply) {  // the plan comes after its record
      Json others = Json::array();
      for (const Json& record : reply["records"])
        if (record["kind"] != "supplement_plan") others.push_back(record);
      reply["records"] = others;
    });
    QCOMPARE(all.download(all.second), "+13 =0 ?0");
    QCOMPARE(all.download(all.second), "+1 =13 ?0");
    // The device now reads its times in another zone and has lost its memory. If it compared the
    // payload it would write itself with the one it took over, the rewritten target_reached_at or
    // the moved times would count as changes.
    all.second.zone = "America/New_York";
    all.second.use(all.clock);
    all.second.kill();
    QCOMPARE(all.upload(all.second), "14: +0 -0 =14 ?0");
  }

  void aJourneyMovesNoRecord() {
    Family all;
    all.feed(all.first, "in Shanghai");
    QCOMPARE(all.upload(all.first), "1: +1 -0 =0 ?0");
    QCOMPARE(all.download(all.second), "+1 =0 ?0");
    // Records are looked up by note because their cloud ids are not known to the test. An empty
    // string means that no record has that note.
    const auto timeOf = [&](const char* note) {
      for (const auto& [id, record] : all.cloud.state.careRecords)
        if (record.payload["note"] == note) return record.recordTime.toString();
      return QString();
    };
    const QString before = timeOf("in Shanghai");

    all.clock.pass(5h);
    all.first.zone = "America/New_York";
    all.first.use(all.clock);
    all.feed(all.first, "in New York");
    QCOMPARE(all.upload(all.first), "2: +1 -0 =1 ?0");
    QCOMPARE(all.download(all.first), "+0 =2 ?0");
    all.first.kill();
    QCOMPARE(all.upload(all.first), "2: +0 -0 =2 ?0");
    // The clock has not moved since that feeding, so now is still its moment. The local time must
    // have been turned into UTC by the New York zone and not by the one the device started with.
    QCOMPARE(timeOf("in New York"), Instant::now().toUtc().toString());

    all.clock.pass(240h);
    all.first.zone = "Asia/Shanghai";
    all.first.use(all.clock);
    all.first.kill();
    QCOMPARE(all.upload(all.first), "2: +0 -0 =2 ?0");
    // Both rows are sent once more, now from Shanghai, and each must be read in the zone where it
    // was written. Reading them all in the current zone would move the New York feeding by the
    // difference between the zones.
    all.first.database().run("UPDATE baby_feeding_record SET note = note || ', later'");
    QCOMPARE(all.upload(all.first), "2: +2 -0 =0 ?0");
    QCOMPARE(timeOf("in Shanghai, later"), before);
    QCOMPARE(all.download(all.second), "+2 =0 ?0");
  }

  void onlyWhatDiffersWaitsForTheUser() {
    Family all;
    all.feed(all.first);
    all.upload(all.first);
    all.download(all.second);
    // The same change on both machines.
    for (Device* device : {&all.first, &all.second}) all.note(*device, "same");
    // The first device gets its change in first. The second then finds its own version outdated
    // but with equal content, so there is nothing to decide and the record counts as unchanged.
    QCOMPARE(all.upload(all.first), "1: +1 -0 =0 ?0");
    QCOMPARE(all.upload(all.second), "1: +0 -0 =1 ?0");
    QCOMPARE(all.download(all.second), "+0 =1 ?0");

    all.note(all.first, "first");
    all.note(all.second, "second");
    all.upload(all.first);
    QCOMPARE(all.upload(all.second), "1: +0 -0 =0 ?1");
    QCOMPARE(all.download(all.second), "+0 =0 ?1");
    QCOMPARE(all.feeding(all.second), "second");
    const auto service = all.second.sync();
    const auto conflict = service->conflicts().at(0);
    QCOMPARE(conflict.reason, "version_conflict");
    QCOMPARE(conflict.remote->payload["note"].get<QString>(), "first");

    all.note(all.second, "third");  // while the user is asked
    // A conflict is bound to the local content it was found with. Accepting it while the row says
    // "third" would destroy a text the user was not asked about; once the row says "second" again,
    // the same conflict object is valid.
    QCOMPARE(codeOf(service->acceptRemote(conflict)), "version_conflict");
    all.note(all.second, "second");
    QCOMPARE(codeOf(service->acceptRemote(conflict)), "");
    QCOMPARE(all.feeding(all.second), "first");
    QCOMPARE(service->conflictCount(), 0);
    QCOMPARE(all.upload(all.second), "1: +0 -0 =1 ?0");

    // Whoever keeps what is here keeps it here.
    all.note(all.first, "fourth");
    all.note(all.second, "fifth");
    all.upload(all.first);
    all.upload(all.second);
    QCOMPARE(codeOf(service->acceptRemote(conflict)), "version_conflict");  // that was settled before
    service->keepLocal(service->conflicts().at(0));
    QCOMPARE(service->conflictCount(), 0);
    // Keeping the local side closes the question but does not write over the cloud. The upload
    // still reports the record under ?, while conflictCount stays 0, so ? is more than the number
    // of open questions.
    QCOMPARE(all.upload(all.second), "1: +0 -0 =0 ?1");
    QCOMPARE(all.feeding(all.first), "fourth");
    QCOMPARE(all.feeding(all.second), "fifth");
  }

  void aRecordThatIsRefusedStopsNoOther() {
    Family all;
    all.feed(all.first, QString(600, 'x'));
    all.feed(all.first);
    QCOMPARE(all.upload(all.first), "2: +1 -0 =0 ?1");
    // Two records were checked but one PUT was made, so the note of 600 characters was turned down
    // on the device before it was sent.
    QCOMPARE(all.writes(), 1);
    all.first.kill();
    QCOMPARE(all.upload(all.first), "2: +0 -0 =1 ?1");
    all.note(all.first, "short");
    all.cloud.next("PUT").refuse(422, "server_error");  // for a reason that this program does not know
    QCOMPARE(all.upload(all.first), "2: +1 -0 =0 ?1");
    all.first.kill();
    // The scripted refusal was used up by the pass before, so a retry would now succeed and count
    // as +1. That it does not shows that a refused content is remembered across a restart and is
    // left alone until the row changes.
    QCOMPARE(all.upload(all.first), "2: +0 -0 =1 ?1");
    all.note(all.first, "other");
    QCOMPARE(all.upload(all.first), "2: +2 -0 =0 ?0");
    all.first.database().execute("UPDATE baby_feeding_record SET feed_time = 'yesterday' WHERE id = 1");
    QCOMPARE(all.upload(all.first), "2: +0 -0 =1 ?1");
    // One of the two rows has a time that cannot be read. A deletion needs just the known cloud
    // record, so both go, giving -2.
    all.first.database().execute("DELETE FROM baby_feeding_record");
    QCOMPARE(all.upload(all.first), "2: +0 -2 =0 ?0");
  }

  // Why, this program does not know. Where none is taken, it need not be the record.
  void aRefusalWithoutAReasonStopsNoOther_data() {
    QTest::addColumn<int>("status");
    for (const int status : {403, 404, 409, 413}) QTest::addRow("%d", status) << status;
  }
  void aRefusalWithoutAReasonStopsNoOther() {
    QFETCH(int, status);
    Family all;
    for (int i = 0; i < 40; ++i) all.feed(all.first);
    // There are as many refusals as records, so no PUT of the first pass can succeed. The pass
    // must give up before it has tried all 40, and must not blame the records by turning them into
    // conflicts.
    for (int i = 0; i < 40; ++i) all.cloud.next("PUT").refuse(status, "something_else");
    all.first.use(all.clock);
    QCOMPARE(codeOf(all.first.sync()->uploadAll()), "something_else");
    QVERIFY(all.writes() < 40);
    QCOMPARE(all.first.sync()->conflictCount(), 0);
    // The refusals not used up by the first pass meet the first PUTs of the second. If the first
    // pass had made 30 PUTs, 10 refusals would be left, and the second would give "40: +30 -0 =0
    // ?10": now that some are taken, the refused ones are put down to the record.
    const auto left = 40 - all.writes();
    QCOMPARE(all.upload(all.first), QString::asprintf("40: +%d -0 =0 ?%d", int(40 - left), int(left)));
  }

  void aPassCanBeStoppedAndResumed() {
    Family all;
    for (int i = 0; i < 5; ++i) all.feed(all.first);
    all.cloud.next("PUT");
    all.cloud.next("PUT");
    // The two PUTs before are scripted without a change just to count up to the third. While that
    // one is under way the device is no longer wanted, so the pass has to end although the service
    // has taken the record.
    all.cloud.next("PUT").during([&] { all.first.wanted = false; });
    all.first.use(all.clock);
    QCOMPARE(codeOf(all.first.sync()->uploadAll()), "session_changed");
    all.first.wanted = true;
    all.note(all.first, "meanwhile");
    // This pass repeats what was prepared before the stop, under the same ids, so the cloud ends
    // with 5 records and not more. The new note needs the pass after it, which is why +5 comes
    // twice.
    QCOMPARE(all.upload(all.first), "5: +5 -0 =0 ?0");
    QCOMPARE(all.cloud.state.careRecords.size(), 5);
    QCOMPARE(all.upload(all.first), "5: +5 -0 =0 ?0");  // what has changed since they were first sent
    for (const auto& [id, record] : all.cloud.state.careRecords)
      QCOMPARE(record.payload["note"], Json("meanwhile"));

    // The service does it, but its reply is lost.
    all.note(all.first, "later");
    all.cloud.next("PUT").loseReply();
    QCOMPARE(codeOf(all.first.sync()->uploadAll()), "network_unavailable");
    // The pass with the lost reply still sent the other four, so they are unchanged now. The fifth
    // is sent again because the device cannot know that it arrived.
    QCOMPARE(all.upload(all.first), "5: +1 -0 =4 ?0");
    QCOMPARE(all.upload(all.first), "5: +0 -0 =5 ?0");
    // The parts are the PUTs of each pass: 3 before the stop, 5 repeated, 5 with "meanwhile", 5
    // with "later" of which one lost its reply, and 1 for that one.
    QCOMPARE(all.writes(), 3 + 5 + 5 + 5 + 1);
  }

  void deletionsNeverTakeWhatIsHere() {
    Family all;
    all.feed(all.first);
    all.feed(all.first);
    all.upload(all.first);
    all.download(all.second);
    all.first.database().execute("DELETE FROM baby_feeding_record");
    QCOMPARE(all.upload(all.first), "2: +0 -2 =0 ?0");
    QCOMPARE(all.download(all.first), "+0 =2 ?0");
    all.second.database().execute("DELETE FROM baby_feeding_record WHERE id = 1");
    // The record deleted on both sides counts as unchanged, since both agree. The other one is
    // still here and is asked about, and its row stays, so feeding gives "" and not "none".
    QCOMPARE(all.download(all.second), "+0 =1 ?1");
    QCOMPARE(all.feeding(all.second), "");
    const auto service = all.second.sync();
    const auto conflict = service->conflicts().at(0);
    QCOMPARE(conflict.reason, "cloud_record_deleted");
    QCOMPARE(codeOf(service->acceptRemote(conflict)), "");
    QCOMPARE(all.upload(all.second), "2: +0 -0 =2 ?0");
    QCOMPARE(all.download(all.second), "+0 =2 ?0");
    // Even after the deletion was accepted the row is still in the database. Accepting means that
    // it is no longer compared with the cloud, not that it is removed here.
    QCOMPARE(all.feeding(all.second), "");
  }

  // There is always something that the user can do, and then it is done.
  void whatTheUserHasSettledIsNotAskedAgain_data() {
    QTest::addColumn<bool>("forgotten");
    QTest::newRow("deleted") << false;
    QTest::newRow("forgotten") << true;
  }
  void whatTheUserHasSettledIsNotAskedAgain() {
    QFETCH(bool, forgotten);
    Family all;
    all.feed(all.first);
    all.upload(all.first);
    all.download(all.second);
    const ServiceState backup = all.cloud.state;
    all.first.database().execute("DELETE FROM baby_feeding_record");
    all.upload(all.first);
    const QString id = all.cloud.state.careRecords.begin()->first;
    // Deleted means that the cloud still has the record with a deletion mark; forgotten means that
    // it no longer has the record itself. The device must ask about both in the same way.
    if (forgotten) all.cloud.forget(id);
    all.note(all.second, "kept");
    QCOMPARE(all.upload(all.second), "1: +0 -0 =0 ?1");
    all.download(all.second);
    const auto service = all.second.sync();
    QCOMPARE(service->conflicts().at(0).reason, "cloud_record_deleted");
    service->keepLocal(service->conflicts().at(0));
    const auto nothingWaits = [&](Device& device) {
      QCOMPARE(all.upload(device), "1: +0 -0 =1 ?0");
      QVERIFY(all.download(device).endsWith(" ?0"));
      QCOMPARE(device.sync()->conflictCount(), 0);
    };
    nothingWaits(all.second);
    QCOMPARE(all.feeding(all.second), "kept");

    // The service comes back from a backup, and the record lives again.
    all.cloud.restore(backup);
    // The first upload after a restore stops with this code, so that the device does not go on
    // from versions that the cloud no longer has. The passes after it work again.
    QCOMPARE(codeOf(all.second.sync()->uploadAll()), "restore_generation_changed");
    nothingWaits(all.second);
    all.second.database().execute("DELETE FROM baby_feeding_record");
    QCOMPARE(all.download(all.second), "+0 =0 ?1");
    QCOMPARE(codeOf(service->acceptRemote(service->conflicts().at(0))), "");
    QCOMPARE(all.upload(all.second), "1: +0 -1 =0 ?0");
    nothingWaits(all.second);
  }

  void aRestoredServiceAsksOnlyAboutDifferences() {
    Family all;
    all.first.database().execute(rowsOfAllKinds);
    all.feed(all.first, "deleted after the backup");
    all.upload(all.first);
    const ServiceState backup = all.cloud.state;
    all.first.database().execute("DELETE FROM baby_feeding_record WHERE id = 2");
    all.note(all.first, "after the backup");
    all.feed(all.first, "lost");
    all.upload(all.first);
    all.cloud.restore(backup);

    all.first.use(all.clock);
    QCOMPARE(codeOf(all.first.sync()->uploadAll()), "restore_generation_changed");
    // The 16 are the 14 rows, the feeding deleted since and the one named "lost". After a restore
    // each known record is in doubt, until reconcileRecovery asks the cloud about it.
    QCOMPARE(all.first.sync()->conflictCount(), 16);
    QVERIFY(all.first.sync()->needsRecovery());
    all.first.kill();
    QVERIFY(all.first.sync()->needsRecovery());
    QCOMPARE(resultOf(all.first.sync()->reconcileRecovery()), 16);
    QVERIFY(!all.first.sync()->needsRecovery());
    // The one left is the feeding changed after the backup: the cloud has its older content, and
    // the device cannot tell which is wanted. The lost record and the deletion have just one
    // sensible outcome and need no answer.
    QCOMPARE(all.first.sync()->conflictCount(), 1);
    QCOMPARE(all.first.sync()->conflicts().at(0).reason, "cloud_history_changed");

    // What the service has lost goes there again, and what was deleted stays so.
    const auto before = all.cloud.state.careRecords;
    // +1 is "lost", -1 the feeding deleted after the backup, ?1 the changed feeding, and the other
    // 13 are as they were.
    QCOMPARE(all.upload(all.first), "16: +1 -1 =13 ?1");
    for (const auto& [id, record] : all.cloud.state.careRecords) {
      QCOMPARE(record.payload.value("note", Json()) == "lost", !before.contains(id));
      QCOMPARE(record.payload.value("note", Json()) == "deleted after the backup",
               record.deletedAt.has_value());
    }
    QCOMPARE(all.download(all.first), "+0 =15 ?1");
  }

  // Another machine has gone on from the backup, and this one only reads: sending has just failed.
  void whatARestoredServiceHasReplacesNothing() {
    Family all;
    all.feed(all.first, "first");
    all.upload(all.first);
    all.download(all.second);
    const ServiceState backup = all.cloud.state;
    all.note(all.first, "lost");
    all.upload(all.first);
    all.cloud.restore(backup);
    // After the restore the second device makes two changes, against the one of the first device
    // that was lost. By the number of changes the cloud now looks newer, yet it does not contain
    // "lost", so the first device has to ask before it replaces its note.
    for (const char* text : {"second", "third"}) {
      all.note(all.second, text);
      QVERIFY(resultOf(all.second.sync()->uploadUnseen()));
    }
    QCOMPARE(codeOf(all.first.sync()->downloadChanges()), "restore_generation_changed");
    QVERIFY(resultOf(all.first.sync()->uploadUnseen()));
    QCOMPARE(all.download(all.first), "+0 =0 ?1");
    QCOMPARE(all.feeding(all.first), "lost");
  }

  void whatWasKeptHereIsAskedAboutOnlyWhenTheCloudHasSomethingNew() {
    Family all;
    all.feed(all.first, "first");
    all.upload(all.first);
    all.download(all.second);
    all.second.database().execute(
        "INSERT INTO baby_sleep_record (start_time, end_time) VALUES ('2024-10-27T08:00:00.000', "
        "'2024-10-27T09:00:00.000')");
    all.first.database().execute(
        "INSERT INTO baby_sleep_record (start_time, end_time) VALUES ('2024-10-27T08:30:00.000', "
        "'2024-10-27T09:30:00.000')");
    all.note(all.first, "changed");
    all.upload(all.first);
    all.note(all.second, "mine");
    // The two are the feeding, changed on both sides, and the first device's sleep from 08:30 to
    // 09:30, which overlaps the one here from 08:00 to 09:00.
    QCOMPARE(all.download(all.second), "+0 =0 ?2");
    for (const auto& conflict : all.second.sync()->conflicts()) all.second.sync()->keepLocal(conflict);
    // The second round starts after a kill, so the decision to keep what is here must have been
    // stored. Without that, every download would ask the same two questions again.
    for (int pass = 0; pass < 2; ++pass) {
      all.upload(all.second);
      QVERIFY(all.download(all.second).endsWith(" ?0"));
      QCOMPARE(all.second.sync()->conflictCount(), 0);
      all.second.kill();
    }
    // The content is the same, but the device has to treat this as a restore. Questions already
    // settled must not open again just because of it.
    all.cloud.restore(all.cloud.state);  // nothing was lost
    for (Device* device : {&all.second, &all.first}) QVERIFY(resultOf(device->sync()->uploadUnseen()));
    QCOMPARE(all.second.sync()->conflictCount(), 0);
    QCOMPARE(all.download(all.first), "+0 =2 ?1");  // only the sleeps are in each other's way
    QCOMPARE(all.feeding(all.second), "mine");
    all.note(all.first, "changed again");
    all.upload(all.first);
    all.download(all.second);
    QCOMPARE(codeOf(all.second.sync()->acceptRemote(all.second.sync()->conflicts().at(0))), "");
    QCOMPARE(all.feeding(all.second), "changed again");
  }

  void aRecordThatTheCloudHasLostGoesThereAgain() {
    Family all;
    const ServiceState backup = all.cloud.state;
    all.feed(all.first);
    all.upload(all.first);
    all.download(all.second);
    all.cloud.restore(backup);  // before this machine has asked how often that has happened
    all.note(all.second, "changed");
    all.feed(all.second);
    // The first pass sends the new feeding and learns that the cloud has lost the other one, which
    // still counts as unchanged. The next pass sends that one as well, so it takes two to get both
    // there.
    QCOMPARE(all.upload(all.second), "2: +1 -0 =1 ?0");
    QCOMPARE(all.upload(all.second), "2: +1 -0 =1 ?0");
    QCOMPARE(all.cloud.state.careRecords.size(), 2);
  }

  void whatWasOnItsWayWhenTheCloudLostItGoesThereAgain() {
    Family all;
    all.feed(all.first, "known");
    all.upload(all.first);
    const ServiceState backup = all.cloud.state;
    for (const char* note : {"a", "b"}) all.feed(all.first, note);
    // The service has stored "a" and "b" but the device has had no answer, so they are neither
    // known to be in the cloud nor known to be missing. The restore then takes away both.
    for (int i = 0; i < 2; ++i) all.cloud.next("PUT").loseReply();
    QVERIFY(!codeOf(all.first.sync()->uploadAll()).isEmpty());
    all.cloud.restore(backup);
    QCOMPARE(codeOf(all.first.sync()->uploadAll()), "restore_generation_changed");

    // What has answered by then is settled.
    all.cloud.next("GET /v1/care-records/");
    // The first question is answered and the second is lost, so the call fails. What was answered
    // is kept, and the next call has just the one record left to ask about.
    all.cloud.next("GET /v1/care-records/").loseRequest();
    QVERIFY(!codeOf(all.first.sync()->reconcileRecovery()).isEmpty());
    QCOMPARE(all.first.sync()->conflictCount(), 1);
    QCOMPARE(resultOf(all.first.sync()->reconcileRecovery()), 1);
    QCOMPARE(all.upload(all.first), "3: +2 -0 =1 ?0");
  }

  void whatARestoredServiceStillHasIsChangedWithoutAsking() {
    Family all;
    all.feed(all.first);
    all.feed(all.first);
    all.upload(all.first);
    all.cloud.restore(all.cloud.state);
    // The changes are made after the restore, but the cloud still has the very versions this
    // device last knew. Nothing can be overwritten unseen, so the change and the deletion go out
    // without a question.
    all.note(all.first, "not sent before");
    all.first.database().execute("DELETE FROM baby_feeding_record WHERE id = 2");
    QCOMPARE(codeOf(all.first.sync()->uploadAll()), "restore_generation_changed");
    QCOMPARE(resultOf(all.first.sync()->reconcileRecovery()), 2);
    QCOMPARE(all.first.sync()->conflictCount(), 0);
    QCOMPARE(all.upload(all.first), "2: +1 -1 =0 ?0");
  }

  void whatCannotBeTakenOverWaits() {
    Family all;
    all.first.database().execute(rowsOfAllKinds);
    all.upload(all.first);
    // Of the 14, the growth record cannot be saved without this field, and two sleeps overlap the
    // one added here, which leaves 11. The user can settle the sleeps, so they are conflicts; the
    // incomplete record is counted under ? but is not a question, hence 2 and not 3.
    for (auto& [id, record] : all.cloud.state.careRecords) record.payload.erase("gestational_age_days");
    // Two of the sleeps lie within this one.
    all.second.database().execute(
        "INSERT INTO baby_sleep_record (start_time, end_time) VALUES ('2024-10-27T08:00:00.000', "
        "'2024-10-27T09:00:00.000')");
    QCOMPARE(all.download(all.second), "+11 =0 ?3");
    QCOMPARE(all.second.sync()->conflictCount(), 2);
    all.second.database().execute("DELETE FROM baby_sleep_record WHERE id = 1");
    QCOMPARE(all.download(all.second), "+2 =11 ?1");
    QCOMPARE(all.second.sync()->conflictCount(), 0);
  }

  void onePassAtATimeForOneBaby() {
    Family all;
    all.first.use(all.clock);
    const auto service = all.first.sync();
    QCOMPARE(codeOf(service->uploadAll(false)), "care_consent_required");
    // The calls inside run while the outer pass waits for the reply to its first request, which
    // stands in for a second program working on the same database.
    all.cloud.next("GET /v1/sync/status").during([&] {
      QCOMPARE(codeOf(service->uploadAll()), "care_sync_busy");
      QCOMPARE(codeOf(service->importRecords({})), "care_sync_busy");
      // After this time the lease of the outer pass has run out, so another pass may take over.
      // The outer one must notice this when it goes on, and stop with care_sync_busy. The feeding
      // added last is therefore not sent, and the cloud has one record.
      all.clock.pass(121s);  // as if this pass had been forgotten
      QCOMPARE(codeOf(service->uploadAll()), "");
      all.feed(all.first);
    });
    all.feed(all.first);
    QCOMPARE(codeOf(service->uploadAll()), "care_sync_busy");
    QCOMPARE(all.cloud.state.careRecords.size(), 1);
    all.first.database().run(
        "UPDATE cloud_care_state SET lease_owner = 'killed', lease_until = ?",
        qint64((Instant::now() + 24h).sinceEpoch() / 1ms));  // then the clock was set back
    QCOMPARE(codeOf(service->uploadAll()), "");
    all.first.database().execute("UPDATE cloud_care_binding SET baby_id = 'another'");
    QCOMPARE(codeOf(service->uploadAll()), "care_binding_conflict");
  }

  // Earlier versions of the program kept another list of what is in the cloud.
  void earlierLinksAreVerified() {
    Family all;
    all.feed(all.first);
    all.feed(all.first);
    all.upload(all.first);
    auto& database = all.second.database();
    Statement link(
        database,
        "INSERT INTO cloud_care_link (source_table, source_id, cloud_id, cloud_version, payload_hash, "
        "updated_at) SELECT 'baby_feeding_record', ?, cloud_id, cloud_version, payload_hash, '' FROM "
        "(SELECT ? AS cloud_id, 1 AS cloud_version, ? AS payload_hash)");
    for (int i = 0; i < 3; ++i) all.feed(all.second);
    int row = 0;
    // The ids come in the order of the map, so row 2 is linked to the last record. That is the one
    // picked as gone below, and why the row with id 2 is deleted to match its tombstone.
    for (const auto& [id, record] : all.cloud.state.careRecords) {
      link.restart(++row, id, CareContent(record).hash());
      link.run();
    }
    // The third link names a record that the cloud does not have, with no hash to compare.
    link.restart(3, newCloudID(), "");
    link.run();
    const auto gone = std::prev(all.cloud.state.careRecords.end())->first;
    database.run(
        "INSERT INTO cloud_care_tombstone SELECT source_table, source_id, cloud_id, 'feeding', 1, '' "
        "FROM cloud_care_link WHERE cloud_id = ?",
        gone);
    database.execute("DELETE FROM baby_feeding_record WHERE id = 2");
    // The three links end in three ways: row 1 agrees with the cloud, row 2 is deleted there
    // because of its tombstone, and row 3 needs review.
    QCOMPARE(all.upload(all.second), "3: +0 -1 =1 ?1");
    QVERIFY(all.cloud.state.careRecords.at(gone).deletedAt);
    QCOMPARE(all.download(all.second), "+0 =2 ?0");
  }

  void aListThatGoesInCirclesIsRefused() {
    Family all;
    all.feed(all.first);
    all.upload(all.first);
    // Both pages name the same next cursor, so following it would lead back to the same page
    // without end. The second page reveals the circle, and the record read by then is not saved,
    // which is why feeding gives "none".
    for (int page = 0; page < 2; ++page)
      all.cloud.next("GET /v1/care-records").change([](Json& reply) {
        reply["next_cursor"] = Device::babyId;
      });
    all.second.use(all.clock);
    QCOMPARE(codeOf(all.second.sync()->downloadChanges()), "invalid_care_cursor");
    QCOMPARE(all.feeding(all.second), "none");
  }
};

// The class with Q_OBJECT stands in a .cpp, so what moc generates for it has to be included after
// the class, or the test does not link.
QTEST_MAIN(CloudCareSyncTest)
#include "cloud_care_sync_test.moc"
