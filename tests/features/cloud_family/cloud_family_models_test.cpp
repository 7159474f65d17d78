/*
 * Tests how family data from outside is read: invitation codes that were pasted, replies of the
 * service, and changes kept on the device. Each test starts from a form that is accepted and
 * alters one thing at a time, so a refusal can be traced to that change. Reading reports an error
 * by a code, which is empty for success. A refused code yields no token, and pasted codes have
 * error codes of their own, so that the user can be told whether a code is broken or belongs
 * elsewhere.
 */
#include <QtTest>

#include "core/cloud/cloud_map.h"
#include "features/cloud_family/models/cloud_family_action.h"
#include "features/cloud_family/models/cloud_invitation_code.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

static const CloudEndpoint endpoint = CloudEndpoint::validate("https://cloud.example", "eu");
// 43 characters, the last one an underscore. The row with a short token takes just that one away.
static const QString token = QString(42, 'a') + '_';
// Fills the number with zeros to twelve digits, so id(7) ends in 000000000007 and the ids sort
// like their numbers. The pages of invitations rely on that order.
static QString id(int number) {
  return QString("00000000-0000-4000-8000-%1").arg(number, 12, 10, QChar('0'));
}
// The map is taken by value, so the original stays as it was for the next case. Fields that are
// there already are replaced, others added.
static Json with(Json map, const Json& changes) {
  map.update(changes);
  return map;
}
// Leaves any padding at the end, as the encoding has no option set to omit it.
static QString encoded(const QByteArray& json) {
  return "TD1." + json.toBase64(QByteArray::Base64UrlEncoding);
}

// These are macros so that a failing QCOMPARE leaves the test itself and reports the line of the
// case; in a function it would leave only that function.
#define ACCEPTED(read) QCOMPARE(codeOf([&] { read; }), "")
#define REFUSED(read) QCOMPARE(codeOf([&] { read; }), "invalid_response")

class CloudFamilyModelsTest : public QObject {
  Q_OBJECT

 private slots:
  void aCodeIsOnlyTakenWhole_data() {
    QTest::addColumn<QString>("pasted");
    QTest::addColumn<QString>("outcome");
    const QString code = CloudInvitationCode::encode(endpoint, token), bad = "invalid_invitation",
                  foreign = "invite_region_mismatch";
    const auto content = [](const QString& origin, const QString& region, const QString& token) {
      return encoded(writeJson({{"token", token}, {"origin", origin}, {"region", region}}).toUtf8());
    };
    const QString here = endpoint.origin();
    QTest::newRow("as it was copied") << code << "";
    // Blanks and line breaks around a code come easily with copying and are dropped. One in the
    // middle, as in a row below, makes the code invalid.
    QTest::newRow("with blanks around it") << "\n " + code + "\r\n" << "";
    QTest::newRow("in another order, padded") << content(here, "eu", token) << "";
    // The plus sign and the slash stand in the common Base64 alphabet where this one has the minus
    // and the underscore; both are read.
    QTest::newRow("in the other alphabet")
        << content(here, "eu", token).replace('-', '+').replace('_', '/') << "";
    QTest::newRow("nothing") << "" << bad;
    QTest::newRow("its end is missing") << code.chopped(5) << bad;
    QTest::newRow("its beginning is missing") << code.mid(1) << bad;
    QTest::newRow("in lower case") << code.toLower() << bad;
    QTest::newRow("with the words around it") << "Grandma: " + code << bad;
    QTest::newRow("cut by a line break") << QString(code).insert(40, '\n') << bad;
    QTest::newRow("padded twice") << code + "====" << bad;
    QTest::newRow("no object") << encoded("[1]") << bad;
    // The byte 0xff occurs nowhere in UTF-8, so the text is refused although the Base64 around it
    // is sound.
    QTest::newRow("no UTF-8") << encoded("{\"token\":\"\xff\"}") << bad;
    QTest::newRow("a short token") << content(here, "eu", token.chopped(1)) << bad;
    // A pattern that ends in $ can match before a last line break, so this checks that the token
    // is compared to its very end.
    QTest::newRow("a token and a line") << content(here, "eu", token + '\n') << bad;
    QTest::newRow("too long") << content(here, "eu", token) + QString(2048, 'A') << bad;
    // Well formed but made for another service or region, so it gets a different error from a
    // broken code.
    QTest::newRow("of another service") << content("https://other.example", "eu", token) << foreign;
    QTest::newRow("of another region") << content(here, "us", token) << foreign;
  }
  void aCodeIsOnlyTakenWhole() {
    QFETCH(QString, pasted);
    QFETCH(QString, outcome);
    QString found;
    QCOMPARE(codeOf([&] { found = CloudInvitationCode::decode(endpoint, pasted); }), outcome);
    // The error leaves decode() before anything is assigned, so a refused code leaves the result
    // empty.
    QCOMPARE(found, outcome.isEmpty() ? token : QString());
  }

  void namesRolesAndCareAreCheckedTogether() {
    const Json member = {{"account_id", id(1)}, {"role", "viewer"}, {"care_access", false}};
    const auto read = CloudFamilyMember::fromMap;
    QCOMPARE(read(member), (CloudFamilyMember{.accountId = id(1), .role = "viewer"}));
    ACCEPTED(
        read(with(member, {{"display_name", nullptr}, {"relationship", nullptr}, {"version", nullptr}})));
    // Care access goes with the caregiver here; the first fault below gives it to a viewer and is
    // refused.
    ACCEPTED(read(with(member, {{"role", "caregiver"}, {"care_access", true}})));
    // Each of these signs takes two UTF-16 units, so 60 of them are 120 in a QString. That they
    // pass and 61 do not shows that characters are counted, not units.
    ACCEPTED(read(with(member, {{"display_name", QString("👵").repeated(60)}})));
    for (const Json& fault : {Json{{"care_access", true}}, Json{{"role", "owner\n"}}, Json{{"version", 0}},
                              Json{{"version", "1"}}, Json{{"relationship", "friend"}},
                              Json{{"display_name", QString("👵").repeated(61)}}})
      REFUSED(read(with(member, fault)));

    // The marks that turn the writing direction and the line break could disturb the text around a
    // name. The label drops them and the blanks at the ends.
    const Json garbled = with(member, {{"display_name", QStringLiteral(" 奶奶\u202e\n\u2067")}});
    QCOMPARE(read(garbled).label(), "奶奶");

    const Json offer = {{"invite_id", id(1)},  {"family_id", id(2)},  {"family_name", " Home "},
                        {"baby_name", "Mimi"}, {"role", "caregiver"}, {"care_access", true}};
    QCOMPARE(CloudInvitePreview::fromMap(offer).familyName, " Home ");
    // The line break, the line separator and the direction mark each become a blank, hence three
    // after the name. Ordinary blanks stay, as the check above shows.
    const Json pushy = with(offer, {{"family_name", QStringLiteral("Home\n\u2028\u202e")}});
    QCOMPARE(CloudInvitePreview::fromMap(pushy).familyName, "Home   ");
    // Ownership cannot be offered by invitation. The plain viewer fails because the offer still
    // carries care access, and a name of blanks counts as none.
    for (const Json& fault : {Json{{"role", "owner"}}, Json{{"role", "viewer"}}, Json{{"family_name", "  "}}})
      REFUSED(CloudInvitePreview::fromMap(with(offer, fault)));
  }

  void anInvitationEndsToTheSecond() {
    const auto invite = [](const char* expiry, bool accepted = false, bool revoked = false) {
      return CloudInviteInfo::fromMap({{"invite_id", id(1)},
                                       {"role", "viewer"},
                                       {"care_access", false},
                                       {"accepted", accepted},
                                       {"revoked", revoked},
                                       {"expires_at", expiry}});
    };
    const Instant end = *Instant::parse("2025-03-01T08:00:00Z");
    using enum CloudInviteStatus;
    // 16:00 at +08:00 is 08:00 UTC, the same moment as end. One microsecond before it the
    // invitation still waits; at the moment itself it has expired, in whatever zone the time is
    // given.
    QCOMPARE(invite("2025-03-01T16:00:00+08:00").statusAt(end - 1us), waiting);
    QCOMPARE(invite("2025-03-01T16:00:00+08:00").statusAt(end.toLocal()), expired);
    // Accepted comes before revoked and before expired: all three hold here, and the answer is
    // used.
    QCOMPARE(invite("2025-03-01T08:00:00Z", true, true).statusAt(end), used);
    QCOMPARE(invite("2025-03-01T08:00:00Z", false, true).statusAt(end - 1us), revoked);
    // Without a zone the end could be hours off, so the time is refused.
    REFUSED(invite("2025-03-01T08:00:00"));
  }

  void aPageOfInvitationsIsWholeOrTheLast() {
    // Builds count invitations with rising ids, beginning at first, and lays the given fields over
    // the reply.
    const auto page = [](int first, int count, const Json& more) {
      Json invites = Json::array();
      for (int i = first; i < first + count; ++i)
        invites.push_back({{"invite_id", id(i)},
                           {"role", "viewer"},
                           {"care_access", false},
                           {"accepted", false},
                           {"revoked", false},
                           {"expires_at", "2025-03-01T08:00:00Z"}});
      return with({{"family_id", id(7)}, {"invites", invites}, {"has_more", false}}, more);
    };
    const auto read = [](const Json& reply, const std::optional<QString>& after = {}) {
      return CloudInvitePage::fromMap(reply, id(7), after);
    };
    // A page that promises more must be full, with 100 invitations, and must name its last one as
    // the place to go on from.
    QCOMPARE(read(page(1, 100, {{"has_more", true}, {"next_after", id(100)}})).next, id(100));
    QVERIFY(!read(page(1, 100, {{"next_after", nullptr}})).next);
    ACCEPTED(read(page(101, 2, Json::object()), id(100)));
    REFUSED(read(page(1, 99, {{"has_more", true}, {"next_after", id(99)}})));
    // Going on from 99 would bring number 100 a second time.
    REFUSED(read(page(1, 100, {{"has_more", true}, {"next_after", id(99)}})));
    REFUSED(read(page(1, 101, Json::object())));
    // The page after 100 must begin beyond it; this one repeats it.
    REFUSED(read(page(100, 2, Json::object()), id(100)));
    REFUSED(read(page(1, 2, {{"family_id", id(8)}})));
    REFUSED(read(page(1, 2, {{"has_more", "true"}})));
  }

  // What is kept while a change is under way is taken back only as it was.
  void aKeptChangeIsCheckedAgain() {
    const CloudFamilyMember member{.accountId = id(2), .role = "caregiver", .version = 4};
    const CloudInvitePreview offer{id(3), id(1), "Home", "Mimi", "viewer", false};
    using Operation = CloudFamilyOperation;
    // Each operation stands beside a receipt that fits it. The member has version 4, so changes to
    // it are answered with version 5. The family name of an accepted invitation may differ from
    // the one offered.
    const std::pair<Operation, Json> all[] = {
        {Operation::create(" 我们家\u202c", id(5)),
         {{"id", "?"},
          {"name", "我们家\u202c"},
          {"baby_id", id(5)},
          {"role", "owner"},
          {"care_access", false}}},
        {Operation::invite(id(1), "viewer"),
         {{"invite_id", id(3)}, {"token", token}, {"expires_at", "2025-03-01T08:00:00Z"}}},
        {Operation::accept(token, offer),
         {{"invite_id", id(3)},
          {"family_id", id(1)},
          {"family_name", "Renamed"},
          {"baby_name", "Mimi"},
          {"role", "viewer"},
          {"care_access", false}}},
        {Operation::revoke(id(1), id(3)), {{"revoked", true}}},
        {Operation::setRole(id(1), member, "viewer"),
         {{"account_id", id(2)}, {"role", "viewer"}, {"care_access", false}, {"version", 5}}},
        {Operation::profile(id(1), member, " 奶奶 ", "grandmother"),
         {{"account_id", id(2)},
          {"role", "caregiver"},
          {"care_access", false},
          {"display_name", "奶奶"},
          {"relationship", "grandmother"},
          {"version", 5}}},
        {Operation::transfer(id(1), id(2)), {{"owner_id", id(2)}}},
        {Operation::remove(id(1), id(2)), {{"removed", true}}},
        {Operation::unshare(id(1), id(4), 7), {{"entry_id", id(4)}, {"unshared", true}}},
        {Operation::leave(id(1)), {{"removed", true}}},
        {Operation::close(id(1)), {{"closed", true}}},
    };
    for (auto [operation, receipt] : all) {
      // The id of a new family is made when the operation is built, so the placeholder in the
      // table is replaced by the real one.
      if (operation.kind == "create") receipt["id"] = operation.body()["id"];
      const Json kept = CloudFamilyAction{operation, receipt, {}}.toMap();
      // Goes through text and back, as a kept change does, so that types lost in writing would
      // show.
      const auto read = [](const Json& map) { return CloudFamilyAction::fromMap(parseJson(writeJson(map))); };
      QCOMPARE(read(kept).toMap(), kept);
      const auto changed = [&](const char* where, const Json& changes) {
        return with(kept, {{where, with(kept[where], changes)}});
      };
      // A valid path with something after it, and a valid key with a line break, would get past a
      // check that looks only at the beginning.
      const QString longer = operation.write.path + "/more", key = operation.write.key + '\n';
      Json more = operation.body();
      more["more"] = 1;
      // A fault in the operation gives invalid_request, as it concerns what would be sent; one in
      // the receipt below gives invalid_response.
      for (const Json& fault : {Json{{"kind", "other"}}, Json{{"method", "PUT"}}, Json{{"path", longer}},
                                Json{{"key", key}}, Json{{"body", "{"}}, Json{{"body", writeJson(more)}}})
        QCOMPARE(codeOf([&] { read(changed("operation", fault)); }), "invalid_request");
      // A change has either a result or a failure; both together are refused.
      REFUSED(read(with(kept, {{"failure", "not_found"}})));
      // Spoils each field of the receipt in turn: a truth value is turned round, anything else
      // becomes a question mark. The two names are left out, since they may differ from the offer.
      for (const auto& [name, value] : receipt.items())
        if (name != "family_name" && name != "baby_name")
          REFUSED(
              read(changed("result", {{name, value.is_boolean() ? Json(!value.get<bool>()) : Json("?")}})));
    }
    // The caregiver role needs consent even though this member has it already; going down to
    // viewer needs none.
    QVERIFY(Operation::setRole(id(1), member, "caregiver").needsConsent());
    QVERIFY(!Operation::setRole(id(1), member, "viewer").needsConsent());
  }
};

QTEST_MAIN(CloudFamilyModelsTest)
#include "cloud_family_models_test.moc"
