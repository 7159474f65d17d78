// How long a tap on the counting page takes until it is stored and until it is painted, against the least
// that it can take: one commit of SQLite. It must not depend on how much is stored.
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QQuickView>
#include <QTemporaryDir>
#include <algorithm>

#include "core/db/database.h"
#include "core/navigation/navigator.h"
#include "core/runtime/desktop_runtime_io.h"
#include "features/pregnancy/screens/counting_screen_state.h"

static constexpr int runs = 15;

template<class Work>
static double median(Work work) {
  std::vector<double> times;
  for (int run = 0; run < runs; ++run) {
    QElapsedTimer timer;
    timer.start();
    work();
    times.push_back(double(timer.nsecsElapsed()) / 1e6);
    QElapsedTimer pause;
    for (pause.start(); pause.elapsed() < 250;) QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
  }
  std::ranges::nth_element(times, times.begin() + runs / 2);
  return times[runs / 2];
}

static double bareCommit(const QString& file) {
  SQLite::Database database(file.toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE);
  database.exec(
      "PRAGMA journal_mode = WAL; CREATE TABLE session (id INTEGER PRIMARY KEY, kick_count INTEGER);"
      "INSERT INTO session VALUES (1, 0)");
  return median([&] { database.exec("UPDATE session SET kick_count = kick_count + 1 WHERE id = 1"); });
}

static void store(int sessions) {
  Transaction transaction(AppDatabase::instance());
  for (int i = 0; i < sessions; ++i)
    AppDatabase::insertSession({{"start_time", Instant::now() - std::chrono::hours(i)}, {"kick_count", 10}});
  transaction.commit();
}

struct Tap {
  double stored, painted;
};

static Tap tap() {
  const Container container;
  Navigator navigator(nullptr);
  openCounting("twelve");
  auto* page = qobject_cast<CountingScreenState*>(navigator.routes().back()->screen());
  QQuickView view;
  view.engine()->addImportPath("qrc:/");
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(1100, 780);
  view.setSource(QUrl("qrc:/Tandri/app/KindovaApp.qml"));
  view.show();
  bool painted = false;
  QObject::connect(&view, &QQuickWindow::frameSwapped, &view, [&] { painted = true; });
  while (!painted) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  const double untilStored = median([&] { page->addKick(); });
  const double untilPainted = median([&] {
    painted = false;
    page->addKick();
    while (!painted) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  });
  return {untilStored, untilPainted};
}

int main(int argc, char** argv) {
  const QTemporaryDir folder;
  qputenv("XDG_DATA_HOME", folder.path().toUtf8());
  qputenv("XDG_CACHE_HOME", folder.path().toUtf8());
  const QGuiApplication application(argc, argv);
  initializeDesktopRuntime();

  const double least = bareCommit(folder.filePath("bare.db"));
  printf("%-44s %5.1f ms\n", "a commit of SQLite", least);
  int before = 0;
  for (const int sessions : {10, 100'000}) {
    store(sessions - std::exchange(before, sessions));
    const auto [stored, painted] = tap();
    printf("a tap among %6d sessions, stored           %5.1f ms (%.0f %%)\n", sessions, stored,
           100 * stored / least);
    printf("a tap among %6d sessions, painted          %5.1f ms (%.0f %%)\n", sessions, painted,
           100 * painted / least);
  }
  AppDatabase::close();
}
