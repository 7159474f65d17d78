/*
 * Checks how strictly the JSON of the service is read: entries, pages of changes, snapshots,
 * reports on erasures, and reactions. The tests start from a map that is accepted, change a member
 * or two, and expect either success or the code "invalid_response". Context such as the account,
 * the entry asked for or the last cursor is passed beside the map, because a well-formed answer to
 * another question has to be refused too.
 */
#include "features/cloud_workspace/models/cloud_journal.h"

#include <QtTest>

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/models/cloud_erasure.h"
#include "features/cloud_workspace/models/cloud_journal_reactions.h"
#include "features/cloud_workspace/models/cloud_snapshot.h"
#include "support/job_result.h"

using Source = CloudJournal::Source;

// Pads the number to twelve digits, so id(9) ends in 000000000009. The JSON text in entryMap
// spells out the same ids and has to agree with me and entryId.
static QString id(int number) {
  return QString("00000000-0000-4000-8000-%1").arg(number, 12, 10, QChar('0'));
}
static const QString me = id(1), other = id(2), entryId = id(9);

// A private entry that is accepted as it stands. The day is 29 February of a leap year, and the
// two times have six and three decimals, so that writing them back shows whether the digits
// survive.
static Json entryMap() {
  return parseJson(
      R"({"baby_id":"00000000-0000-4000-8000-000000000003","kind":"baby","body":"走路了",)"
      R"("milestone":"","event_date":"2024-02-29","event_time":null,"timezone_name":"Asia/Shanghai",)"
      R"("timezone_offset_minutes":480,"family_id":null,"reader_ids":[],"media_ids":[],)"
      R"("id":"00000000-0000-4000-8000-000000000009",)"
      R"("author_id":"00000000-0000-4000-8000-000000000001","version":1,)"
      R"("created_at":"2024-02-29T01:02:03.004005Z","updated_at":"2024-02-29T01:02:03.004Z",)"
      R"("deleted_at":null})");
}
// Takes the map by value, so the caller's stays as it was. Members are added or replaced whole;
// one cannot be taken out this way, which is why a test below uses erase.
static Json with(Json map, const Json& changes) {
  map.update(changes);
  return map;
}
static QString repeated(const char* text, int times) { return QString(text).repeated(times); }

// Macros and not functions, so that a failure is reported at the line of the test and ends that
// test. Commas in the argument have to lie within parentheses, since braces alone do not hide them
// from the preprocessor.
#define ACCEPTED(read) QCOMPARE(codeOf([&] { read; }), "")
#define REFUSED(read) QCOMPARE(codeOf([&] { read; }), "invalid_response")

class CloudJournalTest : public QObject {
  Q_OBJECT

  static Json change(int sequence, const char* action, const Json& entry = {}) {
    // Without an entry the member is still there, as null, which is the form for "remove" and
    // "purge".
    return {{"sequence", sequence}, {"entry_id", entryId}, {"action", action}, {"entry", entry}};
  }
  static Json page(const std::vector<Json>& changes, int cursor, bool hasMore = false) {
    // A cursor is the account's id, a colon and the sequence it reaches, so page({}, 4) ends in
    // ":4".
    return {{"changes", changes}, {"cursor", me + ':' + QString::number(cursor)}, {"has_more", hasMore}};
  }

 private slots:
  void anEntryIsWrittenAsItWasRead() {
    // Compares the written text and not the objects, so a change in the form of a time or a number
    // would show.
    QCOMPARE(writeJson(CloudJournal::fromMap(entryMap()).toMap()), writeJson(entryMap()));
    const Json marked = with(entryMap(), {{"ai_writing",
                                           {{"task_id", id(4)},
                                            {"provider", "qwen"},
                                            {"model", "plus-1"},
                                            {"output_hash", repeated("a", 64)}}}});
    // The mark is optional and comes last in the content when it is there.
    QCOMPARE(CloudJournal::fromMap(marked).content().back().dump(), marked["ai_writing"].dump());
    // 09:02:03.004005 at +08:00 is 01:02:03.004005 in UTC, the same moment as in the original, so
    // the two entries have to be equal.
    const auto abroad =
        CloudJournal::fromMap(with(entryMap(), {{"created_at", "2024-02-29T09:02:03.004005+08:00"}}));
    QCOMPARE(abroad, CloudJournal::fromMap(entryMap()));
  }

  void anEntryIsReadStrictly_data() {
    QTest::addColumn<Json>("changes");
    QTest::addColumn<bool>("accepted");
    const auto add = [](const char* name, const Json& changes, bool accepted) {
      QTest::newRow(name) << changes << accepted;
    };
    // Valid as it is; the row "shared with the author" changes only the readers, so that nothing
    // else can be the reason for the refusal.
    const Json shared = {{"family_id", id(5)}, {"reader_ids", {other}}};
    // The seedling takes two UTF-16 units. 5000 of them make a QString of size 10000 and still
    // pass, so the limit counts code points.
    add("5000 emoji", {{"body", repeated("🌱", 5000)}}, true);
    add("one more", {{"body", repeated("🌱", 5001)}}, false);
    add("long milestone", {{"milestone", repeated("岚", 61)}}, false);
    // The ideographic space and the byte order mark count as blank, like the space and the line
    // break.
    add("blank", {{"body", u" \u3000\ufeff\n"}}, false);
    add("only a picture", {{"body", ""}, {"media_ids", {id(6)}}}, true);
    add("the same twice", {{"media_ids", {id(6), id(6)}}}, false);
    add("media null", {{"media_ids", nullptr}}, false);
    add("no such day", {{"event_date", "2023-02-29"}}, false);
    add("a day with its time", {{"event_date", "2024-02-29T00:00"}}, false);
    add("a second before midnight", {{"event_time", "23:59:59"}}, true);
    add("midnight", {{"event_time", "24:00:00"}}, false);
    add("a short time", {{"event_time", "7:05:00"}}, false);
    add("far west", {{"timezone_offset_minutes", -840}}, true);
    add("too far", {{"timezone_offset_minutes", 841}}, false);
    // The sign takes three bytes in UTF-8, and 22 of them make 66. This limit is about bytes and
    // not about characters.
    add("zone of 66 bytes", {{"timezone_name", repeated("岚", 22)}}, false);
    add("local time", {{"created_at", "2024-02-29T01:02:03"}}, false);
    add("never stored", {{"version", 0}}, false);
    // Equal in value to 1 but a floating-point number in JSON, where an integer is required.
    add("version 1.0", {{"version", 1.0}}, false);
    add("unknown member", {{"title", ""}}, false);
    add("shared", shared, true);
    add("shared with the author", with(shared, {{"reader_ids", {me}}}), false);
    add("readers without a family", {{"reader_ids", {other}}}, false);
    add("mother's, in a family", {{"kind", "mother"}, {"family_id", id(5)}}, false);
  }
  void anEntryIsReadStrictly() {
    QFETCH(Json, changes);
    QFETCH(bool, accepted);
    const Json map = with(entryMap(), changes);
    QCOMPARE(codeOf([&] { CloudJournal::fromMap(map); }), accepted ? "" : "invalid_response");
  }

  // Version 0 means not yet stored by the service. Source::Local allows that but still wants
  // content; Source::Draft allows both.
  void whatLiesHereMayBeNewOrEmpty() {
    ACCEPTED(CloudJournal::fromMap(with(entryMap(), {{"version", 0}}), Source::Local));
    REFUSED(CloudJournal::fromMap(with(entryMap(), {{"body", ""}}), Source::Local));
    ACCEPTED(CloudJournal::fromMap(with(entryMap(), {{"version", 0}, {"body", ""}}), Source::Draft));
    // These may be null or empty in an entry, but the member itself has to be there: a missing one
    // is not read as null.
    for (const char* key : {"event_time", "family_id", "deleted_at", "milestone"}) {
      Json map = entryMap();
      map.erase(key);
      REFUSED(CloudJournal::fromMap(map));
    }
  }

  void theSameIntent() {
    const auto entry =
        CloudJournal::fromMap(with(entryMap(), {{"family_id", id(5)}, {"reader_ids", {id(8), id(7)}}}));
    // Reading sorts the readers, so 8, 7 and 7, 8 are the same entry and do not look like a
    // change.
    QCOMPARE(entry.readerIds, QStringList({id(7), id(8)}));
    QVERIFY(entry.sameIntent(entry.edit({{"version", 7}, {"updated_at", "2025-01-01T00:00:00Z"}})));
    QVERIFY(!entry.sameIntent(entry.edit({{"deleted_at", "2025-01-01T00:00:00Z"}})));
    QVERIFY(!entry.sameIntent(entry.edit({{"milestone", "第一步"}})));
  }

  // The page is read as following sequence 4. Changes have to come after that in strictly rising
  // order, though gaps are allowed: 5, 6, 8.
  void aPageOfChanges() {
    const auto read = [](const Json& map) { return CloudSyncPage::fromMap(map, me, me + ":4"); };
    const Json upsert = change(5, "upsert", entryMap());
    const auto changes = read(page({upsert, change(6, "remove"), change(8, "purge")}, 8, true)).changes;
    QCOMPARE(changes.size(), 3u);
    QVERIFY(changes[0].entry && !changes[1].entry && !changes[1].purge && changes[2].purge);
    ACCEPTED(read(page({}, 4)));
    // On the last page the cursor may lie beyond the last change. With more to come it has to
    // stand exactly at that change, and there has to be one, or a reader that keeps asking could
    // skip changes or never get on.
    ACCEPTED(read(page({upsert}, 9)));  // others' changes lie between
    REFUSED(read(page({}, 4, true)));
    REFUSED(read(page({upsert}, 9, true)));
    REFUSED(read(page({upsert}, 4)));
    REFUSED(read(page({change(4, "remove")}, 4)));
    REFUSED(read(page({change(5, "remove"), change(5, "purge")}, 5)));
    REFUSED(read(page({change(5, "remove", entryMap())}, 5)));
    // The number has one accepted form, without a leading zero.
    REFUSED(read(with(page({}, 4), {{"cursor", me + ":04"}})));
    REFUSED(read(with(page({}, 4), {{"cursor", other + ":4"}})));

    // Another author's entry is accepted only if this account can see it: it is in a family, not
    // deleted, and its reader list is empty or has this account. Each change below breaks one of
    // these.
    const Json foreign = with(entryMap(), {{"author_id", other}, {"family_id", id(5)}});
    ACCEPTED(read(page({change(5, "upsert", foreign)}, 5)));
    for (const Json& hidden : {Json{{"family_id", nullptr}}, Json{{"reader_ids", {id(7)}}},
                               Json{{"deleted_at", "2025-01-01T00:00:00Z"}}})
      REFUSED(read(page({change(5, "upsert", with(foreign, hidden))}, 5)));
  }

  void aPageOfASnapshot() {
    const Json manifest = {{"snapshot_id", id(7)},
                           {"account_id", me},
                           {"cursor", me + ":40"},
                           {"total", 3},
                           {"expires_at", "2025-01-01T00:00:00.000Z"}};
    const auto snapshot = CloudSnapshot::fromMap(manifest, me, id(7));
    QCOMPARE(writeJson(snapshot.toMap()), writeJson(manifest));
    REFUSED(CloudSnapshot::fromMap(manifest, other, id(7)));
    // The page covers what lies after 1 up to 3 of 3 in total. That makes two places, and both
    // have to be filled, without the gaps that a page of changes may have.
    const auto read = [&](const std::vector<Json>& changes, const Json& more) {
      return CloudSnapshotPage::fromMap(
          with(with(manifest, {{"after", 1}, {"next_after", 3}, {"has_more", false}, {"changes", changes}}),
               more),
          1, snapshot);
    };
    const std::vector<Json> both = {change(2, "purge"), change(3, "remove")};
    QCOMPARE(read(both, Json::object()).changes.size(), 2u);
    // next_after has already reached the total of 3, so nothing can follow.
    REFUSED(read(both, {{"has_more", true}}));
    REFUSED(read(both, {{"after", 0}}));
    REFUSED(read(both, {{"total", 4}}));
    REFUSED(read({change(3, "remove")}, Json::object()));
    REFUSED(read({change(2, "remove"), change(4, "remove")}, Json::object()));
  }

  void anErasure() {
    // None of these may be claimed: a preview that says the devices were cleaned is refused below.
    const Json none = {{"backup_cleanup_verified", false},
                       {"device_cleanup_verified", false},
                       {"external_copies_recallable", false}};
    const Json counts = {{"entry_id", entryId},      {"base_version", 1}, {"revision_count", 1},
                         {"media_delete_count", 1},  {"export_count", 0}, {"ai_task_count", 0},
                         {"media_retained_count", 0}};
    const Json preview = with(with(none, counts), {{"confirmation_token", repeated("a", 64)},
                                                   {"expires_at", "2025-01-01T00:00:00Z"}});
    const auto readPreview = [&](const Json& more) {
      CloudErasurePreview::fromMap(with(preview, more), entryId);
    };
    ACCEPTED(readPreview(Json::object()));
    REFUSED(readPreview({{"confirmation_token", repeated("a", 63)}}));
    REFUSED(readPreview({{"device_cleanup_verified", true}}));
    REFUSED(readPreview({{"more", 1}}));

    // The state and the counts have to agree. "active_store_removed" leaves nothing pending,
    // "access_revoked_cleanup_pending" needs something that is, and the pending media cannot
    // exceed the media_delete_count of 1, so 2 is refused.
    const auto readStatus = [&](const char* state, bool receipts, int media) {
      CloudErasureStatus::fromMap(with(with(none, counts), {{"account_id", me},
                                                            {"state", state},
                                                            {"receipt_cleanup_complete", receipts},
                                                            {"pending_media_count", media},
                                                            {"pending_export_count", 0},
                                                            {"requested_at", "2025-01-01T00:00:00Z"}}),
                                  me, entryId);
    };
    ACCEPTED(readStatus("active_store_removed", true, 0));
    ACCEPTED(readStatus("access_revoked_cleanup_pending", true, 1));
    REFUSED(readStatus("active_store_removed", true, 1));
    REFUSED(readStatus("access_revoked_cleanup_pending", true, 0));
    REFUSED(readStatus("access_revoked_cleanup_pending", true, 2));
  }

  // A missing count is accepted even though an item with that reaction is listed. An unknown
  // reaction, a negative count and a summary for another entry than the one asked for are refused.
  void reactions() {
    const auto read = [](const Json& counts, const QString& asked = entryId) {
      return CloudJournalReactionSummary::fromMap(
          {{"entry_id", entryId},
           {"viewer_reaction", "hug"},
           {"counts", counts},
           {"items", {{{"account_id", me}, {"reaction", "hug"}, {"updated_at", "2025-01-01T00:00:00Z"}}}}},
          asked);
    };
    QCOMPARE(read({{"hug", 1}}).counts.at("hug"), 1);
    ACCEPTED(read(Json::object()));
    REFUSED(read({{"like", 1}}));
    REFUSED(read({{"hug", -1}}));
    REFUSED(read(Json::object(), me));
  }
};

// Starts a QCoreApplication without a GUI, so the test runs where there is no display. The moc
// include has to follow the class, as it has Q_OBJECT in a .cpp file.
QTEST_GUILESS_MAIN(CloudJournalTest)
#include "cloud_journal_test.moc"
