/*
 * Takes drafts of journal entries from opening through saving, photos and sharing to publication,
 * on a simulated phone that syncs with a laptop through a simulated service. The three stores
 * under test share the phone's one database, so what one of them writes the next one reads.
 * Saving, arranging photos and changing the audience hand back a new CloudDraft, and the next call
 * has to be given that one: an older copy is refused with "local_version_conflict". Failures are
 * compared by their code, and an empty code means that the call went through.
 */
#include <QtTest>

#include "cloud/synced_devices.h"
#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

// Photos have letters here: "a b" for two ids.
static QString idOf(const QString& letter) {
  // Each x becomes the letter, so "a" gives aaaaaaaa-aaaa-4aaa-8aaa-aaaaaaaaaaaa. The 4 and the 8
  // stay, as in a random UUID, and ids sort the way their letters do.
  return QString("xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx").replace('x', letter);
}
// Empty parts are skipped, so "" gives an empty list and not a list with one id that has no
// letters.
static QStringList idsOf(const QString& letters) {
  QStringList ids;
  for (const auto& letter : letters.split(' ', Qt::SkipEmptyParts)) ids += idOf(letter);
  return ids;
}
// Undoes idsOf, because such an id starts with its own letter. An id from newCloudID would show
// just its first digit.
static QString lettersOf(const QStringList& ids) {
  QStringList letters;
  for (const auto& id : ids) letters += id.left(1);
  return letters.join(' ');
}

// The members are initialised in the order they stand in: store has to come before the three that
// are built on it, and baby before family.
struct Drafts : SyncedDevices {
  // A pointer of its own to the store the phone starts with. After phone.kill() the test reads
  // through phone.store instead, to see what the phone finds then.
  std::shared_ptr<CloudSyncStore> store = phone.store;
  CloudDraftStore drafts{*store};
  CloudSharingStore sharing{*store};
  CloudPublicationStore publications{*store};
  const QString baby = phone.babies().babies().at(0).baby.id;
  // Allows writing as it stands. Tests that need a refusal copy it and change the role, the baby
  // or the id.
  const CloudFamily family{.id = idOf("f"), .name = "F", .babyId = baby, .role = "caregiver"};

  // The clock moves first, so that drafts begun one after another differ in time. Several tests
  // rely on drafts().at(0) being the latest one.
  CloudDraft begin(const QString& body = "a") {
    clock.pass(1s);
    return write(drafts.openDraft(baby), body);
  }
  // Goes through edit() with Source::Draft because a draft may have an empty body, which
  // Source::Local refuses. The draft passed in is out of date afterwards.
  CloudDraft write(const CloudDraft& draft, const QString& body) {
    return drafts.saveDraft(draft, draft.journal.edit({{"body", body}}, CloudJournal::Source::Draft));
  }
  // Puts the row into the table directly, so that a test can start in whatever phase it needs
  // without sending a file. The clock moves on before each row, which gives later uploads a later
  // created_at.
  void upload(const CloudDraft& draft, const QString& letter, const QString& phase = "ready") {
    clock.pass(1s);
    store->database().insert("cloud_media_task", {{"installation", "here"},
                                                  {"scope", store->scope.scope},
                                                  {"id", idOf(letter)},
                                                  {"baby_id", baby},
                                                  {"entry_id", draft.journal.id},
                                                  {"kind", "baby"},
                                                  {"mime_type", "image/png"},
                                                  {"preparation", "photo"},
                                                  {"input", "{}"},
                                                  {"create_key", ""},
                                                  {"complete_key", ""},
                                                  {"process_key", ""},
                                                  {"cancel_key", ""},
                                                  {"phase", phase},
                                                  {"created_at", CloudSyncStore::now()}});
  }
  // Changes the row behind the stores' backs, as an upload that goes on or another window would.
  // The draft's own version stays as it was, so the caller's copy remains usable.
  void setPhase(const QString& letter, const QString& phase) {
    store->database().run("UPDATE cloud_media_task SET phase = ? WHERE id = ?", phase, idOf(letter));
  }
  // Positions follow the order of the letters: "b a" puts b at 0 and a at 1. No upload row is
  // needed for an id, and that is how tests get photos that still wait to be prepared.
  void import(const CloudDraft& draft, const QString& letters) {
    int position = 0;
    for (const auto& id : idsOf(letters))
      store->database().insert("cloud_import_media", {{"scope", store->scope.scope},
                                                      {"target_id", draft.journal.id},
                                                      {"position", position++},
                                                      {"task_id", id},
                                                      {"snapshot", R"({"kind":"video"})"},
                                                      {"backup_path", ""}});
  }
  // The text goes into the statement as it is, so it can be a table name with a WHERE clause
  // behind it. The callers pass literals.
  int count(const char* rows) {
    return store->database().read<int>(std::string("SELECT count(*) FROM ") + rows);
  }
  QString finish() { return codeOf(finishQueuedPublications(*phone.cloud, store)); }
};

class CloudDraftTest : public QObject {
  Q_OBJECT

 private slots:
  // At an offset of 480 minutes, 07:59 on 2 March is 23:59 UTC on 1 March. A date taken in UTC
  // would come out as 2025-03-01, so the expected date shows that local time counts.
  void aDraftIsKeptUntilItIsPublished() {
    Drafts all;
    auto& drafts = all.drafts;
    all.begin("older");
    all.clock.jumpTo("2025-03-02T07:59");  // not yet tomorrow in London
    const CloudDraft opened = drafts.openDraft(all.baby);
    QCOMPARE(opened.baseRevision, 0);
    QCOMPARE(opened.draftVersion, 1);
    QCOMPARE(opened.journal.eventDate, "2025-03-02");
    QCOMPARE(opened.journal.timezoneOffsetMinutes, 480);
    QCOMPARE(*all.store->drafts().at(0), opened);

    const CloudDraft written = all.write(opened, "written");
    // opened still carries version 1 while the store holds version 2. The refused save must leave
    // no trace, which the comparison with written checks two lines on.
    QCOMPARE(codeOf([&] { all.write(opened, "late"); }), "local_version_conflict");
    // Opening by the id of an existing draft returns that draft and starts no second one. No baby
    // has to be named for it.
    QCOMPARE(drafts.openDraft({}, {.entryId = opened.journal.id}), written);
    QCOMPARE(*all.store->drafts().at(0), written);
    all.write(written, "");

    all.phone.kill();
    // The two are "older" and this one. Version 3 comes from opening (1), "written" (2) and the
    // empty body (3); the refused save did not count.
    QCOMPARE(all.phone.store->drafts().size(), 2);
    QCOMPARE(all.phone.store->drafts().at(0)->draftVersion, 3);
  }

  // Without a family the baby has to be one of the phone's own. With a family the baby has to be
  // that family's and the role has to allow writing: a viewer is refused even for a baby that is
  // on this phone.
  void onlyWhatTheUserMayEditIsOpened() {
    Drafts all;
    const auto codeFor = [&](const QString& baby, const CloudDraftStore::Opening& opening) {
      return codeOf([&] { all.drafts.openDraft(baby, opening); });
    };
    QCOMPARE(codeFor(idOf("b"), {}), "read_only");
    QCOMPARE(codeFor(idOf("b"), {.family = all.family}), "read_only");
    QCOMPARE(codeFor(all.baby, {.family = all.family}), "");
    CloudFamily viewed = all.family;
    viewed.role = "viewer";
    QCOMPARE(codeFor(all.baby, {.family = viewed}), "read_only");

    // One entry is led through its states, and each has its own code: an unknown id is
    // "not_found", a deleted entry "read_only", a purged one "record_erased".
    const QString id = all.phone.write("a").desired.id;
    QCOMPARE(codeFor({}, {.entryId = idOf("e")}), "not_found");
    all.store->setDeleted(id, true, 1);
    QCOMPARE(codeFor({}, {.entryId = id}), "read_only");
    CloudErasureStore(*all.store).purge(id);
    QCOMPARE(codeFor({}, {.entryId = id}), "record_erased");
  }

  // Readers, family, baby and id are refused with "invalid_request", which differs from the
  // "invalid_response" that a malformed journal gets further down. Changing the audience is left
  // to the sharing store.
  void savingChangesTheTextAlone() {
    Drafts all;
    CloudDraft draft = all.drafts.openDraft(all.baby, {.family = all.family});
    const auto codeWith = [&](const Json& changes) {
      return codeOf([&] {
        draft = all.drafts.saveDraft(draft, draft.journal.edit(changes, CloudJournal::Source::Draft));
      });
    };
    QCOMPARE(codeWith({{"reader_ids", {idOf("b")}}}), "invalid_request");
    QCOMPARE(codeWith({{"family_id", nullptr}}), "invalid_request");
    QCOMPARE(codeWith({{"baby_id", idOf("b")}}), "invalid_request");
    QCOMPARE(codeWith({{"id", idOf("b")}}), "invalid_request");
    // The balloon takes two UTF-16 units, so the QString has a size of 120 while the limit of 60
    // counts code points.
    QCOMPARE(codeWith({{"milestone", QString("🎈").repeated(60)}}), "");  // as many code points

    // Sets the field directly and so gets round the checks in edit(). saveDraft has to find the
    // 61st code point itself.
    CloudJournal tooLong = draft.journal;
    tooLong.milestone += "!";
    QCOMPARE(codeOf([&] { all.drafts.saveDraft(draft, tooLong); }), "invalid_response");

    // Once a draft says that a model helped to write it, a later save cannot drop that. draft is
    // replaced by the saved version first, so the refusal is about the mark and not about a stale
    // version.
    CloudJournal helped = draft.journal;
    helped.aiWriting = {
        .taskId = idOf("a"), .provider = "qwen", .model = "m", .outputHash = QString(64, 'a')};
    draft = all.drafts.saveDraft(draft, helped);
    helped.aiWriting.reset();
    QCOMPARE(codeOf([&] { all.drafts.saveDraft(draft, helped); }), "ai_attribution_required");
    QCOMPARE(all.store->drafts().at(0)->journal, draft.journal);
  }

  // A draft cannot go while an upload for it is still at work. Once that is cancelled the draft
  // can be discarded, and its import rows go with it.
  void aDraftIsDiscardedAfterWhatWorksForIt() {
    Drafts all;
    const CloudDraft old = all.drafts.openDraft(all.baby);
    const CloudDraft draft = all.write(old, "a");
    const auto discard = [&](const CloudDraft& draft) {
      return codeOf([&] { all.drafts.discardDraft(draft); });
    };
    all.upload(draft, "a", "staging");
    all.import(draft, "a");
    QCOMPARE(discard(draft), "media_cleanup_required");
    all.setPhase("a", "cancelled");
    // Tried after the upload was cancelled, so that the old version is the one reason left for a
    // refusal.
    QCOMPARE(discard(old), "local_version_conflict");
    QCOMPARE(discard(draft), "");
    QVERIFY(all.store->drafts().isEmpty());
    QCOMPARE(all.count("cloud_import_media"), 0);

    // A new draft is opened on the same entry after the first was discarded. A late save from the
    // discarded copy must not end up in the new draft, although both belong to the same entry id.
    const CloudDraftStore::Opening entry{.entryId = all.phone.write("a").desired.id};
    const CloudDraft discarded = all.drafts.openDraft({}, entry);
    all.drafts.discardDraft(discarded);
    all.clock.pass(1s);
    all.drafts.openDraft({}, entry);
    QCOMPARE(codeOf([&] { all.write(discarded, "late"); }), "local_version_conflict");
  }

  // keepBeside saves words that can no longer go into their own draft as a new draft with an id of
  // its own. The photos are left out, and the draft they came from stays, which makes two.
  void wordsAreKeptBesideADraftThatHasMovedOn() {
    Drafts all;
    CloudFamily relatives = all.family;
    relatives.babyId = idOf("c");  // somebody else's
    CloudDraft draft = all.drafts.openDraft(relatives.babyId, {.family = relatives});
    all.upload(draft, "a");
    all.upload(draft, "b");
    draft = all.sharing.editDraftMedia(draft, idsOf("a b"));
    all.setPhase("b", "cancelled");  // in another window
    CloudJournal words = draft.journal;
    words.body = "mine";
    all.clock.pass(1s);
    all.drafts.keepBeside(words);
    const auto kept = all.store->drafts().at(0)->journal;
    // The family has to be kept here: the baby is not on this phone, and without a family such a
    // draft would be "read_only".
    QVERIFY(kept.id != words.id && kept.body == "mine" && kept.familyId == relatives.id);
    QCOMPARE(kept.mediaIds, QStringList());
    QCOMPARE(all.store->drafts().size(), 2);

    // Each round shares an entry through the service, opens a draft while it is shared, and then
    // takes it back. The words still name the family that the entry has lost, and the kept draft
    // must not name it, whether or not the phone has an unsent edit of its own.
    for (const bool edited : {false, true}) {
      const QString id = all.phone.write("a").desired.id;
      all.sync(all.phone);
      for (const Json& family : {Json(all.family.id), Json()}) {  // shared, and taken back elsewhere
        all.service.changeEntry(id, {{"family_id", family}});
        all.sync(all.phone);
        // The second pass must not open the draft again, or words would lose the family it is
        // meant to keep.
        if (family.is_null()) continue;
        words = all.drafts.openDraft({}, {.entryId = id}).journal;
        if (edited) all.phone.write("b", id);  // in another window: which one stays is still to be chosen
      }
      QCOMPARE(words.familyId, all.family.id);
      all.clock.pass(1s);
      all.drafts.keepBeside(words);
      QVERIFY(!all.store->drafts().at(0)->journal.familyId);
    }
  }

  // Uploads: "c", "c>b" in place of b, "?" still being prepared, "-" removed, "=" with its phase.
  void uploadsTakeTheirPlaces_data() {
    QTest::addColumn<QString>("stored");
    QTest::addColumn<QString>("uploads");
    QTest::addColumn<QString>("shown");
    // In "d>b" on "a b", d stands where b stood, giving "a d"; while d is unprepared, b stays. In
    // "-c>b d>c" the removed c still links d to the place of b. A linked upload is not added
    // again: with "a" stored, "c=linked d" gives "a d". The last row is a circle, which must not
    // loop for ever.
    const std::array<const char*, 3> rows[] = {
        {"a b", "c d", "a b c d"},   {"a b", "-c", "a b"},
        {"a b", "d>b", "a d"},       {"a b", "?d>b", "a b"},
        {"a b", "-c>b d>c", "a d"},  {"a b", "d>c -c>b", "a d"},  // the clock was set back between them
        {"a b", "-c>b -d>c", "a b"}, {"c a", "-c d>c", "d a"},
        {"a c", "c=linked", "a c"},  {"a", "c=linked d", "a d"},
        {"a c", "c=cancelled", "a"}, {"a", "c>d d>c", "a c"},  // nonsense ends, too
    };
    // The columns are declared as QString. Qt's operator for const char* stores the text as a
    // QString, which is the type that QFETCH asks for.
    for (const auto& [stored, uploads, shown] : rows)
      QTest::addRow("%s, %s", stored, uploads) << stored << uploads << shown;
  }
  void uploadsTakeTheirPlaces() {
    QFETCH(QString, stored);
    QFETCH(QString, uploads);
    std::vector<CloudDraftUpload> all;
    // The groups are the mark, the letter, the letter it replaces and the phase. "-c>b" gives "-",
    // "c", "b" and nothing; "c=linked" gives nothing, "c", nothing and "linked".
    static const QRegularExpression form("([-?]?)(\\w)>?(\\w?)=?(\\w*)");
    for (const auto& text : uploads.split(' ')) {
      const auto parts = form.match(text);
      all.push_back({.id = parts.captured(2),
                     .phase = parts.captured(4).isEmpty() ? "uploading" : parts.captured(4),
                     .cancelRequested = parts.captured(1) == "-",
                     .prepared = parts.captured(1) != "?"});
      // Set only when a letter was given, so that an upload which replaces nothing has no value
      // here instead of an empty id.
      if (const auto replaced = parts.captured(3); !replaced.isEmpty()) all.back().replacesId = replaced;
    }
    QFETCH(QString, shown);
    QCOMPARE(mediaWithUploads(stored.split(' '), all).join(' '), shown);
  }

  // An order is accepted only if it names exactly the photos that are shown, less the one being
  // removed. This keeps a window with an old list from dropping or doubling photos.
  void photosAreArrangedAndRemoved() {
    Drafts all;
    CloudDraft draft = all.begin();
    for (const char* letter : {"a", "b", "c"}) all.upload(draft, letter, "uploading");
    const auto edit = [&](const QString& order, const std::optional<QString>& removed = {}) {
      const auto id = removed ? std::optional(idOf(*removed)) : std::nullopt;
      // draft is assigned only if the call succeeds. After a refusal it still holds the last good
      // version, so the next edit is not refused for being stale.
      return codeOf([&] { draft = all.sharing.editDraftMedia(draft, idsOf(order), id); });
    };
    const auto shown = [&] { return lettersOf(all.sharing.draftMediaOrder(draft)); };
    QCOMPARE(shown(), "a b c");
    QCOMPARE(edit("c a b"), "");
    QCOMPARE(shown(), "c a b");
    // In turn: one missing, a in place of b, b twice, and a d that nobody uploaded.
    for (const char* wrong : {"c a", "c a a", "c a b b", "c a b d"})
      QCOMPARE(edit(wrong), "local_version_conflict");
    QCOMPARE(edit("c a b", "d"), "local_version_conflict");

    // b is now both an upload and an import row. Removing it has to mark the one for cancelling
    // and delete the other, or it would come back through whichever is left.
    all.import(draft, "b");
    QCOMPARE(edit("c a", "b"), "");
    QCOMPARE(shown(), "c a");
    QCOMPARE(all.count("cloud_media_task WHERE cancel_requested AND generation = 1"), 1);
    QCOMPARE(all.count("cloud_import_media"), 0);
    QCOMPARE(edit("c a", "b"), "");  // once more: it is still on its way out

    all.import(draft, "v");  // nobody can make it ready, but it can be left out
    QCOMPARE(all.sharing.waitingMedia(draft.journal.id).at(0).id, idOf("v"));
    QCOMPARE(edit("c a", "v"), "");
    QCOMPARE(all.count("cloud_import_media"), 0);
  }

  // Lines such as ![](media:1) name a photo by number, not by id. They stay while a photo is left,
  // even one that still waits to be prepared, and go with the last. The text in the brackets
  // survives: "![a duck](media:2)" leaves "a duck".
  void theLinesOfPhotosGoWithTheLastOne() {
    Drafts all;
    CloudDraft draft =
        all.begin("at the pond\n\n![](media:1)\n\n![a duck](media:2)\n\nand home\n\n![](media:1)");
    for (const char* letter : {"a", "b"}) all.upload(draft, letter);
    all.import(draft, "c");  // still to be prepared
    const QString body = draft.journal.body;
    for (const auto& [left, removed] : {std::pair("b", "a"), {"", "b"}, {"", "c"}}) {
      // Runs before each removal, and so proves that taking away a and then b left the text alone.
      // The change comes with c, the third.
      QCOMPARE(draft.journal.body, body);
      draft = all.sharing.editDraftMedia(draft, idsOf(left), idOf(removed));
    }
    QCOMPARE(draft.journal.body, "at the pond\n\na duck\n\nand home");
  }

  // Readers come back sorted, "b a" as "a b". Making the draft private clears them even though "a"
  // was passed along.
  void anAudienceIsChosenForADraft() {
    Drafts all;
    CloudDraft draft = all.begin();
    const auto share = [&](const std::optional<CloudFamily>& family, const QString& readers = "") {
      return codeOf([&] { draft = all.sharing.changeDraftSharing(draft, family, idsOf(readers)); });
    };
    CloudFamily other = all.family;
    QCOMPARE(share(all.family, "b a"), "");
    QCOMPARE(lettersOf(draft.journal.readerIds), "a b");
    // Another family is refused while the draft belongs to the first. Once the draft is private,
    // the refusal is tried again with a role that may not write.
    other.id = idOf("e");
    QCOMPARE(share(other), "read_only");
    QCOMPARE(share({}, "a"), "");
    QVERIFY(!draft.journal.familyId && draft.journal.readerIds.isEmpty());
    other.role = "viewer";
    QCOMPARE(share(other), "read_only");

    // An entry of kind "mother" cannot belong to a family, a rule that reading a journal enforces
    // as well.
    draft = all.drafts.saveDraft(draft, draft.journal.edit({{"kind", "mother"}}));
    QCOMPARE(share(all.family), "read_only");
  }

  // The service has to know the family and its members before the shared entry is synced. The
  // lambda reads localRevision anew each time, so that its refusals are not about an old revision.
  void anEntryIsSharedAndTakenBack() {
    Drafts all;
    const QString id = all.phone.write("a").desired.id;
    all.service.state.families[all.family.id] = {all.baby, {all.phone.session.accountId, idOf("b")}};
    const auto share = [&](const std::optional<CloudFamily>& family, const QString& readers = "") {
      return codeOf(
          [&] { all.sharing.changeSharing(id, all.phone.get(id)->localRevision, family, idsOf(readers)); });
    };
    QCOMPARE(share(all.family, "b"), "");
    all.sync(all.phone);
    QCOMPARE(lettersOf(all.service.state.entries.at(id).versions.back().readerIds), "b");
    // Sharing and syncing have moved the entry past revision 1, so a change based on it is
    // refused.
    QCOMPARE(codeOf([&] { all.sharing.changeSharing(id, 1, {}); }), "local_version_conflict");
    QCOMPARE(all.drafts.openDraft({}, {.entryId = id}).journal.familyId, all.family.id);

    // The family does not let the user write any more, or a gateway turns the edit away.
    for (const auto& [code, blocked] :
         {std::pair("server_error", "server_error"), {"forbidden", "access_revoked"}}) {
      QCOMPARE(share(all.family, "b"), "");
      all.sync(all.phone);
      all.phone.write(code, id);
      all.service.next("PUT /v1/journal").refuse(403, code);
      all.sync(all.phone);
      QCOMPARE(all.phone.get(id)->blocked, blocked);
      QCOMPARE(share(all.family), "read_only");
      QCOMPARE(share({}), "");
      all.sync(all.phone);
      QVERIFY(!all.service.state.entries.at(id).versions.back().familyId);
    }
    // The draft was opened while the entry was shared and has not been saved since. It has lost
    // the family along with its entry.
    QVERIFY(!all.store->drafts().at(0)->journal.familyId);
  }

  // An edit may be published over a newer revision as long as that says the same as the one it
  // began from. If the words differ, it is refused and the draft is kept.
  void anEditIsPublishedAndSent() {
    Drafts all;
    const QString id = all.phone.write("first").desired.id;
    const CloudDraft begun = all.drafts.openDraft({}, {.entryId = id});
    all.sync(all.phone);  // a later revision that says the same
    const auto published = all.publications.publishDraft(all.write(begun, "second"));
    QCOMPARE(published.desired.id, id);
    QVERIFY(all.store->drafts().isEmpty());
    all.sync(all.phone);
    all.sync(all.laptop);
    QCOMPARE(all.laptop.get(id)->desired.body, "second");

    // The draft is changed and then changed back, so it holds nothing of its own. When the
    // laptop's "better" arrives, opening shows that instead of the old "second".
    all.write(all.write(all.drafts.openDraft({}, {.entryId = id}), "no"), "second");  // as it was
    all.laptop.write("better", id);
    all.sync(all.laptop);
    all.sync(all.phone);
    const CloudDraft opened = all.drafts.openDraft({}, {.entryId = id});
    QCOMPARE(opened.journal.body, "better");
    const CloudDraft late = all.write(opened, "late");
    all.laptop.write("third", id);
    all.sync(all.laptop);
    all.sync(all.phone);
    QCOMPARE(codeOf([&] { all.publications.publishDraft(late); }), "local_version_conflict");
    QCOMPARE(all.store->drafts().size(), 1);
    // The photo belongs to the draft under the old entry's id. Publishing with true makes a
    // separate entry with a new id and version 0, and the upload row has to move to that id, or
    // the copy would lose its photo.
    all.upload(late, "a");
    const auto copy = all.publications.publishDraft(late, true).desired;
    QVERIFY(copy.id != id && copy.version == 0 && copy.body == "late");
    QCOMPARE(all.phone.get(id)->desired.body, "third");
    QCOMPARE(all.store->database().read<QString>(
                 "SELECT entry_id FROM cloud_media_task WHERE phase = 'linked' AND generation = 1"),
             copy.id);
  }

  // Taking an entry back narrows its readers, so an edit begun before may still be published, now
  // without the family. Both drafts are read from the store just before publishing, so the refusal
  // at the end is not about an old draft version.
  void anEditGoesOnAfterItsEntryWasTakenBack() {
    Drafts all;
    const QString id = all.phone.write("first").desired.id;
    const auto share = [&](const std::optional<CloudFamily>& family) {
      all.sharing.changeSharing(id, all.phone.get(id)->localRevision, family);
    };
    share(all.family);
    all.write(all.drafts.openDraft({}, {.entryId = id}), "second");
    share({});
    const auto published = all.publications.publishDraft(*all.store->drafts().at(0)).desired;
    QCOMPARE(published.id, id);
    QCOMPARE(published.body, "second");
    QVERIFY(!published.familyId);

    all.write(all.drafts.openDraft({}, {.entryId = id}), "third");
    share(all.family);  // this edit would take it back
    QCOMPARE(codeOf([&] { all.publications.publishDraft(*all.store->drafts().at(0)); }),
             "local_version_conflict");
  }

  // The author takes it back on the laptop, and then wants to share it with this edit.
  void anEditFollowsTheReadersOfItsEntry() {
    // The laptop syncs first to send the change and the phone after it to fetch it. The draft
    // still names the family then, and publishing it would share the entry again without anybody
    // having asked for that.
    Drafts all;
    all.service.state.families[all.family.id] = {all.baby, {all.phone.session.accountId}};
    const QString id = all.phone.write("first").desired.id;
    all.sharing.changeSharing(id, all.phone.get(id)->localRevision, all.family);
    for (auto* device : {&all.phone, &all.laptop}) all.sync(*device);
    const auto begun = all.write(all.drafts.openDraft({}, {.entryId = id}), "second");
    CloudSharingStore(*all.laptop.store).changeSharing(id, all.laptop.get(id)->localRevision, {});
    for (auto* device : {&all.laptop, &all.phone}) all.sync(*device);
    QCOMPARE(codeOf([&] { all.publications.publishDraft(begun); }), "local_version_conflict");

    // Two steps in this order: the draft's audience is limited first, then the draft is moved onto
    // the entry as it stands now. The result can be empty, so it is checked before use. Sharing
    // afterwards is a choice of its own and goes through under the same id.
    const auto edit = all.publications.followEntry(all.sharing.limitDraftSharing(begun));
    QVERIFY(edit && !edit->journal.familyId);
    const auto shared = all.publications.publishDraft(all.sharing.changeDraftSharing(*edit, all.family));
    QCOMPARE(shared.desired.id, id);
    QCOMPARE(shared.desired.familyId, all.family.id);
  }

  // The draft is private and its entry is not. Following the entry gives the "baby" draft the
  // family, while the "mother" draft stays without one because that kind cannot have any. Both are
  // published into the same entry.
  void anEditStaysInAnEntryThatWasSharedMeanwhile() {
    for (const QString kind : {"baby", "mother"}) {  // hers is read by nobody else
      Drafts all;
      const QString id = all.phone.write("first").desired.id;
      auto begun = all.write(all.drafts.openDraft({}, {.entryId = id}), "second");
      begun = all.drafts.saveDraft(begun, begun.journal.edit({{"kind", kind}}));
      all.sharing.changeSharing(id, all.phone.get(id)->localRevision, all.family);
      QCOMPARE(codeOf([&] { all.publications.publishDraft(begun); }), "local_version_conflict");
      const auto edit = all.publications.followEntry(all.sharing.limitDraftSharing(begun));
      QVERIFY(edit && edit->journal.familyId.has_value() == (kind == "baby"));  // for the author to see
      const auto published = all.publications.publishDraft(*edit).desired;
      QCOMPARE(published.id, id);
      QCOMPARE(published.body, "second");
    }
  }

  // A body of white space counts as empty. The refusal leaves the draft as it was, so the same
  // copy can be published once a photo is there, and the photo comes from the upload row without
  // an edit of the draft.
  void nothingEmptyIsPublished() {
    Drafts all;
    CloudDraft draft = all.begin(" \n");
    QCOMPARE(codeOf([&] { all.publications.publishDraft(draft); }), "journal_empty");
    all.upload(draft, "a");
    QCOMPARE(lettersOf(all.publications.publishDraft(draft).desired.mediaIds), "a");
  }

  // Of three queued drafts one waits for its photo, one is written again and one is merely opened
  // again. The last two are no longer published by themselves, since somebody is at work on them.
  void aDraftWaitsForItsPhotos() {
    Drafts all;
    const CloudDraft draft = all.begin("waits"), edited = all.begin("edited"), opened = all.begin("opened");
    all.upload(draft, "a", "uploading");
    QCOMPARE(codeOf([&] { all.publications.publishDraft(draft); }), "media_upload_pending");
    for (const auto& each : {draft, edited, opened}) all.publications.queueDraftPublication(each);
    all.write(edited, "again");
    all.drafts.openDraft({}, {.entryId = opened.journal.id});
    const auto finish = [&] { return resultOf(finishQueuedPublications(*all.phone.cloud, all.store)); };
    // Nothing is published yet, and the one row left in the queue is the draft that waits. Waiting
    // is not a failure.
    QCOMPARE(finish(), 0);
    QCOMPARE(all.count("cloud_auto_publish"), 1);
    all.setPhase("a", "ready");
    QCOMPARE(finish(), 1);
    QCOMPARE(lettersOf(all.phone.get(draft.journal.id)->desired.mediaIds), "a");
    QCOMPARE(finish(), 0);
    // "edited" and "opened" are still drafts; the published one is gone from the list.
    QCOMPARE(all.store->drafts().size(), 2);
  }

  // The copy is written straight into the store under a new id, with its photos known only as
  // import rows. It must not be published while one of them lacks an upload. The uploads begin as
  // a, then b, but the import positions say "b a", and these decide.
  void aCopiedEntryKeepsTheOrderOfItsPhotos() {
    Drafts all;
    CloudJournal entry = all.begin().journal;
    entry.id = newCloudID();
    const CloudDraft copy{.journal = entry, .baseRevision = 0, .draftVersion = 1};
    all.drafts.write(copy);
    all.import(copy, "b a");
    all.publications.queueDraftPublication(copy);
    all.upload(copy, "a");
    QCOMPARE(all.finish(), "");
    QVERIFY(!all.phone.get(entry.id));  // b has not even begun
    all.upload(copy, "b");
    QCOMPARE(all.finish(), "");
    QCOMPARE(lettersOf(all.phone.get(entry.id)->desired.mediaIds), "b a");
    QCOMPARE(all.count("cloud_import_media"), 0);
  }

  // The first failure is reported after the whole queue has had its turn: the sound draft in the
  // middle becomes an entry, and the two empty ones stay queued.
  void oneThatFailsHoldsUpNoOther() {
    Drafts all;
    for (const char* body : {"", "sound", ""}) all.publications.queueDraftPublication(all.begin(body));
    QCOMPARE(all.finish(), "journal_empty");
    QCOMPARE(all.store->entries().size(), 1);
    QCOMPARE(all.count("cloud_auto_publish"), 2);

    // The callback answers false, and the run then stops with "sync_paused".
    const auto unwanted = all.phone.disk.signIn(all.phone.session, [] { return false; });
    QCOMPARE(codeOf(finishQueuedPublications(*unwanted, all.store)), "sync_paused");
  }
};

// The class with Q_OBJECT is defined in this .cpp, so its moc output has to be included here,
// after the class. Without it the program would not link.
QTEST_MAIN(CloudDraftTest)
#include "cloud_draft_test.moc"
