/*
 * Drives the move of a local baby journal into the cloud from end to end, against a simulated
 * service and simulated devices. A Machine starts the program on a device's home, signs in when no
 * session is left, lets a test act as the user, and keeps the keyring for the next start. The
 * CloudService outlives these runs, so a test can restart one machine or bring in a second and
 * then look at what the service holds. Time comes from one test clock, which the waiting loop
 * moves forward whenever the program is idle. Tests therefore go in the order run, move, settle,
 * check, since move and settle read the providers of the running program.
 */
#include <QAbstractEventDispatcher>
#include <QThreadPool>
#include <QtTest>

#include "cloud/test_account.h"
#include "cloud/test_device.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/care_sync/services/care_preferences.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"
#include "features/cloud_mode/providers/cloud_mode_provider.h"
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_recovery_store.h"
#include "features/journal/providers/journal_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/shell/screens/tandri_shell_state.h"
#include "main.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_journal.h"

using namespace std::chrono_literals;

// A machine on which the whole program runs, again and again.
struct Machine {
  explicit Machine(CloudService& service) : service(service), device(service) {}

  // From a start to an end. `work` does what the user does; time passes when nothing else happens.
  void run(const std::function<void()>& work) {
    // The app lives just for this call, while home, secrets and service stay, so a second run on
    // the same Machine is a restart. The keyring must be filled before cloud work starts, or the
    // session of the last run would not be found and signIn would be called again.
    TestApp app(device.home());
    app.keyring.entries = device.secrets;
    device.goOnline();
    startCloudWork();
    if (!settledAccount().session) signIn(service);
    // A failed QVERIFY or QCOMPARE inside work returns from that lambda alone: the secrets are
    // still copied back and the test function goes on to its later checks.
    work();
    device.secrets = app.keyring.entries;
  }
  // Gives up after 300 idle rounds, which is five minutes on the test clock, and does not report
  // it. Callers must check afterwards whether what they waited for has come about.
  void wait(const std::function<bool()>& done) {
    for (int quiet = 0; !done() && quiet < 300;) {
      // Rounds with events handled or pool threads at work count as busy and leave the clock
      // alone, so time does not run out while real work is being done.
      const bool busy = QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents) ||
                        QThreadPool::globalInstance()->activeThreadCount();
      if (busy) continue;
      ++quiet;
      clock->pass(1s);
    }
  }

  // Opens the setup screen and returns once the move is through or the page has a question or an
  // error to show. The Navigator owns the screen; the pointer is just borrowed for pressing its
  // buttons.
  CloudModeSetupScreenState* move() {
    auto screen = std::make_unique<CloudModeSetupScreenState>();
    auto* page = screen.get();
    Navigator::instance().push(std::move(screen));
    wait([&] { return inCloud() || page->property("asking").toBool(); });
    return page;
  }
  // Waits until syncing is finished, or as finished as it can be. Without photos that is the
  // synced phase; with photos, which keep the phase at waiting, it is 31 seconds without a new
  // write. Tests with another end in mind pass it as `ended`.
  void settle(const std::function<bool()>& ended = [] { return false; }) {
    // Starts at -1, which no count can equal, so that `last` is set in the first round even if
    // nothing has been sent yet.
    qsizetype writes = -1;
    Instant last;
    wait([&] {
      // Reads are left out, because polling would otherwise keep moving `last` and the quiet time
      // would never be reached.
      const auto sent =
          std::ranges::count_if(service.requests, [](auto& one) { return one.method != "GET"; });
      if (std::exchange(writes, sent) != sent) last = Instant::now();
      const auto phase = read(cloudAutoSyncProvider).phase;
      return ended() || phase == CloudAutoSyncPhase::synced ||
             (phase == CloudAutoSyncPhase::waiting && photosWait() && Instant::now() - last > 31s);
    });
  }
  // For ever, as they cannot be sent from here: it never says then that all is in the cloud.
  static bool photosWait(int least = 1) {
    return AppDatabase::instance().read<int>("SELECT count(input) FROM cloud_media_task") >= least;
  }
  // A mode that is still loading or could not be read counts as not in the cloud, so this can be
  // polled from the first moment.
  static bool inCloud() {
    const auto mode = read(appModeProvider).valueOr({});
    return mode && mode->cloud();
  }

  // Set by init before each test. One clock for all machines keeps their times comparable when two
  // of them share a service.
  static inline TestClock* clock;  // of all machines
  CloudService& service;
  TestDevice device;
};

// Goes straight into the table, as a record made before any move, and takes its times from the
// clock.
static void feed(const QString& note) {
  AppDatabase::instance().insert(
      "baby_feeding_record",
      {{"feed_time", Instant::now()}, {"type", "formula"}, {"note", note}, {"created_at", Instant::now()}});
}

// What somebody has who has used the program for a while.
static void live() {
  holderOf(careStageProvider).save(CareStage::parenting);
  Preferences::instance().save(
      {{"baby_name", "小满"}, {"baby_birth_date", "2024-11-01"}, {"hospital_name", "市一医院"}});
  // Three feeds, which together with the shared settings make the four care records that tests
  // expect in the service.
  for (const char* note : {"a", "b", "c"}) feed(note);
  for (const char* body : {"text", "another", "with a photo", "with two"}) {
    auto entry = newEntry(QDate(2025, 2, 20));
    entry.body = body;
    // The text decides the number of photos: "text" and "another" have none, "with a photo" has
    // one, and "with two" matches both words and gets two. That makes three photos in all, the
    // number given to photosWait(3). Changing a text here changes that sum and the lists of bodies
    // that tests expect.
    for (int i = 0; i < QString(body).count("with") + QString(body).count("two"); ++i)
      entry.media += storePhoto(i, {8, 8});
    storeEntry(entry);
  }
  // An unfinished draft besides the four stored entries. After the move it is listed with the two
  // entries that wait for their photos.
  const auto repository = read(journalRepositoryProvider);
  repository->saveDraft(repository->createDraft().edit({.body = "a draft"}));
}

// As the cloud has it now.
static QStringList bodiesIn(const CloudService& service) {
  QStringList bodies;
  for (const auto& [id, entry] : service.state.entries) bodies += entry.now().body;
  bodies.sort();
  return bodies;
}
// Reads the cloud workspace on this machine, so it is of use only after the move. Before it,
// drafts are in the journal repository.
static QStringList draftsHere() {
  QStringList bodies;
  for (const auto& draft : read(cloudWorkspaceProvider)->drafts()) bodies += draft->journal.body;
  bodies.sort();
  return bodies;
}

// Writes an entry as the cloud editor would, in a transaction of the store's own database. Works
// only in the cloud with a baby chosen, as the baby's id is taken from the mode without a check.
static void write(const QString& body) {
  const auto store = read(cloudWorkspaceProvider);
  Transaction transaction(store->database());
  store->save({.id = newCloudID(),
               .authorId = store->scope.accountId,
               .babyId = *read(appModeProvider).value.value()->baby,
               .kind = "baby",
               .body = body,
               .eventDate = "2025-02-28",
               .timezoneName = "UTC"},
              0);
  transaction.commit();
}

// Puts a baby into the service without any request. The reference points into the service's state,
// so a caller can still add dates; the fixed name 豆豆 is what the rows about names compare with.
static CloudBaby& addBaby(CloudService& service, const QString& owner) {
  const QString id = newCloudID();
  return service.state.babies[id] = {id, owner, "豆豆", "girl", 1, {}, {}};
}

// Qt Test runs each private slot as a test, once per row if a slot of the same name with _data
// fills a table. init and cleanup surround every row, so no row inherits the time of the one
// before.
class CloudModeSetupTest : public QObject {
  Q_OBJECT

  std::optional<TestClock> clock;

 private slots:
  void init() { Machine::clock = &clock.emplace("2025-03-01T08:30"); }
  // Runs after a failed test too, so the one that puts the program into the background cannot
  // leave it there for the next.
  void cleanup() {
    AppLifecycle::instance().setForeground(true);
    clock.reset();
  }

  void anAccountWithoutBabiesGetsThisOne() {
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      holderOf(careStageProvider).save(CareStage::parenting);
      Preferences::instance().save({{"baby_name", "小满"}, {"baby_birth_date", "2024-11-01"}});
      feed("a");
      machine.move();
      QVERIFY(machine.inCloud());
      machine.settle();
    });
    QCOMPARE(service.state.babies.size(), 1);
    const auto& baby = service.state.babies.begin()->second;
    QCOMPARE(baby.name, "小满");
    QCOMPARE(baby.birthDate, "2024-11-01");
    // One is the feed, the other the shared settings, which travel as a care record of their own.
    QCOMPARE(service.state.careRecords.size(), 2);
    QCOMPARE(service.complaints(), QStringList());
  }

  // Who begins in the cloud is asked for it afterwards, in an empty field.
  void aBabyWithoutANameWaitsForOne() {
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      machine.move();
      machine.settle();
      // The move must not write a made-up name into the settings, or the field would not be empty
      // when the user is asked.
      QVERIFY(machine.inCloud() && !Preferences::instance().contains("baby_name"));
      // The date is saved before the name to show that changes reach the service while the name is
      // still missing.
      Preferences::instance().save("baby_birth_date", "2024-11-01");
      machine.settle();
      QCOMPARE(service.state.babies.begin()->second.birthDate, "2024-11-01");
      Preferences::instance().save("baby_name", "小满");
      machine.settle();
    });
    QCOMPARE(service.state.babies.begin()->second.name, "小满");
  }

  // Which baby it is, is asked only where it is not certain.
  void theBabyIsTaken_data() {
    QTest::addColumn<QStringList>("inCloud");  // birth dates; "~" marks a due date
    QTest::addColumn<Json>("here");
    QTest::addColumn<bool>("asked");
    // Neither has a name, so these rows are decided by dates alone.
    const Json born{{"baby_birth_date", "2024-11-01"}}, expected{{"due_date", "2025-06-01"}};
    QTest::newRow("the same") << QStringList{"2024-11-01"} << born << false;
    QTest::newRow("nothing known here") << QStringList{"2024-11-01"} << Json::object() << false;
    // Due on 20 December and born on 1 November, 49 days earlier: a due date need not match the
    // birth date exactly.
    QTest::newRow("born early") << QStringList{"~2024-12-20"} << born << false;
    QTest::newRow("a sister") << QStringList{"2021-03-01"} << born << true;
    QTest::newRow("the next child") << QStringList{"2024-02-01"} << expected << true;
    // One of the two has the very birth date known here, and still the user is asked.
    QTest::newRow("two") << QStringList{"2024-11-01", "2021-03-01"} << born << true;
    const Json twin{{"baby_name", "小满"}, {"baby_birth_date", "2024-11-01"}};
    // The birth date is the same but the name is not, and a date alone must not join two children.
    QTest::newRow("a twin") << QStringList{"2024-11-01"} << twin << true;
    // An empty date leaves both dates of the cloud's baby unset, so only the name can tell.
    QTest::newRow("no dates, and another name") << QStringList{""} << Json{{"baby_name", "小满"}} << true;
    QTest::newRow("no dates, and the same name") << QStringList{""} << Json{{"baby_name", "豆豆"}} << false;
  }
  void theBabyIsTaken() {
    QFETCH(QStringList, inCloud);
    QFETCH(Json, here);
    QFETCH(bool, asked);
    CloudService service;
    const QString account = service.signIn("mei@example.com").accountId;
    for (const auto& date : inCloud) {
      auto& baby = addBaby(service, account);
      // The bool serves as the start position: "~2024-12-20" is cut from 1 and gives "2024-12-20",
      // while "2024-11-01" is cut from 0 and stays whole.
      const QString day = date.mid(date.startsWith('~'));
      if (!day.isEmpty()) (date.startsWith('~') ? baby.dueDate : baby.birthDate) = day;
    }
    Machine machine(service);
    machine.run([&] {
      Preferences::instance().save(here);
      auto* page = machine.move();
      QCOMPARE(machine.inCloud(), !asked);
      if (!asked) return;
      // Nothing may be chosen beforehand; otherwise one careless press could merge two children's
      // records.
      QVERIFY(page->property("selection").toString().isEmpty() && !page->property("ready").toBool());
      QVERIFY(page->property("options").toList()[0].toMap()["label"].toString().startsWith("豆豆"));
      page->setProperty("selection", service.state.babies.begin()->first);
      page->activate();
      machine.wait(Machine::inCloud);
    });
    // Whether asked or not, an existing baby was taken and none was added.
    QCOMPARE(service.state.babies.size(), size_t(inCloud.size()));
  }

  void nothingIsDecidedWhileTheAccountCannotBeRead() {
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      // Only this one request is lost, so the later call of decide gets its answer.
      service.next("GET /v1/babies").loseRequest();
      auto* page = machine.move();
      QVERIFY(page->property("unread").toBool() && !page->property("ready").toBool());
      // A failed read must not be explained to the user as an account with several babies, which
      // is what the text looked for here means.
      QVERIFY(!page->property("reason").toString().contains("多个宝宝"));
      // An unread list is not an empty one. Making a baby at this point could give the account a
      // second one.
      QVERIFY(service.state.babies.empty());
      page->decide();
      machine.wait(Machine::inCloud);
    });
    QCOMPARE(service.state.babies.size(), 1);
  }

  void aBabyThatTheServiceRefusesIsWrittenAnew_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QByteArray>("code");
    QTest::newRow("for its name") << 400 << QByteArray("invalid_baby");
    QTest::newRow("as one that it has") << 409 << QByteArray("version_conflict");
  }
  void aBabyThatTheServiceRefusesIsWrittenAnew() {
    QFETCH(int, status);
    QFETCH(QByteArray, code);
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      Preferences::instance().save("baby_name", "小满");
      // The refusal comes when the baby is created, after the account was found empty. The page
      // then has to offer the name for correction, filled in with the one stored here.
      service.next("POST /v1/babies").refuse(status, code);
      auto* page = machine.move();
      QVERIFY(!machine.inCloud() && !page->property("error").toString().isEmpty());
      QVERIFY(page->property("named").toBool() && page->property("options").toList().size() == 1);
      QCOMPARE(page->property("nickname").toString(), "小满");
      page->setProperty("nickname", "豆豆");
      page->activate();
      machine.wait(Machine::inCloud);
      machine.settle();
      QCOMPARE(read(cloudAutoSyncProvider).phase, CloudAutoSyncPhase::synced);
    });
    QCOMPARE(service.state.babies.size(), 1);
    QCOMPARE(service.state.babies.begin()->second.name, "豆豆");
  }

  void anAccountThatIsBeingCheckedGetsNoSecondBaby() {
    CloudService service;
    const QString account = service.signIn("mei@example.com").accountId;
    addBaby(service, account);
    Machine machine(service);
    machine.run([&] {
      // The check of the account begins while the list of babies is being answered, so the answer
      // arrives when the account is not settled. The delay is set inside the callback so that it
      // meets this check and not an earlier one from the start.
      service.next("GET /v1/babies").during([&] {
        service.next("GET /v1/me").delay(10s);
        holderOf(cloudAccountProvider).verify();
      });
      auto* page = machine.move();
      QVERIFY(page->property("unread").toBool() && !page->property("ready").toBool());
      // Lets the delayed answer come in; only then can decide read the account again and find the
      // baby.
      machine.clock->pass(10s);
      page->decide();
      machine.wait(Machine::inCloud);
      QVERIFY(machine.inCloud());
    });
    QCOMPARE(service.state.babies.size(), 1);
  }

  void aBabyThatAnotherMachineHasMadeMeanwhileIsTaken() {
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      // Refused just to stop the page at its question, which leaves time for the other machine.
      service.next("POST /v1/babies").refuse(400, "invalid_baby");
      auto* page = machine.move();
      QVERIFY(page->property("named").toBool());
      const QString account = settledAccount().session->accountId;
      // The page still knows the account as empty. Pressing the button has to look again and take
      // this baby instead of creating its own.
      addBaby(service, account);
      page->activate();
      machine.wait(Machine::inCloud);
      QVERIFY(machine.inCloud());
    });
    QCOMPARE(service.state.babies.size(), 1);
  }

  void nobodyNeedStayUntilAllIsInTheCloud() {
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      live();
      // The program goes into the background in the middle of the move and stays there until
      // cleanup, so both the switch and the sending after it happen out of sight.
      service.next("GET /v1/babies").during([] { AppLifecycle::instance().setForeground(false); });
      machine.move();
      // The switch comes first and the entries follow, so the user need not wait for the upload.
      QVERIFY(machine.inCloud() && bodiesIn(service).isEmpty());
      machine.settle();
    });
    QCOMPARE(bodiesIn(service), (QStringList{"another", "text"}));
  }

  // The power goes at any moment, and the program begins again.
  void aMoveThatIsCutOffGoesOn_data() {
    QTest::addColumn<bool>("atRequests");
    QTest::newRow("at a request") << true;
    QTest::newRow("after a commit") << false;
  }
  void aMoveThatIsCutOffGoesOn() {
    QFETCH(bool, atRequests);
    bool killed = true;
    // `step` is how many requests or commits go through before the cut. Each pass takes a new
    // service and machine and cuts later, at 0, 1, 2 and so on for requests and at 0, 3, 6 for
    // commits. The loop ends with the first pass that completes uncut, since `killed` then stays
    // false.
    for (int step = 0; killed; step += atRequests ? 1 : 3) {
      killed = false;
      int left = step;
      CloudService service;
      Machine machine(service);
      const auto kill = [&] {
        // The exchange lets the device be killed once per pass, however often the hooks fire.
        if (!std::exchange(killed, true)) machine.device.kill();
      };
      machine.run([&] {
        live();
        if (!atRequests)
          connect(&AppDatabase::instance(), &SqliteDatabase::changed, &AppDatabase::instance(), [&] {
            // With `step` 6 the seventh change kills; afterwards the count is below zero and does
            // not match again.
            if (left-- == 0) kill();
          });
        // With `step` 2, two requests are queued to pass as they are and the third carries the
        // kill.
        for (; atRequests && left; --left) service.next("");
        if (atRequests) service.next("").during(kill);
        machine.move();
        machine.settle([&] {
          // The full result of live: three photos waiting, two entries without photos, and three
          // feeds with the settings. Ending here saves the quiet 31 seconds in a pass that is not
          // cut.
          return killed || (Machine::photosWait(3) && service.state.entries.size() == 2 &&
                            service.state.careRecords.size() == 4);
        });
      });
      // The restart on the same device. The cut may have come before or after the switch, so the
      // move is repeated only if needed, and both ways must lead to the same state without loss or
      // doubles.
      machine.run([&] {
        if (!machine.inCloud()) machine.move();
        QVERIFY(machine.inCloud());
        machine.settle();
        QCOMPARE(draftsHere(), (QStringList{"a draft", "with a photo", "with two"}));
        QCOMPARE(read(journalEntriesProvider).value->entries.size(), 4);
      });
      QCOMPARE(service.state.babies.size(), 1);
      QCOMPARE(service.state.careRecords.size(), 4);
      QCOMPARE(bodiesIn(service), (QStringList{"another", "text"}));
      QCOMPARE(service.complaints(), QStringList());
    }
  }

  void aMoveThatFailsAtItsEndLeavesTheDraftsHere() {
    CloudService service;
    Machine machine(service);
    machine.run([&] {
      live();
      // A directory under this name keeps the settings from being written, so the move fails at
      // its last step, when the rest is already done.
      const QString inTheWay = Preferences::path() + ".new";
      QVERIFY(QDir().mkdir(inTheWay));  // as on a full disk
      auto* page = machine.move();
      QVERIFY(!machine.inCloud() && !page->property("error").toString().isEmpty());
      // The one draft of live must still be in the local journal, or a failed move would have
      // taken it away.
      QCOMPARE(read(journalRepositoryProvider)->drafts().entries.size(), 1);
      QVERIFY(QDir().rmdir(inTheWay));
      page->activate();
      machine.wait(Machine::inCloud);
      QCOMPARE(draftsHere().first(), "a draft");
    });
  }

  void aSecondMachineShowsTheSameAndAsksNothing() {
    CloudService service;
    Machine first(service), second(service);
    // Gathers stage, settings, feeds and entries into one sorted list, so that two machines can be
    // compared whatever their order of rows.
    const auto shown = [] {
      QStringList all{storedText(read(careStageProvider).valueOr({}).value_or(CareStage::pregnancy)),
                      carePreferencesText(storedCarePreferences())};
      Statement row(AppDatabase::instance(), "SELECT note FROM baby_feeding_record ORDER BY note");
      while (row.next()) all += row.get<QString>("note");
      for (const auto& entry : read(cloudWorkspaceProvider)->entries()) all += entry->desired.body;
      all.sort();
      return all;
    };
    QStringList here, there;
    first.run([&] {
      live();
      read(homeDestinationProvider);  // as the shell does, which stores where it opens
      first.move();
      first.settle();
      here = shown();
    });
    second.run([&] {
      second.move();
      AppModeGateState gate;
      auto* shell = qobject_cast<TandriShellState*>(gate.inner());
      // While the family's data is still on its way the shell has to show that it loads, not the
      // first pages for a new user.
      QVERIFY(shell->loading() && !shell->onboarding());
      second.settle();
      QVERIFY(!shell->loading() && !shell->onboarding());
      there = shown();
      QCOMPARE(read(cloudReviewsProvider), 0);
    });
    QCOMPARE(there, here);
    // The first machine starts once more, as the second could have sent back something that
    // conflicts with it.
    first.run([&] {
      first.settle();
      QCOMPARE(read(cloudReviewsProvider), 0);
    });
    QCOMPARE(service.state.babies.size(), 1);
  }

  // They are the family's: a machine that has lost them must not take them from all others.
  void lostSettingsComeBack() {
    CloudService service;
    Machine machine(service);
    const auto settings = [] { return carePreferencesText(storedCarePreferences()); };
    QString before;
    machine.run([&] {
      live();
      machine.move();
      machine.settle();
      before = settings();
      // With the settings gone the next start no longer knows that it was in the cloud, while
      // database and secrets are still there.
      QVERIFY(QFile::remove(Preferences::path()));
    });
    machine.run([&] {
      QVERIFY(!machine.inCloud());
      Preferences::instance().save("baby_name", "满满");  // told on the first pages
      machine.move();
      machine.settle();
      // Only the name told anew wins; birth date and hospital, which were not entered again, come
      // back from the service.
      QCOMPARE(settings(), QString(before).replace("小满", "满满"));
      QCOMPARE(read(cloudReviewsProvider), 0);
    });
    const auto isShared = [](const auto& one) { return one.second.kind == "care_preferences"; };
    const auto shared = std::ranges::find_if(service.state.careRecords, isShared);
    // The shared record must hold the same: had the nearly empty settings been sent, the other
    // machines would have lost theirs.
    QCOMPARE(carePreferencesText(shared->second.payload), QString(before).replace("小满", "满满"));
    QCOMPARE(service.state.babies.size(), 1);
  }

  void twoChildrenStayApart() {
    CloudService service;
    Machine first(service), second(service);
    const auto move = [](Machine& machine, const char* name, const char* birth, const char* note) {
      machine.run([&] {
        holderOf(careStageProvider).save(CareStage::parenting);
        Preferences::instance().save({{"baby_name", name}, {"baby_birth_date", birth}});
        feed(note);
        auto* page = machine.move();
        // The first machine finds an empty account and is not asked. The second finds a child born
        // in 2021 while its own was born in 2024, so it is asked and answers that this is a new
        // one.
        if (!machine.inCloud()) {
          page->setProperty("selection", "new");
          page->activate();
          machine.wait(Machine::inCloud);
        }
        machine.settle();
      });
    };
    move(first, "小满", "2021-03-01", "of the sister");
    move(second, "豆豆", "2024-11-01", "of the brother");
    // Both start again now that the account holds two children, the moment at which records of one
    // could reach the other. The joined notes must be exactly the machine's own single note.
    for (auto& [machine, name, note] :
         {std::tuple(&first, "小满", "of the sister"), {&second, "豆豆", "of the brother"}})
      machine->run([&] {
        machine->settle();
        QCOMPARE(Preferences::instance().string("baby_name"), name);
        QCOMPARE(AppDatabase::instance().read<QString>("SELECT group_concat(note) FROM baby_feeding_record"),
                 note);
        QCOMPARE(read(cloudReviewsProvider), 0);
      });
    QCOMPARE(service.state.babies.size(), 2);
  }

  void aServiceThatComesBackFromABackupGetsBackWhatItLost() {
    CloudService service;
    Machine machine(service);
    ServiceState backup;
    machine.run([&] {
      holderOf(careStageProvider).save(CareStage::parenting);
      Preferences::instance().save({{"baby_name", "小满"}, {"baby_birth_date", "2024-11-01"}});
      for (const char* note : {"before", "deleted"}) feed(note);
      machine.move();
      machine.settle();
      // A copy taken between the two halves: it has "before" and "deleted", but not "after", the
      // deletion or the entry.
      backup = service.state;
      feed("after");
      AppDatabase::instance().run("DELETE FROM baby_feeding_record WHERE note = 'deleted'");
      write("an entry");
      machine.settle();
      QCOMPARE(service.state.entries.size(), 1);

      // The service forgets everything since the copy, while the machine believes it was all
      // accepted.
      service.restore(backup);
      machine.clock->pass(30s);
      machine.wait([] {
        return read(cloudReviewsProvider) == 1 &&
               read(cloudAutoSyncProvider).phase == CloudAutoSyncPhase::attention;
      });
      // Deleted records stay in the service with a time of deletion, so they are filtered out. The
      // result shows that "after" was sent again and the deletion was repeated without asking.
      QStringList notes;
      for (const auto& [id, record] : service.state.careRecords)
        if (record.kind == "feeding" && !record.deletedAt) notes += record.payload["note"].get<QString>();
      notes.sort();
      QCOMPARE(notes, (QStringList{"after", "before"}));

      // Only the lost entry waits, which may have been meant to go.
      const auto store = read(cloudWorkspaceProvider);
      const auto lost = store->entries().first();
      // Does what the user would choose in the review: the entry is sent as a copy, which settles
      // the question and leaves one entry in the service.
      CloudRecoveryStore(*store).copyMissingRecord(lost->desired.id, lost->localRevision);
      machine.settle();
      QCOMPARE(read(cloudReviewsProvider), 0);
      QCOMPARE(service.state.entries.size(), 1);
    });
    QCOMPARE(service.complaints(), QStringList());
  }
};

// The class with Q_OBJECT stands in a source file, so the .moc include below has to stay, or its
// meta-object would be missing when linking.
QTEST_MAIN(CloudModeSetupTest)
#include "cloud_mode_setup_test.moc"
