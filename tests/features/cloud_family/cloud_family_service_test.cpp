/*
 * Tests the service that carries out changes to a family, with up to three devices on one
 * simulated cloud. A change is written to the keyring before it is sent, is sent again under the
 * same key if its outcome is unknown, and stays there until it is dismissed. While one is kept,
 * the same account cannot begin another. The tests lose requests and replies, refuse them, damage
 * the keyring and kill devices at chosen moments, then check that each change was done once or has
 * a known failure. What counts in the end is the state of the service, read directly or through
 * another member.
 */
#include "features/cloud_family/services/cloud_family_service.h"

#include <QAbstractEventDispatcher>
#include <QtTest>

#include "cloud/synced_devices.h"
#include "features/cloud_family/models/cloud_invitation_code.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "support/job_result.h"
#include "support/test_app.h"

using namespace std::chrono_literals;
using Operation = CloudFamilyOperation;

// Somebody with an account and a machine of their own.
struct Relative : SyncedDevice {
  Relative(CloudService& service, const QString& email) : SyncedDevice(service, email) { start(); }

  // The base goes first, since start() builds the new service from cloud and store as that leaves
  // them. The keyring belongs to the app, not to the device, so a kept change is still there for
  // the new service.
  void kill() {
    SyncedDevice::kill();
    start();
  }
  const QString& id() const { return session.accountId; }

  std::unique_ptr<CloudFamilyService> family;

 private:
  void start() { family = std::make_unique<CloudFamilyService>(cloud, store); }
};

// Three of them on one service; the first has a baby.
struct Relatives {
  // The order of these members matters twice: the service must exist before the devices that are
  // built on it, and a test below unpacks the struct by position into eight names.
  TestClock clock{"2025-03-01T08:30"};
  TestApp app;
  CloudService service;
  Relative mother{service, "mother@example.com"}, father{service, "father@example.com"},
      grandmother{service, "grandmother@example.com"};
  const QString baby = newCloudID(), home = newCloudID();

  Relatives() {
    service.state.babies[baby] = {
        .id = baby, .ownerId = mother.id(), .name = "豆豆", .gender = "girl", .version = 1};
  }
  // Ends each test by asking whether the service had anything to complain of. It is skipped while
  // an exception unwinds the stack, so that the first failure is the one reported.
  ~Relatives() {
    if (!std::uncaught_exceptions()) QCOMPARE(service.complaints(), QStringList());
  }

  // The mother comes first and so runs the family; it is she who may invite, remove and set roles.
  void found() { service.state.families[home] = {baby, {mother.id(), father.id(), grandmother.id()}}; }
  // One "id role" string for each member, in the service's order, and an empty list once the
  // family is gone. It uses find() because [] would create the family it looks for.
  QStringList members() const {
    QStringList all;
    const auto family = service.state.families.find(home);
    if (family != service.state.families.end())
      for (const auto& member : family->second.members)
        all += member.accountId + ' ' + family->second.roleOf(member.accountId);
    return all;
  }
  // Asks the service through the mother's device, so this is a request like others and can use up
  // a fault set with next("GET"). Call it before setting one.
  CloudFamilyMember memberOf(const Relative& who) {
    for (const auto& member : resultOf(familyMembers(*mother.cloud, home)))
      if (member.accountId == who.id()) return member;
    return {};
  }

  // What comes of it; none when it fails. Time passes when nothing else happens.
  template<class T>
  std::optional<T> settle(Job<T> job) {
    // When no event was waiting, the clock moves on by a second, so that delays and pauses between
    // attempts run out without real waiting.
    while (!job.done())
      if (!QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) clock.pass(1s);
    try {
      return resultOf(std::move(job));
    } catch (const std::exception&) {
      return {};
    }
  }

  // The receipt, or the code of what went wrong.
  Json perform(Relative& who, const Operation& operation) {
    try {
      const auto action = resultOf(who.family->perform(operation));
      // A refusal of the change itself comes back inside the action, other trouble as an
      // exception. Both end up as a plain string, so a receipt can be recognised by being an
      // object.
      return action.result ? *action.result : Json(*action.failure);
    } catch (const CloudFailure& failure) {
      return failure.code;
    }
  }
  // As whoever opens the program again does: what is kept is finished, or else it is begun anew.
  void comeBack(Relative& who, const Operation& anew) {
    auto kept = resultOf(who.family->pending());
    // A change that is already settled is not sent again, only checked and dismissed below. If
    // nothing was kept, the program died before writing it down, and the same operation with the
    // same key can be begun from the start.
    if (kept && !kept->settled()) kept = resultOf(who.family->retry(kept->key()));
    if (!kept) kept = resultOf(who.family->perform(anew));
    QVERIFY2(kept->result, qPrintable(kept->failure.value_or("")));
    resultOf(who.family->dismiss(kept->key()));
    QVERIFY(!resultOf(who.family->pending()));
  }
};

class CloudFamilyServiceTest : public QObject {
  Q_OBJECT

 private slots:
  // From the first code to the last member: nothing that one does is seen by whom it is not meant for.
  void aFamilyFromItsBeginningToItsEnd() {
    Relatives all;
    auto& [clock, app, service, mother, father, grandmother, baby, home] = all;
    const auto done = [&](Relative& who, const Operation& operation) {
      // The receipt has to be dismissed before the same person can begin another change; otherwise
      // the next one would end with family_action_pending.
      const Json receipt = all.perform(who, operation);
      if (!receipt.is_object()) qFatal("%s: %s", qPrintable(operation.kind), qPrintable(writeJson(receipt)));
      resultOf(who.family->dismiss(operation.write.key));
      return receipt;
    };
    const QString family = done(mother, Operation::create("我们家", baby))["id"].get<QString>();
    // Accepting takes the preview as well as the token, so the one who joins has to look at the
    // invitation first, as on the page.
    const auto join = [&](Relative& who, const char* role) {
      const auto token = done(mother, Operation::invite(family, role))["token"].get<QString>();
      done(who, Operation::accept(token, resultOf(previewInvite(*who.cloud, token))));
      return token;
    };
    const QString used = join(father, "caregiver");
    QCOMPARE(codeOf(previewInvite(*grandmother.cloud, used)), "invitation_inactive");
    // To somebody outside, the family looks as if it did not exist, although she knows its id.
    QCOMPARE(codeOf(familyMembers(*grandmother.cloud, family)), "not_found");
    join(grandmother, "viewer");

    const auto members = resultOf(familyMembers(*grandmother.cloud, family));
    QCOMPARE(members.size(), 3u);
    // She joined last and so is at index 2. The spaces around the name are meant to be dropped, as
    // the comparison below shows.
    done(grandmother, Operation::profile(family, members[2], " 奶奶 ", "grandmother"));
    done(mother, Operation::transfer(family, father.id()));
    QCOMPARE(resultOf(cloudFamilies(*mother.cloud)).at(0).role, "caregiver");
    const auto renamed = resultOf(familyMembers(*father.cloud, family)).back();
    QCOMPARE(renamed.displayName, "奶奶");
    done(father, Operation::setRole(family, renamed, "caregiver"));
    done(father, Operation::remove(family, grandmother.id()));
    QVERIFY(resultOf(cloudFamilies(*grandmother.cloud)).empty());
    // The mother can leave only because she has handed over the management before; the father, who
    // has it now, closes the family instead.
    done(mother, Operation::leave(family));
    done(father, Operation::close(family));
    QVERIFY(service.state.families.empty());
  }

  // Whatever the service says to the very change is known, and kept; all else may have been done.
  void onlyAnAnswerToTheChangeItselfEndsIt_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<bool>("known");
    for (const int status : {400, 403, 404, 409, 410, 413, 422})
      QTest::addRow("%d", status) << status << true;
    for (const int status : {429, 500, 503}) QTest::addRow("%d", status) << status << false;
  }
  void onlyAnAnswerToTheChangeItselfEndsIt() {
    QFETCH(int, status);
    QFETCH(bool, known);
    Relatives all;
    all.found();
    const auto leave = Operation::leave(all.home);
    all.service.next("POST").refuse(status, "some_reason");
    QCOMPARE(all.perform(all.father, leave), Json("some_reason"));
    // A new operation is turned away in every row: even a change with a known failure blocks the
    // next until it is dismissed.
    QCOMPARE(all.perform(all.father, Operation::leave(all.home)), Json("family_action_pending"));

    const auto kept = resultOf(all.father.family->pending());
    QCOMPARE(kept->failure, known ? std::optional<QString>("some_reason") : std::nullopt);
    // With 409, say, the failure is known: dismissing works, a retry then finds nothing, and all
    // three members remain. With 503 the father may already be out, so dismissing is refused, and
    // the retry completes the change and leaves two.
    QCOMPARE(codeOf(all.father.family->dismiss(leave.write.key)), known ? "" : "family_action_pending");
    QCOMPARE(codeOf(all.father.family->retry(leave.write.key)), known ? "local_version_conflict" : "");
    QCOMPARE(all.members().size(), known ? 3 : 2);
  }

  void theFailureOfAnotherRequestEndsNothing() {
    Relatives all;
    all.found();
    const auto leave = Operation::leave(all.home);
    // The same 404 would settle the change if it answered the POST. Here it comes from the account
    // check before it and says nothing about the change, which must stay open.
    all.service.next("GET /v1/me").refuse(404, "not_found");
    QCOMPARE(all.perform(all.father, leave), Json("not_found"));
    QVERIFY(!resultOf(all.father.family->pending())->settled());
    // The answer arrives with a receipt that contradicts the request. It counts as not understood
    // rather than as a failure, so the change stays open and the next retry gets a proper receipt.
    all.service.next("POST").change([](Json& reply) { reply["removed"] = false; });
    QCOMPARE(codeOf(all.father.family->retry(leave.write.key)), "invalid_response");
    QVERIFY(resultOf(all.father.family->retry(leave.write.key)).result);
    QCOMPARE(all.members().size(), 2);
  }

  // An entry that its author has erased is no longer shown: that must not hold up the family for ever.
  void anErasedEntryCanBeWithdrawn() {
    Relatives all;
    all.found();
    const QString entry = newCloudID();
    all.service.state.erasures[entry] = {.authorId = all.father.id()};
    QCOMPARE(all.perform(all.mother, Operation::unshare(all.home, entry, 1)), Json("record_erased"));
    // resultOf() would throw if the dismissal were refused, so this line is the check that
    // record_erased is a settled failure.
    resultOf(all.mother.family->dismiss(resultOf(all.mother.family->pending())->key()));
  }

  // Two changes at once: of one person the second waits for the first, of two whoever was late changes what
  // there is by then.
  void twoChangesAtOnce() {
    Relatives all;
    all.found();
    // Read before both changes begin, so whichever of the two reaches the service second carries
    // an older picture of her.
    const auto grandmother = all.memberOf(all.grandmother);
    auto role = all.mother.family->perform(Operation::setRole(all.home, grandmother, "viewer"));
    auto second = all.mother.family->perform(Operation::remove(all.home, all.father.id()));
    auto profile =
        all.grandmother.family->perform(Operation::profile(all.home, grandmother, "奶奶", "grandmother"));
    QVERIFY(resultOf(std::move(role)).result);
    QCOMPARE(codeOf(std::move(second)), "family_action_pending");
    QVERIFY(resultOf(std::move(profile)).result);
    // Still three: the removal that was turned away has not been sent later on its own.
    QCOMPARE(all.members().size(), 3);
    QCOMPARE(all.memberOf(all.grandmother).displayName, "奶奶");
  }

  // It is kept before anything is asked, and outlasts a change of the same member.
  void aNameThatWaitsForTheConnection() {
    Relatives all;
    all.found();
    // Built from the member as he is now. The mother's change of his role makes this outdated
    // before the name gets through.
    const auto profile = Operation::profile(all.home, all.memberOf(all.father), "爸爸", "father");
    all.service.next("GET").loseRequest();
    all.perform(all.father, profile);
    QVERIFY(all.perform(all.mother, Operation::setRole(all.home, all.memberOf(all.father), "viewer"))
                .is_object());
    all.service.next("GET /v1/families").loseRequest();  // to see what he is by now
    QCOMPARE(codeOf(all.father.family->retry(profile.write.key)), "network_unavailable");
    QVERIFY(resultOf(all.father.family->retry(profile.write.key)).result);
    QCOMPARE(all.memberOf(all.father).displayName, "爸爸");
    // The late change of the name must not bring back the role he had when it was begun.
    QCOMPARE(all.members()[1], all.father.id() + " viewer");
  }

  void withoutConsentNothingIsShared() {
    Relatives all;
    all.found();
    const auto invite = Operation::invite(all.home, "viewer");
    // The request never arrives, so an unsent invitation is kept when the consent is withdrawn.
    // The retry must then neither send it nor drop it from the keyring.
    all.service.next("POST").loseRequest();
    all.perform(all.mother, invite);
    const auto kept = all.app.keyring.entries;
    all.mother.store->configure(false, false);
    QCOMPARE(codeOf(all.mother.family->retry(invite.write.key)), "consent_required");
    QCOMPARE(all.app.keyring.entries, kept);
    QVERIFY(all.service.state.invites.empty());
    all.father.store->configure(false, false);
    QCOMPARE(all.perform(all.father, Operation::profile(all.home, all.memberOf(all.father), "", "father")),
             Json("consent_required"));
    // Leaving shares nothing, so it works without consent.
    QVERIFY(all.perform(all.father, Operation::leave(all.home)).is_object());
  }

  // A code is only given away while somebody can still join with it.
  void theCodeOfAnInvitation() {
    Relatives all;
    all.found();
    const auto invite = Operation::invite(all.home, "viewer");
    all.perform(all.mother, invite);
    const auto kept = *resultOf(all.mother.family->pending());
    const QString code = resultOf(all.mother.family->invitationCode(kept));
    const QString token = CloudInvitationCode::decode(all.mother.cloud->api->endpoint, code);
    QCOMPARE(kept.result->at("token"), Json(token));
    // The token alone lets somebody join, so it must not appear in the path or query of a request.
    for (const auto& request : all.service.requests)
      QVERIFY(!request.path.contains(token) && !request.query.toString().contains(token));
    all.clock.pass(24h);
    QCOMPARE(codeOf(all.mother.family->invitationCode(kept)), "invitation_inactive");
  }

  // A second window of the same account has sent it again, and has begun the next change, before the answer
  // to the first request arrives.
  void whatAnotherWindowHasBegunIsNotForgotten() {
    Relatives all;
    all.found();
    all.service.next("POST").loseRequest();
    all.perform(all.father, Operation::leave(all.home));
    // Takes the kept "leave" aside and empties the keyring, so that the father can begin another
    // change.
    const auto next = std::exchange(all.app.keyring.entries, {}).begin()->second;
    // While the request for the name is on its way, its entry is replaced by the "leave", as a
    // second window would do. The answer then belongs to a change that is no longer the kept one,
    // and must not be written over it.
    all.service.next("POST").during([&] { all.app.keyring.entries.begin()->second = next; });
    all.perform(all.father, Operation::profile(all.home, all.memberOf(all.father), "爸爸", "father"));
    const auto kept = resultOf(all.father.family->pending());
    QVERIFY(kept && kept->is("leave") && !kept->settled());
  }

  void whatCannotBeUnderstoodIsNotOverwritten() {
    Relatives all;
    all.found();
    all.service.next("POST").loseReply();
    all.perform(all.father, Operation::leave(all.home));
    QCOMPARE(all.app.keyring.entries.size(), 1u);
    QString& entry = all.app.keyring.entries.begin()->second;
    // Cuts the last character off the entry itself and remembers the result, to show afterwards
    // that nothing was written over it.
    const QString damaged = entry = entry.chopped(1);
    QCOMPARE(codeOf(all.father.family->pending()), "secure_storage_failed");
    QCOMPARE(all.perform(all.father, Operation::leave(all.home)), Json("secure_storage_failed"));
    QCOMPARE(entry, damaged);
    // Now the keyring refuses outright. That must be reported as a failure too, and not as if
    // nothing were pending.
    all.app.keyring.refuse = [](auto&) { return true; };
    QCOMPARE(codeOf(all.father.family->pending()), "secure_storage_failed");
  }

  // Killed before each step of the keyring, and before and after each request: in the end all is done, once.
  void killedBetweenEachTwoSteps_data() {
    QTest::addColumn<bool>("accepts");
    QTest::newRow("an invitation") << false;
    QTest::newRow("its acceptance") << true;
  }
  void killedBetweenEachTwoSteps() {
    QFETCH(bool, accepts);
    bool killed = true;
    // Each round dies one step later than the last. If a change takes five steps, rounds 0 to 4
    // kill it at each of them, and round 5 runs through undisturbed, is checked as well and ends
    // the loop.
    for (int moment = 0; killed; ++moment) {
      Relatives all;
      all.found();
      // The family starts without the grandmother, so that she has something to accept and a
      // second acceptance would show in the number of members.
      std::erase_if(all.service.state.families[all.home].members,
                    [&](const auto& member) { return member.accountId == all.grandmother.id(); });
      Relative& who = accepts ? all.grandmother : all.mother;
      auto next = [&] { return Operation::invite(all.home, "viewer"); };
      const auto offer = [&] {
        const QString token = all.perform(all.mother, next())["token"].get<QString>();
        return Operation::accept(token, resultOf(previewInvite(*who.cloud, token)));
      };
      // The mother's own invitation is finished here, before the hooks below are set, so its steps
      // are not counted among those of the acceptance.
      const Operation operation = accepts ? offer() : next();

      std::map<QString, QString> left;
      killed = false;
      int steps = 0;
      const auto step = [&] {
        if (steps++ != moment) return;
        killed = true;
        // The job runs on in this process after its "death". The keyring is therefore copied at
        // this moment and put back afterwards, so that nothing written later survives.
        left = all.app.keyring.entries;
        who.disk.kill();
      };
      all.app.keyring.before = [&](auto&) { step(); };
      all.service.next("GET /v1/me").during(step);
      all.service.next("POST").during(step);
      codeOf(who.family->perform(operation));
      // Taken off before coming back, or the recovery would be counted as further steps and could
      // be killed as well.
      all.app.keyring.before = [](auto&) {};
      if (killed) {
        all.app.keyring.entries = left;
        who.kill();
      }
      all.comeBack(who, operation);
      // One invitation in either case: repeating a change that the service had already carried out
      // must not make a second.
      QCOMPARE(all.service.state.invites.size(), 1u);
      QCOMPARE(all.members().size(), accepts ? 3 : 2);
    }
  }

  // All three change things as they like, on a bad line, and their programs are killed now and then.
  void aStorm_data() { addStorms(5); }
  void aStorm() {
    QFETCH(int, seed);
    Relatives all;
    all.found();
    all.service.storm(seed);
    // The same seed gives the same choices, so a row that fails can be run again.
    std::mt19937 random(seed);
    Relative* const people[] = {&all.mother, &all.father, &all.grandmother};
    QString token;  // the last one that somebody was given
    std::vector<Job<CloudFamilyAction>> running;
    for (int turn = 0; turn < numberFrom("SYNC_CHANGES", 150); ++turn) {
      Relative& who = *people[random() % 3];
      // The outer optional is empty when the keyring could not be read; this is treated like
      // nothing kept, and perform() has to cope with it.
      const auto kept = all.settle(who.family->pending()).value_or(std::nullopt);
      // The token is taken from the receipt before the dismissal below throws that away; later
      // turns use it to join.
      if (kept && kept->result && kept->is("invite")) token = kept->result->at("token").get<QString>();
      if (kept && kept->settled())
        codeOf(who.family->dismiss(kept->key()));
      else if (kept)
        running.push_back(who.family->retry(kept->key()));
      else if (const auto operation = anything(all, token, random))
        running.push_back(who.family->perform(*operation));
      // Its jobs may still be running in the list, which is part of what is tried here.
      if (random() % 10 == 0) who.kill();
    }
    // The jobs are brought to an end while the line is still bad; only then does the service calm
    // down for the final check.
    for (auto& job : running) all.settle(std::move(job));
    all.service.calm();

    for (Relative* who : people) {
      auto kept = *all.settle(who->family->pending());
      if (kept) kept = all.settle(who->family->retry(kept->key()));
      QVERIFY(!kept || kept->settled());
      // A receipt on the device must match an answer of the service under the same key; success is
      // never made up locally.
      if (kept && kept->result) QCOMPARE(all.service.state.answers.at(kept->key()).status, 200);
      for (const auto& family : resultOf(cloudFamilies(*who->cloud)))
        QVERIFY(resultOf(familyMembers(*who->cloud, family.id)).size() <= 3);
    }
  }

 private:
  static std::optional<Operation> anything(Relatives& all, const QString& token, std::mt19937& random) {
    const Relative& other = random() % 2 ? all.father : all.grandmother;
    const QString role = random() % 2 ? "viewer" : "caregiver";
    const auto& family = all.service.state.families[all.home];
    const auto found = std::ranges::find(family.members, other.id(), &CloudFamilyMember::accountId);
    // Five and six both fall to the default, so joining is tried in two of seven turns. None is
    // returned when the chosen member has left or no invitation has this token, and the caller
    // then lets the turn pass.
    switch (random() % 7) {
      case 0:
        return Operation::invite(all.home, role);
      case 1:
        return Operation::remove(all.home, other.id());
      case 2:
        return Operation::transfer(all.home, other.id());
      case 3:
        return Operation::leave(all.home);
      case 4:
        if (found != family.members.end()) return Operation::setRole(all.home, *found, role);
        return {};
      default:
        // The preview is put together from the service's state without a request, so it cannot be
        // lost on the bad line.
        for (const auto& [id, invite] : all.service.state.invites)
          if (invite.token == token)
            return Operation::accept(token,
                                     {id, all.home, family.name, "豆豆", invite.role, invite.careAccess});
        return {};
    }
  }
};

QTEST_MAIN(CloudFamilyServiceTest)
#include "cloud_family_service_test.moc"
