/*
 * Builds the pictures of the family pages: lists, members, invitations, joining, the shared
 * journal, drafts and dialogs. Home sets up a new service with a family of three and signs
 * somebody in; the builders change that state on the service or in the local workspace and then
 * construct a screen. filled() runs the event loop until the screen and its form have stopped
 * reading. Home objects are gone when a builder returns, but their service is static and stays for
 * the screen until the next Home replaces it.
 */
#include <QtTest>

#include "cloud/service_transport.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_family/models/cloud_invitation_code.h"
#include "features/cloud_family/screens/cloud_family_detail_screen_state.h"
#include "features/cloud_family/screens/cloud_family_invites_screen_state.h"
#include "features/cloud_family/screens/cloud_family_join_screen_state.h"
#include "features/cloud_family/screens/cloud_family_screen_state.h"
#include "features/cloud_family/screens/create_family_dialog_state.h"
#include "features/cloud_family/screens/family_role_dialog_state.h"
#include "features/cloud_family/screens/member_profile_dialog_state.h"
#include "features/cloud_journal/screens/cloud_draft_audience_screen_state.h"
#include "features/cloud_journal/screens/cloud_family_draft_screen_state.h"
#include "features/cloud_journal/screens/cloud_family_journal_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_sharing_screen_state.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "pictures/screens.h"
#include "support/job_result.h"

static constexpr auto longName = "豆豆的大家庭 Maximilian Alexander";

// A service with a family on it, and somebody who is signed in there.
struct Home {
  // Signs in as "lan" and puts three members into the family: place 0 is the signed-in person, 1
  // the father and 2 the grandmother. The constructor takes a plain string, so page("viewer")
  // makes a Home with that role.
  Home(const char* role = "owner")
      : session(service(true).signIn("lan@home.example")),
        grandmother(accountOf("grandmother@home.example")) {
    // The network and the account have to be in place before the workspace is read, because the
    // workspace follows the account.
    goOnline(service());
    give(cloudAccountProvider, CloudAccountState{.session = session, .verified = true});
    read(cloudWorkspaceProvider)->configure(true, false);
    auto& state = service().state;
    const QString baby = newCloudID(), father = accountOf("father@home.example");
    state.babies[baby] = {baby, session.accountId, "豆豆", "girl", 1, {}, {}};
    ServiceFamily& home = state.families[family] = {baby, {session.accountId, father, grandmother}, longName};
    home.members[0].relationship = "mother";
    home.members[1].displayName = "爸爸 Maximilian Alexander 小满满满满满";
    home.members[2].displayName = "奶奶";
    home.members[2].relationship = "grandmother";
    home.members[2].role = "viewer";
    // The signed-in person gets the given role and then changes places with the father. After
    // Home("viewer"), member(0) is the father and member(1) the viewer. The QString makes this a
    // comparison of text rather than of pointers.
    if (role != QString("owner")) {
      home.members[0].role = role;
      std::swap(home.members[0], home.members[1]);
    }
  }

  // Holds one service for all Home objects. Passing true replaces it, which the constructor does
  // through its first initializer; later calls get the same one.
  static CloudService& service(bool anew = false) {
    static std::unique_ptr<CloudService> one;
    if (anew || !one) one = std::make_unique<CloudService>();
    return *one;
  }
  static QString accountOf(const QString& email) { return service().signIn(email).accountId; }
  QString scope() const { return read(cloudWorkspaceProvider)->scope.scope; }

  // Put together by hand with the role "owner", whatever role this Home was made with. It is used
  // for drafts in homes where the signed-in person is the owner.
  CloudFamily known() const { return {family, longName, baby(), "owner", false}; }
  QString baby() const { return service().state.families[family].babyId; }

  // Writes an entry into the local workspace only; the service does not learn of it. Desired and
  // remote are equal and nothing is dirty, so it counts as fully synchronised.
  CloudJournal entry(const QString& author, const QString& body, const QString& day,
                     const QStringList& readers = {}) const {
    CloudJournal entry{.id = newCloudID(),
                       .authorId = author,
                       .babyId = baby(),
                       .kind = "baby",
                       .body = body,
                       .eventDate = day,
                       .timezoneName = "Asia/Shanghai",
                       .familyId = family,
                       .version = 1,
                       .readerIds = readers};
    read(cloudWorkspaceProvider)
        ->persist({.desired = entry, .remote = entry, .localRevision = 1, .dirty = false}, "sync");
    return entry;
  }
  QString member(size_t place) const { return service().state.families[family].members[place].accountId; }

  // Waits for the operation to end and drops its outcome, so a failure does not stop the picture.
  // What matters is the trace that the operation leaves for the page.
  void change(const CloudFamilyOperation& operation) const {
    const auto service = cloudFamilyService();
    codeOf(service->perform(operation));
  }

  // The order of these members matters. They are initialized as declared, and the session's
  // initializer creates the new service on which the grandmother's account is then made.
  const CloudSession session;
  const QString grandmother, family = newCloudID();
};

// Once it has read what it shows.
static std::unique_ptr<ScreenState> filled(std::unique_ptr<ScreenState> screen) {
  // Screens have different subsets of these properties. One that a screen lacks is invalid and
  // counts as not reading, and so does a missing form.
  const auto reads = [](const QObject* state) {
    if (state)
      for (const char* what : {"reading", "readingMembers", "readingFamily", "readingFamilies"})
        if (const auto load = state->property(what); load.isValid() && load.value<FamilyLoad>().running)
          return true;
    return false;
  };
  // Looks up the form again on every check, as it may appear only after the first read. qWaitFor()
  // gives up after a few seconds; the loop below then logs a line and waits again, so a half-read
  // screen is never returned.
  const auto done = [&] {
    return !reads(screen.get()) && !reads(screen->property("form").value<QObject*>());
  };
  while (!QTest::qWaitFor(done)) qInfo("it has not ended yet");
  return screen;
}
static std::unique_ptr<ScreenState> page(const Home& home) {
  return filled(std::make_unique<CloudFamilyDetailScreenState>(home.scope(), home.family));
}

static std::unique_ptr<ScreenState> newcomer() {
  const Home home;
  // Takes away what Home has just set up, leaving an account with neither a family nor a baby. It
  // has to happen before the screen reads.
  Home::service().state.families.clear();
  Home::service().state.babies.clear();
  return filled(std::make_unique<CloudFamilyScreenState>(home.scope()));
}

static std::unique_ptr<ScreenState> families() {
  const Home home;
  const QString baby = newCloudID();
  // A second baby that belongs to the account but to no family, beside the one that has a family.
  Home::service().state.babies[baby] = {baby, home.session.accountId, "小满", "boy", 1, {}, {}};
  return filled(std::make_unique<CloudFamilyScreenState>(home.scope()));
}

static std::unique_ptr<ScreenState> unanswered() {
  const Home home;
  // Applies to the next POST, which is the removal below. Its reply gets lost, so the program
  // cannot tell whether the grandmother was removed.
  Home::service().next("POST").loseReply();
  home.change(CloudFamilyOperation::remove(home.family, home.grandmother));
  return page(home);
}
static std::unique_ptr<ScreenState> refused() {
  const Home home;
  // The signed-in person is the owner here, and it is the owner who tries to leave.
  home.change(CloudFamilyOperation::leave(home.family));
  return page(home);
}
static std::unique_ptr<ScreenState> invited() {
  const Home home;
  home.change(CloudFamilyOperation::invite(home.family, "caregiver"));
  return page(home);
}

static std::unique_ptr<ScreenState> invites() {
  const Home home;
  auto& all = Home::service().state.invites;
  // A negative number of hours makes an invitation that has already expired. The calls below give
  // two open ones with 20 and 3 hours left, one accepted, one revoked and one that ended 30 hours
  // ago.
  const auto add = [&](const char* role, bool accepted, bool revoked, int hours) {
    const QString id = newCloudID();
    all[id] = {{.inviteId = id,
                .role = role,
                .accepted = accepted,
                .revoked = revoked,
                .expiresAt = (Instant::now() + std::chrono::hours(hours)).toUtc()},
               home.family,
               {}};
  };
  add("caregiver", false, false, 20);
  add("viewer", false, false, 3);
  add("viewer", true, false, 3);
  add("caregiver", false, true, 3);
  add("viewer", false, false, -30);
  return filled(std::make_unique<CloudFamilyInvitesScreenState>(home.scope(), home.family, longName));
}

static std::unique_ptr<ScreenState> joining(bool offered) {
  const Home home;
  auto& state = Home::service().state;
  // The same token is stored with the invitation and encoded into the code below, so the service
  // can match the two.
  const QString token(43, 'a'), invite = newCloudID();
  state.invites[invite] = {
      {.inviteId = invite, .role = "viewer", .expiresAt = (Instant::now() + std::chrono::hours(3)).toUtc()},
      home.family,
      token};
  // Home made the signed-in person a member, and somebody who is to join must not be one yet.
  std::erase_if(state.families[home.family].members,
                [&](const auto& member) { return member.accountId == home.session.accountId; });
  auto screen = std::make_unique<CloudFamilyJoinScreenState>(home.scope());
  const QString code = CloudInvitationCode::encode(read(cloudApiProvider)->endpoint, token);
  // Without an offer the last four characters are cut off, so the code is incomplete and cannot
  // lead to the invitation.
  screen->setCode(offered ? code : code.chopped(4));
  while (!QTest::qWaitFor([&] { return screen->ready(); })) qInfo("it has not ended yet");
  // proceed() needs a ready screen, hence the wait before it. The wait after it lets the answer
  // arrive, so the picture shows the result and not the work in between.
  screen->proceed();
  while (!QTest::qWaitFor([&] { return screen->ready(); })) qInfo("it has not ended yet");
  return screen;
}

// --- What they read together

static constexpr auto ducks = "早上看鸭子\n她一直笑。外婆也来了，带了一大袋草莓。";

static std::unique_ptr<ScreenState> journal(const char* role, CloudFamilyJournalScreenState::View view) {
  const Home home(role);
  const QString own = home.session.accountId;
  // Only the owner's journal gets entries and a draft; for a viewer it stays empty. As no places
  // were swapped, member(1) is the father.
  if (role == QString("owner")) {
    home.entry(own, ducks, "2025-03-02", {home.grandmother});
    home.entry(home.member(1), "她会自己翻身了", "2025-03-01");
    home.entry(home.grandmother, "小满来看豆豆", "2025-02-11");
    CloudDraftStore drafts(*read(cloudWorkspaceProvider));
    // The opened draft is left as it is and a copy of its journal is edited. saveDraft() gets
    // both, the draft it started from and the new content.
    const auto draft = drafts.openDraft(home.baby(), {.family = home.known()});
    CloudJournal content = draft.journal;
    content.body = ducks;
    drafts.saveDraft(draft, content);
  }
  auto screen = std::make_unique<CloudFamilyJournalScreenState>(home.scope(), home.family);
  // Chosen before filled(), so that the wait also covers whatever the view has to read.
  screen->setView(view);
  return filled(std::move(screen));
}

// With what the family has left on it.
static std::unique_ptr<ScreenState> sharedEntry() {
  const Home home;
  auto& service = Home::service();
  // The grandmother first writes the entry on the service, and the change then moves it to this
  // baby and family. The changed entry that comes back is the one stored locally, so both sides
  // hold the same version.
  const QString id = service.writeEntry("grandmother@home.example", ducks).id;
  const auto entry = service.changeEntry(id, {{"baby_id", home.baby()}, {"family_id", home.family}});
  // One reaction for each of the three members: two hugs and one "thanks", so one kind has a count
  // above one.
  service.state.reactions[id] = {
      {home.session.accountId, "hug"}, {home.member(1), "hug"}, {home.grandmother, "thanks"}};
  read(cloudWorkspaceProvider)
      ->persist({.desired = entry, .remote = entry, .localRevision = 1, .dirty = false}, "sync");
  return std::make_unique<CloudJournalDetailScreenState>(home.scope(), id);
}

static std::unique_ptr<ScreenState> familyDraft() {
  const Home home;
  CloudDraftStore drafts(*read(cloudWorkspaceProvider));
  const auto draft = drafts.openDraft(home.baby(), {.family = home.known()});
  CloudJournal content = draft.journal;
  content.body = ducks;
  content.milestone = "第一次看鸭子";
  // The screen gets the journal that saveDraft() returns, not the edited copy, and so starts from
  // what is really stored.
  return filled(
      std::make_unique<CloudFamilyDraftScreenState>(home.scope(), drafts.saveDraft(draft, content).journal));
}

static std::unique_ptr<ScreenState> audience() {
  const Home home;
  // Two readers: the grandmother, and a new id that belongs to no member of the family.
  const auto entry =
      home.entry(home.session.accountId, ducks, "2025-03-02", {home.grandmother, newCloudID()});
  return filled(std::make_unique<CloudDraftAudienceScreenState>(home.scope(), entry, nullptr, false));
}

static std::unique_ptr<ScreenState> sharing(bool own) {
  const Home home;
  auto entry = home.entry(own ? home.session.accountId : home.grandmother, ducks, "2025-03-02");
  if (own) {
    // Only the desired side gets a reader; the remote side still has none. Together with dirty and
    // revision 2, this is a change of the audience that has not been sent yet. The entry of the
    // grandmother stays as entry() stored it.
    CloudReplica changed{.desired = entry, .remote = entry, .localRevision = 2, .dirty = true};
    changed.desired.readerIds = {home.grandmother};
    read(cloudWorkspaceProvider)->persist(changed, "sync");
  }
  return filled(std::make_unique<CloudJournalSharingScreenState>(home.scope(), entry.id));
}

Screens familyScreens() {
  return {
      {"family_none", newcomer},
      {"families", families},
      {"family", [] { return page({}); }},
      {"family_viewer", [] { return page("viewer"); }},
      {"family_unanswered", unanswered},
      {"family_refused", refused},
      {"family_invited", invited},
      {"family_invites", invites},
      {"family_join", [] { return joining(false); }},
      {"family_join_offer", [] { return joining(true); }},
      {"family_journal", [] { return journal("owner", CloudFamilyJournalScreenState::Shared); }},
      {"family_journal_viewer", [] { return journal("viewer", CloudFamilyJournalScreenState::Shared); }},
      {"family_journal_drafts", [] { return journal("owner", CloudFamilyJournalScreenState::Drafts); }},
      {"family_entry", sharedEntry},
      {"family_draft", familyDraft},
      {"journal_audience", audience},
      {"journal_sharing", [] { return sharing(true); }},
      {"journal_sharing_of_others", [] { return sharing(false); }},
      {"family_new",
       []() -> std::unique_ptr<ScreenState> {
         return std::make_unique<CreateFamilyDialogState>(
             std::vector<CloudBaby>{{.id = "1", .name = "豆豆"}});
       }},
      {"family_profile",
       []() -> std::unique_ptr<ScreenState> {
         return std::make_unique<MemberProfileDialogState>(
             CloudFamilyMember(), MemberProfile{.displayName = "奶奶", .relationship = "grandmother"});
       }},
      {"family_invite_role",
       []() -> std::unique_ptr<ScreenState> { return std::make_unique<FamilyRoleDialogState>(); }},
      {"family_change_role",
       []() -> std::unique_ptr<ScreenState> {
         // With a name and a role the dialog is about an existing member; the invitation above
         // opens the same dialog without either.
         return std::make_unique<FamilyRoleDialogState>("奶奶", "viewer");
       }},
  };
}
