// How long a tap takes until it is stored and until it is painted, against the least that it can take: one
// commit of SQLite. It must not depend on how much is stored.
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QQuickView>
#include <QTemporaryDir>
#include <QTimer>
#include <algorithm>

#include "core/db/database.h"
#include "core/navigation/navigator.h"
#include "core/runtime/desktop_runtime_io.h"
#include "features/mother/models/mother_care_record.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_gate_state.h"

// Odd, so that one run is the middle one: index 7 of 15.
static constexpr int runs = 15;

template<class Work>
static double median(Work work) {
  std::vector<double> times;
  for (int run = 0; run < runs; ++run) {
    QElapsedTimer timer;
    timer.start();
    work();
    times.push_back(double(timer.nsecsElapsed()) / 1e6);
    // The event loop runs on between the runs, so that work a tap leaves for later is not timed
    // with the next tap.
    QEventLoop pause;
    QTimer::singleShot(250, &pause, &QEventLoop::quit);
    pause.exec();
  }
  // Only the middle element needs to be in its place; the rest stays unsorted.
  std::ranges::nth_element(times, times.begin() + runs / 2);
  return times[runs / 2];
}

static double bareCommit(const QString& file) {
  SQLite::Database database(file.toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE);
  database.exec(
      "PRAGMA journal_mode = WAL; CREATE TABLE session (id INTEGER PRIMARY KEY, kick_count INTEGER);"
      "INSERT INTO session VALUES (1, 0)");
  // Outside a transaction each UPDATE commits by itself, so one run is one commit.
  return median([&] { database.exec("UPDATE session SET kick_count = kick_count + 1 WHERE id = 1"); });
}

// The program's window, once it is seen.
class Window : public QQuickView {
 public:
  Window() {
    engine()->addImportPath("qrc:/");
    setResizeMode(SizeRootObjectToView);
    resize(1100, 780);
    setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
    connect(this, &QQuickWindow::frameSwapped, this, [this] { painted = true; });
    show();
    // The first frame is awaited here, so that no measurement includes the loading of the window.
    untilPainted([] {});
  }

  template<class Work>
  void untilPainted(Work work) {
    // Reset before the work, so that an earlier frame doesn't count. The work must change
    // something visible, or the loop waits on for a frame.
    painted = false;
    work();
    while (!painted) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  }

 private:
  bool painted = false;
};

static void report(const char* what, int records, double time, double least) {
  // The share is of the bare commit: 6 ms against 4 ms prints 150 %.
  printf("%-28s among %6d records %6.1f ms (%.0f %%)\n", what, records, time, 100 * time / least);
}

static void storeSessions(int count) {
  // One transaction for all, as a commit for each of 99,990 sessions would take far longer than
  // the measurements.
  Transaction transaction(AppDatabase::instance());
  for (int i = 0; i < count; ++i)
    AppDatabase::insertSession({{"start_time", Instant::now() - std::chrono::hours(i)}, {"kick_count", 10}});
  transaction.commit();
}

static void counting(int records, double least) {
  const Container container;
  Navigator navigator(nullptr);
  // The page is then read from the navigator's last route, so the navigator has to exist before
  // this call.
  openCounting("twelve");
  auto* page = qobject_cast<CountingScreenState*>(navigator.routes().back()->screen());
  Window window;
  // The same tap is timed twice: until addKick returns, and until the next frame is shown.
  const auto tap = [&] { page->addKick(); };
  report("a kick, stored", records, median(tap), least);
  report("a kick, painted", records, median([&] { window.untilPainted(tap); }), least);
}

// A feeding every two hours; as many sleeps, diapers and measurements as a family notes meanwhile.
static void storeBaby(int feedings) {
  using namespace std::chrono;
  const Instant now = Instant::now();
  Transaction transaction(AppDatabase::instance());
  const auto store = [](ParentingKind kind, const auto& record) {
    AppDatabase::instance().insert(tableOf(kind), record.toMap());
  };
  for (int i = 0; i < feedings; ++i) {
    // The newest feeding is one hour old, and the others go back from there in steps of two hours.
    const Instant time = now - i * 2h - 1h;
    store(ParentingKind::feeding, BabyFeedingRecord{.feedTime = time, .amountMl = 120, .createdAt = time});
    // Three of four feedings bring a diaper, every second a sleep. Ten feedings give 8 diapers, 5
    // sleeps and 1 measurement.
    if (i % 4 != 3) store(ParentingKind::diaper, BabyDiaperRecord{.recordTime = time, .createdAt = time});
    if (i % 2) store(ParentingKind::sleep, BabySleepRecord{.startTime = time, .endTime = time + 50min});
    // The values rise towards the present: with 19,990 feedings from about 4 to 13.995.
    if (i % 10 == 0)
      store(ParentingKind::measurement,
            BabyMeasurement{.recordTime = time, .value = 4 + (feedings - i) / 2000.});
  }
  transaction.commit();
}

// For ./bench: a family in one of the stages, with so many records of all kinds.
static void storeFamily(CareStage stage, int records) {
  storeSessions(records * 2 / 5);
  storeBaby(records / 5);
  Transaction transaction(AppDatabase::instance());
  for (int i = 0; i < records / 8; ++i) {
    const Instant time = Instant::now() - i * std::chrono::hours(8);
    AppDatabase::insertMotherCareRecord(MotherCareRecord{.recordTime = time, .createdAt = time}.toMap());
  }
  transaction.commit();
  const Container container;
  holderOf(appModeProvider).save({});
  holderOf(careStageProvider).save(stage);
}

static void feed() {
  const Instant now = Instant::now();
  const BabyFeedingRecord feeding{.feedTime = now, .createdAt = now};
  // Goes through the provider, as opposed to storeBaby, which writes straight to the database.
  // Each run adds another record.
  holderOf(parentingDataProvider).save(ParentingKind::feeding, feeding.toMap());
}
static void weigh() {
  const BabyMeasurement weight{.recordTime = Instant::now(), .value = 14};
  holderOf(parentingDataProvider).save(ParentingKind::measurement, weight.toMap());
}

static void babysDay(int records, double least) {
  const Container container;
  Navigator navigator(nullptr);
  holderOf(appModeProvider).save({});
  holderOf(careStageProvider).save(CareStage::parenting);
  navigator.push(std::make_unique<AppModeGateState>());
  Window window;
  const auto painted = [&](auto tap) { return median([&] { window.untilPainted(tap); }); };
  // Timed once and not as a median, since only the first opening has to build the page. The inner
  // tab is set before the outer one, so that the right page comes up at once.
  const auto opened = [&](int tab) {
    QElapsedTimer timer;
    timer.start();
    window.untilPainted([&] {
      recordsSubTabProvider.set(tab);
      shellTabProvider.set(1);
    });
    return double(timer.nsecsElapsed()) / 1e6;
  };
  report("a feeding, stored", records, median(feed), least);
  report("a feeding, painted", records, painted(feed), least);
  report("the day's records, opened", records, opened(0), least);
  // The outer tab is already 1 here, so only the inner one changes.
  report("the growth page, opened", records, opened(1), least);
  report("a weight, painted", records, painted(weigh), least);
  // Returns to the first tab with both pages opened before. The difference from the earlier
  // painted feeding is what these pages cost when a record is added.
  shellTabProvider.set(0);
  report("a feeding, all pages opened", records, painted(feed), least);
}

int main(int argc, char** argv) {
  // With two arguments, a stage and a number, it only fills the program's own database and
  // measures nothing.
  if (argc == 3) {
    const QGuiApplication application(argc, argv);
    QCoreApplication::setOrganizationName("Tandri Care");  // it finds them in its own folder
    QCoreApplication::setApplicationName("Tandri");
    initializeDesktopRuntime();
    storeFamily(*fromStored<CareStage>(argv[1]), atoi(argv[2]));
    return 0;
  }
  const QTemporaryDir folder;
  // Set before the runtime starts, so that the measurements write to the temporary folder and not
  // to the user's data.
  qputenv("XDG_DATA_HOME", folder.path().toUtf8());
  qputenv("XDG_CACHE_HOME", folder.path().toUtf8());
  const QGuiApplication application(argc, argv);
  initializeDesktopRuntime();

  // The bare file lies in the same folder as the program's data, so both are measured on the same
  // disk.
  const double least = bareCommit(folder.filePath("bare.db"));
  printf("%-52s %6.1f ms\n", "a commit of SQLite", least);
  // The second amount comes on top of the first, which makes 100,000 sessions. Times that grow
  // between the two rounds show a dependence on what is stored.
  for (const int sessions : {10, 99'990}) {
    storeSessions(sessions);
    counting(sessions, least);
  }
  for (const int feedings : {10, 19'990}) {
    storeBaby(feedings);
    babysDay(feedings, least);
  }
  // Closed while the folder still exists; it is deleted when main returns.
  AppDatabase::close();
}
