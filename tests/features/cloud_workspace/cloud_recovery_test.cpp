/*
 * Checks what becomes of a machine's entries and babies when the sync service is set back to a
 * backup: its own writing has to survive, with a question to the user only where one is needed. A
 * test copies service.state as the backup, lets phone, laptop and service go on, and hands the
 * copy to restore. The phone meets the older state in pass, whose outcome is compared, or in sync,
 * where it should simply catch up. Replies queued with service.next have to be set before the pass
 * they are meant for.
 */
#include "features/cloud_workspace/services/cloud_recovery_store.h"

#include <QtTest>

#include "cloud/synced_devices.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"

// What the entries of a machine become when the service has come back from a backup.
class CloudRecoveryTest : public QObject {
  Q_OBJECT

  // How the entry stands on the phone: "second v2, dirty, version_conflict".
  static QString stateOf(const SyncedDevice& device, const QString& id) {
    // The version is that of desired, not of what the service holds. "second v1, dirty,
    // cloud_history_changed" reads: the later text is still here, but now counts as an edit on top
    // of version 1. What does not apply is left out, so a bare "first v1" also proves that nothing
    // is unsent, asked or blocked.
    const auto entry = device.get(id);
    if (!entry) return "gone";
    QStringList state{QString("%1 v%2").arg(entry->desired.body).arg(entry->desired.version)};
    if (entry->desired.deletedAt) state += "in the trash";
    if (entry->dirty) state += "dirty";
    if (entry->conflict) state += *entry->conflict;
    if (entry->blocked) state += *entry->blocked;
    return state.join(", ");
  }

  // One that the phone has sent since the backup, and that the service lacks from then on.
  static QString loseEntry(SyncedDevices& all) {
    // Copied before the entry is written, so the restored service has never heard of it. The
    // second sync is where the phone finds that out. The laptop is not synced and does not know
    // the entry.
    const ServiceState backup = all.service.state;
    const QString id = all.phone.write("kept").desired.id;
    all.sync(all.phone);
    all.service.restore(backup);
    all.sync(all.phone);
    return id;
  }

  // The laptop's edits, which goes on from the backup.
  static void goOnFrom(SyncedDevices& all, const ServiceState& backup, const QString& id) {
    // Two edits raise the version by two: what the backup has at version 1 ends as "fifth v3".
    // That is beyond the 2 of a change the phone made and the service forgot, so a higher number
    // alone does not prove that the change is contained in it.
    all.service.restore(backup);
    for (const char* body : {"fourth", "fifth"}) all.service.changeEntry(id, {{"body", body}});
  }

  // On the phone, as the next change of the service says.
  static void loseAccess(SyncedDevices& all, const QString& id) {
    // Gives the feed a change to deliver, which the code below rewrites into the removal of id.
    // Without it the list of changes could be empty, and the loop would have nothing to rewrite.
    all.service.writeEntry("mei@example.com", "another");
    all.service.next("GET /v1/sync/status");
    for (int time = 0; time < 2; ++time)  // what comes is looked at before it is taken in
      all.service.next("GET /v1/sync").change([id](Json& reply) {
        for (Json& change : reply["changes"]) {
          change["entry_id"] = id;
          change["action"] = "remove";
          change.erase("entry");
        }
      });
    all.sync(all.phone);
  }

  static void takeBack(const SyncedDevice& device, const QString& id) {
    CloudSharingStore(*device.store).changeSharing(id, device.get(id)->localRevision, {});
  }

  // The author's answer to the question on the phone.
  static void choose(SyncedDevices& all, const QString& id, CloudConflictChoice choice) {
    // Copied first, so that both numbers come from one look at the entry: the version of the
    // service that the question is about, and the local revision. An entry without a remote side
    // cannot be answered here.
    const auto seen = *all.phone.get(id);
    all.phone.store->resolve(id, {.choice = choice, .remoteVersion = seen.remote->version},
                             seen.localRevision);
    all.sync(all.phone);
  }

  // With a family, as both machines know.
  static CloudJournal share(SyncedDevices& all, const CloudReplica& written) {
    // The entry has to be at the service before the family can be added to it. A new text becomes
    // version 1 by this sync and version 2 by the family, and the tests below count on from that
    // 2.
    all.sync(all.phone);
    const auto& [id, author, baby] =
        std::tie(written.desired.id, written.desired.authorId, written.desired.babyId);
    const QString family = newCloudID();
    all.service.state.families[family] = {baby, {author}};
    all.service.changeEntry(id, {{"family_id", family}});
    for (SyncedDevice* device : {&all.phone, &all.laptop}) all.sync(*device);
    return all.phone.get(id)->desired;
  }

 private slots:
  // The columns follow the order of time: before runs, the backup is copied, after runs and is
  // forgotten by the restore, and unsent runs while the phone has not yet noticed. All three get
  // the id that the test has chosen, under which the first write creates the entry.
  void nothingWrittenHereIsLost_data() {
    using Step = std::function<void(SyncedDevices&, const QString&)>;
    QTest::addColumn<Step>("before");  // the backup
    QTest::addColumn<Step>("after");   // it, and the service forgets this
    QTest::addColumn<Step>("unsent");
    QTest::addColumn<QString>("state");  // on the phone, before anything is sent again
    const Step nothing = [](auto&, auto&) {};
    const auto phone = [](const char* body) {
      return [body](SyncedDevices& all, const QString& id) {
        all.phone.write(body, id);
        all.sync(all.phone);
      };
    };
    const auto laptop = [](const char* body) {
      return [body](SyncedDevices& all, const QString& id) {
        all.service.changeEntry(id, {{"body", body}});
        all.sync(all.phone);
      };
    };
    const Step write = [](auto& all, auto& id) { all.phone.write("unsent", id); };
    const auto add = [](const char* name, Step before, Step after, Step unsent, const char* state) {
      QTest::newRow(name) << before << after << unsent << state;
    };
    add("unchanged", phone("first"), nothing, nothing, "first v1");
    add("unchanged, edited here", phone("first"), nothing, write, "unsent v1, dirty");
    add("changed since", phone("first"), phone("second"), nothing, "second v1, dirty, cloud_history_changed");
    add("changed elsewhere since", phone("first"), laptop("second"), write,
        "unsent v1, dirty, cloud_history_changed");
    // The phone had made "second" version 2 and "third" version 3. The service falls back to 1 and
    // gets the same "third" as version 2. Equal texts leave nothing to ask, so the phone takes
    // over the service's number although it is lower than its own.
    const Step alike = [](auto& all, auto& id) { all.service.changeEntry(id, {{"body", "third"}}); };
    const auto twice = [phone](SyncedDevices& all, const QString& id) {
      for (const char* body : {"second", "third"}) phone(body)(all, id);
    };
    add("changed since, and sent again", phone("first"), twice, alike, "third v2");
    const Step goOn = [](auto& all, auto& id) { goOnFrom(all, all.service.state, id); };
    add("changed since, and elsewhere beyond it", phone("first"), phone("second"), goOn,
        "second v3, dirty, cloud_history_changed");
    // The loss of access came before the restore and must not count as the end of the entry: the
    // service has only "first" again, and "second" is left on the phone alone.
    const Step revoke = [phone](SyncedDevices& all, const QString& id) {
      phone("second")(all, id);
      loseAccess(all, id);
    };
    add("changed since, and out of reach", phone("first"), revoke, nothing,
        "second v1, dirty, cloud_history_changed");
    // Both entries are in the backup, so the phone has nothing that the service has forgotten. The
    // later edits are therefore taken over without a question: version 1 and two edits give "fifth
    // v3".
    const Step more = [phone](SyncedDevices& all, const QString& id) {  // what is later is in the backup too
      for (const QString& one : {id, newCloudID()}) {
        phone("first")(all, one);
        all.clock.pass(std::chrono::seconds(1));
      }
      all.sync(all.phone);
    };
    add("changed elsewhere only", more, nothing, goOn, "fifth v3");
    // Version 1 shows that the service once had the entry, so its absence is a question. In the
    // next row version 0 was never sent, and the entry just waits for its turn.
    add("new since", nothing, phone("first"), nothing, "first v1, dirty, cloud_record_missing");
    add("only here", nothing, nothing, write, "unsent v0, dirty");
    const Step damage = [](auto& all, auto& id) {
      all.phone.store->database().run("UPDATE cloud_journal SET desired = '{' WHERE id = ?", id);
    };
    add("damaged here", phone("first"), nothing, damage, "first v1");
  }
  void nothingWrittenHereIsLost() {
    using Step = std::function<void(SyncedDevices&, const QString&)>;
    QFETCH(Step, before);
    QFETCH(Step, after);
    QFETCH(Step, unsent);
    SyncedDevices all;
    const QString id = newCloudID();
    before(all, id);
    const ServiceState backup = all.service.state;
    after(all, id);
    all.service.restore(backup);
    unsent(all, id);
    // Ends in the middle of the recovery. The program is killed there, so the rest has to go on
    // from what the database holds.
    QCOMPARE(all.pass(all.phone), "more");
    QVERIFY(all.phone.store->recovering());
    all.phone.kill();
    // A killed pass cannot return its lease, which runs out 90 seconds after it was last renewed.
    // Until then a new pass would find the store busy.
    all.clock.pass(std::chrono::seconds(90));
    // The first request for the babies is let through and the second refused, so the recovery
    // finishes but nothing is sent after it. The state compared below is thus the work of the
    // recovery alone.
    all.service.next("GET /v1/babies");
    all.service.next("GET /v1/babies").refuse(503, "server_error");  // the pass ends when it has recovered
    QCOMPARE(all.pass(all.phone), "server_error");
    QVERIFY(!all.phone.store->recovering());
    QTEST(stateOf(all.phone, id), "state");
    all.sync(all.phone);
  }

  // The pass in which the service came back has sent it something new: that is in no backup.
  void whatARestoredServiceHasTakenProvesNothing() {
    SyncedDevices all;
    const QString id = all.phone.write("first").desired.id;
    all.sync(all.phone);
    const ServiceState backup = all.service.state;
    all.phone.write("second", id);
    all.sync(all.phone);
    all.clock.pass(std::chrono::minutes(1));
    all.phone.write("another");
    // The service goes back when the pass has begun but has not yet sent "another". The restored
    // service takes it, and only then is the cursor refused; hence two entries. If "another", a
    // minute younger than "second", counted as a sign of how new the backup is, "second" would
    // seem to be contained in it and "fifth" would replace it unasked.
    all.service.next("GET /v1/babies").during([&] { goOnFrom(all, backup, id); });
    QCOMPARE(all.pass(all.phone), "cursor_reset_required");
    QCOMPARE(all.service.state.entries.size(), 2u);
    all.sync(all.phone);
    QCOMPARE(stateOf(all.phone, id), "second v3, dirty, cloud_history_changed");
  }

  // Nothing but the first pull is left of a new machine's first pass, and that has no cursor to be refused.
  void aServiceThatComesBackBeforeTheFirstPullForgetsNothing() {
    SyncedDevices all;
    SyncedDevice tablet(all.service);
    // What is written goes out before the pull, so such a pass sends the tablet's text and still
    // leaves it without a cursor.
    const auto passWithoutPull = [&] {
      all.service.next("GET /v1/sync/status");
      all.service.next("GET /v1/sync").refuse(503, "server_error");
      QCOMPARE(all.pass(tablet), "server_error");
    };
    passWithoutPull();
    const QString id = tablet.write("first").desired.id;
    passWithoutPull();
    const ServiceState backup = all.service.state;
    tablet.write("second", id);
    passWithoutPull();
    // No refused cursor will tell the tablet of the restore. It has sent "second" as version 2 and
    // must find out by itself that the service's version 3 grew from version 1 without it.
    all.service.next("GET /v1/babies").during([&] { goOnFrom(all, backup, id); });
    all.sync(tablet);
    QCOMPARE(stateOf(tablet, id), "second v3, dirty, cloud_history_changed");
  }

  // The service has not come back, only its cursor was refused.
  void whatWasOutOfReachIsNoQuestion() {
    SyncedDevices all;
    const QString id = all.phone.write("first").desired.id;
    all.sync(all.phone);
    loseAccess(all, id);
    // Put in the trash while it was out of reach. The service still has version 1, and the full
    // reading after the refused cursor brings it back; the trash gives way, with no question and
    // nothing left to send.
    all.phone.store->setDeleted(id, true, all.phone.get(id)->localRevision);
    all.service.next("GET /v1/sync/status");
    all.service.next("GET /v1/sync").refuse(409, "cursor_reset_required");
    all.sync(all.phone);
    QCOMPARE(stateOf(all.phone, id), "first v1");
  }

  // The phone sends it once more, in a pass that began before the service came back.
  void aMissingEntryThatComesBackIsMissingNoMore() {
    SyncedDevices all;
    const ServiceState backup = all.service.state;
    const QString id = all.phone.write("kept").desired.id;
    // The service has the entry, but the phone does not know that and keeps the write to repeat
    // it. So the laptop can receive an entry that its sender still counts as unsent.
    all.service.next("PUT /v1/journal/").loseReply();
    QCOMPARE(all.pass(all.phone), "network_unavailable");
    all.sync(all.laptop);

    // Holds the phone's pass while the service is set back and the laptop notes that the entry is
    // missing. Then the phone repeats its write, the service creates version 1 once more, and the
    // laptop's question is gone with its next sync.
    all.service.next("GET /v1/babies").delay(std::chrono::seconds(10));
    const SyncPass late(all.phone);
    while (all.service.requests.back().path != "/v1/babies") all.turn();
    all.service.restore(backup);
    all.sync(all.laptop);
    QCOMPARE(stateOf(all.laptop, id), "kept v1, dirty, cloud_record_missing");
    while (!late.outcome) all.turn();
    all.sync(all.laptop);
    QCOMPARE(stateOf(all.laptop, id), "kept v1");
  }

  // The copy goes on under an id of its own, and the old entry stays on the phone without a
  // question. The single entry at the service is found under the copy's id, so the old one was not
  // sent again.
  void aMissingEntryGoesOnAsACopy() {
    SyncedDevices all;
    const QString id = loseEntry(all);
    const auto copy =
        CloudRecoveryStore(*all.phone.store).copyMissingRecord(id, all.phone.get(id)->localRevision);
    QVERIFY(!all.phone.get(id)->isBlocked());  // nothing waits for the user any more
    all.sync(all.phone);
    QCOMPARE(all.service.state.entries.at(copy.desired.id).now().body, "kept");
    QCOMPARE(all.service.state.entries.size(), 1u);
  }

  // From a copied folder, which may join long after the service has come back.
  void whatAnotherMachineSendsAgainIsBack_data() {
    QTest::addColumn<QString>("sent");
    QTest::addColumn<QString>("result");
    QTest::newRow("the same") << "kept" << "kept v1";
    QTest::newRow("edited") << "edited" << "kept v1, dirty, version_conflict";
  }
  // The laptop has never seen the entry, so the service takes its text as a new version 1. The
  // phone also has a version 1, and the number decides nothing: the same text ends the question,
  // while another text turns it into a version_conflict and leaves "kept" in place.
  void whatAnotherMachineSendsAgainIsBack() {
    QFETCH(QString, sent);
    SyncedDevices all;
    const QString id = loseEntry(all);
    QCOMPARE(stateOf(all.phone, id), "kept v1, dirty, cloud_record_missing");
    all.laptop.write(sent, id);
    all.sync(all.laptop);
    all.sync(all.phone);
    QTEST(stateOf(all.phone, id), "result");
  }

  // Both machines know the baby and both try to create it again. The phone recovers in its first
  // pass and loses its request in the second, so the laptop comes first. The refusal that follows
  // must count as settled, and both must end with the same two babies, the one from the start and
  // this one.
  void aBabyThatTheBackupLacksIsCreatedAgain() {
    SyncedDevices all;
    const ServiceState backup = all.service.state;
    const auto baby = all.phone.babies().createBaby({.name = "Lanlan", .gender = "girl"}).baby;
    all.sync(all.phone);
    all.sync(all.laptop);
    all.service.restore(backup);
    all.service.next("POST /v1/babies").loseRequest();
    QCOMPARE(all.pass(all.phone), "more");
    QCOMPARE(all.pass(all.phone), "network_unavailable");
    all.sync(all.laptop);  // it is the first, and the phone's request is refused
    all.sync(all.phone);
    QCOMPARE(all.service.state.babies.at(baby.id), baby);
    QCOMPARE(all.phone.babies().babies().size(), 2u);
    QCOMPARE(all.phone.babies().babies(), all.laptop.babies().babies());
  }

  // Restoring the present state changes no data, but makes the phone recover. The baby now has
  // another owner, so the phone can neither keep it nor create it again; it drops it and keeps the
  // one from the start.
  void aBabyThatIsSomebodyElsesNowStopsNothing() {
    SyncedDevices all;
    const auto baby = all.phone.babies().createBaby({.name = "Lanlan", .gender = "girl"}).baby;
    all.sync(all.phone);
    all.service.state.babies.at(baby.id).ownerId = newCloudID();
    all.service.restore(all.service.state);
    all.sync(all.phone);
    QCOMPARE(all.phone.babies().babies().size(), 1u);
  }

  void anEditedProfileGoesOnFromTheOlderOne_data() {
    QTest::addColumn<bool>("keepLocal");
    QTest::newRow("local") << true;
    QTest::newRow("cloud") << false;
  }
  void anEditedProfileGoesOnFromTheOlderOne() {
    QFETCH(bool, keepLocal);
    SyncedDevices all;
    const ServiceState backup = all.service.state;
    // Read anew at each use, since edits, syncs and the answer replace the record.
    const auto current = [&] { return all.phone.babies().babies().at(0); };
    const auto edit = [&](const char* name) {
      all.phone.babies().editBaby(current().baby, {.name = name, .gender = "girl"});
    };
    edit("lost");
    all.sync(all.phone);
    edit("unsent");
    all.service.restore(backup);
    all.sync(all.phone);
    QCOMPARE(current().error, "version_conflict");
    all.phone.babies().resolveBabyEdit(current(), all.service.state.babies.begin()->second, keepLocal);
    all.sync(all.phone);
    QCOMPARE(current(), CloudBabyRecord{.baby = all.service.state.babies.begin()->second});
    QCOMPARE(current().baby.name, keepLocal ? "unsent" : "Mimi");
  }

  // The erasure is noted after the backup was copied, so it has to outlive the restore for the
  // phone to end at "gone". Neither the backup's copy nor the phone's may bring the entry back.
  void whatWasErasedMeanwhileGoes() {
    SyncedDevices all;
    const QString id = all.phone.write("erased").desired.id;
    all.sync(all.phone);
    const ServiceState backup = all.service.state;
    all.service.state.erasures[id] = {.authorId = all.phone.session.accountId, .version = 1, .revisions = 1};
    all.service.restore(backup);
    all.sync(all.phone);
    QCOMPARE(stateOf(all.phone, id), "gone");
  }

  // The text makes version 1 and the family version 2. kept becomes "second" as version 3 before
  // the backup, and the phone gets that with the sync for lost, so it holds two revisions. Nothing
  // of this was written here, so there is no question: the recovery leaves the one revision that
  // the service has now, and lost goes with its history.
  void whatOthersShareIsWhatTheyShareNow() {
    SyncedDevices all;
    const auto relative = all.service.signIn("an@example.com").accountId;
    const QString family = newCloudID();
    const auto share = [&](const char* body) {
      const auto entry = all.service.writeEntry("an@example.com", body);
      all.service.state.families[family] = {entry.babyId, {relative, all.phone.session.accountId}};
      all.service.changeEntry(entry.id, {{"family_id", family}});
      all.sync(all.phone);
      return entry.id;
    };
    const QString kept = share("first");
    all.service.changeEntry(kept, {{"body", "second"}});
    const ServiceState backup = all.service.state;
    const QString lost = share("third");
    const auto versions = [&](const QString& id) {
      return all.phone.store->database().read<int>("SELECT count(*) FROM cloud_journal_revision WHERE id = ?",
                                                   id);
    };
    QCOMPARE(versions(kept), 2);
    all.service.restore(backup);
    all.sync(all.phone);
    QCOMPARE(stateOf(all.phone, kept), "second v3");
    QCOMPARE(versions(kept), 1);
    QCOMPARE(stateOf(all.phone, lost), "gone");
    QCOMPARE(versions(lost), 0);
  }

  // A machine that has not heard of it goes on from the entry as the backup has it.
  void whatWasTakenBackIsSharedAgainOnlyByTheAuthor_data() {
    QTest::addColumn<bool>("restored");
    QTest::addColumn<bool>("late");     // right after this machine has asked whether there was one
    QTest::addColumn<bool>("updated");  // the program, in the middle of the recovery
    QTest::addColumn<QStringList>("edits");
    QTest::addColumn<QString>("state");
    QTest::addColumn<bool>("keepsHere");  // the author's answer
    const QStringList none, two{"second", "third"};
    const auto asked = [](int version) {
      return QString("first v%1, dirty, cloud_readers_changed").arg(version);
    };
    // The backup has the shared entry at version 2, and taking it back made 3. Two edits on top of
    // the backup give 3 and 4, hence asked(4). In the last row nothing is restored: the family
    // returns as version 4, the edits make 5 and 6, and the phone follows without asking, as this
    // came after the taking back.
    QTest::newRow("a backup") << true << false << false << none << asked(2) << true;
    QTest::newRow("a backup that went on") << true << false << false << two << asked(4) << true;
    QTest::newRow("one in the middle of a pass") << true << true << false << two << asked(4) << false;
    QTest::newRow("one before an update") << true << false << true << two << asked(4) << false;
    QTest::newRow("a new cursor") << false << false << false << two << QString("third v6") << false;
  }
  void whatWasTakenBackIsSharedAgainOnlyByTheAuthor() {
    QFETCH(bool, restored);
    QFETCH(bool, late);
    QFETCH(bool, updated);
    QFETCH(QStringList, edits);
    SyncedDevices all;
    const CloudJournal entry = share(all, all.phone.write("first"));

    const ServiceState backup = all.service.state;
    takeBack(all.phone, entry.id);
    all.sync(all.phone);
    // The laptop syncs before each text, so that it builds on what the service has by then, and
    // once more to send the last one. With late all this happens inside a request of the phone's
    // pass.
    const auto goOn = [&] {
      if (restored) all.service.restore(backup);
      if (!restored) all.service.changeEntry(entry.id, {{"family_id", *entry.familyId}});
      for (const QString& body : std::as_const(edits)) {
        all.sync(all.laptop);
        all.laptop.write(body, entry.id);
      }
      all.sync(all.laptop);
    };
    if (late)
      all.service.next("GET /v1/sync/status").during(goOn);
    else
      goOn();
    if (!restored) {
      all.service.next("GET /v1/sync/status");
      all.service.next("GET /v1/sync").refuse(409, "cursor_reset_required");
    }
    if (updated) {
      QCOMPARE(all.pass(all.phone), "more");
      // The table as a program without this column would leave it halfway through a recovery. The
      // rest of the recovery must still know that the entry was taken back.
      all.phone.store->database().execute("ALTER TABLE cloud_recovery DROP COLUMN restored");
      all.phone.kill();
    }
    all.sync(all.phone);
    QTEST(stateOf(all.phone, entry.id), "state");
    // The question waits, whatever is compared or written meanwhile.
    all.service.next("GET /v1/sync/status");
    all.service.next("GET /v1/sync").refuse(409, "cursor_reset_required");
    all.sync(all.phone);
    QTEST(stateOf(all.phone, entry.id), "state");
    const auto question = all.phone.get(entry.id)->conflict;
    all.laptop.write("later", entry.id);
    for (SyncedDevice* device : {&all.laptop, &all.phone}) all.sync(*device);
    QCOMPARE(all.phone.get(entry.id)->conflict, question);

    QFETCH(bool, keepsHere);
    // In the last row there is no question, and the family stays. Elsewhere local confirms the
    // taking back, and only remote lets the readers in again.
    if (question) choose(all, entry.id, keepsHere ? CloudConflictChoice::local : CloudConflictChoice::remote);
    QCOMPARE(all.service.state.entries.at(entry.id).now().familyId.has_value(), !keepsHere);
  }

  // On another machine, while this one has something else to say.
  void whatWasTakenBackStaysSoWhileAChoiceWaits_data() {
    QTest::addColumn<bool>("trashedThere");
    QTest::addColumn<bool>("trashedHere");
    QTest::newRow("taken back") << false << false;
    QTest::newRow("taken back, and in the trash here") << false << true;
    QTest::newRow("in the trash") << true << false;
  }
  void whatWasTakenBackStaysSoWhileAChoiceWaits() {
    QFETCH(bool, trashedThere);
    QFETCH(bool, trashedHere);
    SyncedDevices all;
    const CloudJournal entry = share(all, all.phone.write("first"));
    const ServiceState backup = all.service.state;
    if (trashedThere)
      all.laptop.store->setDeleted(entry.id, true, all.laptop.get(entry.id)->localRevision);
    else
      takeBack(all.laptop, entry.id);
    all.sync(all.laptop);
    if (trashedHere)
      all.phone.store->setDeleted(entry.id, true, all.phone.get(entry.id)->localRevision);
    else
      all.phone.write("second", entry.id);
    all.sync(all.phone);
    QVERIFY(all.phone.get(entry.id)->conflict);

    all.service.restore(backup);
    all.sync(all.phone);
    const auto seen = *all.phone.get(entry.id);
    // The other side of the question is the shared version 2 again, so nothing in it tells that
    // the sharing had ended. The phone has to remember that from before the restore, and neither
    // answer may bring the family back.
    QVERIFY(seen.conflict && seen.remote->familyId);
    choose(all, entry.id, trashedHere ? CloudConflictChoice::remote : CloudConflictChoice::local);
    QVERIFY(!all.service.state.entries.at(entry.id).now().familyId);
  }

  // Two machines went on from two backups, and the question about the first one waits.
  void whatWasTakenBackOnTheWayBeyondABackupStaysSo() {
    SyncedDevices all;
    const CloudJournal entry = share(all, all.phone.write("first"));
    const ServiceState backup = all.service.state;
    all.phone.write("second", entry.id);
    all.sync(all.phone);
    all.clock.pass(std::chrono::minutes(1));
    // From version 2 the edits lead to 3 and 4, and the end of the sharing is version 5. The phone
    // knows of it only through an open question. When the backup returns, that knowledge must
    // outlast the new remote side.
    goOnFrom(all, backup, entry.id);
    all.service.changeEntry(entry.id, {{"family_id", {}}});
    all.sync(all.phone);
    QCOMPARE(all.phone.get(entry.id)->conflict, "cloud_history_changed");
    all.service.restore(backup);
    all.sync(all.phone);
    const auto seen = *all.phone.get(entry.id);
    QVERIFY(seen.conflict && seen.remote->familyId);
    choose(all, entry.id, CloudConflictChoice::local);
    QVERIFY(!all.service.state.entries.at(entry.id).now().familyId);
  }

  // The page merges only the texts. What a backup lacks, nobody has removed.
  void aMergedTextHasTheNewestTitle() {
    // The phone has seen version 2 before the service falls back to 1. With no, one or two edits
    // the service then stands at 1, 2 or 3, so below, at and above that number, and "laugh" has to
    // survive in each case.
    for (const int edits : {0, 1, 2}) {  // on another machine, which goes on from the backup
      SyncedDevices all;
      const QString id = all.phone.write("first").desired.id;
      const auto merge = [&] {
        const auto seen = *all.phone.get(id);
        QVERIFY(seen.conflict);
        all.phone.store->resolve(id, {CloudConflictChoice::local, seen.remote->version, "both"},
                                 seen.localRevision);
        all.sync(all.phone);
      };
      const auto readAnew = [&] {  // after a long time offline
        all.service.next("GET /v1/sync/status");
        all.service.next("GET /v1/sync").refuse(409, "cursor_reset_required");
        all.sync(all.phone);
      };
      all.sync(all.phone);
      const ServiceState backup = all.service.state;
      all.clock.pass(std::chrono::minutes(1));
      all.service.changeEntry(id, {{"milestone", "laugh"}, {"body", "second"}});
      all.sync(all.phone);
      all.service.restore(backup);
      for (int i = 0; i < edits; ++i) all.service.changeEntry(id, {{"body", QString::number(i)}});
      all.sync(all.phone);
      if (edits < 2) readAnew();  // while the question waits
      merge();
      QCOMPARE(all.phone.get(id)->desired.milestone, "laugh");

      // From here on nothing is restored, and the milestone changes at the service only. The merge
      // must therefore take the service's, whether the change comes with the usual pages or, as in
      // the last round, with a full reading.
      all.service.changeEntry(id, {{"milestone", "first laugh"}});
      readAnew();
      all.phone.write("here", id);
      all.service.changeEntry(id, {{"milestone", "the first laugh"}, {"body", "there"}});
      all.sync(all.phone);
      merge();
      QCOMPARE(all.phone.get(id)->desired.milestone, "the first laugh");

      all.phone.write("here again", id);
      all.service.changeEntry(id, {{"milestone", "a loud laugh"}, {"body", "there again"}});
      readAnew();
      merge();
      QCOMPARE(all.phone.get(id)->desired.milestone, "a loud laugh");
    }
  }

  // The first backup was too old, and the second one is newer.
  void whatIsInTheTrashIsSharedAgainOnlyByTheAuthor() {
    // older is version 1 without a family, newer is version 2 with one, and the trash makes
    // version 3. After the second restore the family could read the entry again, so the question
    // still open from the first has to change its kind.
    SyncedDevices all;
    const auto written = all.phone.write("first");
    all.sync(all.phone);
    const ServiceState older = all.service.state;
    const CloudJournal entry = share(all, written);
    const ServiceState newer = all.service.state;
    all.phone.store->setDeleted(entry.id, true, all.phone.get(entry.id)->localRevision);
    all.sync(all.phone);
    for (const auto& [backup, question] :
         {std::pair(&older, "cloud_history_changed"), {&newer, "cloud_readers_changed"}}) {
      all.service.restore(*backup);
      all.sync(all.phone);
      QCOMPARE(all.phone.get(entry.id)->conflict, question);
    }
  }

  void anExpiredSnapshotIsReplaced() {
    SyncedDevices all;
    for (int i = 0; i < 150; ++i) all.service.writeEntry("mei@example.com", QString::number(i));
    all.sync(all.phone);
    all.service.restore(all.service.state);
    QCOMPARE(all.pass(all.phone), "more");
    // Stops the recovery while it reads the snapshot. Fifteen minutes later that snapshot has
    // expired, and the recovery has to go on with a new one.
    all.service.next("GET /v1/sync/snapshots/").loseReply();
    QCOMPARE(all.pass(all.phone), "network_unavailable");
    all.clock.pass(std::chrono::minutes(15));
    QCOMPARE(all.pass(all.phone), "more");
    const auto before = all.phone.store->entries();
    all.sync(all.phone);
    QCOMPARE(all.phone.store->entries().size(), 150);
    QCOMPARE(all.phone.store->entries(), before);  // the same objects: what did not change was not written
  }

  void aClockFarAheadRecovers() {
    SyncedDevices all;
    all.phone.write("first");
    all.sync(all.phone);
    all.service.restore(all.service.state);
    // To a clock far ahead a fresh snapshot looks expired like this. The phone must go on reading
    // and leave it to the service to refuse one.
    const auto longAgo = [](Json& reply) { reply["expires_at"] = "2025-03-01T00:00:00Z"; };
    all.service.next("POST /v1/sync/snapshots").change(longAgo);
    all.service.next("GET /v1/sync/snapshots/").change(longAgo);
    all.sync(all.phone);
    QVERIFY(!all.phone.store->status().recovering);
  }

  void snapshotsThatAlwaysExpireEndTheRun() {
    SyncedDevices all;
    all.phone.write("first");
    all.sync(all.phone);
    all.service.restore(all.service.state);
    // After three refusals the run must give up. If it asked a fourth time, it would get an answer
    // and the loop would end with another outcome. The last sync shows that a later run gets
    // through.
    for (int i = 0; i < 3; ++i) all.service.next("GET /v1/sync/snapshots/").refuse(410, "snapshot_expired");
    QString outcome = "more";
    while (outcome == "more") outcome = all.pass(all.phone);
    QCOMPARE(outcome, "snapshot_expired");
    all.sync(all.phone);
  }
};

QTEST_MAIN(CloudRecoveryTest)
#include "cloud_recovery_test.moc"
