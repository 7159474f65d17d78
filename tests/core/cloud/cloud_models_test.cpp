/*
 * Feeds good and spoilt input to the parsers and validators of the cloud code and compares the
 * failure code that comes out, where an empty string stands for success. Most of it rests on one
 * table of accepted maps with their readers: a data row names an entry and gives a JSON patch, and
 * the test lays the patch over a copy of the map before reading it. The same maps are read,
 * written back and compared, and they supply the session that is held against several endpoints.
 * The language of the texts is shared by the whole process, so the tests that look at messages set
 * it themselves.
 */
#include <QtTest>

#include "core/cloud/cloud_baby.h"
#include "core/cloud/cloud_deletion.h"
#include "core/cloud/cloud_device_session.h"
#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_session.h"
#include "support/job_result.h"
#include "support/test_app.h"

// Its letters matter: idsAreInLowerCase turns them to upper case and expects a refusal, which an
// id of digits alone could not show.
static constexpr auto id = "8f2b9c1e-0d3a-4e5f-9a6b-7c8d9e0f1a2b";
// One digit away from the id of nothing but zeros, which idsAreInLowerCase expects to be refused.
static constexpr auto otherId = "00000000-0000-0000-0000-000000000001";

// One of each, as the service sends it.
static const std::map<QString, std::pair<Json, std::function<void(const Json&)>>> readers{
    {"baby",
     {{{"id", id}, {"owner_id", otherId}, {"name", "豆豆"}, {"gender", "girl"}, {"version", 3}},
      [](const Json& map) { CloudBaby::fromMap(map); }}},
    {"session",
     {{{"account_id", id},
       {"access_token", std::string(43, 'a')},
       {"data_region", "eu"},
       {"origin", "https://a.example"},
       {"expires_at", "2030-01-01T00:00:00Z"}},
      [](const Json& map) { CloudSession::fromMap(map); }}},
    {"device",
     {{{"id", id},
       {"device_id", "anything"},
       {"device_name", "Windows PC"},
       {"platform", "unknown"},
       {"app_version", "1.0.0+13"},
       {"created_at", "2025-01-01T00:00:00Z"},
       {"last_seen_at", "2025-01-02T00:00:00.123456+08:00"},
       {"expires_at", "2030-01-01T00:00:00Z"},
       {"is_current", true}},
      [](const Json& map) { CloudDeviceSession::fromMap(map); }}},
    {"deletion",
     {{{"account_id", id},
       {"state", "completed"},
       {"requested_at", "2025-01-01T00:00:00Z"},
       {"purge_after", "2025-01-02T00:00:00Z"},
       {"completed_at", "2025-01-03T00:00:00Z"},
       {"live_data_cleaned_at", "2025-01-02T00:00:00Z"},
       {"provider_revocation_verified", true},
       {"impact", {{"entries", 3}}},
       {"backup_cleanup_verified", true},
       {"device_cleanup_verified", false},
       {"external_copies_recallable", false}},
      [](const Json& map) { CloudDeletionStatus::fromMap(map, id); }}},
    {"preview",
     {{{"account_id", id},
       {"state", "active"},
       {"created_at", "2025-01-01T00:00:00Z"},
       {"confirmation_token", std::string(32, 'a')},
       {"expires_at", "2025-01-01T00:10:00Z"},
       {"impact", Json::object()},
       {"backup_cleanup_verified", false},
       {"device_cleanup_verified", false},
       {"external_copies_recallable", false}},
      [](const Json& map) { CloudDeletionPreview::fromMap(map, id); }}},
};

// Qt Test runs each private slot as a test and takes its rows from the slot of the same name with
// _data added, so the two must be renamed together.
class CloudModelsTest : public QObject {
  Q_OBJECT

 private slots:
  // A code has to match as a whole: another case, the beginning of a known code or a longer text
  // that contains one gets the general sentence.
  void aFailureSaysWhatHappened_data() {
    QTest::addColumn<QString>("code");
    QTest::addColumn<QString>("text");
    const auto add = [](const char* code, const char* text) { QTest::newRow(code) << code << text; };
    const char* general = "操作未完成，请稍后重试。";
    add("session_expired", "登录已过期，请重新登录。");
    add("authentication_required", "登录已过期，请重新登录。");
    add("network_unavailable", "暂时无法连接，请检查网络后重试。");
    add("rate_limited", "操作较频繁，请稍后重试。");
    add("email_rate_limited", "操作过于频繁，请稍后再试。");
    add("upload_draft_unavailable", "原草稿暂不可用，上传已停止。");
    add("server_error", general);
    add("Session_expired", general);
    add("session", general);
    add("timeout network_unavailable", general);
    add("", general);
  }
  void aFailureSaysWhatHappened() {
    QFETCH(QString, code);
    AppText::setLanguage(AppLanguage::simplified);
    QTEST(CloudFailure(code, 404).message(), "text");
  }

  // The failure is made before English is chosen and still has to answer in English, so a text
  // fixed at construction in another language would fail here.
  void aFailureFollowsTheLanguage() {
    const CloudFailure failure("timeout");
    AppText::setLanguage(AppLanguage::english);
    QCOMPARE(failure.message(), "Can't connect right now. Check your internet connection and try again.");
    // The language outlives this test, and later ones in the same process would otherwise start in
    // English.
    AppText::setLanguage(AppLanguage::simplified);
  }

  void onlyASoundEndpointIsTaken_data() {
    QTest::addColumn<QString>("address");
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("origin");  // empty: refused
    // The region is part of the row name, since one address comes with several regions.
    const auto add = [](const QString& address, const char* origin, const QString& region = "eu-1") {
      QTest::newRow(qPrintable(address + ' ' + region)) << address << region << origin;
    };
    add("https://a.example", "https://a.example");
    add("https://a.example/", "https://a.example");
    // Scheme and host go to lower case, and the default port and the last slash fall away, so one
    // service has one spelling. Another port, as in the next row, stays.
    add("HTTPS://A.example:443/", "https://a.example");
    add("https://a.example:8443", "https://a.example:8443");
    // A lone ? or # is refused although nothing follows it, and the ports 0 and 65536 lie just
    // outside the range of 1 to 65535.
    for (const char* refused :
         {"", "a.example", "https://", "http://a.example", "https://a.example/v1", "https://me@a.example",
          "https://a.example?", "https://a.example?a=b", "https://a.example#", "https://a.example:0",
          "https://a.example:65536", "https://a b.example"})
      add(refused, "");
    // 1 + 47 = 48 characters still pass as a region; the loop below tries 49.
    add("https://a.example", "https://a.example", "e" + QString(47, '-'));
    // The newline has a row of its own because $ in a regular expression also matches before a
    // final newline, so a pattern that ends in it would let "eu\n" through.
    for (const QString& region : {QString(), QString("EU"), QString("eu\n"), QString("1"), QString(49, 'a')})
      add("https://a.example", "", region);
  }
  void onlyASoundEndpointIsTaken() {
    QFETCH(QString, address);
    QFETCH(QString, region);
    QFETCH(QString, origin);
    // Stays empty when validate throws, so the one column origin holds either the expected address
    // or the sign that a refusal is due.
    QString taken;
    const auto failure = codeOf([&] { taken = CloudEndpoint::validate(address, region).origin(); });
    QCOMPARE(taken, origin);
    QCOMPARE(failure, origin.isEmpty() ? "invalid_configuration" : "");
  }

  void anAddressStaysOnTheService() {
    const auto endpoint = CloudEndpoint::validate("https://a.example", "eu");
    QCOMPARE(endpoint.uri("/healthz").toString(QUrl::FullyEncoded), "https://a.example/healthz");
    // Inside a value, & and = would start a new pair, and a bare + is often read as a space, so
    // all three are escaped. The empty value of z is kept as "z=".
    const QUrl found = endpoint.uri("/v1/things", {{"q", "a+b c&d=岚"}, {"z", ""}});
    QCOMPARE(found.toString(QUrl::FullyEncoded),
             "https://a.example/v1/things?q=a%2Bb%20c%26d%3D%E5%B2%9A&z=");
    // "/v1/../me" would resolve to "/me" and leave the versioned part, while ? and # would smuggle
    // a query or a fragment into the path.
    for (const char* path : {"", "/v1", "/healthz/", "/v2/me", "/v1/../me", "/v1/a?b=c", "/v1/a#b", "v1/me"})
      QCOMPARE(codeOf([&] { endpoint.uri(path); }), "invalid_request");
  }

  void idsAreInLowerCase() {
    QVERIFY(cloudID(id) && cloudID(otherId) && cloudID(newCloudID()));
    const QString text = id;
    // QUuid would parse the upper-case and the braced form too, so parsing alone could not refuse
    // them.
    for (const QString& wrong : {QString(), text.toUpper(), '{' + text + '}', text + '\n', text.chopped(1),
                                 QString("00000000-0000-0000-0000-000000000000")})
      QVERIFY2(!cloudID(wrong), qPrintable(wrong));
  }

  void aWriteIsKnownByWhatItSays() {
    const auto write = CloudWrite::make("POST", "/v1/a", {{"b", "岚"}});
    const auto same = CloudWrite::make("POST", "/v1/a", {{"b", "岚"}});
    // A fixed value, as two digests made by the same code would still agree after a change to how
    // a write is turned into bytes. The key differs between equal writes and so can have no part
    // in the digest.
    QCOMPARE(write.digest(), "0a22fe50f4b9892784ab3671976fa82e36edef19bee9be15fd6df640f5041efe");
    QCOMPARE(write.digest(), same.digest());
    QVERIFY(write.key != same.key);
  }

  void onlyWhatIsAgreedIsRead_data() {
    QTest::addColumn<QString>("what");
    QTest::addColumn<QString>("changes");
    QTest::addColumn<bool>("valid");
    const auto add = [](const char* what, const QString& changes, bool valid = false) {
      QTest::newRow(qPrintable(what + (' ' + changes).left(80))) << what << changes << valid;
    };
    const auto text = [](const char* key, const QString& value) { return writeJson({{key, value}}); };
    // The empty patch comes first: if a map were refused as it stands, the refusals below would
    // say nothing about their patches.
    for (const auto& [what, reader] : readers) add(qPrintable(what), "{}", true);

    add("baby", R"({"name": "   "})");
    // The limit counts code points: each 👶 takes two UTF-16 units, so these 60 have a QString size
    // of 120 and still pass.
    add("baby", text("name", QString("👶").repeated(60)), true);
    add("baby", text("name", QString("👶").repeated(61)));
    add("baby", R"({"gender": "Girl"})");
    add("baby", R"({"version": 0})");
    // The parser makes a floating-point number of 1.0, which is not taken for an integer though it
    // equals 1.
    add("baby", R"({"version": 1.0})");
    // This is 2^64 - 1: it fits an unsigned 64-bit number, but would turn into -1 in a signed one.
    add("baby", R"({"version": 18446744073709551615})");
    // 2024 has a 29 February, 2025 in the rows below has not. A null date and an unknown key do no
    // harm.
    add("baby", R"({"birth_date": "2024-02-29", "due_date": null, "more": 1})", true);
    for (const char* date : {"\"2025-02-29\"", "\"2025-2-9\"", "\"2025-02-09T00:00\"", "20250209"})
      add("baby", QString(R"({"birth_date": %1})").arg(date));

    add("session", text("access_token", QString(42, 'a')));
    add("session", text("access_token", QString(43, 'a') + '\n'));
    // Without Z or an offset the text does not name one moment.
    add("session", R"({"expires_at": "2030-01-01T00:00:00"})");
    add("device", R"({"is_current": 1})");
    add("device", R"({"last_seen_at": null})");

    // The reader is given the id of the account that asked, so a status for another account is
    // refused even when it is sound in itself.
    add("deletion", R"({"account_id": "00000000-0000-0000-0000-000000000001"})");
    add("deletion", R"({"state": "done"})");
    add("deletion", R"({"impact": {"entries": -1}})");
    // A completed deletion needs both its times and both proofs, of the backups and of the
    // provider; this row and the next three take away one each.
    add("deletion", R"({"completed_at": null})");
    add("deletion", R"({"live_data_cleaned_at": null})");
    add("deletion", R"({"backup_cleanup_verified": false})");
    add("deletion", R"({"provider_revocation_verified": false})");
    add("deletion", R"({"state": "pending"})");  // and yet it has ended
    // While pending, the end time and the backup proof have to go together with the state; the
    // time of the live data and the provider's proof may already be there.
    add("deletion", R"({"state": "pending", "completed_at": null, "backup_cleanup_verified": false})", true);

    add("preview", R"({"state": "pending"})");
    add("preview", R"({"confirmation_token": "short"})");
  }
  void onlyWhatIsAgreedIsRead() {
    QFETCH(QString, what);
    QFETCH(QString, changes);
    QFETCH(bool, valid);
    // Without & this copies the pair, so the patch below does not reach the table that the other
    // rows use.
    auto [map, read] = readers.at(what);
    // update replaces whole top-level keys and stores a null instead of removing the key, so
    // "impact" is exchanged as one piece.
    map.update(parseJson(changes));
    QCOMPARE(codeOf([&] { read(map); }), valid ? "" : "invalid_response");
  }

  void whatWasReadIsWrittenTheSame() {
    const auto baby = CloudBaby::fromMap(readers.at("baby").first);
    QVERIFY(CloudBaby::fromMap(baby.toMap()) == baby);
    // The map that was read has no due_date; it is written as null, not left out.
    QVERIFY(baby.toMap().at("due_date").is_null());
    const auto session = CloudSession::fromMap(readers.at("session").first);
    QVERIFY(CloudSession::fromMap(session.toMap()) == session);
    const auto deletion = CloudDeletionStatus::fromMap(readers.at("deletion").first, id);
    QCOMPARE(writeJson(CloudDeletionStatus::fromMap(deletion.toMap(), id).toMap()),
             writeJson(deletion.toMap()));
  }

  void aSessionBelongsToOneService() {
    const auto session = CloudSession::fromMap(readers.at("session").first);
    // Port 443 and the slash vanish in validate, so this is the origin of the session. The next
    // two lines change region and origin one at a time, as both have to agree.
    QVERIFY(session.belongsTo(CloudEndpoint::validate("https://a.example:443/", "eu")));
    QVERIFY(!session.belongsTo(CloudEndpoint::validate("https://a.example", "us")));
    QVERIFY(!session.belongsTo(CloudEndpoint::validate("https://b.example", "eu")));
    auto renewed = session;
    // Only the expiry moves. The session is expired from that very moment on, yet its credential
    // counts as the same.
    renewed.expiresAt = Instant::now();
    QVERIFY(renewed.expired() && renewed.sameCredential(session));
  }

  void onlyAConfirmedDeletionIsSent() {
    const auto failure = [](const Json& body, const char* path = "/v1/account/delete") {
      return codeOf([&] { validateDeletionWrite(CloudWrite::make("POST", path, body)); });
    };
    // The longest token that passes; one more character is refused below.
    const std::string token(4096, 'a');
    QCOMPARE(failure({{"confirm", true}, {"confirmation_token", token}}), "");
    QCOMPARE(failure({{"confirm", true}, {"confirmation_token", token}}, "/v1/account"),
             "deletion_receipt_invalid");
    // An additional key is refused here, unlike in the reader of a baby, which passes over it.
    for (const Json& body :
         {Json{{"confirm", false}, {"confirmation_token", token}},
          Json{{"confirm", true}, {"confirmation_token", token + 'a'}},
          Json{{"confirm", true}, {"confirmation_token", token}, {"more", 1}}, Json{{"confirm", true}}})
      QCOMPARE(failure(body), "deletion_receipt_invalid");
  }
};

// Needs no window system. As the class with Q_OBJECT is declared in a .cpp, the moc output has to
// be included after it.
QTEST_GUILESS_MAIN(CloudModelsTest)
#include "cloud_models_test.moc"
