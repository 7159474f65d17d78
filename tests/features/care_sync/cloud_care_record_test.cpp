/*
 * Checks how care records and pages are read from JSON, which payloads each kind accepts, and how
 * content is hashed. The reading tests start from one valid record and change a single thing in
 * it, so a refusal can be traced to that change. The rule tests call the validation directly,
 * without a record around the payload. No window or service is needed.
 */
#include "features/care_sync/models/care_content.h"

#include <QCryptographicHash>
#include <QtTest>

#include "core/cloud/cloud_failure.h"

// Keys in the text replace whole values of the valid record: a given payload is not merged with
// the old one. A key can be added or replaced this way but not removed.
static Json changed(const char* text) {
  Json map = parseJson(R"({
    "id": "00000000-0000-4000-8000-000000000001", "account_id": "00000000-0000-4000-8000-000000000002",
    "baby_id": "00000000-0000-4000-8000-000000000003", "kind": "sleep",
    "record_time": "2024-05-01T10:00:00+08:00", "payload": {}, "version": 1,
    "created_at": "2024-05-01T02:00:00.000Z", "updated_at": "2024-05-01T02:00:00.000123Z", "deleted_at": null})");
  map.update(parseJson(text));
  return map;
}

// Just the code invalid_response counts as refused. Another failure is thrown on, so a test cannot
// pass by failing for the wrong reason.
template<class T>
static bool readable(const Json& map) {
  try {
    T::fromMap(map);
  } catch (const CloudFailure& failure) {
    if (failure.code != "invalid_response") throw;
    return false;
  }
  return true;
}

class CloudCareRecordTest : public QObject {
  Q_OBJECT

 private slots:
  void recordsAreReadStrictly() {
    // The record starts at 10:00 at +08:00, which is 02:00:00Z. An end at 02:00:01Z is one second
    // later and accepted; an end at 02:00:00Z, among the bad ones, is not after the start and is
    // refused.
    for (const char* good : {R"({})", R"({"payload": {"end_time": "2024-05-01T02:00:01Z"}})",
                             R"({"deleted_at": "2024-06-01T00:00:00Z"})"})
      QVERIFY2(readable<CloudCareRecord>(changed(good)), good);
    // The version must be a whole number in its JSON form too, so 1.0 is refused. A time without
    // an offset is refused because it names no certain moment.
    for (const char* bad : {R"({"version": 0})", R"({"version": 1.0})", R"({"kind": "Sleep"})",
                            R"({"record_time": "2024-05-01T10:00:00"})", R"({"more": 1})",
                            R"({"payload": {"end_time": "2024-05-01T02:00:00Z"}})", R"({"payload": []})"})
      QVERIFY2(!readable<CloudCareRecord>(changed(bad)), bad);
    Json incomplete = changed("{}");
    // A null deleted_at is accepted, but the key itself has to be there.
    incomplete.erase("deleted_at");
    QVERIFY(!readable<CloudCareRecord>(incomplete));
  }

  void recordsAreWrittenAsTheyWereRead() {
    const auto record = CloudCareRecord::fromMap(changed("{}"));
    // The record time comes back in UTC with milliseconds, while updated_at keeps its
    // microseconds: .000123 must not become .000.
    QCOMPARE(record.toMap()["record_time"].get<QString>(), "2024-05-01T02:00:00.000Z");
    QCOMPARE(record.toMap()["updated_at"].get<QString>(), "2024-05-01T02:00:00.000123Z");
    QVERIFY(CloudCareRecord::fromMap(record.toMap()) == record);
  }

  void eachKindHasItsRules() {
    const auto valid = [](const char* kind, const Json& payload) {
      return validCareContent(kind, Instant(), payload);
    };
    // Good payloads mostly sit on a limit and bad ones just past it: 5000 ml passes and 5000.5
    // does not, 0.1 passes and 0.09 does not, minute 59 passes and 60 does not. Other bad ones
    // miss a required key, add an unknown one or have a value of the wrong form.
    struct {
      const char* kind;
      const char* good;
      std::vector<const char*> bad;
    } cases[] = {
        {"feeding",
         R"({"type": "formula", "amount_ml": 5000, "note": null})",
         {R"({"type": "formula", "amount_ml": 0})", R"({"type": "formula", "amount_ml": 5000.5})",
          R"({"type": "formula", "duration_minutes": 30.0})", R"({"type": "formula", "title": "x"})", "{}"}},
        {"measurement",
         R"({"metric": "weight", "value": 0.1})",
         {R"({"metric": "weight", "value": 0.09})", R"({"metric": "temperature", "value": 50.01})",
          R"({"metric": "weight"})"}},
        {"supplement_plan",
         R"({"name": "", "dose": 1, "unit": "", "hour": 23, "minute": 59})",
         {R"({"name": "", "dose": 1, "unit": "", "minute": 59})",
          R"({"name": "", "dose": 1, "unit": "", "hour": 23, "minute": 60})"}},
        {"daily",
         R"({"kind": "care", "title": "", "plan_id": "a0000000-0000-4000-8000-000000000001"})",
         {R"({"kind": "care", "title": "", "plan_id": "A0000000-0000-4000-8000-000000000001"})"}},
        {"fetal_movement",
         R"({"mode": "ten", "target_reached_at": "soon", "end_time": "1969-01-01T00:00:00Z"})",
         {R"({"mode": "twelve"})"}},
        {"care_preferences",
         R"({"baby_birth_date": "2024-02-29", "reminder_hour": 23})",
         {R"({"baby_birth_date": "2023-02-29"})", R"({"tandri_home_destination": 2})"}},
    };
    for (const auto& [kind, good, bad] : cases) {
      QVERIFY2(valid(kind, parseJson(good)), good);
      for (const char* payload : bad) QVERIFY2(!valid(kind, parseJson(payload)), payload);
    }
    // The limit counts characters, not storage: 500 of these emoji take 1000 UTF-16 units and are
    // accepted, while 501 plain letters are refused.
    QVERIFY(valid("sleep", {{"note", QString("👶").repeated(500)}}));
    QVERIFY(!valid("sleep", {{"note", QString("n").repeated(501)}}));
  }

  // The hashes that are stored on the users' machines must go on being right.
  void theHashIsThatOfThisText() {
    // The hashed form has its keys in alphabetical order and no spaces, 120.0 written as 120, the
    // time in UTC with milliseconds, and Chinese text as plain UTF-8. Being a raw string, it holds
    // the backslashes of the escapes themselves. A change in any of these gives another hash for
    // the same content.
    const QByteArray text = R"({"kind":"feeding","record_time":"2024-05-01T00:30:00.000Z",)"
                            R"("payload":{"amount_ml":120,"note":"夜里 \"\u001f\n","type":"formula"}})";
    const CareContent content("feeding", Instant::parse("2024-05-01T08:30+08:00").value(),
                              {{"type", "formula"}, {"amount_ml", 120.0}, {"note", "夜里 \"\x1f\n"}});
    QCOMPARE(content.hash(), QCryptographicHash::hash(text, QCryptographicHash::Sha256).toHex());
  }

  void aPageIsWholeOrNothing() {
    QVERIFY(readable<CloudCarePage>({{"records", Json::array()}}));
    // The cursor may be absent or null, but not a number. One unreadable record makes the whole
    // page unreadable, as the next check shows.
    QVERIFY(readable<CloudCarePage>({{"records", {changed("{}")}}, {"next_cursor", nullptr}}));
    QVERIFY(!readable<CloudCarePage>({{"records", {changed("{}"), 1}}}));
    QVERIFY(!readable<CloudCarePage>({{"records", Json::array()}, {"next_cursor", 1}}));
    QVERIFY(!readable<CloudCarePage>({{"records", Json::array()}, {"more", 1}}));
  }
};

QTEST_GUILESS_MAIN(CloudCareRecordTest)
#include "cloud_care_record_test.moc"
