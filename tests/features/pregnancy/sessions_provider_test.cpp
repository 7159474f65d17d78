/*
 * Checks the list of kick sessions in memory against the database below it. The list is kept
 * newest first and catches up after writes, a change of time zone or a return to the window,
 * sharing the sessions that did not change. sessions().value() tells the present state, which may
 * still be loading, whereas read(sessionsProvider) completes the list first. The lists of today
 * and of recent sessions answer without waiting for the whole. Tests compare ids, since these show
 * both choice and order.
 */
#include "features/pregnancy/providers/sessions_provider.h"

#include <QAbstractEventDispatcher>
#include <QtTest>

#include "core/files/own_folders.h"
#include "core/runtime/app_lifecycle.h"
#include "features/pregnancy/providers/growth_records_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// The time goes in as raw text, so that a test can store a form with a zone or something that is
// no time at all.
static qint64 insertSession(const QString& start, int kicks = 1) {
  return AppDatabase::insertSession({{"start_time", start}, {"kick_count", kicks}});
}

static SessionsNotifier& sessions() { return holderOf(sessionsProvider); }

static QList<qint64> idsOf(const AsyncValue<Records<KickSession>>& list) {
  QList<qint64> ids;
  for (const auto& session : list.value.value()) ids += session->id;
  return ids;
}

class SessionsProviderTest : public QObject {
  Q_OBJECT

 private slots:
  void theNewestMomentComesFirstWhateverItsForm() {
    const TestClock clock("2025-03-01T12:00");
    const TestApp app;
    const auto early = insertSession("2025-03-01T08:00:00.000"),
               late = insertSession("2025-03-01T01:00:00.000Z"),
               latest = insertSession("2025-03-01T10:00:00.000");
    // 01:00Z is 09:00 in the zone of this test, between the other two. Sorted as text it would
    // come last.
    QCOMPARE(idsOf(sessions().value()), (QList<qint64>{latest, late, early}));
  }

  void aRefreshShowsWhatWasWritten() {
    const TestClock clock("2025-03-01T12:00");
    const TestApp app;
    const auto first = insertSession("2025-03-01T08:00"), second = insertSession("2025-03-01T09:00");
    const auto before = sessions().value();

    const auto third = insertSession("2025-03-01T08:30");
    AppDatabase::updateSession(first, {{"start_time", "2025-03-01T10:00"}});
    // The times are now 10:00, 09:00 and 08:30: a changed session moves and a new one is put in
    // its place. No refresh is called, as asking for the value is enough.
    QCOMPARE(idsOf(sessions().value()), (QList<qint64>{first, second, third}));
    QVERIFY(sessions().value().value->at(1) == before.value->at(0));  // what did not change is shared

    sessions().remove(second);
    QCOMPARE(idsOf(sessions().value()), (QList<qint64>{first, third}));
    AppDatabase::instance().run("DELETE FROM session");
    invalidate(sessionsProvider);
    QCOMPARE(idsOf(sessions().value()), QList<qint64>());
  }

  void aJourneyMovesAllLocalTimes() {
    TestClock clock("2025-03-01T12:00");
    const TestApp app;
    insertSession("2025-03-01T08:00");
    QCOMPARE(sessions().value().value->first()->startTime, Instant::parse("2025-03-01T00:00Z"));
    qputenv("TZ", "America/New_York");  // the program hears of it within a minute, and may read before
    insertSession("2025-03-01T07:00");
    QCOMPARE(sessions().value().value->size(), 2);
    clock.pass(1min);
    // 08:00 in New York is 13:00Z, ahead of 07:00, which is 12:00Z. Had the first session kept its
    // old moment, 00:00Z, it would now come second.
    QCOMPARE(sessions().value().value->first()->startTime, Instant::parse("2025-03-01T13:00Z"));
  }

  void anUnreadableRowDoesNotHideTheOthers() {
    const TestApp app;
    // A row whose time cannot be read is left out of the list but not deleted. It appears as soon
    // as its text can be read, and the table still has two rows at the end.
    const auto strange = insertSession("at eight"), other = insertSession("2025-03-01T08:00");
    QCOMPARE(idsOf(sessions().value()), QList<qint64>{other});
    AppDatabase::updateSession(other, {{"start_time", "at nine"}});
    QCOMPARE(idsOf(sessions().value()), QList<qint64>());
    AppDatabase::updateSession(strange, {{"start_time", "2025-03-01T09:00"}});
    QCOMPARE(idsOf(sessions().value()), QList<qint64>{strange});
    QCOMPARE(AppDatabase::instance().read<int>("SELECT count(*) FROM session"), 2);
  }

  void anUnreadableTableIsAnErrorAndTheOldListStays() {
    const TestApp app;
    const auto id = insertSession("2025-03-01T08:00");
    QCOMPARE(idsOf(sessions().value()), QList<qint64>{id});
    // With the column renamed the whole query fails, not just one row. The error is then reported
    // beside the list that was read before.
    AppDatabase::instance().execute(
        "ALTER TABLE session RENAME COLUMN start_time TO began; UPDATE session SET began = 1");
    QVERIFY(sessions().value().error && !sessions().value().loading);
    QCOMPARE(idsOf(sessions().value()), QList<qint64>{id});
  }

  void aFailedWriteReachesWhoeverAskedForIt() {
    const TestApp app;
    AppDatabase::instance().execute("DROP TABLE fetal_growth_record");
    QVERIFY_THROWS_EXCEPTION(DatabaseError, holderOf(growthRecordsProvider).add({}));
    const auto deleted = insertSession("2025-03-01T08:00");
    AppDatabase::deleteSession(deleted);
    // A row that is gone is no exception: the update returns false because it found nothing to
    // change.
    QVERIFY(!AppDatabase::updateSession(deleted, {{"kick_count", 2}}));
  }

  void whatAnotherProcessWroteComesWithTheReturnToTheWindow() {
    const TestApp app;
    // This read fills the list while the table is empty, so the row written below shows only if
    // the list is read again.
    QCOMPARE(sessions().value().value->size(), 0);
    // A second connection to the same file plays the other process, and its write does not pass
    // through AppDatabase.
    SqliteDatabase(databasesFolder() + "/nestwell.db")
        .insert("session", {{"start_time", "2025-03-01T08:00"}});
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
    QCOMPARE(sessions().value().value->size(), 1);
  }

  void todayEndsAtMidnight() {
    TestClock clock("2025-11-02T23:59", "America/New_York");  // this day has 25 hours
    const TestApp app;
    // Exactly midnight counts for neither day: this row is missing from the first list, and that
    // of 11-03T00:00 from both. One millisecond later counts.
    insertSession("2025-11-02T00:00:00.000");
    // 24 hours after this day began it is only 23:00, so a day measured in hours would lose the
    // session of 23:30.
    const auto early = insertSession("2025-11-02T00:00:00.001"), late = insertSession("2025-11-02T23:30");
    insertSession("2025-11-03T00:00");
    const auto tomorrow = insertSession("2025-11-03T05:00:00.001Z");
    QCOMPARE(idsOf(read(todaySessionsProvider)), (QList<qint64>{late, early}));
    clock.pass(1min);
    QCOMPARE(idsOf(read(todaySessionsProvider)), QList<qint64>{tomorrow});
  }

  void whatIsRecentWaitsForNoOldRecords() {
    TestClock clock("2025-03-01T12:00");
    const TestApp app;
    // One session a day with rising ids, so the newest three are 1200, 1199 and 1198.
    AppDatabase::instance().execute(R"(
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1200)
      INSERT INTO session (start_time) SELECT date('2020-01-01', i || ' days') || 'T08:00' FROM n)");
    QCOMPARE(idsOf(read(recentSessionsProvider)), (QList<qint64>{1200, 1199, 1198}));
    // The recent sessions were answered although the whole list has no value yet.
    QVERIFY(!sessions().value().value && sessions().value().loading);

    const auto now = insertSession("2025-03-01T09:00"), lastWeek = insertSession("2025-02-20T09:00");
    QCOMPARE(idsOf(read(todaySessionsProvider)), QList<qint64>{now});
    QCOMPARE(idsOf(read(recentSessionsProvider)).mid(0, 2), (QList<qint64>{now, lastWeek}));

    QVERIFY(!sessions().value().value);
    QTRY_VERIFY(!sessions().value().loading);                               // bit by bit
    QTRY_VERIFY(!QAbstractEventDispatcher::instance()->processEvents({}));  // and then nothing is done
    QCOMPARE(sessions().value().value->size(), 1202);
    AppDatabase::instance().run("UPDATE session SET kick_count = 2");
    QVERIFY(sessions().value().loading);
    // read() does not hand out the old list here; it finishes the loading before it returns.
    QCOMPARE(read(sessionsProvider).value->last()->kickCount, 2);  // an action cannot wait
    QVERIFY(!sessions().value().loading);
  }

  void aSaveAmongAHundredThousandIsQuick() {
    const TestApp app;
    // The starts lie 3000 seconds apart, from the end of 2014 to July 2024, so none of them is of
    // today.
    AppDatabase::instance().execute(R"(
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000)
      INSERT INTO session (start_time, end_time, kick_count, note)
      SELECT strftime('%Y-%m-%dT%H:%M:%S.000', 1420000000 + i * 3000, 'unixepoch'),
             strftime('%Y-%m-%dT%H:%M:%S.000', 1420000900 + i * 3000, 'unixepoch'), 10, 'note ' || i FROM n)");
    // std::clock counts the processor time of this process, so the load from other programs
    // matters less than with a wall clock.
    const auto start = std::clock();
    QCOMPARE(::read(sessionsProvider).value->size(), 100000);
    const auto read = std::clock();
    insertSession("2025-03-01T08:00");
    const auto written = std::clock();
    sessions().refresh();
    // The leading :: is needed because the local variable read hides the function.
    QCOMPARE(::read(todaySessionsProvider).value->size(), 0);
    // The insertion is left out, as the second measure starts at written. Reading all the rows
    // again would take about as long as the first time, and so exceed the fifth that is allowed.
    const auto whole = read - start, patched = std::clock() - written;
    qInfo("list read in %ld µs, patched in %ld µs", whole, patched);
    QVERIFY(patched < whole / 5);
  }
};

QTEST_MAIN(SessionsProviderTest)
#include "sessions_provider_test.moc"
